#pragma once

class Monster;

// Call when a monster has no life left, before its death animation. Decides whether this hit wins the battle, and shows
// it at once. AreaFight::killMonster clears the area later, when the monster has died.
void lastHitOnMonster(Monster &monster);
