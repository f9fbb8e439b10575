#pragma once
#include <vector>

class DialogUI;

// Shows up to three skills of a mount in a screen's nodes "nodeSkill1" to "nodeSkill3", and their names in "ttfSkill1"
// to "ttfSkill3". A tap on a skill shows its description.
void showMountSkills(DialogUI &screen, const std::vector<int> &skills);
