#include "story/popups/story_notices.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/team_info.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "cards/widgets/common_card_s.h"
#include "net/records/cards.h"
#include "net/records/events.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "rewards/receive_prize_util.h"
#include "scenario/adv_info.h"
#include "ui/pop_up_manager.h"

REGISTER(StoryReceivePresent, Component, OnCloseBtnClicked)
REGISTER(StoryOpen, Component)

namespace {
using Utility::Const::ItemType;

void PlayJoy() { AudioManager::Play("SE_Common", "SE_AreaItemGet"); }
}  // namespace

void StoryReceivePresent::Open(const API::ReadStory& reply) {
  const Callback<void()> closed{anyone, [reply] { TaskManager::StartCoroutine(ReceivePrizeUtil::ShowExtras(reply)); }};
  PopUpManager::OpenPopUp<StoryReceivePresent>(PopUpManager::PopUpType::StoryReceivesResult, closed)->SetData(reply);
}

void StoryReceivePresent::SetData(int num) {
  ShowEmpty();
  ShowDiamonds(num);
}

void StoryReceivePresent::SetData(const API::ReadStory& x) {
  ShowEmpty();
  if (ItemType(x.reward_type) == ItemType::CARD) ShowCard(x.reward_id);
  if (ItemType(x.reward_type) == ItemType::DIA) ShowDiamonds(x.reward_num);
  PresentBoxGo->SetActive(!x.to_presento_box_results.empty());
}

// The popup is kept, and may still hold another kind of prize.
void StoryReceivePresent::ShowEmpty() {
  for (Ref<Text> text : {PresentText, nickNameText, heroNameText}) text->text.clear();
  cardS->GetObject().SetActive(false);
  ItemImage->GetObject().SetActive(false);
  PresentBoxGo->SetActive(false);
  ExplanationText->SetActive(true);
  Detail->SetActive(true);
  PlayJoy();
}

void StoryReceivePresent::ShowDiamonds(int num) {
  PresentText->text = fmt::format("{}×{}", "ダイヤ", num);
  ItemImage->GetObject().SetActive(true);
  AssetBundleManager::GetItemTexture(ItemType::DIA, "", Utility::Const::Size::S, ItemImage);
}

void StoryReceivePresent::ShowCard(std::int64_t id) {
  DB::Card* card = TableManager<DB::Card>::Get(id);
  if (!card) return Log::Error(fmt::format("A story has given the card {}, which there is not", id));
  cardS->GetObject().SetActive(true);
  cardS->Set(card);
  nickNameText->text = card->name;
  heroNameText->text = TeamInfo::GetHeroName(card->unit_id);
  ExplanationText->SetActive(false);
}

void StoryOpen::Initialize(std::vector<std::string> storyIdList) {
  std::ranges::sort(storyIdList);
  const DB::StoryMain* first = storyIdList.empty() ? nullptr : TableManager<DB::StoryMain>::Get(storyIdList.front());
  PlayJoy();
  if (!first) {  // the tables on the device are older than the server's
    storyTitleText->text = "新しいストーリー";
    transitionBtn->clicked.Set({this, [] { AppSceneManager::ChangeScene<StoryScene>(); }});
    return;
  }

  storyTitleText->text =
      fmt::format("第{}部 {}章 {}話\n「{}」", first->part, first->chapter, first->episode, first->title);
  if (storyIdList.size() > 1) storyTitleText->text += fmt::format("\n他、{}話開放", storyIdList.size() - 1);
  transitionBtn->clicked.Set({this, [id = first->id] { ChangeStoryScene(id); }});
}

void StoryOpen::ChangeStoryScene(std::int64_t storyId) {
  auto& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  info.StoryID = storyId;
  info.FromParkArea = true;
  info.Type = AdvInfo::ScenarioType::Main;
  if (const auto* story = TableManager<DB::StoryMain>::Get(storyId)) info.part = story->part - 1;
  AppSceneManager::ChangeScene<StoryScene>();
}
