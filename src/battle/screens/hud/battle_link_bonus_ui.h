#pragma once
#include "app/engine.h"

struct LinkDataInst;

// The banner of one link bonus, as a battle begins.
class BattleLinkBonusUI : public Component {
 public:
  MEMBER_ENUM(LinkBonusState, IN, OUT, FIN)
  FIELDS(LinkBonusAnimator, BuffIconGo, NameText)
  LinkBonusState State = LinkBonusState::FIN;

  // Comes, stays for a second, and goes.
  Task Initialize(const LinkDataInst* link);

 private:
  Ref<Animator> LinkBonusAnimator;
  Ref<Object> BuffIconGo;
  Ref<Text> NameText;
};
