#include "scene/map/MapLayer.h"
#include "engine/Runtime.h"
#include "scene/Scene.h"

int MapLayer::mainRoleIn(MainRole &)
{
	the<Scene>().areas.current = Rect{0, 60, 1600, 160};
	return 0;
}
