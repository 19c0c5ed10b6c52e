#pragma once
#include "app/engine.h"

// Popup UserPolicy: the terms, before the first visit and after each change of them.
class UserPolicy : public Component {
 public:
  FIELDS()

  // Runs when the server has stored the agreement.
  void Initialize(Callback<void()> agreed);

  void InformationPopUp();
  void PushAgreeBtn();

  // The title begins anew and asks again.
  void PushDisagreeBtn();

 private:
  Callback<void()> onAgree_;
};
