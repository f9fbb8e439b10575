#include "features/dailytask/Board.h"
#include <algorithm>

Step nextBoardStep(int goalCell, int currentCell)
{
	if(goalCell == currentCell)
		return {Step::arrived, currentCell};
	if(goalCell < currentCell && currentCell >= LAST_CELL)
		return {Step::roundEnds, 0};
	return {Step::walks, currentCell + 1};
}

std::vector<int> chooseDiceFaces(int number, bool twoDice, RandomSource &random)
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

Vec2 clampMapPosition(Vec2 position, Size mapSize, Size screenSize)
{
	return {std::max(screenSize.width - mapSize.width, std::min(0.0f, position.x)),
			std::max(screenSize.height - mapSize.height, std::min(0.0f, position.y))};
}

float minimumMapScale(Size mapSize, Size screenSize)
{
	return std::max(screenSize.width / mapSize.width, screenSize.height / mapSize.height);
}

float scaleByPinch(float scale, float fingerDistanceChange, Size mapSize, Size screenSize)
{
	constexpr float LARGEST = 2;
	return std::min(LARGEST,
					std::max(minimumMapScale(mapSize, screenSize), scale + fingerDistanceChange / screenSize.height));
}
