#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <string>

class Node;

// Creates a text on a small dark background, for items on the battlefield and above the hero who collects them. The
// colour is one of those in Color; on the sign, it is lighter.
std::shared_ptr<Node> createPickUpSign(const std::string &words, Rgb color);
