/*
 * Turns two points or a joystick offset into one of eight directions, or eOrientNone if both axes
 * are within the tolerance.
 */
#include "battle/show/Direction.h"

using enum ObjOrientation::Value;

namespace {
int getSign(float distance)
{
	constexpr float TOLERANCE = 0.01f;
	if(std::abs(distance) < TOLERANCE)
		return 0;
	return distance > 0 ? 1 : -1;
}
}

ObjOrientation::Value calcuDir(Vec2 from, Vec2 to)
{
	// Rows go from down to up, columns from left to right: an offset of (5, -3) gives row 0,
	// column 2, eRightDown.
	constexpr ObjOrientation::Value DIRECTIONS[3][3] = {
		{eLeftDown, eDown, eRightDown}, {eLeft, eOrientNone, eRight}, {eLeftUp, eUp, eRightUp}};
	return DIRECTIONS[1 + getSign(to.y - from.y)][1 + getSign(to.x - from.x)];
}

ObjOrientation::Value calcuJoyDir(Vec2 fromKnobToCentre)
{
	if(!getSign(fromKnobToCentre.x) && !getSign(fromKnobToCentre.y))
		return eOrientNone;
	constexpr ObjOrientation::Value SECTORS[] = {eLeft, eLeftDown, eDown, eRightDown, eRight, eRightUp, eUp, eLeftUp};
	constexpr double SECTOR_DEGREES = 45;
	const double degrees = std::atan2(fromKnobToCentre.y, fromKnobToCentre.x) * 180 / M_PI;
	// Half a sector is added so that each direction lies in the middle of its sector: -90 degrees
	// gives -2, which wraps to 6, eUp.
	const int sector = std::floor((degrees + SECTOR_DEGREES / 2) / SECTOR_DEGREES);
	return SECTORS[sector & 7]; // negative angles wrap around
}
