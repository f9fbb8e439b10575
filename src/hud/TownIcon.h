#pragma once
#include "engine/Controls.h"

// An icon of the town and what it leads to. Its place is its middle; `word` is the one in the names of its pictures,
// "mainUI_" + word + "_Normal.png".
class TownIcon : public Node {
public:
	TownIcon(const std::string &word, std::function<void()> tapped);
	MenuItem &button() const { return *item; }

private:
	MenuItem *item;
};

void stopForScreen(bool clicks = true); // the click, and the hero stands

// Opens what an icon stands for: as its feature says, else the screen of this name. The player is told when nothing is
// there yet.
void openFromTown(int function, const char *screen, std::optional<int> number = {}, bool clicks = true);
