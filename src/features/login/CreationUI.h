#pragma once
#include "engine/Node.h"

// The screen on which a role is made. It has nothing to show yet.
class CreationUI : public Node {};
