#pragma once
#include "engine/Signal.h"
#include <functional>
#include <map>
#include <string>

class Node;

// Keys that do what a screen's buttons do, while it is on the stage and nothing stands before it.
Subscription hearKeys(Node &screen, std::map<std::string, std::function<void()>> keys);
