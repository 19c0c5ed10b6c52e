#include "ui/pop_up_base.h"

#include <algorithm>

#include "app/task_manager.h"
#include "app/unity_android.h"
#include "assets/my_room_audio.h"
#include "home/web/web_view_manager.h"
#include "ui/pop_up_manager.h"
#include "ui/pop_up_watch.h"

REGISTER(PopUpBase, PopupUIBase)
REGISTER(DialogBox, Component, OnOkBtnClicked, OnCancelBtnClicked)

namespace {
std::string Yes(bool b) { return b ? "True" : "False"; }

// The button on an object or below it; a picture without one becomes a button.
Ref<Button> ButtonOf(Ref<Object> object) {
  Ref<Button> button = object->GetBelow<Button>(WithHidden);
  return button ? button : object->Add<Button>();
}

// The buttons of a content that close its popup, by their names.
std::vector<Ref<Object>> ClosersOf(Ref<Object> content) {
  const Ref<Object> cancel = content->Child("CancelBtn");
  if (const Ref<Object> cross = content->Child("CloseBtn")) {
    // A cancel button without a job of its own does the same as the cross.
    if (cancel && ButtonOf(cancel)->clicked.Empty()) return {cross, cancel};
    return {cross};
  }
  if (cancel) return {cancel};
  const Ref<Object> first = content->Child("CloseBtn01");
  if (!first) return {};
  if (const Ref<Object> second = content->Child("CloseBtn02")) return {first, second};
  return {first};
}

void UsePressAnimation(Ref<Button> button) {
  button->normalState = "Default";
  button->pressedState = "Down";
  button->disabledState = "Up";
}
}  // namespace

void PopUpBase::OnEnable() {
  leaving_ = false;
  GetObject().GetOrAdd<Group>()->interactive = true;
  PopupUIBase::OnEnable();
}

void PopUpBase::OnLateUpdate() {
  const bool hasComeIn = !isPlaying && (!popupAnimator || popupAnimator->State().time >= 1);
  if (outRangeButton) outRangeButton->interactable = hasComeIn && tapOutside_.Counts() && !leaving_;
}

Ref<Object> PopUpBase::OpenToResources(const std::string& path, Callback<void()> close, Callback<void()> ok) {
  Log::Debug("##### OpenToResources() bOpen = " + Yes(bOpen));
  Ref<Object> content = LoadToResources(path);
  PopUpBase::Open(close, ok, content, bOpen);
  bOpen = true;
  return content;
}

Ref<Object> PopUpBase::LoadToResources(const std::string& path) {
  const std::string name = path.substr(path.rfind('/') + 1) + "(Clone)";
  std::string place;
  for (Ref<Object> o = GetObject(); o; o = o->Parent()) place = o->name + "/" + place;
  Log::Debug("##### path = " + place + "PopupCanvas/Popup/" + name);
  Ref<Object> contents = Child("PopupCanvas/Popup");
  Ref<Object> content = contents ? contents->Child(name) : Ref<Object>();
  if (!content) content = Copy(Templates::Get(path), PopUpManager::CurrentPopUpParent(), Keep::Local);
  content->SetLocalPosition({});
  PopUpWatch::opened(path);
  return content;
}

// What comes while the last one is still leaving takes its place at once, as if it were switched.
void PopUpBase::Open(Callback<void()> close, Callback<void()> ok, Ref<Object> content, bool isSwitch) {
  isSwitch = isSwitch || (leaving_ && GetObject().ActiveInTree());
  if (isSwitch && parent) parent->SetActive(false);
  InitOpen(close, ok, content);
  if (isSwitch)
    Switch();
  else
    Show();
}

void PopUpBase::InitOpen(Callback<void()> close, Callback<void()> ok, Ref<Object> content) {
  leaving_ = false;
  GetObject().GetOrAdd<Group>()->interactive = true;
  ++openings_;
  entriesBelow_ = UnityAndroid::EscapeCallbackCount();
  tapOutside_.WindowOpens();
  if (outRangeButton) outRangeButton->interactable = false;
  const int level = PopUpManager::CurentIndex();
  PopUpManager::AddPopCount();
  if (outRangeButton) outRangeButton->clicked.Set({this, &PopUpBase::CloseCallback});
  closeAction = close;
  okAction = ok;
  parent = content ? content : Child("PopupCanvas/Popup");
  if (!parent) parent = PopUpManager::GetPopUpParent(level);

  const std::vector<Ref<Object>> closers = ClosersOf(parent);
  for (Ref<Object> closer : closers) {
    Ref<Button> button = ButtonOf(closer);
    button->clicked.Set({this, &PopUpBase::CloseCallback});
    UsePressAnimation(button);
  }
  // A pair of buttons is one way out.
  if (!closers.empty()) UnityAndroid::StackEscapeCallback({this, &PopUpBase::CloseCallback});

  Ref<Object> okObject = parent->Child("OkBtn");
  if (!okObject) okObject = parent->Child("OkBtnOn");
  if (okObject) {
    Ref<Button> button = ButtonOf(okObject);
    button->clicked.Remove({this, &PopUpBase::OnOk});  // once, however often the content is shown again
    button->clicked.Add({this, &PopUpBase::OnOk});
    UsePressAnimation(button);
    Ref<SoundPlayer> sound = okObject->GetBelow<SoundPlayer>(WithHidden);
    if (!sound) sound = okObject->Add<SoundPlayer>();
    sound->loadType = SoundPlayer::LoadType::ON_ROM;
    sound->SheetName = "Sound_OnROM";
    sound->CueName = "SE_00CMN_0005_Button";
  }
  GetObject().SetActive(true);
  parent->SetActive(true);
}

void PopUpBase::OnOk() {
  if (okAction) return okAction();             // the popup stays; whoever opened it closes it
  ClosePopUp({this, [this] { okAction(); }});  // one that was set meanwhile
}

void PopUpBase::CloseCallback() {
  if (leaving_) return;
  if (outRangeButton) outRangeButton->interactable = false;
  ClosePopUp({this, [this] { closeAction(); }});
}

void PopUpBase::ClosePopUp(Callback<void()> done) {
  if (GetObject().ActiveInTree()) StartTask(Close(done));
}

// A content without a way out has no entry: the top one is then that of the screen below.
void PopUpBase::ReleaseBackKey() {
  if (UnityAndroid::EscapeCallbackCount() > entriesBelow_) UnityAndroid::ReleaseEscapeCallback();
}

Task PopUpBase::Close(Callback<void()> done) {
  if (leaving_) {
    whenClosed_.push_back(done);
    co_return;
  }
  leaving_ = true;
  GetObject().GetOrAdd<Group>()->interactive = false;  // no second tap on any of its buttons
  const int opening = openings_;
  ReleaseBackKey();
  WebViewManager::Close();
  bOpen = false;
  PopUpManager::SubPopCount();
  co_await HookOnHide();
  done();
  for (auto& other : std::exchange(whenClosed_, {})) other();
  if (opening != openings_) co_return;  // `done`, or someone before it, has shown the next one here
  if (parent) parent->SetActive(false);
  GetObject().SetActive(false);
}

// Whether a panel of the scene's own, which has the same blur behind it, stays open.
bool PopUpBase::LiesOverPanel() {
  return std::ranges::any_of(FindAll<PopupUIBase>(), [this](auto& panel) {
    return panel != this && panel->BlurAnimator == BlurAnimator && panel->canvasGroup->interactive;
  });
}

Task PopUpBase::HookOnHide() {
  popupAnimator = GetObject().GetAbove<Animator>();
  if (!popupAnimator) co_return;
  // The window below still needs the blur.
  if ((PopUpManager::instance() && PopUpManager::GetOpenPopUpCount() > 0) || LiesOverPanel()) BlurAnimator = {};
  PlayOut();
  co_await OutEnded();
}

Task PopUpBase::OnShow() {
  for (auto& child : childPanelList)
    if (child && !child->dontInvisible) child->GetObject().SetActive(false);
  if (isFadeEnabled) {
    FadeIn();
  } else {
    if (canvasGroup) canvasGroup->opacity = 1;
    if (!leaving_) co_await TaskManager::StartCoroutine(HookOnShow());  // closed before it was seen
    if (!leaving_) GetObject().SetActive(true);
  }
  isPlaying = false;
  co_await NextFrame();
}

void PopUpBase::SetCloseButton(Ref<Object> button) {
  if (Ref<Button> found = button ? button->GetBelow<Button>(WithHidden) : Ref<Button>())
    found->clicked.Add({this, &PopUpBase::CloseCallback});
  UnityAndroid::StackEscapeCallback({this, &PopUpBase::CloseCallback});
}

void PopUpBase::RemoveOutButton() {
  if (outRangeButton) outRangeButton->clicked.Clear();
}

void PopUpBase::SetOutRangeBtnAction(Callback<void()> action) {
  if (outRangeButton) outRangeButton->clicked.Add(action);
}

void DialogBox::Initialize(std::string message, Callback<void()> ok, Callback<void()> cancel) {
  MsgText->text = message;
  onOkCallbaack = ok;
  onCancelCallback = cancel;
  GetObject().SetActive(true);
}

void DialogBox::OnOkBtnClicked() {
  onOkCallbaack();
  GetObject().SetActive(false);
}

void DialogBox::OnCancelBtnClicked() {
  onCancelCallback();
  GetObject().SetActive(false);
}

void ClosePopupAround(Ref<Object> content, Callback<void()> done) {
  if (const Ref<PopUpBase> level = content->GetAbove<PopUpBase>()) return level->ClosePopUp(done);
  content->SetActive(false);
  if (const Ref<PopupUIBase> panel = content->GetAbove<PopupUIBase>()) panel->OnCloseBtnClicked();
  done();
}
