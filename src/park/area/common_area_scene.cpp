// A team's area: its start, its look and its models.
#include "park/area/common_area_scene.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/scenes.h"
#include "assets/my_room_audio.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/records/events.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "park/area/attractions/attraction_controller.h"
#include "park/area/attractions/attraction_menu.h"
#include "park/area/common_area_act_effect.h"
#include "park/area/dev_json_manager.h"
#include "park/area/popups/area_info_popup.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "scenario/tutorial/tutorial_adv.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(CommonAreaScene, AppFw::SceneBase, ShowAreaInfo, ClickGuest)
REGISTER(CommonAreaPanel, AppFw::PanelBase)

namespace {
struct Titles {
  AreaId area;
  const char *main, *sub;
};

constexpr Titles kTitles[] = {
    {AreaId::PELMORA, "遊園地 -スペースエリア-", "ペルモラが担当するスペースエリアです"},
    {AreaId::ZOR, "遊園地 -ダークネスエリア-", "ZORが担当するダークネスエリアです"},
    {AreaId::VIZADOZU, "遊園地 -ガーデンエリア-", "Vizadozuが担当するガーデンエリアです"},
    {AreaId::QUENVAR, "遊園地 -サバンナエリア-", "QuenvaRが担当するサバンナエリアです"},
    {AreaId::DOLVINE, "遊園地 -サイバーエリア-", "dol@vineが担当するサイバーエリアです"},
    {AreaId::MARROWIN, "遊園地 -シノビエリア-", "麻環が担当するシノビエリアです"},
    {AreaId::EVENT, "遊園地 -イベントエリア-", "イベント限定のエリアです"},
};

// Of the first part of the main story, from this chapter on.
constexpr int kFirstReportedChapter = 2;
constexpr const char* kChapterTokens[] = {"fa4kdm", "lp7wqs", "ox2rny", "ie5bjd", "sw9gkc", "kt3mvh"};

constexpr float kNightAmount = .4f;
constexpr int kGrownWave = 5;       // of the tutorial: the area has reached level 2
constexpr float kHeroLine = -1.3f;  // the stage lines heroes up at z = 0, where an area has its attractions
}  // namespace

Task CommonAreaScene::DoAwake() {
  co_await NextFrame();  // the stage is made after this scene, and begins by allowing touches
  HeaderController::SetUserInfoUI();
  if (TutorialManager::instance()) {
    isTutorial = true;
    *Common::SpineManager::IsDontTouch = true;
    areaChangeBtn->interactable = false;
  }
  co_await Initialize();
  SetTitles();
  co_await NextFrame();
}

Task CommonAreaScene::Initialize() {
  charaCount = 0;
  ParkLv = Utility::ClientAPI::GetParkRank();
  FindArea();
  Prefs().Set("AREA_ID", areaID);

  Answer<std::optional<API::PetitHeroCheck>> reply;
  co_await APIManager::Get<API::PetitHeroCheck>("area/get_data", reply, {}, {{"area_id", areaID}});
  if (reply.Given()) shortTimeCount = (co_await reply).value_or(API::PetitHeroCheck()).count;

  areaInfo = ::AreaInfo(teamType, areaID);
  areaInfo.SavePreData();
  BuildAttractionModels();
  Ref<Object> layer = Copy(Templates::Get("Park/Area/Attractions"), AttractionTransform);
  layer->name = fmt::format("Team{}(Clone)", TeamInfo::GetTeamId(teamType));
  attractions = layer->Get<Common::CommonAreaUIManager>();
  co_await attractions->Initialized(this, menu);

  ShowScenery();
  spineManager->requestTapped = {this, &CommonAreaScene::ClickGuest};
  co_await PlaceHeroes();
  co_await CheckWorkData();
  PlaceWanderingGuests();

  SetAreaLv();
  SetParkRank();
  if (shortTimeCount > 0) StartTask(SetShortCutTime());
  for (auto& part : {areaLevelGo, areaInfoGo, areaChangeBtnGo}) part->SetActive(true);
  MyRoomAudio::PlayAreaBgm(areaID);
}

// A team without an area is shown the first one.
void CommonAreaScene::FindArea() {
  const TeamType wanted = SceneInfoManager::GetSceneInfo<CommonAreaInfo>().TeamID;
  for (const auto& area : TableManager<DB::Area>::GetData()) {
    if (area.team_id != TeamInfo::GetTeamId(wanted)) continue;
    teamType = wanted;
    areaID = int(area.id);
    return;
  }
  Log::Error(fmt::format("team {} has no area", int(wanted)));
}

void CommonAreaScene::BuildAttractionModels() {
  for (const auto& row : TableManager<DB::Attraction>::GetData()) {
    if (row.area_id != areaID) continue;
    attractionInfo = ::AttractionInfo(int(row.id), teamType, areaID);
    break;
  }
  timeAttractionInfo.clear();
  for (const auto& row : TableManager<DB::TimeAttraction>::GetData())
    if (row.area_id == areaID) timeAttractionInfo.emplace_back(int(row.id), teamType, areaID);
}

void CommonAreaScene::ShowScenery() {
  isNoon = Utility::ClientAPI::GetTimeStatus() == Utility::Const::TimeStatus::NOON;
  areaMaterial->Set("_Amount", isNoon ? 0 : kNightAmount);
  if (TeamIndex() >= std::ssize(areaObjList)) return;

  const bool looksLikeNoon = isNoon || isTutorial;
  scenery = areaObjList[std::size_t(TeamIndex())];
  Ref<Object> piece =
      Copy(Templates::Get(looksLikeNoon ? "Park/Area/Noon" : "Park/Area/Night"), scenery->Child("BgBackCanvas"));
  piece->name = looksLikeNoon ? "Noon" : "Night";
  piece->Get<Image>("Bg")->picture = Picture::Find(fmt::format("bg/area{}{}", areaID, looksLikeNoon ? "" : "_night"));
  scenery->SetActive(true);

  // By the rank: asking for the wheel's status would use up the opening ceremony that the map is waiting to show.
  Ref<Animator> wheel = piece->Get<Animator>("Bg/MiddleView01/FerrisWheelMain/Adjustment");
  const bool open = ParkLv >= Utility::Const::FERRIS_WHEEL_OPEN_LEVEL;
  if (!open) wheel->Play("Stop", 0, 0);
  if (!open || looksLikeNoon) wheel->Play("Off", 1, 0);
}

Task CommonAreaScene::PlaceHeroes() {
  const auto units = GetAreaUnitList();
  charaCount = int(units.size());
  if (units.empty()) co_return;  // the stage would take that for the heroes of the room
  co_await spineManager->LoadSpineData(units, false);
  for (auto& hero : Common::SpineManager::UnitList())
    hero->GetObject().SetLocalPosition({hero->GetObject().LocalPosition().x, 0, kHeroLine});
}

void CommonAreaScene::SetTitles() const {
  for (const Titles& titles : kTitles) {
    if (int(titles.area) != areaID) continue;
    HeaderController::SetMainTiele(titles.main);
    HeaderController::SetSubTiele(titles.sub);
  }
}

void CommonAreaScene::DoStart() {
  AppSceneManager::PreSceneChangeAction = {this, &CommonAreaScene::CallSceneChange};
  HeaderController::instance()->AddButtonEvent({this, [] { AppSceneManager::ChangeScene<AreaMapScene>(); }}, true);
}

std::vector<CommonAreaUnitInfo> CommonAreaScene::GetAreaUnitList() const {
  return Common::Dev_JsonManager::LoadCommonAreaUnitList(areaID).value_or(CommonAreaUnitList()).UnitList;
}

Task CommonAreaScene::UpdateAttractionInfo() {
  areaInfo.UpdateInfo(teamType, areaID);
  SetAreaLv();
  BuildAttractionModels();
  co_await attractions->Initialized(this, menu);
}

void CommonAreaScene::SetAreaLv() {
  const Colour colour = TeamInfo::GetColorCode(teamType).c_str();
  areaLvTeamColor->colour = colour;
  areaLvText->colour = colour;
  areaText->colour = colour;
  const int tutorialLevel = GetTutorialWave() == kGrownWave ? 2 : 1;
  areaLvText->text = std::to_string(isTutorial ? tutorialLevel : areaInfo.GetAreaLevel());
}

void CommonAreaScene::SetParkRank() {
  parkRankImage->picture = parkRankTexture[std::size_t(std::clamp(ParkLv, 1, int(parkRankTexture.size())) - 1)];
}

void CommonAreaScene::ShowAreaInfo() {
  PopUpManager::OpenPopUp<Common::AreaInfoPopup>(PopUpManager::PopUpType::Area)->Show(this);
}

void CommonAreaScene::CallSceneChange() {
  if (scenery)
    for (auto& animator : scenery->AllBelow<Animator>()) animator->speed = 0;
  spineManager->CallSceneChange();
}

void CommonAreaScene::OnDisable() { *Common::SpineManager::IsDontTouch = false; }

int CommonAreaScene::GetTutorialWave() {
  const Ref<TutorialAdv> guide = Find<TutorialAdv>(WithHidden);
  return guide ? guide->tutorialAdvWave : 0;
}

void CommonAreaScene::StoryAdjustCheck(const std::vector<std::string>& _storyIdList) {
  for (const std::string& id : _storyIdList) {
    const auto* story = TableManager<DB::StoryMain>::Get(id);
    if (!story || story->part != 1) continue;
    const int token = story->chapter - kFirstReportedChapter;
    if (token >= 0 && token < std::ssize(kChapterTokens)) StoryAdjust(kChapterTokens[token]);
  }
}

void CommonAreaScene::StoryAdjust(const std::string& token) {
  if (CheckOpenedStory(token)) return;
  Phone::Track(token);
  Prefs().Set(token, 1);
  Prefs().Save();
}

bool CommonAreaScene::CheckOpenedStory(const std::string& _openToken) { return Prefs().Integer(_openToken) == 1; }

Task CommonAreaPanel::DoAwake() { co_await NextFrame(); }

Task CommonAreaPanel::OnBusiness() { co_await NextFrame(); }
