#pragma once
#include "engine/Node.h"

// The screen between title and login.
class LoadingLayer : public Node {};
