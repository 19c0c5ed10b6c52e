#pragma once
#include <deque>
#include <map>

#include "assets/audio_manager.h"
#include "scenario/adv_info.h"
#include "scenario/script/adv_scenario_analyzer.h"

namespace AdvEngine {
class Actor;
class AdvText;
class LogPopUp;
class Menu;
class Shake;
class TitleAnim;

// Plays a scenario: loads what its script names, then reads it tick by tick until something holds the reading up, be it
// a message, a fade or a title card. docs/scenario.md tells the whole.
// Its objects are those of the template "Adv/Stage", which the style "stage" binds. Menu, backlog and movie may be
// absent. The bodies stand in adv_panel_base.cpp and panel_{loading,commands,effects,sound,movie}.cpp.
class AdvPanelBase : public Component {
 public:
  MEMBER_ENUM(state, START, INIT, IDLE, END)
  MEMBER_ENUM(TEXT_CANVAS, SCREEN_CANVAS, WINDOW_CANVAS)
  MEMBER_ENUM(MoyaType, White, Black, Purple)
  FIELDS(mWindowCanvas, mScreenText, mWindowText, mSenderText, mSenderTextObject, mBgImage, fadeBg, mStillImage,
         mPopupImage, popupImage, textSpace, novel, logBtn, mNamebaseImage, mWaitObject, mTransitionEffectFade, flash,
         storyClearEffObj, storyClearObj, storyClearBandObj, toBeContinuedObj, moyaObjs, videoPlayer, videoPanel,
         videoButton, normalTitle, specialTitle, actorContent, Effects, logPop, sepiaMaterial, menu, voiceOff)

  using Players = std::vector<Shared<SheetPlayer>>;

  // The reader of the script that plays now; one for all panels.
  static inline Ref<AdvScenarioAnalyzer> m_scenarioAnalyzer;

  // What to play; set before Initialize.
  std::string m_scenario;
  bool voiceFlg = true;
  AdvInfo::ScenarioType type = AdvInfo::ScenarioType::None;

  // Starts the scenario. It may be called again for the next one; what is loaded stays.
  void Initialize();

  // All is loaded, and the script is being read.
  bool IsAnalys() const { return isAnalys; }

  // Leaves the scenario, for the scene that AdvInfo names or for the tutorial's next step.
  void Exit();

  // A tap on the screen: it ends auto mode, or else goes on.
  void OnClickDisplay();

  // Goes on: from a stop, to the end of the text, to the next message, past a title card.
  void MessageSkip();

  // Carries out the commands that CHANGE_ROW has held back.
  void PlayChangeCommand();

  // Loads what the records of CreateCommandList name. What cannot be had is left out, and `complete` runs without it.
  Task LoadResources(Callback<void()> complete, std::vector<ScenarioCommand> cmdList);

  // The two halves of carrying out a record. The first one says whether the reading may go on in this tick.
  bool SetScenarioBreakCommand(const ScenarioCommand& cmd);
  bool SetScenarioCommand(const ScenarioCommand& cmd);

  // ---- what a kind of panel adds
  virtual void DoAwake() {}

  virtual void DoStart() {}

  virtual void DoUpdate() {}

  // Every frame, once the script is being read.
  virtual void DoFixedUpdate() {}

  // The names of the stage's objects.
  virtual std::string ScreenCanvasName() const { return "ScreenCanvas"; }

  virtual std::string ScreenTextName() const { return "ScreenText"; }

  virtual std::string WindowCanvasName() const { return "WindowCanvas"; }

  virtual std::string WindowTextName() const { return "WindowText"; }

  virtual std::string SenderTextName() const { return "SenderText"; }

  virtual std::string BgImage() const { return "Cmn_SampleAdvBg"; }

  virtual std::string StillImage() const { return "TextSpace"; }

  virtual std::string PopupImage() const { return "PopupImage"; }

  virtual std::string NamebaseImage() const { return "Cmn_SampleNameBase"; }

  // A button with the relay of the same name was pressed.
  virtual void AdvButtonListener(const std::string& /*btnName*/) {}

  // Takes the panel down.
  virtual void DeleteObj() = 0;

  // Sees every command that does not itself end the reading, before it is carried out. True: read on.
  virtual bool OtherCommand(bool isLoop, const ScenarioCommand& cmd) = 0;

  // ---- effects of the screen; all but WaitCommand stand still with the game's time
  // The background: to the picture of fadeBg, and away.
  Task FadeIn(Callback<void()> complete);
  Task FadeOut(Callback<void()> complete);

  Task StillFadeIn(Callback<void()> complete);
  Task StillFadeOut(Callback<void()> complete);

  // A colour covers the screen and leaves it again.
  Task FrontFadeIn(float spd);
  Task FrontFadeOut(float spd, Callback<void()> callback);

  Task Flash(float spd);

  // SetBg "FRONT": on the background; else on the one that fades in next.
  Task SepiaFade(float from, float to, float time, Callback<void()> complete, std::string SetBg);

  // The wipe that TRANSITION_FADE_INIT has set: it uncovers the screen, and covers it.
  Task TransitionFadeIn();
  Task TransitionFadeOut(Callback<void()> complete);

  Task WaitCommand(float waitTime, Callback<void()> action);
  Task AnimationEnd(Ref<Animator> anime, Callback<void()> complete);

  // Clear black when the text is no colour.
  static Colour ToColor(const std::string& htmlString);

  // Effects that wait for their delay begin now, when there are several.
  void AllPlayEffect();

  // ---- sound; a sheet that is not there yet is fetched first. stack: the panel's next stop of that kind ends it
  void BGMPlay(const std::string& cueSheetName, const std::string& cueName, bool stack);

  // video: it is the movie's sound, and pauses with it.
  void SEPlay(const std::string& cueSheetName, const std::string& cueName, bool stack, bool video);

  // keys: the actors whose mouths follow it, unless it is a replay.
  void VoicePlay(const std::string& cueSheetName, const std::string& cueName, std::vector<std::string> keys, bool stack,
                 bool replayVoice);

  // PLAY_VOICE: sheet, cue, speakers, perhaps a delay.
  Task PlayVoice(ScenarioCommand cmd);

  static void SoundStop(const Players& playerList);

  // Ends the voices and closes the mouths.
  void VoiceStop();

  // Closes the mouths.
  void StopCharacterVoice();

  // Whether somebody speaks.
  bool CheckCharacterVoice();

  // ---- the movie
  // One is prepared and has not ended yet.
  bool IsMovie() const;

  void PlayMovie();
  void PauseMovie();

  // A tap on the movie: pauses it and asks whether to skip it.
  void PopUpMovieSkip();

 protected:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

  // Ends the reading. A script that is still on its way does not begin any more.
  void DropScript();

  // Sends all actors home and forgets them, with the name plates: for a panel that goes on with another cast.
  void ClearCast();

  // One record of CreateCommandList; it adds 1 to loadCount when it ends, well or not.
  Task LoadResource(ScenarioCommand cmd);

  // A character under that key, invisible until a command shows it.
  Task LoadActor(std::string id, std::string key);

  // Plate and colour of a speaker, and those of everybody else.
  Task LoadNamebase(std::string speaker, std::string plate);

  // The stage.
  Ref<Object> mWindowCanvas, textSpace, mSenderTextObject, mWaitObject;
  Ref<Object> novel;  // the page of the full-screen text
  Ref<AdvText> mScreenText, mWindowText, mSenderText;
  Ref<Image> mBgImage, fadeBg, mStillImage, popupImage, mNamebaseImage, mTransitionEffectFade, flash;
  Ref<Object> mPopupImage, storyClearEffObj, storyClearObj, storyClearBandObj, toBeContinuedObj;
  std::vector<Ref<Object>> moyaObjs;  // hazes, by MoyaType
  Ref<TitleAnim> normalTitle, specialTitle;
  Ref<Object> actorContent, Effects;
  Ref<Actor> voiceOff;  // speaks for whoever is not on the stage
  Shared<Material> sepiaMaterial;

  // What only the scenario scene has.
  Ref<Menu> menu;
  Ref<LogPopUp> logPop;
  Ref<Button> logBtn;  // its first child is its face, its second the face when it is off
  Ref<VideoPlayer> videoPlayer;
  Ref<Object> videoPanel;  // its second child is the picture's area
  Ref<Button> videoButton;

  // What is loaded, by the names in the script. An entry that is none is on its way, or could not be had.
  using Pictures = std::map<std::string, Shared<Picture>>;
  Pictures bgDic, stillDic, itemDic, namebaseDic;
  std::map<std::string, std::string> coloreCodeDic;  // of a speaker's name in the backlog
  std::map<std::string, std::string> soundDic;       // sheet: "BGM", "SE" or "VOICE"
  std::map<std::string, Ref<Object>> effectDic;
  std::map<std::string, Ref<Actor>> actorDic;

  bool isAnalys = false;      // the script may be read
  bool tutorialMode = false;  // the end of a script changes no scene

 private:
  static constexpr const char* kAdvAssets = "Assets/AssetBundle/Images/Adv/";
  static constexpr const char* kOthers = "その他";  // the speaker whose plate serves all who have none

  // ---- the start
  void OnScriptReady();
  void OnResourcesReady();
  void BeginScript();
  void OfferRetry();
  void GiveUp();
  Task LoadPicture(Pictures* table, std::string key, std::string path);
  Task LoadSheet(std::string sheet, std::string kind);
  Task LoadEffect(std::string name);
  Task LoadVideo(ScenarioCommand cmd);
  void SetNameColerCode(const std::string& charaName, const std::string& nameBaseNum);
  static TaskOf<Ref<Object>> FetchTemplate(std::string path);
  static std::string EffectPath(const std::string& name);

  // ---- the pump
  void Tick();

  // Whether nothing holds the reading up.
  bool IsAnalyze();

  // Reads until something does.
  void ScenarioAnalyze();

  bool ShowsTitle() const;
  void HideTitle();
  void PlayPauseCommands();
  void MoveMouths();
  void ReturnToScene(bool force);

  // ---- commands
  void ShowMessage(const ScenarioCommand& cmd);
  void SwitchCanvas(TEXT_CANVAS canvas);
  void ClearCanvas();
  void DirectActor(const ScenarioCommand& cmd);
  void PlaceActor(Actor& actor, const ScenarioCommand& cmd);
  void ShakeActor(Actor& actor, const ScenarioCommand& cmd);
  void FadeActor(Actor& actor, const std::string& fadeType, Callback<void()> faded = {});
  void ClearActors(const std::string& fadeType);
  void ChangeBackground(const std::string& key, const std::string& mode);
  void ChangeStill(const std::string& key, const std::string& mode);
  void ChangePopupImage(const std::string& key, const std::string& mode);
  void ShakeScreen(const ScenarioCommand& cmd);
  void PrepareTransition(const ScenarioCommand& cmd);
  void StartTransition(bool covers);
  void EndTransition();
  void ShowStoryClear();
  void SetSepia(const ScenarioCommand& cmd);
  void ClearSepia(const ScenarioCommand& cmd);
  void ShowTitle(const ScenarioCommand& cmd);
  Task PlaceEffect(ScenarioCommand cmd);
  void Wait(float seconds);

  // Sets fadeFlg, and returns what clears it.
  Callback<void()> HoldForFade();

  // None: the script has not loaded it.
  Ref<Actor> FindActor(const std::string& key) const;

  // ---- effects, sound, movie
  Ref<Object> GetShakeObjectInfo(const std::string& str) const;
  static Ref<Shake> CreateShake(const std::string& objName);
  static void SetOpacity(Ref<Image> image, float opacity);
  Task CrossFade(Ref<Image> image, float opacity, float seconds);
  void SepiaFadeUpdate(float value);
  void UpdateTransition(float value);
  void PlayCue(const std::string& sheet, const std::string& cue, const char* kind,
               Callback<void(Shared<SheetPlayer>)> started);
  Task PrepareMovie(std::string name);
  Task CheckVideoPlay();
  void EndProcess();
  void FinishMovie();

  state m_state = state::START;
  float m_timeElapsed = 0;  // since the last tick
  TEXT_CANVAS m_activeCanvas = TEXT_CANVAS::WINDOW_CANVAS;
  Ref<AdvText> mActiveCanvasText;
  std::size_t loadCount = 0;
  bool lacksActor = false, lacksSound = false;  // one of them has not come
  bool exitOnce = false;

  // These hold the reading up.
  bool fadeFlg = false;                                // a fade, a flash or a counted shake
  bool transFadeFlg = false, transFadeOutFlg = false;  // a wipe; one that covers
  bool isWait = false;                                 // WAIT, a movie, a closing mark on its way in
  bool isStoryClear = false;                           // that mark waits for a tap
  bool isVideoPlay = false, isVideoEnd = false;
  Ref<Actor> m_drop;
  Ref<Shake> m_shake;
  TaskHandle transitionLimit;
  bool isTitleAuto = false;  // auto mode has taken a title card away; it does so once

  // These only make a tap go unheard.
  bool isActorFade = false, isJump = false;
  int actorMoveCount = 0;

  // Commands that wait: for the message's second row, and for the taps at its stops, a group for each.
  bool isChangeCommand = false;
  std::vector<ScenarioCommand> changeScenarioCommands;
  std::deque<std::vector<ScenarioCommand>> pauseScenarioCommands;

  Players m_atomPlayerBGMList, m_atomPlayerSEList, m_atomPlayerVoiceList;
  std::vector<std::string> m_senderName;  // the actors whose mouths follow the voice
  int m_mouthCnt = 0;                     // ticks for which it has been loud

  Shared<SheetPlayer> videoSEPlayer;
  std::string videoCueSheetName, videoCueName;
  TaskHandle movieStart;
};

// On a button of a panel: tells the panel the button's name.
class AdvButtonListener : public Component {
 public:
  FIELDS()
  void OnClick();

 private:
  Ref<AdvPanelBase> m_parentPanel;
};
}  // namespace AdvEngine
