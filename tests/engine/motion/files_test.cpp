/*
 * Reads the motion files that ship with the program and checks that they agree with each other.
 * One test looks up every effect's picture and every style a hero names, another makes sure that
 * searches by word reach the intended clip, and the last feeds the readers damaged text. Two
 * global counts, of wrong lines and of logged errors, tell whether reading went well.
 */
#include <gtest/gtest.h>
#include <set>
#include "engine/core/internal.h"
#include "engine/motion/effects.h"
#include "engine/motion/figure_body.h"
using namespace engine;

namespace {
struct MotionFiles : testing::Test {
  void SetUp() override { errorsLogged = 0; }

  void TearDown() override { Loop::Reset(); }
};

// Walks from each hero's words to the slots of its rig. Missing drawings are gathered in a set, so
// one run lists how many there are instead of stopping at the first.
TEST_F(MotionFiles, AllShippedOnesFitTogether) {
  for (auto* name : {"ui", "button", "tab", "blur"}) ASSERT_TRUE(Controller::Find(name)) << name;
  for (auto& name : Effect::All())
    for (auto& e : Effect::Find(name)->emitters) EXPECT_TRUE(ParticlePicture(e.picture)) << name;
  // Every style that a recipe names has a drawing, and every look that a clip shows.
  std::set<std::string> notes;
  for (auto& id : Hero::All()) {
    Hero* hero = Hero::Find(id);
    // Has to be an assertion that ends the test, as the hero is dereferenced right below.
    ASSERT_TRUE(hero) << id;
    for (auto& [word, style] : hero->words) {
      // The plain drawing.
      if (std::set<std::string>{"arms=long", "legs=long", "feet=shoe"}.contains(word + "=" + style)) continue;
      // These words do not choose a drawing by style, and "none" asks for no drawing.
      if (word == "rig" || word.starts_with("c.") || word.starts_with("b.") || style == "none") continue;
      // A word passes if a slot answers to it and at least one look shown there leads to a group
      // whose name contains a dash and the style.
      bool drawn = false, slot = false;
      for (auto& s : hero->rig->slots)
        if (s.style == word) {
          slot = true;
          for (int look : s.shows)
            drawn |= hero->rig->GroupOf(s, style, hero->rig->looks[std::size_t(look)]).find("-" + style) !=
                     std::string::npos;
        }
      if (!slot || !drawn) notes.insert(word + "=" + style + " of " + id);
    }
  }
  // The message is only built on failure, when the set has an element for begin() to point at.
  EXPECT_TRUE(notes.empty()) << notes.size() << " words without a drawing: " << *notes.begin();
  EXPECT_EQ(WrongLines(), 0);
  EXPECT_EQ(errorsLogged, 0);
}

// Searches take the first clip whose name contains a word: the order of the files decides.
TEST_F(MotionFiles, EveryMotionIsFoundByItsWord) {
  // The clip found must bear exactly the word's name. A search for "up" that met "upset" first, or
  // one for "attack" that met "attack2" or "skill_attack", would fail here.
  auto finds = [](const char* hero, std::initializer_list<const char*> words) {
    auto o = Object::Create("Hero");
    o->Add<Figure>()->hero = hero;
    auto animator = o->Add<Animator>();
    for (auto* w : words) {
      auto* clip = animator->FindClip(w);
      EXPECT_TRUE(clip && clip->name == w) << hero << " " << w;
    }
  };
  finds("701_A001", {"wait",      "run",          "attack",
                     "attack2",   "damage",       "damage2",
                     "stand",     "skill_attack", "skill_recovery",
                     "dead",      "win",          "normal",
                     "walk",      "talk",         "wave",
                     "unique",    "hold",         "jump",
                     "land",      "hit",          "up",
                     "upset",     "nod",          "amazed",
                     "joy",       "work",         "chair",
                     "light",     "watering",     "pastry",
                     "transform", "hero_04_more", "hero_05_wait_loop"});
  finds("e13", {"wait", "run", "attack", "damage", "stand", "dead"});
}

TEST_F(MotionFiles, DamagedOnesAreReportedAndNeverCrash) {
  std::string all;
  for (auto* file : {"animations/ui.clips", "animations/ui.controllers", "animations/ui.effects"})
    all += ReadShipped(file) + "\n";
  std::uint32_t seed = 7;
  // A fixed seed repeats the same rolls in every run. The lowest bits of such a generator have
  // short periods, so they are shifted out. The bound must not be 0, which is why the loop below
  // stops once the text is empty.
  auto dice = [&seed](std::size_t below) {
    seed = seed * 1664525 + 1013904223;
    return std::size_t(seed >> 8) % below;
  };
  for (int round = 0; round < 100; ++round) {
    // Starts somewhere in the first half, often in the middle of a line, and keeps at least half
    // of the text.
    std::string text = all.substr(dice(all.size() / 2));
    for (int i = 0; i < 20 && !text.empty(); ++i) switch (dice(4)) {
        case 0: text[dice(text.size())] = char(dice(256)); break;
        case 1: text.erase(dice(text.size()), dice(30)); break;
        case 2: text.insert(dice(text.size()), text.substr(dice(text.size()), dice(30))); break;
        default: text.insert(dice(text.size()), "9e9"); break;
      }
    // The mixture of clips, controllers and effects is read whole as clips and later whole as a
    // controller, so each reader also meets lines meant for another.
    ClipSet clips;
    clips.Read(WordFile("damaged", text));
    // Samples every track that survived before its start, at it, inside and far beyond its end.
    // Tint tracks hold colours and have their own call.
    for (auto& c : clips.clips)
      for (auto& t : c->tracks)
        for (float s : {-1.f, 0.f, .1f, 1e9f}) t.property == Property::Tint ? void(t.ColourAt(s)) : void(t.At(s));
    auto animator = Object::Create("A")->Add<Animator>();
    animator->controller = ReadController(text, "damaged");
    for (int i = 0; i < 3; ++i) {
      animator->Play(i ? "In" : "Out");
      Loop::Step(.1);
    }
    // Keeps the animators of earlier rounds from being stepped along with the next.
    DestroyNow(animator->GetObject());
  }
  // Coming through is not enough: the damage must also have been noticed.
  EXPECT_GT(WrongLines(), 50);
}
}  // namespace
