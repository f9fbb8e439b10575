#pragma once
#include "core/Event.h"
#include <cstdint>

class Monster;
class Obj;

// General events of scenes and battles. A scene is given by its id.
inline constexpr EventName<int64_t> ON_ENTER_SCENE_PREPARE{"ON_ENTER_SCENE_PREPARE"}; // the server lets the player in
inline constexpr EventName<int64_t> ON_ENTER_SCENE{"ON_ENTER_SCENE"}; // the hero has entered
// All players have entered a battle that they share.
inline constexpr EventName<> ON_ALL_ROLES_ENTER_SCENE{"ON_ALL_ROLES_ENTER_SCENE"};
inline constexpr EventName<Obj &> ON_SCENE_ROLE_ADDED{"ON_SCENE_ROLE_ADDED"};
inline constexpr EventName<Obj &> ON_SCENE_MON_ADDED{"ON_SCENE_MON_ADDED"};
inline constexpr EventName<Obj &> ON_REVIVE{"ON_REVIVE"}; // an object was revived; its ON_HP_CHANGE follows
// A monster has no life left, but hasn't fallen yet.
inline constexpr EventName<Monster &> ON_MONSTER_KILLED{"ON_MONSTER_KILLED"};
inline constexpr EventName<> ON_KILL_ONE_WAVE_MONS{"ON_KILL_ONE_WAVE_MONS"};
inline constexpr EventName<> ON_NEXT_MONSTER_WAVE{"ON_NEXT_MONSTER_WAVE"};
inline constexpr EventName<> ON_DUNGEON_PASSED{"ON_DUNGEON_PASSED"};
