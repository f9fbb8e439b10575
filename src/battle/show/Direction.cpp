#include "battle/show/Direction.h"

using enum ObjOrientation::Value;

namespace {
constexpr float CLOSE = 0.01f;

int signOf(float way)
{
	return std::abs(way) < CLOSE ? 0 : way > 0 ? 1 : -1;
}
}

ObjOrientation::Value calcuDir(Vec2 from, Vec2 to)
{
	constexpr ObjOrientation::Value DIRECTIONS[3][3] = {
		{eLeftDown, eDown, eRightDown}, {eLeft, eOrientNone, eRight}, {eLeftUp, eUp, eRightUp}};
	return DIRECTIONS[1 + signOf(to.y - from.y)][1 + signOf(to.x - from.x)];
}

ObjOrientation::Value calcuJoyDir(Vec2 fromKnobToCentre)
{
	if(!signOf(fromKnobToCentre.x) && !signOf(fromKnobToCentre.y))
		return eOrientNone;
	constexpr ObjOrientation::Value SECTORS[] = {eLeft, eLeftDown, eDown, eRightDown, eRight, eRightUp, eUp, eLeftUp};
	const double degrees = std::atan2(fromKnobToCentre.y, fromKnobToCentre.x) * 180 / M_PI;
	return SECTORS[int(std::floor((degrees + 22.5) / 45)) & 7];
}
