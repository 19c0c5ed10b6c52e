#include "park/room/myroom_header.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/time_info.h"
#include "net/api_manager.h"
#include "net/client_api.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/table_manager.h"

REGISTER(MyroomHeader, Component)

static constexpr int kSecondsPerPoint = 30;

void MyroomHeader::Draw() {
  using Utility::Const::ItemType;
  Ref<MyroomHeader> header = instance();
  header->kisekiNum->text = std::to_string(Utility::ItemManager::GetNum(ItemType::KISEKI));
  header->diaNum->text = std::to_string(Utility::ItemManager::GetNum(ItemType::DIA));
  header->rankNum->text = std::to_string(Utility::ClientAPI::GetRank());
  header->rankGauge->fill = Utility::ClientAPI::GetRankGuage();
  BpCheck();
}

void MyroomHeader::BpCheck() {
  Ref<MyroomHeader> header = instance();
  header->bpTimer_.Stop();
  header->bpTimer_ = header->Every(0, kSecondsPerPoint, {header, &MyroomHeader::ShowBp});
}

void MyroomHeader::ShowBp() {
  const auto* user = OwnUser();
  if (!user) return;
  const auto untilFull = std::max<std::int64_t>(user->BPT - TimeUtil::GetUnixTime(TimeInfo::NowData()), 0);
  const auto missing = (untilFull + kSecondsPerPoint - 1) / kSecondsPerPoint;
  bpNum->text = fmt::format("{}/{}", user->max_BP - missing, user->max_BP);
}
