#pragma once
#include <optional>

class Layout;
struct ExpeditionSurvivor;

// The card of somebody who fights on the generals' way, in the layout "ui/qunxiongzhulu_defender_item": who he is and
// what is left of him.
void showDefender(Layout &card, int monster, int64_t life, bool passed); // his barrier is: so he has fallen
void showGeneral(Layout &card, int general, int64_t life); // by his row
void showSurvivor(Layout &card, const ExpeditionSurvivor &general); // with the rest that his special skill needs
