// Times the engine on fixed work and prints "name value unit" for each figure. What each one stands for:
//   popup.*      a popup of 60 objects (21 texts, 20 pictures, 6 buttons): copied; opened, which finds 28 parts, sets
//                15 texts and listens to 6 buttons; freed; and a whole frame of all that with its layout, nothing drawn
//   list.frame   a frame in which a scrolled grid of 1,000 cards of 6 objects is made and laid out
//   callbacks.*  10,000 components with a per-frame function that counts down
//   tasks.*      10,000 tasks: started up to their first wait; resumed to the next; 1,000 waiting for one signal
//   json.*       master data of 50,000 rows in the folder $BENCH_DATA: as values; in the server's form into records
// `bench scenes` times the game's own screens: see bench.h.
// `bench popup` times one group. `bench start` opens the popup without a window, lives for one frame and ends.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include "bench.h"
#include "engine/core.h"
#include "engine/data.h"
#include "engine/data/json_fill.h"
#include "engine/draw.h"
#include "engine/ui.h"
using namespace engine;

namespace {
// Besides setting how long the groups run, these enter the results: TimePopups divides its memory
// by popups, and TimeTasks expects many × frames = 1,200,000 resumptions.
constexpr int popups = 200, cards = 1000, many = 10000, waiters = 1000, frames = 120;
constexpr double frame = 1 / 60.0;

// Skips the first number of statm and takes the second, the resident pages, counting each as 4
// KiB. If the file can't be opened or read, the result is 0.
double ResidentKiB() {
  long pages = 0;
  if (FILE* f = std::fopen("/proc/self/statm", "r")) {
    if (std::fscanf(f, "%*s %ld", &pages) != 1) pages = 0;
    std::fclose(f);
  }
  return double(pages) * 4;
}

// ---- the popup ----------------------------------------------------------------------------------------------------
class BenchPopup : public Component {
 public:
  FIELDS()
  Event<void(int)> answered;

 protected:
  // The paths must match the names in PopupMarkup. They add up to 28 parts: one title, seven rows
  // with a name and a value each (21), and six buttons. Fifteen of them are texts that get set.
  void OnCreate() override {
    Get<Text>("Window/Title/Text")->text = "Raise the level";
    for (int i = 0; i < 7; ++i) {
      auto row = Child("Window/Body/Row" + std::to_string(i));
      row->Get<Text>("Name")->text = "Strength " + std::to_string(i);
      row->Get<Text>("Value")->text = std::to_string(1200 + 37 * i);
    }
    // Each listener holds its own copy of i, so the choices answer 0 to 4, and closing answers -1.
    for (int i = 0; i < 5; ++i)
      Get<Button>("Window/Buttons/Button" + std::to_string(i))->clicked.Add({this, [this, i] { answered(i); }});
    Get<Button>("Window/Close")->clicked.Add({this, [this] { answered(-1); }});
  }
};
REGISTER(BenchPopup, Component)

std::string PopupMarkup() {
  // The button helper makes four objects: the button itself, Frame, Icon and Text. With six
  // buttons (24), seven rows of four (28) and eight for the window and its surroundings, the popup
  // has 60.
  const std::string fill = "<Rect at='fill'/>";
  const auto button = [&](const std::string& name, const std::string& rect, const std::string& text) {
    return "<object name='" + name + "'>" + rect + "<Button/><object name='Frame'>" + fill +
           "<Image/></object><object name='Icon'><Rect/><Image/></object><object name='Text'>" + fill + "<Text text='" +
           text + "'/></object></object>";
  };
  std::string rows, buttons;
  for (int i = 0; i < 7; ++i)
    rows += "<object name='Row" + std::to_string(i) +
            "'><Rect size='760, 40'/><Row gap='4'/><object name='Icon'><Rect size='40, 40'/><Image/></object>"
            "<object name='Name'><Rect size='600, 40'/><Text align='left' text='Name'/></object><object "
            "name='Value'><Rect size='100, 40'/><Text text='0'/></object></object>";
  for (int i = 0; i < 5; ++i)
    buttons += button("Button" + std::to_string(i), "<Rect size='150, 60'/>", "Choice " + std::to_string(i));
  return "<object name='Popup'>" + fill + "<BenchPopup/><object name='Dim'>" + fill +
         "<Image colour='#00000080'/></object><object name='Window'><Rect size='800, 520'/><Image/>"
         "<object name='Title'><Rect at='top' size='800, 60'/><object name='Back'>" +
         fill + "<Image/></object><object name='Text'>" + fill +
         "<Text text='Title'/></object></object>"
         "<object name='Body'><Rect size='760, 320'/><Column gap='4'/>" +
         rows + "</object><object name='Buttons'><Rect at='bottom' size='780, 60'/><Row gap='4'/>" + buttons +
         "</object>" + button("Close", "<Rect at='top-right' size='60, 60'/>", "x") + "</object></object>";
}

Ref<Object> NewCanvas() {
  return Copy(Templates::Read(
      "<object name='Canvas' layer='UI'><Rect at='fill'/><Canvas/><CanvasScaler reference='1280, 720'/></object>",
      "Canvas"));
}

void TimePopups() {
  auto canvas = NewCanvas();
  auto popup = Templates::Read(PopupMarkup().c_str(), "Popup");
  // One copy is made and thrown away first, so that whatever only a first copy sets up stays out
  // of the memory figure and the times.
  DestroyNow(Copy(popup, canvas));
  // Copies under an inactive parent stay closed. That separates the cost of copying from that of
  // opening, which comes when SetParent moves the copy to the active canvas.
  auto asleep = Object::Create("Asleep", canvas);
  asleep->SetActive(false);

  const double before = ResidentKiB();
  for (int i = 0; i < popups; ++i) Copy(popup, asleep);
  // Resident memory grows by whole pages. Shared among 200 copies, a page of 4 KiB shifts the
  // result by only 0.02 KiB.
  Report("popup.memory", (ResidentKiB() - before) / popups, "KiB");
  for (auto& o : asleep->Children()) DestroyNow(o);
  Loop::Step(frame);

  Times copy, open, free, empty, whole;
  // The popup is freed before the step, and the step itself is untimed, so no frame with the popup
  // in it enters these three figures.
  for (int i = 0; i < popups; ++i) {
    Ref<Object> o;
    copy.Add([&] { o = Copy(popup, asleep); });
    open.Add([&] { o->SetParent(canvas); });
    free.Add([&] { DestroyNow(o); });
    Loop::Step(frame);
  }
  for (int i = 0; i < popups; ++i) {
    // An empty frame is timed next to each full one and reported as a figure of its own. It is not
    // subtracted, so popup.frame still contains it.
    empty.Add([] { Loop::Step(frame); });
    Ref<Object> o;
    whole.Add([&] {
      o = Copy(popup, canvas);
      Loop::Step(frame);
    });
    // Freeing and one more step happen outside the timers, so that the next empty frame really
    // starts without a popup.
    DestroyNow(o);
    Loop::Step(frame);
  }
  Report("popup.copy", copy.Median(), "us");
  Report("popup.open", open.Median(), "us");
  Report("popup.free", free.Median(), "us");
  Report("frame.empty", empty.Median(), "us");
  Report("popup.frame", whole.Median(), "us");
}

void TimeList() {
  auto canvas = NewCanvas();
  auto list = Templates::Read(R"x(<object name="List"><Rect size="1280, 720"/><ClipRect/><ScrollView content="Content"/>
      <object name="Content"><Rect at="top" size="1240, 0"/><Grid columns="10" cell="120, 160" gap="4, 4"/><Fitter height="true"/></object></object>)x",
                              "List");
  auto card = Templates::Read(
      R"x(<object name="Card"><Rect size="120, 160"/><Button/><object name="Frame"><Rect at="fill"/><Image/></object><object name="Picture"><Rect at="fill"/><Image/></object>
      <object name="Stars"><Rect at="top" size="120, 20"/><Row/></object><object name="Level"><Rect at="bottom" size="120, 20"/><Text text="Lv 1"/></object><object name="New"><Rect/><Text text="new"/></object></object>)x",
      "Card");
  Times times;
  for (int turn = 0; turn < 10; ++turn) {
    Ref<Object> shown;
    // Takes up what the last turn's destroyed list may have left to do, before the timer starts.
    Loop::Step(frame);
    times.Add([&] {
      shown = Copy(list, canvas);
      auto content = shown->Child("Content");
      // Each card has 6 objects, so a turn makes 6,000 of them, in 100 rows of 10. Its text is set
      // after copying, as a real list would do, and the step below lays out everything at once.
      for (int i = 0; i < cards; ++i) Copy(card, content)->Get<Text>("Level")->text = "Lv " + std::to_string(i);
      Loop::Step(frame);
    });
    DestroyNow(shown);
  }
  // Times counts in microseconds, hence the division for milliseconds.
  Report("list.frame", times.Median() / 1000, "ms");
}

// ---- callbacks and tasks ------------------------------------------------------------------------------------------
class Countdown : public Component {
 public:
  FIELDS(left)
  float left = 3600;

 protected:
  void OnUpdate() override {
    // With steps of 1/60 s, the 121 frames of TimeCallbacks take off about 2 of the 3600 seconds.
    // No countdown ends while it is being timed, so each frame calls all of them.
    left -= Clock::delta;
    if (left <= 0) SetEnabled(false);
  }
};
REGISTER(Countdown, Component)

double TimeFrames() {
  // The median keeps single slow frames out. Callers run this once without load and once with it,
  // and report the difference.
  Times times;
  for (int i = 0; i < frames; ++i) times.Add([] { Loop::Step(frame); });
  return times.Median();
}

void TimeCallbacks() {
  Loop::Reset();
  Loop::Step(frame);
  // Must be taken before the timers exist, as it is the part of a frame that they don't cause.
  const double empty = TimeFrames();
  auto holder = Object::Create("Holder");
  for (int i = 0; i < many; ++i) Object::Create("Timer", holder)->Add<Countdown>();
  // The first frame of the new components is left untimed.
  Loop::Step(frame);
  Report("callbacks.native", (TimeFrames() - empty) / 1000, "ms");
}

class Runner : public Component {
 public:
  FIELDS()
  long resumed = 0;
  bool tick = false;

  // Never ends by itself: it counts one resumption per frame until StopTasks.
  Task Work() {
    for (;;) {
      co_await NextFrame();
      ++resumed;
    }
  }

  Task Wait() {
    for (;;) {
      co_await Until([this] { return tick; });
      ++resumed;
      // Gives TimeTasks the chance to clear tick before the condition is asked again, so one
      // signal counts once per waiter.
      co_await NextFrame();
    }
  }
};
REGISTER(Runner, Component)

void TimeTasks() {
  Loop::Reset();
  auto runner = Object::Create("Runner")->Add<Runner>();
  Loop::Step(frame);
  // The runner is already there but has no tasks yet, so the difference below is due to the tasks
  // alone.
  const double empty = TimeFrames();
  Times start;
  start.Add([&] {
    for (int i = 0; i < many; ++i) runner->StartTask(runner->Work());
  });
  Report("tasks.start", start.Median() / 1000, "ms");
  Report("tasks.resume", (TimeFrames() - empty) / 1000, "ms");
  // Every task must have resumed once in each of the 120 timed frames, or the figure means nothing
  // and the run ends. A further Loop::Step between starting the tasks and this check would break
  // the count.
  if (runner->resumed != long(many) * frames) std::exit(1);
  // Without this the 10,000 tasks would go on running in the frames that time the signal.
  runner->StopTasks();
  for (int i = 0; i < waiters; ++i) runner->StartTask(runner->Wait());
  Times signal;
  for (int i = 0; i < 10; ++i) {
    // The signal stands for one timed frame. The untimed frame after it sends the waiters back to
    // Until.
    runner->tick = true;
    signal.Add([] { Loop::Step(frame); });
    runner->tick = false;
    Loop::Step(frame);
  }
  Report("tasks.signal", (signal.Median() - empty) / 1000, "ms");
}

// ---- master data --------------------------------------------------------------------------------------------------
struct MasterRow {
  std::int64_t id = 0;
  std::string name;
  int kind = 0, rarity = 0, attack = 0, defence = 0;
  double rate = 0;
  bool open = false;
  DateTime start_date;
  std::string skill_id_csv, explanation, picture;
  FIELDS(id, name, kind, rarity, attack, defence, rate, open, start_date, skill_id_csv, explanation, picture)
};
REGISTER(MasterRow, void)

// As the data store does it.
std::size_t ReadRows(const std::string& reply) {
  // JSON is nested three deep here: the reply holds the tables as text, and each row is text
  // again. Each level needs its own parser, since a simdjson parser that parses anew invalidates
  // what it gave out before.
  simdjson::dom::parser envelope, whole, one;
  simdjson::dom::element answer;
  simdjson::dom::object tables;
  std::string_view text;
  std::size_t count = 0;
  // In simdjson a true result means an error, so any failure here returns 0 rows. The false says
  // not to copy the text, which requires readable padding behind it.
  if (envelope.parse(reply).get(answer) || answer["DB"].get(text) ||
      whole.parse(text.data(), text.size(), false).get(tables))
    return 0;
  std::vector<std::vector<MasterRow>> all;
  for (auto [name, value] : tables) {
    simdjson::dom::array rows;
    if (value.get(rows)) continue;
    auto& table = all.emplace_back();
    table.reserve(rows.size());
    for (auto row : rows) {
      simdjson::dom::object fields;
      // A row that is not text, or whose text is not an object, is left out and not counted, which
      // TimeJson then notices. Reusing text is fine, as the tables have already been parsed.
      if (!row.get(text) && !one.parse(text.data(), text.size(), false).get(fields))
        Json::Fill(fields, TypeOf<MasterRow>(), &table.emplace_back(), Json::Form::Row);
    }
    count += table.size();
  }
  return count;
}

// Without BENCH_DATA the group reports nothing, and a file that can't be read only drops its own
// figure.
void TimeJson() {
  const char* given = std::getenv("BENCH_DATA");
  if (!given) return;
  const std::string folder = given;
  Times values, records;
  if (auto rows = ReadFile(folder + "/master_rows.json")) {
    // With this spare capacity simdjson parses the string in place. Otherwise every turn would
    // also time a copy of it.
    rows->reserve(rows->size() + simdjson::SIMDJSON_PADDING);  // as a reply comes
    for (int i = 0; i < 5; ++i)
      records.Add([&] {
        if (ReadRows(*rows) != 50000) std::exit(1);
      });
    Report("json.rows", records.Median() / 1000, "ms");
  }
  if (const auto flat = ReadFile(folder + "/master_flat.json")) {
    for (int i = 0; i < 5; ++i) values.Add([&] { Json::Parse(*flat); });
    Report("json.flat", values.Median() / 1000, "ms");
  }
}

struct FixedWork {
  std::string_view name;
  void (*time)();
};

// They run in this order. A new row is enough for a group to be accepted by name and to run with
// the rest.
constexpr FixedWork kGroups[] = {
    {"popup", TimePopups}, {"list", TimeList}, {"callbacks", TimeCallbacks}, {"tasks", TimeTasks}, {"json", TimeJson}};
}  // namespace

int main(int count, char** words) {
  const std::string_view wanted = count > 1 ? words[1] : "";
  Screen::Open({1280, 720}, true);
  if (wanted == "scenes") return TimeScenes(count > 2 ? words[2] : "");
  if (wanted == "start") {
    Copy(Templates::Read(PopupMarkup().c_str(), "Popup"), NewCanvas());
    Loop::Step(frame);
    // Ends at once without destructors, so that timing the process from outside covers the start
    // and not the tidying up.
    std::_Exit(0);
  }
  // Checked before any work. A wanted name that isn't empty implies that words[1] exists.
  if (!wanted.empty() && std::ranges::count(kGroups, wanted, &FixedWork::name) == 0) {
    std::fprintf(stderr, "bench: there is no group %s\n", words[1]);
    return 2;
  }
  // Half a second of untimed frames, to get past the start before the first group.
  for (int i = 0; i < 30; ++i) Loop::Step(frame);
  for (const FixedWork& group : kGroups)
    if (wanted.empty() || wanted == group.name) group.time();
}
