#include "home/account/user_policy.h"

#include "app/app_scene_manager.h"
#include "app/game_const.h"
#include "app/task_manager.h"
#include "home/web/support_popups.h"
#include "net/api_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(UserPolicy, Component, InformationPopUp, PushAgreeBtn, PushDisagreeBtn)

void UserPolicy::Initialize(Callback<void()> agreed) {
  onAgree_ = std::move(agreed);
  PopUpManager::RemoveOutSideButton();
}

void UserPolicy::InformationPopUp() {
  PopUpManager::OpenPopUp<PopUpSupportInformation>(PopUpManager::PopUpType::Information)->Initialize();
}

void UserPolicy::PushAgreeBtn() {
  const auto agreed = [this] {
    PopUpManager::ClosePopUp(0);
    onAgree_();
  };
  TaskManager::StartCoroutine(
      APIManager::Get("user/entry_rule_version", {this, agreed}, {}, {{"version", GameConst::Game::TERMS_VERSION}}));
}

void UserPolicy::PushDisagreeBtn() { AppSceneManager::ReloadScene(); }
