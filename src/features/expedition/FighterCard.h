#pragma once
#include <optional>

class Layout;
struct ExpeditionSurvivor;

// Fill the card of a fighter in the expedition, layout "ui/qunxiongzhulu_defender_item", with the fighter's data and
// remaining life.
// If the barrier is `passed`, the defender is defeated.
void showDefender(Layout &card, int monster, int64_t life, bool passed);
void showGeneral(Layout &card, int general, int64_t life); // id of the general's row
void showSurvivor(Layout &card, const ExpeditionSurvivor &general); // with the special skill's cooldown
