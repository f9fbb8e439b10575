#include "scene/map/Areas.h"
#include "battle/fighter/Obj.h"

bool Areas::keepIn(Obj &obj) const
{
	const auto &area = obj.subArea ? obj.subArea : current;
	const Vec2 at = obj.position();
	if(holds(at, area))
		return false;
	// Only who is outside is pulled in, and then with its whole body. In a narrow place the right edge wins.
	const float margin = obj.getBodyWidthHalf();
	obj.setPosition(std::min(std::max(area->x + margin, at.x), area->right() - margin),
					std::clamp(at.y, area->y, area->top()));
	return true;
}
