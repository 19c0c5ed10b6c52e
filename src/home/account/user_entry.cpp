#include "home/account/user_entry.h"

#include <fmt/format.h>

#include "assets/audio_manager.h"
#include "assets/loading_manager.h"
#include "home/account/name_error.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/records/replies.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(TutorialScene, AppFw::SceneBase)
REGISTER(UserEntry, Component, ChangeBirthDayBtn, SetUserName, SetHeroineLastName, SetHeroineName, OkBtn)
REGISTER(AgeVerification, Component, OkBtn)

using PopUpType = PopUpManager::PopUpType;

Task TutorialScene::DoAwake() { co_await NextFrame(); }

void TutorialScene::DoStart() { StartTask(HeaderController::instance()->SetTitleUI("TutorialScene")); }

// ---- the page comes in ----------------------------------------------------------------------------------------------
void UserEntry::OnCreate() { StartTask(CheckLoading()); }

Task UserEntry::CheckLoading() {
  co_await Until([] { return !*LoadingManager::inLoading; });
  co_await NextFrame();
  AudioManager::PlayOnRom("Sound_OnROM", "SE_01STR_0005_Tutorial_Paper");
  isFade = true;
}

void UserEntry::OnUpdate() {
  const bool complete = !userText->text.empty() && !heroineLastText->text.empty() && !heroineText->text.empty();
  okBtnOn->SetActive(complete);
  okBtnOff->SetActive(!complete);
  if (!isFade || !panel->GetObject().Active()) return;
  panel->colour.a = alpha;
  alpha -= .05f;  // twenty frames
  if (alpha < 0) panel->GetObject().SetActive(false);
}

// ---- names and birthday ---------------------------------------------------------------------------------------------
static void Cut(Ref<InputField> field, int length) {
  if (Utf16Length(field->text) <= length) return;
  field->text = PartUtf16(field->text, 0, length);
  field->Refresh();
}

void UserEntry::SetUserName() { Cut(userText, 10); }

void UserEntry::SetHeroineLastName() { Cut(heroineLastText, 5); }

void UserEntry::SetHeroineName() { Cut(heroineText, 5); }

void UserEntry::ChangeBirthDayBtn() {
  PopUpManager::OpenPopUp<AgeVerification>(PopUpType::AgeVerification)->Initialize();
}

void UserEntry::SetBirthDay(int monthNum, int dayNum) {
  month = monthNum;
  day = dayNum;
  monthText->text = fmt::format("{:02}", month);
  dayText->text = fmt::format("{:02}", day);
}

bool UserEntry::CheckBirthDay() const {
  if (month == 2) return day >= 30;
  return (month == 4 || month == 6 || month == 9 || month == 11) && day >= 31;
}

// ---- off they go ----------------------------------------------------------------------------------------------------
void UserEntry::Lock(bool on) {
  locked = on;
  for (auto& field : {userText, heroineLastText, heroineText}) field->interactable = !on;
  changeBtn->interactable = !on;
  okBtnOn->GetBelow<Button>(WithHidden)->interactable = !on;
}

void UserEntry::OkBtn() {
  if (locked) return;
  if (CheckBirthDay()) return PopUpManager::OpenPopUp<NameError>(PopUpType::NameError)->DateError(0);
  StartTask(Register());
}

Task UserEntry::Register() {
  Lock(true);
  Answer<std::optional<API::MyProfileEdit>> answer;
  co_await APIManager::Get<API::MyProfileEdit>("my_profile/edit", answer, {},
                                               {{"user_name", userText->text},
                                                {"last_name", heroineLastText->text},
                                                {"first_name", heroineText->text},
                                                {"birthday", fmt::format("2000-{:02}-{:02}", month, day)}});
  const bool given = answer.Given();  // false: the player has closed the failure popup
  const auto reply = given ? co_await answer : std::nullopt;
  if (!given || (reply && reply->ng_word == 1)) {
    Lock(false);
    if (given) PopUpManager::OpenPopUp<NameError>(PopUpType::NameError)->WordError();
    co_return;
  }
  stamp->SetActive(true);
  co_await RealSeconds(1);
  MoveOn();
}

void UserEntry::MoveOn() {
  Phone::Track("wr2kzn");
  if (auto tutorial = TutorialManager::instance()) tutorial->UpdateSeqNo();
}

// ---- the drums ------------------------------------------------------------------------------------------------------
void AgeVerification::Initialize() {
  if (!InitFlg) {
    Fill(month);
    Fill(day);
    InitFlg = true;
  }
  StartTask(ShowNumbers());
}

void AgeVerification::Fill(Ref<DrumScroll> drum) {
  Ref<Object> content = drum->Get<ScrollView>()->content->GetObject();
  // An empty one at each end: the first and the last number can come to the middle.
  for (int n = 0; n <= drum->max + 1; ++n) {
    Ref<Object> row = Copy(number, content);
    row->GetBelow<Text>()->text = n >= 1 && n <= drum->max ? std::to_string(n) : "";
  }
}

Task AgeVerification::ShowNumbers() {
  Ref<Animator> popup = GetObject().GetAbove<Animator>();
  do {
    co_await NextFrame();
    month->Default();
    day->Default();
  } while (popup && popup->State().time < 1);
}

void AgeVerification::OkBtn() {
  if (auto entry = Find<UserEntry>()) entry->SetBirthDay(month->SetNum(), day->SetNum());
}
