#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <string>

class Node;

// Creates a text on a small dark background, for items on the battlefield and above the hero who collects them. For a
// pure colour from Color, the text has the lighter shade that `colorOnDarkBackground` returns.
std::shared_ptr<Node> createPickUpSign(const std::string &words, Rgb color);
