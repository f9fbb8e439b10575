#pragma once
#include "engine/Geometry.h"
class Painter {};
