#pragma once
#include <functional>

// Calls `connect` if the resources are up to date. Otherwise it asks the player to restart the game, which installs the
// update.
void checkResourcesBeforeConnect(std::function<void()> connect);
