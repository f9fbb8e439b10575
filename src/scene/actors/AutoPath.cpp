#include "scene/actors/AutoPath.h"

void AutoPath::autoFindPath(const PathGoal &) {}
