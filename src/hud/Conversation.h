#pragma once
#include <functional>

// The strip across the foot of the town by which the player speaks to whoever he stands before. Nothing where no
// town's HUD stands.
void showConversation(std::function<void()> tapped);
void hideConversation();
