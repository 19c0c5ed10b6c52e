// Stories and the tutorial's steps.
#include <algorithm>
#include "server/call.h"

namespace demo {
static On get("story/get", [](Call& c) {
  c.openStories();
  c.send({"user_story_main", "user_story_hero", "user_story_event"});
});
static On read("story/read_story", [](Call& c) {
  struct Kind {
    const char *rows, *key, *master;
  };
  static constexpr Kind kinds[] = {{"user_story_main", "story_main_id", "story_main"},
                                   {"user_story_hero", "story_hero_id", "story_hero"},
                                   {"user_story_event", "story_event_id", "story_event"},
                                   {"user_story_episode", "story_episode_id", "story_episode"}};
  auto& kind = kinds[c.num("type", 1, 4) - 1];
  auto story = c.master[kind.master].at(c.num("story_id"));
  auto& own = c.rows(kind.rows).need(kind.key, story.id());
  bool first = own.num("status") != WasRead;
  own.set("status", WasRead);
  int type = 0;
  std::int64_t id = 0, amount = 0;
  // The game tells of an event story's prize alone: diamonds beside it would arrive unseen.
  const bool diamonds = first && std::string_view(kind.master) != "story_event";
  if (first) {
    // Only event stories have one.
    type = int(story.num("prize_type"));
    id = story.num("prize_id");
    amount = story.num("prize_num");
    if (type) c.give(type, id, amount);
    if (diamonds) c.give(Diamonds, 0, 10);
    for (auto still : c.master["still"].where("story_id", story.id()))
      if (still.num("story_type") == c.num("type")) c.rows("user_still").get("still_id", still.id());
    c.did("Story");
    c.openStories();
  }
  c.api = {{"diamond_state", diamonds}, {"diamond_num", diamonds ? 10 : 0},
           {"reward_state", type != 0}, {"reward_type", type},
           {"reward_id", id},           {"reward_num", amount}};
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
                                         4000, 4100, 4200, 4300, 5000, 6000, 7000, 9999};
constexpr std::int64_t Choice = 5000, Done = 9999;  // at Choice the player takes a first strong card

static void choose(Call& c, std::int64_t id) {
  auto card = c.master["card"].at(id);
  if (card.num("rarity") != 4 || id != 140'000'001 + card.num("unit_id") * 1000)
    throw Refuse{400, "this card is not offered"};
  c.give(Card, id, 1);
}

static On tutorial("tutorial/update", [](Call& c) {
  auto& user = c.row("user");
  auto step = user.num("seq_no"), skip = c.num("skip", 0, Done, 0), card = c.num("card_id", 0, INT64_MAX, 0);
  c.send({"user"});
  if (step == Done) return;  // the title reports the end at every login
  if (skip) {
    if (skip != 4000 && skip != Choice && skip != Done) throw Refuse{400, "no step to skip to"};
    if (skip > step) user.set("seq_no", skip);
    if (skip == Done) choose(c, card ? card : 140'201'001);
  } else if (card) {
    if (step != Choice) throw Refuse{409, "not now"};
    choose(c, card);
    user.set("seq_no", 6000);
  } else if (step != Choice)
    user.set("seq_no", *std::ranges::upper_bound(Steps, step));
});
}  // namespace demo
