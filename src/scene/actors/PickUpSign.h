#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <string>

class Node;

// Text on a small dark background, for items on the battlefield and above the hero who collects them. `pure` is one of
// the colours of Color; the function makes it lighter.
std::shared_ptr<Node> pickUpSign(const std::string &words, Rgb pure);
