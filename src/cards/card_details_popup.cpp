#include "cards/card_details_popup.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/common_utility.h"
#include "assets/audio_manager.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "net/models.h"
#include "net/table_manager.h"
#include "ui/resources_ui_sprite_utility.h"

REGISTER(CardDetailsPopup, Component, OnClickExpansion, OnClickVoiceBtn)

namespace {
// "04-09" reads 4/9.
std::string BirthDay(const std::string& date) {
  int month = 0, day = 0;
  return std::sscanf(date.c_str(), "%d-%d", &month, &day) == 2 ? fmt::format("{}/{}", month, day) : date;
}

std::string BloodType(int blood) {
  static constexpr const char* names[] = {"A型", "B型", "O型", "AB型"};
  return blood >= 1 && blood <= 4 ? names[blood - 1] : "不明";
}

// Some keep theirs a secret.
std::string WithUnit(const std::string& value, const char* unit) {
  return !value.empty() && std::ranges::all_of(value, [](char c) { return (c >= '0' && c <= '9') || c == '.'; })
             ? value + unit
             : value;
}
}  // namespace

// It shows the profile page, whichever tabs are asked for.
void CardDetailsPopup::Initialize(std::int64_t id, TabView, SceneFilter scene, bool isBloom) {
  DB::Card* card = TableManager<DB::Card>::Get(id);
  if (!card) return;
  DB::UserCard* own = CardDataManager::instance().GetUserCardByCardID(id);
  const DB::CardEvolution* evolution = CardDataManager::instance().GetEvolutionData(id);
  BloomingBtnFlg = scene == SceneFilter::None ? own && UserCardUtility::IsUserCardBloom(own->id, id) : isBloom;
  assetId = card->asset_id;

  CommonUtility::DestroyAllChilds(cardLL);
  CommonCard = Copy(Templates::Get("Prefabs/Common/CommonCardLL"), cardLL)->Get<CommonCardLL>();
  CommonCard->Set(card, nullptr, nullptr, CommonCardBase::SceneFilter::None, CommonCardBase::AccessoriesFilter::None,
                  false);
  CommonCard->SetCardImage(*card, BloomingBtnFlg);
  expansionFlg = false;
  Card->Play("Default", 0, 0);

  p_team->picture = ResourcesUiSpriteUtility::LoadCardTeamIconSprite(CardUtility::GetTeamID(card));
  p_wName->text = card->name;
  voice->text = BloomingBtnFlg && evolution && !evolution->detail.empty() ? evolution->detail : card->detail;
  if (const DB::Unit* hero = TableManager<DB::Unit>::Get(card->unit_id)) {
    p_name->text = hero->name_l + " " + hero->name_f;
    wepon->text = hero->w_name;
  }
  if (const auto* info = TableManager<DB::Model::UnitInfo>::Get(card->unit_id)) {
    actor->text = "CV " + info->voice_group_id;
    age->text = info->GetAgeNotation();
    birth->text = BirthDay(info->birthday);
    bloodType->text = BloodType(info->blood);
    hight->text = WithUnit(info->height, "cm");
    weight->text = WithUnit(info->weight, "kg");
    ability->text = info->ability;
    hobby->text = info->hobby;
    favolite->text = info->likes;
    dislike->text = info->dislikes;
  }
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0003_PopUP");
}

void CardDetailsPopup::OnClickExpansion() {
  if (!Card->Finished()) return;  // still on its way
  expansionFlg = !expansionFlg;
  AudioManager::Play("SE_Common", expansionFlg ? "SE_Hero_CardTap" : "SE_00CMN_0004_PopClose");
  Card->Play(expansionFlg ? "In" : "Out", 0, 0);
  CommonCard->SetNamebase(!expansionFlg);
  CommonCard->SetHeroName(!expansionFlg);
}

void CardDetailsPopup::OnClickVoiceBtn() {
  const std::string sheet = "VO_Card_" + assetId;
  AudioManager::Stop(sheet);
  AudioManager::Play(sheet, BloomingBtnFlg ? "VO_CARD_002" : "VO_CARD_001");
}

void CardDetailsPopup::OnDisable() {
  if (!assetId.empty()) AudioManager::Stop("VO_Card_" + assetId);
}
