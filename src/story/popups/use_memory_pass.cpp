#include "story/popups/use_memory_pass.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "assets/asset_bundle_manager.h"
#include "assets/my_room_audio.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/item_manager.h"
#include "story/lists/episode_select.h"
#include "story/lists/event_select.h"
#include "story/story_scene.h"
#include "ui/change_text.h"
#include "ui/pop_up_manager.h"

REGISTER(UseMemoryPass, Component, OnOkBtn, OnCancelBtn)

namespace {
constexpr std::int64_t kItem = 1304, kPicture = 8;

// The list below the popup anew, with the episode open.
void ShowOpened(StoryScene& scene) {
  UIEventStory& tab = *scene.eventStory;
  tab.GetEventStoryData();
  tab.episodeSelect->Initialize(tab.eventSelect->EventData.EventDataList.at(*EventSelect::beforeNum));
  tab.episodeSelect->GetObject().SetActive(false);
  tab.episodeSelect->GetObject().SetActive(true);
  tab.SetMemoryPass();
  scene.SetSideMenuNewIcon(StoryScene::STORY_TYPE::EVENT);
  HeaderController::instance()->SetStoryPanelNewIcon();
}
}  // namespace

int UseMemoryPass::Held() { return Utility::ItemManager::GetNum(Utility::Const::ItemType::ITEM, kItem); }

void UseMemoryPass::Initialize(const EventStorySectionData& data) {
  sectionData = data;
  AssetBundleManager::GetItemSTexture(kPicture, itemImage);

  const int held = Held();
  holdNumText->text = held > 0 ? ChangeText(held, held - 1) : "<color=#FA2539>0</color>";
  warningObj->SetActive(held <= 0);
  OkBtn->SetActive(held > 0);
  DisableBtn->SetActive(held <= 0);

  clickBtn = false;
  OkBtn->Get<Button>()->clicked.Clear();  // the popup stays until the server has answered
  soundPlayer->SetButtonSE();
}

void UseMemoryPass::OnOkBtn() {
  if (std::exchange(clickBtn, true)) return;
  TaskManager::StartCoroutine(Use(this, sectionData.id));
}

Task UseMemoryPass::Use(Ref<UseMemoryPass> popup, std::int64_t story) {
  Answer<> opened;
  co_await APIManager::Get("item/use_memory_path", opened, {}, {{"story_id", story}});
  if (!opened.Given()) {
    if (popup) popup->clickBtn = false;
    co_return;
  }
  if (Ref<StoryScene> scene = AppFw::SceneBase::Current<StoryScene>()) ShowOpened(*scene);
  PopUpManager::ClosePopUp(0);
}

void UseMemoryPass::OnCancelBtn() {
  if (!std::exchange(clickBtn, true)) PopUpManager::ClosePopUp(0);
}
