// What each command of a script does. One whose words make no sense is logged and passed over, and holds nothing up.
#include <algorithm>

#include <fmt/format.h>

#include "app/texts.h"
#include "scenario/actor.h"
#include "scenario/player/adv_panel_base.h"
#include "scenario/player/adv_text.h"
#include "scenario/player/backlog.h"
#include "scenario/player/menu.h"
#include "scenario/script/adv_message.h"
#include "scenario/script/script_words.h"
#include "scenario/stage/adv_effect.h"
#include "scenario/stage/shake.h"
#include "scenario/stage/title_anim.h"

namespace AdvEngine {
namespace {
constexpr float ACTOR_DROP_START_POS_Y = -442;  // from where an actor gets up
constexpr float kShakeSpeed = 3;
constexpr float kStrongestShake = 1000;
constexpr const char* kPlainNameColour = "#0b85db";

void Refuse(const ScenarioCommand& cmd) {
  std::string line(ToText(cmd.m_commond));
  for (const std::string& word : cmd.m_textList) line += "," + word;
  Log::Error(fmt::format("the script's command <{}> makes no sense", line));
}

// What a table holds for a key, or its `none`.
template <class Value>
Value Entry(const std::map<std::string, Value>& table, const std::string& key, Value none = {}) {
  const auto found = table.find(key);
  return found == table.end() ? none : found->second;
}

Shared<Picture> PictureOf(const std::map<std::string, Shared<Picture>>& table, const std::string& key) {
  if (key != "NONE" && !table.contains(key)) Log::Error("the script has not loaded the picture " + key);
  return Entry(table, key);
}
}  // namespace

bool AdvPanelBase::SetScenarioBreakCommand(const ScenarioCommand& cmd) {
  switch (cmd.m_commond) {
    case COMMAND::PAUSE: ShowMessage(cmd); return false;
    case COMMAND::BREAK: return false;
    case COMMAND::SCENARIO_END: Exit(); return false;
    case COMMAND::WAIT:
      if (const auto seconds = ReadSeconds(cmd.Arg(0)))
        Wait(*seconds);
      else
        Refuse(cmd);
      return false;
    case COMMAND::PLAY_MOVIE: PlayMovie(); return false;
    default: return OtherCommand(true, cmd);
  }
}

bool AdvPanelBase::SetScenarioCommand(const ScenarioCommand& cmd) {
  using enum COMMAND;
  const std::string &first = cmd.Arg(0), &second = cmd.Arg(1);
  switch (cmd.m_commond) {
    // Text.
    case SCREEN_CANVAS: SwitchCanvas(TEXT_CANVAS::SCREEN_CANVAS); break;
    case WINDOW_CANVAS: SwitchCanvas(TEXT_CANVAS::WINDOW_CANVAS); break;
    case CHANGE_ROW:
      changeScenarioCommands.clear();
      isChangeCommand = true;
      break;
    case CLEAR_TEXT:
      mActiveCanvasText->ClearText();
      mSenderTextObject->SetActive(false);
      break;
    case CLEAR_CANVAS: ClearCanvas(); break;

    // Actors.
    case ACTOR_PRIORITY:
      for (const std::string& key : cmd.m_textList)
        if (Ref<Actor> actor = FindActor(key)) actor->GetObject().SetIndex(0);
      break;
    case CLEAR_ACTOR: ClearActors(first == "None" ? "Hide" : first); break;
    case ACTOR_SHAKE:
    case ACTOR_CHANGE_MIEN:
    case ACTOR_CHANGE_POSE:
    case ACTOR_CHANGE_COSTUME:
    case ACTOR_CHANGE_EFFECT:
    case ACTOR_SET:
    case ACTOR_JUMP:
    case ACTOR_ZOOM:
    case ACTOR_DROP:
    case ACTOR_WAKEUP: DirectActor(cmd); break;

    // Pictures.
    case CHANGE_BG_IMAGE: ChangeBackground(first, second); break;
    case CHANGE_STILL_IMAGE: ChangeStill(first, second); break;
    case CHANGE_POPUP_IMAGE: ChangePopupImage(first, second); break;

    // Sound.
    case PLAY_BGM:
      SoundStop(m_atomPlayerBGMList);
      BGMPlay(first, second, true);
      break;
    case PLAY_SE:
      if (const auto delay = ReadSeconds(cmd.Arg(2)))
        StartTask(WaitCommand(*delay, {this, [this, cmd] { SEPlay(cmd.Arg(0), cmd.Arg(1), false, false); }}));
      else
        SEPlay(first, second, false, false);
      break;
    case PLAY_VOICE:
      if (voiceFlg) StartTask(PlayVoice(cmd));
      break;

    // The whole screen.
    case FLASH:
      fadeFlg = true;
      flash->colour = ToColor(first);
      StartTask(Flash(SpeedSeconds(second)));
      break;
    case SET_FADE:
      fadeFlg = true;
      mTransitionEffectFade->colour = ToColor(first);
      mTransitionEffectFade->material = {};
      StartTask(FrontFadeIn(SpeedSeconds(second)));
      break;
    case SHAKE_WH:
    case SHAKE_H:
    case SHAKE_W: ShakeScreen(cmd); break;
    case TRANSITION_FADE_INIT: PrepareTransition(cmd); break;
    case TRANSITION_FADE_IN:
      mActiveCanvasText->ClearText();
      StartTransition(false);
      break;
    case TRANSITION_FADE_OUT: StartTransition(true); break;
    case SET_MOYA:
      if (MoyaType haze{}; FromText(first, haze) && std::size_t(haze) < moyaObjs.size())
        moyaObjs[std::size_t(haze)]->SetActive(true);
      else
        Refuse(cmd);
      break;
    case CLEAR_MOYA:
      for (Ref<Object> haze : moyaObjs) haze->SetActive(false);
      break;
    case SET_SEPIA: SetSepia(cmd); break;
    case CLEAR_SEPIA: ClearSepia(cmd); break;
    case EFFECT: StartTask(PlaceEffect(cmd)); break;

    // Cards and marks.
    case SET_NORMAL_TITLE:
    case SET_SPECIAL_TITLE: ShowTitle(cmd); break;
    case STORY_CLEAR: ShowStoryClear(); break;
    case TO_BE_CONTINUED:
      toBeContinuedObj->SetActive(true);
      mWaitObject->SetActive(false);
      Wait(1);
      break;

    default:  // it has had its turn, when the script was loaded or in SetScenarioBreakCommand, or it has no effect
      break;
  }
  return true;
}

void AdvPanelBase::Wait(float seconds) {
  isWait = true;
  StartTask(WaitCommand(seconds, {this, [this] { isWait = false; }}));
}

Callback<void()> AdvPanelBase::HoldForFade() {
  fadeFlg = true;
  return {this, [this] { fadeFlg = false; }};
}

// ---- text -----------------------------------------------------------------------------------------------------------

void AdvPanelBase::ShowMessage(const ScenarioCommand& cmd) {
  if (cmd.m_textList.empty()) return;
  AdvMessage message = AdvMessage::Compose(cmd.m_textList, *m_scenarioAnalyzer);
  std::ranges::move(message.groups, std::back_inserter(pauseScenarioCommands));
  if (menu) menu->GetObject().SetActive(true);
  mActiveCanvasText->SetText(message.text, message.stops);
  mActiveCanvasText->Play();

  std::string speaker = cmd.m_senderName;
  std::string colour = kPlainNameColour;
  if (m_activeCanvas == TEXT_CANVAS::SCREEN_CANVAS) {
    novel->SetActive(true);
  } else {
    const bool hasPlate = namebaseDic.contains(speaker);
    mNamebaseImage->picture = speaker.empty() ? Shared<Picture>() : Entry(namebaseDic, hasPlate ? speaker : kOthers);
    colour = Entry(coloreCodeDic, hasPlate ? speaker : kOthers, colour);
    if (hasPlate) speaker = m_scenarioAnalyzer->CheckHeroineName(speaker);
    textSpace->SetActive(true);
    mSenderTextObject->SetActive(true);
    mSenderText->SetText(speaker);
    mSenderText->Play("Sender");
    mSenderText->Skip();
  }
  if (logPop) logPop->AddLogNode(speaker, message.text, colour);
}

void AdvPanelBase::SwitchCanvas(TEXT_CANVAS canvas) {
  const bool inWindow = canvas == TEXT_CANVAS::WINDOW_CANVAS;
  m_activeCanvas = canvas;
  mActiveCanvasText = inWindow ? mWindowText : mScreenText;
  novel->SetActive(false);
  if (!inWindow) textSpace->SetActive(false);
  if (!logBtn) return;
  logBtn->interactable = inWindow;
  logBtn->GetObject().Child(0)->SetActive(inWindow);
  logBtn->GetObject().Child(1)->SetActive(!inWindow);
}

void AdvPanelBase::ClearCanvas() {
  mActiveCanvasText->InitText();
  if (m_activeCanvas == TEXT_CANVAS::WINDOW_CANVAS) mSenderText->InitText();
}

// ---- actors ---------------------------------------------------------------------------------------------------------

Ref<Actor> AdvPanelBase::FindActor(const std::string& key) const { return Entry(actorDic, key); }

void AdvPanelBase::DirectActor(const ScenarioCommand& cmd) {
  Ref<Actor> actor = FindActor(cmd.Arg(0));
  if (!actor) return Refuse(cmd);
  const std::string& word = cmd.Arg(1);
  const std::size_t count = cmd.m_textList.size();
  switch (cmd.m_commond) {
    case COMMAND::ACTOR_SET: return PlaceActor(*actor, cmd);
    case COMMAND::ACTOR_SHAKE: return ShakeActor(*actor, cmd);
    case COMMAND::ACTOR_CHANGE_MIEN:
      if (count == 2 || count == 3) actor->ChangeFace(word, count == 3 ? cmd.Arg(2) : "On");
      return;
    case COMMAND::ACTOR_CHANGE_POSE: return actor->ChangePose(word);
    case COMMAND::ACTOR_CHANGE_COSTUME: return actor->ChangeCostume(word);
    case COMMAND::ACTOR_CHANGE_EFFECT: return actor->ChangeEffect(word);
    case COMMAND::ACTOR_ZOOM: return actor->DoZoom(word);
    case COMMAND::ACTOR_JUMP:
      isJump = true;
      return actor->DoJump(ToNumber<int>(word).value_or(0), {this, [this] { isJump = false; }});
    case COMMAND::ACTOR_DROP:
      m_drop = actor;
      if (word == "Out") actor->DoFade(Actor::FadeType::Out);
      actor->DoMove(cmd.Arg(2), Actor::DEFAULT_DROP_POINT, "None");
      return actor->DoShake(cmd.Arg(2), 1);
    case COMMAND::ACTOR_WAKEUP:
      FadeActor(*actor, word);
      actor->SetHeight(ACTOR_DROP_START_POS_Y);
      return actor->DoMove(cmd.Arg(2), 0, cmd.Arg(3));
    default: return;
  }
}

void AdvPanelBase::PlaceActor(Actor& actor, const ScenarioCommand& cmd) {
  FadeActor(actor, cmd.Arg(3));
  const std::size_t count = cmd.m_textList.size();
  if (count == 4) return actor.DoMove(cmd.Arg(1), cmd.Arg(2), Callback<void()>());
  if (count != 6) return;
  Ease ease = Ease::linear;
  if (!FromText(cmd.Arg(5), ease)) Refuse(cmd);
  ++actorMoveCount;
  actor.DoMove(cmd.Arg(1), cmd.Arg(2), cmd.Arg(4), ease, {this, [this] { --actorMoveCount; }});
}

void AdvPanelBase::ShakeActor(Actor& actor, const ScenarioCommand& cmd) {
  if (const auto steps = ToNumber<int>(cmd.Arg(2))) return actor.ShakeMove(*steps, .5f, Ease::linear, HoldForFade());
  Actor::Diff direction{};
  if (!FromText(cmd.Arg(1), direction)) return Refuse(cmd);
  actor.DoShake(direction, cmd.Arg(2));
}

void AdvPanelBase::FadeActor(Actor& actor, const std::string& fadeType, Callback<void()> faded) {
  Actor::FadeType fade{};
  if (!FromText(fadeType, fade)) return Log::Error("no way for an actor to fade: " + fadeType);
  isActorFade = true;
  actor.DoFade(fade, {this, [this, faded] {
    faded();
    isActorFade = false;
  }});
}

void AdvPanelBase::ClearActors(const std::string& fadeType) {
  for (const auto& entry : actorDic) {
    Ref<Actor> actor = entry.second;
    if (!actor) continue;
    if (actor->Opacity() == 0)
      actor->SetHeight(0);
    else
      FadeActor(*actor, fadeType, {actor, [actor] { actor->SetHeight(0); }});
  }
}

// ---- pictures -------------------------------------------------------------------------------------------------------

void AdvPanelBase::ChangeBackground(const std::string& key, const std::string& mode) {
  if (mode == "NONE") {
    SetOpacity(mBgImage, 1);
    mBgImage->picture = PictureOf(bgDic, key);
  } else if (mode == "FADE_IN") {
    fadeBg->picture = PictureOf(bgDic, key);
    StartTask(FadeIn(HoldForFade()));
  } else if (mode == "FADE_OUT") {
    StartTask(FadeOut(HoldForFade()));
  }
}

void AdvPanelBase::ChangeStill(const std::string& key, const std::string& mode) {
  if (mode == "NONE" || mode == "FADE_IN") mStillImage->picture = PictureOf(stillDic, key);
  if (mode == "FADE_IN") StartTask(StillFadeIn(HoldForFade()));
  if (mode == "FADE_OUT") StartTask(StillFadeOut(HoldForFade()));
}

void AdvPanelBase::ChangePopupImage(const std::string& key, const std::string& mode) {
  if (mode == "In") popupImage->picture = PictureOf(itemDic, key);
  if (mode == "In" || mode == "Out") mPopupImage->SetActive(mode == "In");
}

// ---- the whole screen -----------------------------------------------------------------------------------------------

void AdvPanelBase::ShakeScreen(const ScenarioCommand& cmd) {
  Ref<Object> target = GetShakeObjectInfo(cmd.Arg(0));
  const auto number = ToNumber<float>(cmd.Arg(1));
  if (!target || !number) return Refuse(cmd);
  if (m_shake) DestroyNow(m_shake->GetObject());  // it would pass its swing off as the place of rest
  const bool sideways = cmd.m_commond != COMMAND::SHAKE_H, upright = cmd.m_commond != COMMAND::SHAKE_W;
  m_shake = CreateShake(fmt::format("Shake{}{}", sideways ? "W" : "", upright ? "H" : ""));
  const Vec3 rest = target->LocalPosition();
  m_shake->Initialize(target, rest.x, rest.y, rest.z, mStillImage->GetObject(), kShakeSpeed);
  const float strength = std::clamp(*number, -kStrongestShake, kStrongestShake);
  if (sideways && upright)
    m_shake->ShakeWH(strength, strength);
  else if (sideways)
    m_shake->ShakeW(strength);
  else
    m_shake->ShakeH(strength);
}

void AdvPanelBase::PrepareTransition(const ScenarioCommand& cmd) {
  if (!IsPlainName(cmd.Arg(1)) || !IsPlainName(cmd.Arg(2))) return Refuse(cmd);
  const Shared<Material> look = Material::Find("Common/Material/" + cmd.Arg(1));
  const Shared<Picture> rule = Picture::Find("Common/Faderule/" + cmd.Arg(2));
  if (!look || !rule) return Refuse(cmd);
  mTransitionEffectFade->material = new Material(look);
  mTransitionEffectFade->material->Set("_MaskTex", rule);
  mTransitionEffectFade->colour = Colour();
  SetOpacity(mTransitionEffectFade, 1);
  UpdateTransition(cmd.Arg(0) == "IN" ? 1 : 0);
}

void AdvPanelBase::StartTransition(bool covers) {
  if (transFadeFlg) return;
  transFadeFlg = true;
  transFadeOutFlg = covers;
  const auto covered = [this] {
    EndTransition();
    MessageSkip();
  };
  StopTasks("Transition");
  StartTask(covers ? TransitionFadeOut({this, covered}) : TransitionFadeIn(), "Transition");
}

void AdvPanelBase::EndTransition() {
  transitionLimit.Stop();
  transFadeFlg = transFadeOutFlg = false;
}

void AdvPanelBase::SetSepia(const ScenarioCommand& cmd) {
  if (cmd.m_textList.empty()) {
    StartTask(SepiaFade(0, 1, 1, HoldForFade(), "FRONT"));
  } else if (cmd.Arg(0) == "IN") {
    StartTask(SepiaFade(0, 1, 1, HoldForFade(), cmd.Arg(1)));
  } else {
    SepiaFadeUpdate(1);
    (cmd.Arg(1) == "FRONT" ? mBgImage : fadeBg)->material = sepiaMaterial;
  }
}

void AdvPanelBase::ClearSepia(const ScenarioCommand& cmd) {
  if (!cmd.m_textList.empty() && cmd.Arg(0) != "Out") {
    SepiaFadeUpdate(0);
    mBgImage->material = {};
    return;
  }
  const auto cleared = [this, release = HoldForFade()] {
    mBgImage->material = {};
    release();
  };
  StartTask(SepiaFade(1, 0, 1, {this, cleared}, "FRONT"));
}

Task AdvPanelBase::PlaceEffect(ScenarioCommand cmd) {
  Ref<Object> original = Entry(effectDic, cmd.Arg(0));
  if (!original) original = co_await FetchTemplate(EffectPath(cmd.Arg(0)));
  if (!original) co_return;
  Ref<AdvEffect> effect = Copy(original, Effects)->Add<AdvEffect>();
  effect->seName = cmd.Arg(1);
  effect->SetStartNum(ReadSeconds(cmd.Arg(2)).value_or(0));
  effect->tutorialMode = tutorialMode;
  if (cmd.m_textList.size() >= 4)
    effect->SetPosition(cmd.Arg(3));
  else
    effect->SetPosition();
}

// ---- cards and marks ------------------------------------------------------------------------------------------------

void AdvPanelBase::ShowTitle(const ScenarioCommand& cmd) {
  if (cmd.m_commond == COMMAND::SET_NORMAL_TITLE)
    normalTitle->NormalShow(cmd.m_textList);
  else
    specialTitle->SpecialShow(cmd.m_textList);
  novel->SetActive(false);
  textSpace->SetActive(false);
}

void AdvPanelBase::ShowStoryClear() {
  for (Ref<Object> mark : {storyClearEffObj, storyClearObj, storyClearBandObj}) mark->SetActive(true);
  mWaitObject->SetActive(false);
  isWait = isStoryClear = true;
  StartTask(AnimationEnd(storyClearObj->Get<Animator>(), {this, [this] { isWait = false; }}));
}
}  // namespace AdvEngine
