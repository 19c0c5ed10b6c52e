#include "tools/editors/units/battle_unit_anim_editor.h"

#include "app/scene_base.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/units/battle_unit_animation.h"
#include "net/api_manager.h"
#include "net/www_manager.h"
#include "tools/editors/timeline/key_frames.h"

REGISTER(BattleUnitAnimEditor, Component)

namespace {
constexpr std::uint32_t kFirstRoomID = 50000;

void TellSaved(bool saved) { Phone::Toast(saved ? "サーバーに保存しました" : "サーバーに保存できませんでした"); }

void OnSaveReply(int status, std::string body) {
  constexpr int kOk = 200;
  const auto reply = Json::Parse(Gunzip(body).value_or(body));
  TellSaved(status == kOk && reply && reply->At("rc").Integer(kOk) == kOk);
}
}  // namespace

Task BattleUnitAnimEditor::load() {
  co_await Until([] { return *AppFw::SceneBase::isInitializeScene; });
  Answer<> isMasterLoaded;
  co_await APIManager::Get("db/master_data", isMasterLoaded);
  if (!isMasterLoaded.Given()) co_return;
  co_await Until(&BattleUtility::IsInit);
  BattleUtility::GetBattleAllUnitAnimData({this, [this] { isReady = true; }});
}

std::string BattleUnitAnimEditor::EditorSettingPath() { return Paths::Data() + "/BattleUnitAnimEditor.setting"; }

// ---- records ----

BattleUnitAnimationData& BattleUnitAnimEditor::GetUnitAnimData(const std::string& heroName, BattleUnitPathType type,
                                                               bool isOffset) {
  return GetUnitAnimData(BattleUtility::GetBattleUnitAnimID(heroName, isOffset ? type : BattleUnitPathType::HERO));
}

BattleUnitAnimationData& BattleUnitAnimEditor::GetUnitAnimData(std::uint32_t heroID) {
  return BattleUtility::GetBattleUnitAnimData(heroID);
}

BattleUnitAnimationData& BattleUnitAnimEditor::GetUnitAnimData(const std::string& heroName, EditTarget target,
                                                               BattleUnitPathType type) {
  if (target == EditTarget::BATTLE) return GetUnitAnimData(heroName, type, true);
  return GetUnitAnimData(kFirstRoomID + BattleUtility::GetBattleUnitID(heroName));
}

BattleAnimClipData* BattleUnitAnimEditor::FindClip(BattleUnitAnimationData* record, BattleAnimType motion) {
  if (!record) return nullptr;
  const auto found = std::ranges::find(record->BattleAnimDataList, motion, &BattleAnimClipData::AnimType);
  return found == record->BattleAnimDataList.end() ? nullptr : &*found;
}

void BattleUnitAnimEditor::AddMissingClips(BattleUnitAnimationData& record, const std::vector<BattleAnimType>& motions,
                                           Ref<Animator> animator) {
  for (BattleAnimType motion : motions) {
    const Clip* clip = animator->FindClip(BattleUnitAnimation::GetDefaultClipName(motion));
    if (!clip || FindClip(&record, motion)) continue;
    BattleAnimClipData& added = record.BattleAnimDataList.emplace_back();
    added.AnimType = motion;
    added.ClipName = clip->name;
    added.ClipLength = BattleUnitAnimation::GetAnimLength(record.BattleUnitID, clip->name, animator);
  }
}

// ---- keys ----

int BattleUnitAnimEditor::AddKeyEventValue(BattleAnimClipData& clip, float time, Key key) {
  return KeyFrames::AddKey(clip.AnimKeyList, time, std::move(key));
}

int BattleUnitAnimEditor::RemoveKeyEvent(BattleAnimClipData& clip, float time, int keyIndex) {
  KeyFrames::RemoveKey(clip.AnimKeyList, time, keyIndex);
  return std::max(0, KeyFrames::IndexAt(clip.AnimKeyList, time));
}

void BattleUnitAnimEditor::RemoveKeyFrame(BattleAnimClipData& clip, float time) {
  KeyFrames::RemoveFrame(clip.AnimKeyList, time);
}

void BattleUnitAnimEditor::ModifyKeyEventValue(BattleAnimClipData& clip, float time, int keyIndex, Key key) {
  KeyFrames::ReplaceKey(clip.AnimKeyList, time, keyIndex, std::move(key));
}

// ---- saving ----

void BattleUnitAnimEditor::Save(const BattleUnitAnimationData& newData) {
  Clone(newData, GetUnitAnimData(newData.BattleUnitID));
  WWWManager::Request("battle/update",
                      {{"data", Serialize(newData)}, {"unit_id", std::to_string(newData.BattleUnitID)}},
                      {anyone, &OnSaveReply}, {anyone, [] { TellSaved(false); }});
}

std::string BattleUnitAnimEditor::Serialize(const BattleUnitAnimationData& target) {
  return Base64(Json::Write(target));
}

std::optional<BattleUnitAnimationData> BattleUnitAnimEditor::Deserialize(const std::string& target) {
  return BattleUtility::deserialize<BattleUnitAnimationData>(target);
}
