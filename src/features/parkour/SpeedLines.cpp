/*
 * Scatters a fixed set of line sprites over the screen and reuses them: moveLines() shifts them
 * left and puts those that have left back in on the right.
 */
#include "features/parkour/SpeedLines.h"
#include "core/Random.h"
#include "engine/Runtime.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"

namespace {
constexpr float MIN_Y = 10, MAX_Y = 540;
}

SpeedLines::SpeedLines()
{
	constexpr int LINES = 22;
	const float screenWidth = the<Theatre>().visibleSize().width;
	auto &random = the<ShowRandom>();
	for(int i = 0; i < LINES; i++) {
		auto &line = addNew<Sprite>("runner_line.png");
		// A nearness of 0.5 gives a scale of 0.7 by 0.5, an opacity of 95 and 1.5 times the
		// ground's speed.
		const float nearness = random.between(0.4f, 1); // nearer lines are longer, brighter and faster
		line.setPosition(random.between(0, screenWidth), random.between(MIN_Y, MAX_Y));
		line.setScale(nearness * 1.4f, nearness);
		line.setOpacity(190 * nearness);
		lines.push_back({&line, 1 + nearness});
	}
	// Hidden until the first moveLines().
	setVisible(false);
}

void SpeedLines::moveLines(double dt, double groundSpeed)
{
	constexpr float MAX_LENGTH = 160;
	setVisible(true);
	const float screenWidth = the<Theatre>().visibleSize().width;
	auto &random = the<ShowRandom>();
	for(auto &[line, speedFactor] : lines) {
		line->setX(line->position().x - dt * groundSpeed * speedFactor);
		const bool hasLeftScreen = line->position().x < -MAX_LENGTH;
		if(hasLeftScreen)
			line->setPosition(screenWidth + random.between(MAX_LENGTH, 2 * MAX_LENGTH), random.between(MIN_Y, MAX_Y));
	}
}
