#include "features/dailytask/Board.h"
#include <algorithm>

Step stepTo(int goal, int from)
{
	if(goal == from)
		return {Step::arrived, from};
	if(goal < from && from >= LAST_CELL)
		return {Step::roundEnds, 0};
	return {Step::walks, from + 1};
}

std::vector<int> facesOf(int number, bool twoDice, RandomSource &random)
{
	constexpr int HIGHEST = 6;
	if(number < 1 || number > (twoDice ? 2 * HIGHEST : HIGHEST))
		return {};
	if(!twoDice || number == 1)
		return {number};
	const int least = std::max(1, number - HIGHEST), most = std::min(HIGHEST, number - 1);
	const int first = least - 1 + random.fromOneTo(most - least + 1);
	return {first, number - first};
}

Vec2 keepCovering(Vec2 at, Size map, Size screen)
{
	return {std::max(screen.width - map.width, std::min(0.0f, at.x)),
			std::max(screen.height - map.height, std::min(0.0f, at.y))};
}

float coveringScale(Size map, Size screen)
{
	return std::max(screen.width / map.width, screen.height / map.height);
}

float scaleByPinch(float scale, float spread, Size map, Size screen)
{
	constexpr float LARGEST = 2;
	return std::min(LARGEST, std::max(coveringScale(map, screen), scale + spread / screen.height));
}
