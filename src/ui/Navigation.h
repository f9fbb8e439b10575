#pragma once
#include "ui/Screens.h"

// Opens the screen of a function: of FunctionIDS, 1 or less for the dungeons' map, 9998 for the camp's bank or 9999 for
// buying gold. Who can't go there yet is told why. What the argument means is the screen's own.
void goToFunction(std::optional<int> function, const ScreenArg &arg = {}, bool closesDialogs = false);

bool mayGo(int function); // whether the player may go there already

// The word in the names of the function's icon: "mainUI_" + word + "_Normal.png", "_Selected.png".
const char *getFunctionIconName(int function);
