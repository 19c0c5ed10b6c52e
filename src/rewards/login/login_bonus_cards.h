#pragma once
// The four kinds of stamp cards; their templates lie in "Prefabs/LoginBonus".
#include "rewards/login/login_bonus_base.h"

// Every day: seven equal places, and somebody from the stories.
class NormalLoginBonus : public LoginBonusBase {
 public:
  FIELDS()

 protected:
  void Load() override;
  void SetObjectDate(Ref<Object> card, int day, int max) override;
};

// Six places and a large seventh, beside the picture of a hero's card.
class WeekLoginBonus : public LoginBonusBase {
 public:
  FIELDS()

 protected:
  void SetWeek(Ref<Object> card, int day, const std::string& background);
};

// For players who return after a long time.
class ComeBackLoginBonus : public WeekLoginBonus {
 public:
  FIELDS()

 protected:
  void Load() override;
  void SetObjectDate(Ref<Object> card, int day, int max) override;
};

// For the first days.
class BeginerLoginBonus : public WeekLoginBonus {
 public:
  FIELDS()

 protected:
  void Load() override;
  void SetObjectDate(Ref<Object> card, int day, int max) override;
};

// A campaign of any length, with a background and a logo of its own.
class EventLoginBonus : public LoginBonusBase {
 public:
  static constexpr float OFFSET_Y = -20;  // of every second slot
  FIELDS()

 protected:
  void Load() override;
  void SetObjectDate(Ref<Object> card, int day, int max) override;

 private:
  void SetBackground(Ref<Object> card);
  void FadeInBackground(Ref<Object> back, std::int64_t campaign);
  void SetPeriod(Ref<Object> periods);

  // Once the grid has placed its slots, they leave their lines like lanterns on a string.
  Task LoosenGrid(Ref<Object> grid);
};
