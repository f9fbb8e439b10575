#include "scene/SceneEntry.h"

void SceneEntry::enterScene(int64_t, std::optional<Vec2>, Call) {}
