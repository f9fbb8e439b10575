#pragma once
#include "battle/show/SayNode.h"

class Obj;

// Makes the speaker say a line from the registry's inBattleDialog. Returns its duration in seconds, or 0 if there is no
// such line or the scene isn't displayed.
double sayLine(Obj &speaker, int lineNumber, Speech speech = {});
