// The whole way against the local server: login, master data, second start.
#include <gtest/gtest.h>
#include "engine/core/internal.h"
#include "net/api_manager.h"
#include "net/db_manager.h"
#include "net/models.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "support/demo_server.h"
#include "support/temporary_folder.h"

// Starts twice against the demo server with the same folder, so that the second start finds the
// cache files of the first. After each start every master table must have a record type that
// DBManager knows, and at the end a login must bring the user's row without any new error in the
// log.
TEST(World, EveryTableOfTheLocalServerFitsItsRecords) {
  DemoServer server;
  std::string folder = NewTemporaryFolder();
  int errors = errorsLogged;
  for (int start = 0; start < 2; ++start) {
    Loop::Reset();
    Paths::Use(folder);
    Config::Set("server", server.url());
    DBManager::Deserialize();
    int frames = 0;
    // The limit makes a start that hangs fail instead of running forever.
    for (; *DBManager::InProgress && frames < 1000; ++frames) Loop::Step(1 / 60.0);
    std::printf("start %d: %d frames\n", start, frames);
    ASSERT_FALSE(*DBManager::InProgress);
    for (auto& table : ListFiles("demo/master")) {
      std::string camel;
      bool up = true;
      // Turns the file name into a type name: "petit_adv" becomes "PetitAdv".
      for (char c : table.substr(0, table.find('.'))) {
        if (c == '_') {
          up = true;
          continue;
        }
        camel += char(up ? std::toupper(c) : c);
        up = false;
      }
      auto* type = TypeInfo::Find("DB.Model." + camel);
      if (!type) type = TypeInfo::Find("DB." + camel);
      EXPECT_TRUE(type && DBManager::HasTable(*type)) << table;
    }
  }
  // Lists come back out of the cache files.
  EXPECT_FALSE(TableManager<DB::Model::PetitAdv>::GetData()[0].talk_json.empty());
  Answer<std::optional<API::UserLogin>> login;
  DBManager::Instance().StartTask(
      APIManager::Get<API::UserLogin>("user/login", login, {}, {{"api_ver", "1.0"}, {"apk_ver", 25}}));
  for (int i = 0; i < 10; ++i) Loop::Step(1 / 60.0);
  ASSERT_TRUE(login.Given());
  EXPECT_TRUE(TableManager<DB::Model::User>::Get(login.await_resume()->user_id));
  // Compared with the count from the beginning, since earlier tests may have logged errors.
  EXPECT_EQ(errorsLogged, errors);
  Loop::Reset();
  RemoveFile(folder);
}
