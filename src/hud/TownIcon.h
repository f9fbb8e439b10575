#pragma once
#include "engine/Controls.h"

// The icons of a group are in a node with this tag. Their own tags are their values of `Module` or `Misc`.
constexpr int ICON_GROUP_TAG = 1;

// An icon in town and its action, positioned by its middle. `word` is a part of its pictures' names: "mainUI_" + word +
// "_Normal.png".
class TownIcon : public Node {
public:
	TownIcon(const std::string &word, std::function<void()> onTapped);
	MenuItem &button() const { return *item; }

private:
	MenuItem *item;
};

void stopHeroToOpenScreen(bool playsClickSound = true);

// Opens the function of an icon: with the `openScreen` that its feature has registered, or else the screen with this
// name. If there is no such screen, the player is told that the function isn't open yet.
void openFunctionFromTown(int function, const char *screen, std::optional<int> screenArg = {},
						  bool playsClickSound = true);
