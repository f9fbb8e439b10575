#pragma once
#include <optional>

class Layout;
struct GeneralAfterFight;

// These functions fill the card of a fighter in the expedition (layout "ui/qunxiongzhulu_defender_item") with the
// fighter's data and remaining life. If the barrier is `passed`, its defenders are shown as defeated.
void showDefender(Layout &card, int monster, int64_t life, bool passed);
void showGeneral(Layout &card, int general, int64_t life); // general: id of the table row
// Also shows the cooldown of the special skill.
void showGeneralAfterFight(Layout &card, const GeneralAfterFight &general);
