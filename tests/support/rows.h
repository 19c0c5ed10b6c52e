#pragma once
// A test of rules: no server, the rows are put into the data store by hand. The player is number 3.
#include <fmt/format.h>

#include "app/time_info.h"
#include "net/db_manager.h"
#include "support/folder_test.h"

// Has("item", R"({"id":1})", …): rows of a table, as a reply brings them.
template <class... Row>
void Has(const char* table, Row... rows) {
  const std::vector<std::string> list{rows...};
  auto merge = DBManager::Instance().StartTask(
      DBManager::SetList(fmt::format("{{\"{}\":{}}}", table, Json::Write(list)), false));
  while (merge.Running()) Loop::Step(0);
}

// So many seconds from now, as rows write it.
inline std::string In(double seconds) { return (TimeInfo::NowData() + TimeSpan::OfSeconds(seconds)).Print(); }

class RowsTest : public FolderTest {
 protected:
  static constexpr double kHour = 3600, kDay = 24 * kHour;

  RowsTest() {
    Prefs().Set("user_id", "3");
    TimeInfo::SetServerTime(1600000000);  // 2020-09-13 21:26:40 in Japan
  }
};
