// Stories and the tutorial's steps.
#include <algorithm>
#include "server/receipt.h"

namespace demo {
static On get("story/get", [](Call& c) {
  c.openStories();
  c.send({"user_story_main", "user_story_hero", "user_story_event"});
});
constexpr std::int64_t ReadingDiamonds = 10;

enum StoryType { MainStory = 1 };

struct StoryKind {
  const char *rows, *key, *master;
};

static const StoryKind& storyKind(std::int64_t type) {
  static constexpr StoryKind kinds[] = {{"user_story_main", "story_main_id", "story_main"},
                                        {"user_story_hero", "story_hero_id", "story_hero"},
                                        {"user_story_event", "story_event_id", "story_event"},
                                        {"user_story_episode", "story_episode_id", "story_episode"}};
  return kinds[type - 1];
}

// True for the first time, which brings the story's pictures.
static bool markRead(Call& c, std::int64_t type, std::int64_t story) {
  auto& kind = storyKind(type);
  auto& own = c.rows(kind.rows).need(kind.key, story);
  if (own.num("status") == WasRead) return false;
  own.set("status", WasRead);
  for (auto still : c.master["still"].where("story_id", story))
    if (still.num("story_type") == type) c.rows("user_still").get("still_id", still.id());
  return true;
}

static On read("story/read_story", [](Call& c) {
  const auto type = c.num("type", 1, 4);
  auto& kind = storyKind(type);
  auto story = c.master[kind.master].at(c.num("story_id"));
  const bool first = markRead(c, type, story.id());
  // The game tells of an event story's prize alone: diamonds beside it would arrive unseen.
  const bool diamonds = first && std::string_view(kind.master) != "story_event";
  const auto prize = first ? story.num("prize_type") : 0;  // only event stories have one
  Receipt receipt(c);
  if (prize) receipt.takeNamed(prize, story.num("prize_id"), story.num("prize_num"));
  if (diamonds) c.give(Diamonds, 0, ReadingDiamonds);
  if (first) {
    c.did("Story");
    c.openStories();
  }
  c.api = receipt.result();
  c.api.at("diamond_state") = diamonds;
  c.api.at("diamond_num") = diamonds ? ReadingDiamonds : 0;
  c.api.at("reward_state") = prize != 0;
  c.api.at("reward_type") = prize;
  c.api.at("reward_id") = prize ? story.num("prize_id") : 0;
  c.api.at("reward_num") = prize ? story.num("prize_num") : 0;
  c.send({kind.rows, "user_diamond"});
});
static On memory("item/use_memory_path", [](Call& c) {
  auto story = c.master["story_event"].at(c.num("story_id"));
  if (story.num("episode_type") == Epilogue) throw Refuse{409, "an epilogue cannot be opened"};
  if (c.rows("user_story_event").find("story_event_id", story.id())) throw Refuse{409, "open already"};
  c.pay(Item, MemoryPass, 1);
  c.give(EventStory, story.id(), 1);
  c.send({"user_story_event", "user_item"});
});

// ---- the tutorial ---------------------------------------------------------------------------------------------------
static constexpr std::int64_t Steps[] = {0,    1200, 1500, 1600, 2100, 2200, 2300, 3000,
                                         4000, 4100, 4200, 4300, 5000, 6000, 7000, TutorialDone};
constexpr std::int64_t FirstOpening = 1200, SecondOpening = 1500;
constexpr std::int64_t LevelSeen = 3000;              // the first area has been shown at its second level
constexpr std::int64_t Choice = 5000, Chosen = 6000;  // at Choice the player takes a first strong card

// The partner for life: the player's favourite, and one of those who live in the room.
static void choose(Call& c, std::int64_t id) {
  auto card = c.master["card"].at(id);
  if (card.num("rarity") != 4 || id != 140'000'001 + card.num("unit_id") * 1000)
    throw Refuse{400, "this card is not offered"};
  c.give(Card, id, 1);
  c.row("user_profile").set("favorite_card_id", id);

  Row* last = nullptr;
  for (auto& hero : c.rows("user_unit"))
    if (hero.num("my_hero_setting") == LivesInRoom) last = &hero;
  auto& partner = c.rows("user_unit").need("unit_id", card.num("unit_id"));
  if (partner.num("my_hero_setting") == LivesInRoom) return;
  if (last) last->set("my_hero_setting", StaysAway);
  partner.set("my_hero_setting", LivesInRoom);
}

// The tutorial begins with two episodes of the story. What reading them brings waits in the present box.
static void finishOpening(Call& c, std::string_view script) {
  for (auto story : c.master["story_main"].all())
    if (story.text("scenario") == script && c.rows("user_story_main").find("story_main_id", story.id()) &&
        markRead(c, MainStory, story.id()))
      c.present("「" + std::string(story.text("title")) + "」を読んだごほうび", Diamonds, 0, ReadingDiamonds);
}

// The lessons in the park end with the first area at level 2: so the player finds it afterwards.
static void growFirstArea(Call& c) {
  auto firstLevel = c.master["area_level_table"].all().front();
  auto& area = c.rows("user_area").get("area_id", firstLevel.num("area_id"));
  area.set("exp", std::max(area.num("exp"), firstLevel.num("need_area_exp")));
  c.openStories();
}

static On tutorial("tutorial/update", [](Call& c) {
  auto& user = c.row("user");
  auto step = user.num("seq_no"), skip = c.num("skip", 0, TutorialDone, 0), card = c.num("card_id", 0, INT64_MAX, 0);
  c.send({"user"});
  if (step == TutorialDone) return;  // the title reports the end at every login
  if (skip) {
    if (skip != 4000 && skip != Choice && skip != TutorialDone) throw Refuse{400, "no step to skip to"};
    if (skip > step) user.set("seq_no", skip);
    // Whoever has chosen already keeps that hero.
    if (skip == TutorialDone && step <= Choice) choose(c, card ? card : 140'201'001);
  } else if (card) {
    if (step != Choice) throw Refuse{409, "not now"};
    choose(c, card);
    user.set("seq_no", Chosen);
  } else if (step != Choice) {
    if (step == FirstOpening) finishOpening(c, "Opening_01");
    if (step == SecondOpening) finishOpening(c, "Opening_02");
    user.set("seq_no", *std::ranges::upper_bound(Steps, step));
  }
  if (step < LevelSeen && user.num("seq_no") >= LevelSeen) growFirstArea(c);
});
}  // namespace demo
