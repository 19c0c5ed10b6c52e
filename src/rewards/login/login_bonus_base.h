#pragma once
#include "app/engine.h"
#include "net/records/names.h"

namespace AdvEngine {
class Actor;
}

// One page of what the character of a stamp card says.
struct LoginBonusCharactor {
  std::string serif;
};

// A stamp card: today's stamp lands, a first tap points to tomorrow, a second closes it. Its kinds bring the templates.
class LoginBonusBase : public Component {
 public:
  MEMBER_ENUM(LoginBonusStatus, INIT, TAP_BEFORE, STAMP, TAP_WAIT, TAP_AFTER, END)
  static constexpr int STAMP_WAIT_TIME = 30;  // frames
  FIELDS()

  // Builds the card for the day that was granted.
  void Set(const DB::LoginBonusTable& today, Callback<void()> end);

  // Nothing on a card without a balloon.
  void ChangeCharaText(const std::string& text);

  // Pages end with "@p"; "{$Tomorrow_Item}" names the reward of that row, which may be null.
  static std::vector<LoginBonusCharactor> GetCharaText(const std::string& message, const DB::LoginBonusTable* tomorrow);

 protected:
  void OnUpdate() override;

  // A kind makes its template and builds it with SetObjectDate, then calls this for the character.
  virtual void Load();

  // A kind finds its parts, then calls this to copy the slots. `day` counts from 0. With `max` 0 each slot goes into
  // the place that the template has for it, else max - 1 of them go beside their pattern.
  virtual void SetObjectDate(Ref<Object> card, int day, int max);

  // What the kinds have in common: makes the template and builds it.
  void LoadTemplate(const std::string& name);

  // Reward, number and marks of a slot; `index` and `day` count from 0.
  void SetSlot(Ref<Object> slot, int index, int day);

  const DB::LoginBonus& Campaign() const;

  const DB::LoginBonusTable* today = nullptr;
  std::vector<const DB::LoginBonusTable*> loginBonusTable;  // the days of its campaign
  Ref<Animator> loginBonusAnimation;
  Ref<Object> baseItemGO;       // the pattern of a slot
  Ref<Object> getLoginBonusGO;  // shows today's reward

  // A card may lack each of these.
  Ref<Text> charaText;
  std::vector<Ref<Image>> charaImage;
  Ref<Object> advCharaParent;

 private:
  // Null for none.
  const DB::LoginBonusTable* RowOfDay(int day) const;

  const DB::LoginBonusTable* Tomorrow() const;
  void SetLoginBonusData(Ref<Object> slot, int day);
  void SetBonusGetItem();
  void OnActorLoaded(Ref<Object>);
  Task Greet(Ref<AdvEngine::Actor>);
  void Stamp();
  void ShowTomorrow();

  LoginBonusStatus status = LoginBonusStatus::INIT;
  int stampWait = 0;
  Ref<Object> loginGO;
  Ref<Object> currentStampGO, nextSlot_;  // none when the day is not on the card
  std::vector<LoginBonusCharactor> serifData;
  Callback<void()> endAction;
};
