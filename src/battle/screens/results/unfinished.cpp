// Stand-in for what the cells of the cards ask, until the sequence after a victory is written.
#include "battle/screens/results/battle_win_ui.h"

REGISTER(BattleWinUI, Component)
