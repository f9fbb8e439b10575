#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <string>

class Node;

// Words on a small dark ground, as they hang over what lies on the battlefield and over whoever takes it.
std::shared_ptr<Node> pickUpSign(const std::string &words, Rgb pure); // see Palette.h
