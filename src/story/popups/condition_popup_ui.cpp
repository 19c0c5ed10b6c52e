#include "story/popups/condition_popup_ui.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>

#include "app/texts.h"
#include "app/unity_android.h"
#include "events/event_utility.h"
#include "net/find_rows.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "story/data/story_data.h"
#include "ui/pop_up_manager.h"

REGISTER(ConditionPopupUI, Component, OnCloseBtnClicked, StoryShowOnClickClose)

namespace {
// "BATTLE_SKIP" and "BattleSkip" both give "battleskip".
std::string Plain(std::string_view name) { return LowerCase(ReplaceAll(name, "_", "")); }

const DB::Area* AreaOf(std::int64_t team) {
  return FindRow<DB::Area>([&](auto& area) { return area.team_id == team; });
}

// None for an episode of a kind that is not known.
std::optional<std::string> EventCondition(const EventStorySectionData& section, const EventStory& story, bool ended) {
  constexpr std::uint32_t kDatedEpilogue = 9008;  // the one event whose epilogue came on a day of its own
  const EventKind kind = EventKind(story.eventType);
  const std::string event = "・" + story.eventTitle;
  const std::string byMission = event + "の該当ミッションをクリア";

  switch (section.episode_type) {
    case EventStorySectionData::EPILOGUE:
      if (kind != EventKind::Mission || ended) return event + "のエピローグを除く\n全てのストーリーを読む";
      if (story.OriginID != kDatedEpilogue) return byMission;
      return event + "のエピローグを除く全てのストーリーを開放\n・2020年04月02日に開放";
    case EventStorySectionData::PROLOGUE: return kind == EventKind::Mission ? byMission : event + "のイベントに参加";
    case EventStorySectionData::ORDINARY:
      if (kind == EventKind::Mission) return byMission;
      if (kind != EventKind::Area && kind != EventKind::Battle) return {};
      return fmt::format("{}の{}を\n{}以上獲得することで開放", event,
                         kind == EventKind::Area ? "イベント専用アイテム" : "イベントpt", section.openPoint);
    default: return {};
  }
}
}  // namespace

void ConditionPopupUI::Initialize(std::vector<std::string> condition, TitleType titleType) {
  constexpr float kRowStep = 31.5f;
  if (!TitleGo) TitleGo = Child("Title");
  if (!ConditionListGo) ConditionListGo = Child("ConditionList");
  ShowTitle(titleType);

  Ref<Object> first = ConditionListGo->Child(0);
  for (int rows = ConditionListGo->ChildCount(); rows < std::ssize(condition); ++rows) {
    const Vec3 place = first->LocalPosition() - Vec3{0, kRowStep * float(rows), 0};
    Copy(first, ConditionListGo, Keep::Nothing)->SetLocalPosition(place);
  }
  for (int i = 0; i < ConditionListGo->ChildCount(); ++i) {
    Ref<Object> row = ConditionListGo->Child(i);
    row->SetActive(i < std::ssize(condition));
    if (row->Active()) row->GetBelow<Text>(WithHidden)->text = "・" + condition[i];
  }

  if (Ref<PopupUIBase> popup = GetObject().GetAbove<PopupUIBase>()) popup->Show();
  GetObject().SetActive(true);
}

void ConditionPopupUI::ShowTitle(TitleType titleType) {
  const std::string word = Plain(ToText(titleType));
  for (Ref<Object> title : TitleGo->Children())
    for (Ref<Text> text : title->AllBelow<Text>(WithHidden))
      text->GetObject().SetActive(Contains(Plain(text->GetObject().name), word));
}

Ref<ConditionPopupUI> ConditionPopupUI::OpenForStory() {
  return PopUpManager::OpenPopUp<ConditionPopupUI>(PopUpManager::PopUpType::StoryConditions);
}

void ConditionPopupUI::StoryShow(const HeroStorySectionData& heroSection) {
  StoryInitialize();
  const std::string name = TeamInfo::GetHeroName(heroSection.unit_id);
  conditionText = fmt::format("・{}の信頼度RANKを{}以上にする", name.empty() ? "ヒーロー" : name, heroSection.Trust);
  ShowConditionText();
}

void ConditionPopupUI::StoryShow(const StoryData::Episode& mainEpisode) {
  constexpr int kPartOfAllAreas = 2;
  StoryInitialize();
  const DB::StoryMain& story = mainEpisode.MasterRow();
  const auto add = [&](const std::string& area) {
    conditionText += fmt::format("・「{}」のエリアをLv.{}以上にする\n", area, story.open_area_lv);
  };
  if (story.part == kPartOfAllAreas) {
    add("全て");
  } else {
    for (const std::int64_t team : NumbersIn(story.team_id_csv))
      if (const DB::Area* area = AreaOf(team)) add(area->name);
  }
  ShowConditionText();
}

void ConditionPopupUI::StoryShow(const StoryData::Chapter& chapter, bool partLock) {
  StoryInitialize();
  conditionText = partLock ? fmt::format("・第{}部以前の全てのストーリーを開放する", chapter.PartID)
                           : fmt::format("・{}章の全てのストーリーを開放する", chapter.chapterID - 1);
  ShowConditionText();
}

void ConditionPopupUI::StoryShow(const EventStorySectionData& eventSection, const EventStory& eventStory,
                                 bool eventEnd) {
  StoryInitialize();
  conditionText =
      EventCondition(eventSection, eventStory, eventEnd).value_or(Condition01->GetBelow<Text>(WithHidden)->text);
  ShowConditionText();
}

void ConditionPopupUI::MissionShow() {
  titleText->text = "ミッション開放条件";
  StoryInitialize();
  conditionText = "・ 初心者ミッションを全てクリア";
  ShowConditionText();
}

void ConditionPopupUI::StoryInitialize() {
  while (ConditionListGo->ChildCount() > 1) DestroyNow(ConditionListGo->Child(1));
  conditionText.clear();
}

// A row as high as its lines.
void ConditionPopupUI::ShowConditionText() {
  if (conditionText.ends_with('\n')) conditionText.pop_back();
  Ref<Object> row = Copy(Condition01, ConditionListGo);
  Ref<Text> text = row->GetBelow<Text>(WithHidden);
  text->text = conditionText;
  Ref<Rect> rect = row->Get<Rect>();
  rect->size.y = text->Preferred(rect->size.x).y;
  row->SetActive(true);
  FitToList();
}

// The window is as high as its list needs between title and button.
void ConditionPopupUI::FitToList() {
  constexpr float kAroundList = 216, kLeast = 144;
  Ref<Rect> list = ConditionListGo->Get<Rect>();
  list->LayoutNow();
  Get<Rect>()->size.y = std::max(list->Size().y, kLeast) + kAroundList;
}

void ConditionPopupUI::OnCloseBtnClicked() {
  if (Ref<PopupUIBase> popup = GetObject().GetAbove<PopupUIBase>()) popup->OnCloseBtnClicked();
  GetObject().SetActive(false);
}

void ConditionPopupUI::OnEnable() {
  if (PopUpManager::isExistOpenPopup()) return;
  UnityAndroid::StackEscapeCallback({this, &ConditionPopupUI::OnCloseBtnClicked});
  isEscapeKey = true;
}

void ConditionPopupUI::OnDisable() {
  if (std::exchange(isEscapeKey, false))
    UnityAndroid::ReleaseEscapeCallback({this, &ConditionPopupUI::OnCloseBtnClicked});
}
