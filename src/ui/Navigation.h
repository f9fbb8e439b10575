#pragma once
#include "ui/Screens.h"

// Opens the screen of a function. Besides a FunctionIDS, 1 or less means the dungeon map, 9998 the camp's bank and 9999
// the store for gold. If the function isn't open yet, the player is told why. Each screen defines the meaning of `arg`.
void goToFunction(std::optional<int> function, const ScreenArg &arg = {}, bool closesDialogs = false);

bool canGoToFunction(int function); // whether the function is open for the player

// The word in the names of the function's icon: "mainUI_" + word + "_Normal.png", "_Selected.png". Functions that have
// no icon here get the one for strengthening.
const char *getFunctionIconName(int function);
