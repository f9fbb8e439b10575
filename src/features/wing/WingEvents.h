#pragma once
#include "core/Event.h"
#include "net/ObjId.h"

// A player put on this wing, 0 for none; also the player himself.
inline constexpr EventName<ObjId, int> ON_PLAYER_WING_STATE_CHANGE{"ON_PLAYER_WING_STATE_CHANGE"};
inline constexpr EventName<> ON_TRIED_WING_ICON{"ON_TRIED_WING_ICON"}; // whether a trial is offered may have changed
