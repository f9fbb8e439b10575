#pragma once
#include <functional>

// Before the client connects to the game server: one whose resources have fallen behind restarts into the update.
void checkBeforeConnect(std::function<void()> connect);
