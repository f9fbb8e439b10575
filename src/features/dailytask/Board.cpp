/*
 * Calculates the piece's steps, the faces of the dice and the limits of the map, without any state
 * of its own.
 */
#include "features/dailytask/Board.h"
#include <algorithm>

Step nextBoardStep(int goalCell, int currentCell)
{
	if(goalCell == currentCell)
		return {Step::arrived, currentCell};
	// From cell 27 to goal 3, the steps lead to 28, then to 0 as the round ends, then to 1, 2 and
	// 3.
	if(goalCell < currentCell && currentCell >= LAST_CELL)
		return {Step::roundEnds, 0};
	return {Step::walks, currentCell + 1};
}

std::vector<int> chooseDiceFaces(int number, bool twoDice, RandomSource &random)
{
	constexpr int FACES = 6;
	const int maxNumber = twoDice ? 2 * FACES : FACES;
	if(number < 1 || number > maxNumber)
		return {};
	if(!twoDice || number == 1)
		return {number};

	// For 9, the first face lies between 3 and 6, so the second one does too.
	const int minFace = std::max(1, number - FACES);
	const int maxFace = std::min(FACES, number - 1);
	const int firstFace = minFace - 1 + random.fromOneTo(maxFace - minFace + 1);
	return {firstFace, number - firstFace};
}

Vec2 clampMapPosition(Vec2 position, Size mapSize, Size screenSize)
{
	// A map 1000 wide on a screen of 800 can have x from -200 to 0.
	return {std::max(screenSize.width - mapSize.width, std::min(0.0f, position.x)),
			std::max(screenSize.height - mapSize.height, std::min(0.0f, position.y))};
}

float minimumMapScale(Size mapSize, Size screenSize)
{
	return std::max(screenSize.width / mapSize.width, screenSize.height / mapSize.height);
}

float scaleByPinch(float scale, float fingerDistanceChange, Size mapSize, Size screenSize)
{
	constexpr float MAX_SCALE = 2;
	const float minScale = minimumMapScale(mapSize, screenSize);
	const float newScale = scale + fingerDistanceChange / screenSize.height;
	return std::min(MAX_SCALE, std::max(minScale, newScale));
}
