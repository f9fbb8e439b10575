#pragma once
#include "engine/Node.h"

// The screen on which a role is chosen. It has nothing to show yet.
class ChooseRoleUI : public Node {};
