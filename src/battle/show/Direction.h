#pragma once
#include "core/Enums.h"

ObjOrientation::Value calcuDir(Vec2 from, Vec2 to);
// The direction in which a joystick is pushed. `fromKnobToCentre` points from the knob to the centre.
ObjOrientation::Value calcuJoyDir(Vec2 fromKnobToCentre);
