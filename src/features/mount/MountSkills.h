#pragma once
#include <vector>

class DialogUI;

// Up to three skills of a mount, in the places "nodeSkill1" ... with the texts "ttfSkill1" ... of a screen. A tap tells
// what one does.
void showMountSkills(DialogUI &screen, const std::vector<int> &skills);
