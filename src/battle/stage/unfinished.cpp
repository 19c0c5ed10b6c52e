// Stand-ins for what other screens open, until battle preparation is written.
#include "battle/stage/popup_bp_recovery.h"

REGISTER(PopupBpRecovery, Component)

void PopupBpRecovery::Initialize(BpRecoverTyoe, int, Callback<void()>) {}

void PopupBpRecovery::OnOkBtnClicked() {}
