#pragma once
#include "engine/Signal.h"
#include <functional>
#include <map>
#include <string>

class Node;

// Keyboard shortcuts for a screen. They work while the screen is on the stage and nothing covers it.
Subscription subscribeToKeys(Node &screen, std::map<std::string, std::function<void()>> keyHandlers);
