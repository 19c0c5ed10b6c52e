#include "tools/debug_park_event_data.h"

#include "net/db_manager.h"

REGISTER(DebugParkEventData, void)

namespace {
Task Apply(std::string operation, std::string text, Callback<void()> succeeded) {
  Log::Debug("########## DebugParkEventData." + operation + "()");
  const auto reply = Json::Parse(text);
  if (!reply || !reply->IsObject()) co_return Log::Error(operation + ": the text is no reply");
  if (reply->At("DB").IsText()) co_await DBManager::SetList(reply->At("DB").Text(), false);
  if (reply->At("DL").IsText()) co_await DBManager::DelList(reply->At("DL").Text(), false);
  succeeded();
}
}  // namespace

DebugParkEventData& DebugParkEventData::Entity() {
  static Lasting<DebugParkEventData> off;
  auto* stored = Templates::Data<DebugParkEventData>("ScriptableObject/Debug/DebugParkEventData");
  return stored ? *stored : *off;
}

Task DebugParkEventData::ParseEventAreaTopApiResponse(Callback<void()> succeeded) {
  return Apply("ParseEventAreaTopApiResponse", Entity()._eventAreaTopApiResponse, std::move(succeeded));
}

Task DebugParkEventData::ParseEventChargeApiResponse(Callback<void()> succeeded) {
  return Apply("ParseEventChargeApiResponse", Entity()._eventChargeApiResponse, std::move(succeeded));
}
