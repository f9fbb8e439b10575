#pragma once
#include <functional>

// The bar at the bottom of the town's HUD that lets the player talk to the NPC in front of the hero. Does nothing if
// that HUD isn't shown.
void showConversation(std::function<void()> onTapped);
void hideConversation();
