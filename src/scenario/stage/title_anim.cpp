#include "scenario/stage/title_anim.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/texts.h"
#include "scenario/script/script_words.h"

REGISTER(AdvEngine::TitleAnim, Component)

namespace AdvEngine {
namespace {
constexpr int kFirstTeam = 2, kLastTeam = 7;
constexpr float kTitleSize = 64, kSmallestTitleSize = 24;
constexpr float kTitleRoom = 920;  // for number and title together

struct SpecialLayout {
  std::string_view name;
  std::size_t partWords;  // arguments that make the label above the line; 0: neither is shown
  bool hasNumber;
  Vec2 titleAt;
};

constexpr SpecialLayout kLayouts[] = {
    {"A", 2, true, {53, 0}}, {"B", 1, true, {53, 0}},  {"C", 1, false, {0, 0}},
    {"D", 0, true, {53, 0}}, {"E", 0, false, {0, 50}},
};
}  // namespace

void TitleAnim::Enter() {
  leaving.Stop();
  animator = Get<Animator>();
  animator->unscaled = true;
  GetObject().SetActive(false);  // the entrance plays when it wakes
  GetObject().SetActive(true);
  Enable = true;
}

void TitleAnim::NormalShow(const std::vector<std::string>& args) {
  Enter();
  const std::size_t count = args.size();
  if (count < 1 || count > 4) return;
  chapterLabel->SetActive(count == 4);
  partLabel->SetActive(count == 4);
  teamLabel->SetActive(count == 3);
  const std::size_t number = count == 4 ? 2 : 0;
  mainText->text = count == 1 ? args[0] : args[number] + "話　" + args[number + 1];
  if (count == 3) ShowTeam(args[2]);
  if (count == 4) {
    part->text = args[0];
    chapter->text = args[1] + "章";
  }
}

void TitleAnim::ShowTeam(const std::string& number) {
  int team = ToNumber<int>(number).value_or(kFirstTeam);
  if (team < kFirstTeam || team > kLastTeam) team = kFirstTeam;
  const std::string shown = fmt::format("Cmn_Slc_LabelBase{}_01", team);
  for (Ref<Object> label : teamLabel->Children()) label->SetActive(label->name == shown);
}

void TitleAnim::SpecialShow(const std::vector<std::string>& args) {
  Enter();
  std::size_t read = 0;
  const auto next = [&] { return read < args.size() ? args[read++] : std::string(); };
  const SpecialLayout* layout = std::ranges::find(kLayouts, next(), &SpecialLayout::name);
  StoryType story = StoryType::None;
  if (const std::string word = next(); !FromText(word, story)) Log::Error("no kind of story for a title: " + word);
  allTeam->SetActive(story == StoryType::All);
  heroTeam->SetActive(story == StoryType::Hero);
  if (layout == std::end(kLayouts)) return;

  line->SetActive(layout->partWords > 0);
  partLabel->SetActive(layout->partWords > 0);
  if (layout->partWords > 0) part->text = next();
  if (layout->partWords > 1) part->text += " " + next();
  numberText->GetObject().SetActive(layout->hasNumber);
  numberText->text = layout->hasNumber ? next() : "";
  const std::string title = next();
  const std::string colour = next();
  const std::string word = next();
  mainText->text = ReplaceAll(title, word, fmt::format("<color=#{}>{}</color>", colour, word));
  FitTitle(layout->titleAt, layout->hasNumber);
}

void TitleAnim::FitTitle(Vec2 place, bool withNumber) {
  const Vec2 number = withNumber ? numberText->Preferred() : Vec2();
  mainText->size = kTitleSize;
  while (mainText->Preferred().x + number.x > kTitleRoom && mainText->size > kSmallestTitleSize) --mainText->size;
  Ref<Rect> titleBox = mainText->Get<Rect>();
  titleBox->size = mainText->Preferred();
  titleBox->pos = place;
  if (!withNumber) return;
  Ref<Rect> numberBox = numberText->Get<Rect>();
  numberBox->size = number;
  numberBox->pos = {-number.x / 2 - titleBox->size.x / 2, -11};
}

void TitleAnim::Hide(AnimType type, Callback<void()> callback) {
  if (Enable && !leaving.Running()) leaving = StartTask(Leave(type, callback));
}

Task TitleAnim::Leave(AnimType type, Callback<void()> callback) {
  const std::string exit = fmt::format("Ani_Adv_{}TitleOut", ToText(type));
  animator->Play("Out", 0, 0);
  const Clip* clip = animator->Playing();
  if (clip && clip->name == exit) co_await Until([this] { return animator->State().time >= 1; });
  callback();
  Enable = false;
  GetObject().SetActive(false);
}
}  // namespace AdvEngine
