#pragma once
#include "core/Enums.h"

ObjOrientation::Value calcuDir(Vec2 from, Vec2 to);
// The direction in which a joystick is pushed, which hands over the way from its knob back to its centre.
ObjOrientation::Value calcuJoyDir(Vec2 back);
