#pragma once
#include "engine/Node.h"

// The login screen. It has nothing to show yet.
class LoginUI : public Node {};
