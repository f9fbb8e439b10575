#pragma once
#include "core/Event.h"
#include "net/ObjId.h"

// A player's id and the new wing, 0 for none. Also fired for the player of this client.
inline constexpr EventName<ObjId, int> ON_PLAYER_WING_STATE_CHANGE{"ON_PLAYER_WING_STATE_CHANGE"};
inline constexpr EventName<> ON_TRIED_WING_ICON{"ON_TRIED_WING_ICON"}; // The offer of a trial may have changed.
