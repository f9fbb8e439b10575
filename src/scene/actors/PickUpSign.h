#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <string>

class Node;

// Text on a small dark background, for items on the battlefield and above the hero who collects them.
std::shared_ptr<Node> pickUpSign(const std::string &words, Rgb pure); // see Palette.h
