#pragma once
#include "battle/show/SayNode.h"

class Obj;

// What somebody says in a fight, by its number in the registry's inBattleDialog. Returns how many seconds it takes: 0
// when there is no such line, or nobody to see it.
double sayLine(Obj &speaker, int line, Speech how = {});
