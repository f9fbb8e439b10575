#include "features/parkour/SpeedLines.h"
#include "core/Random.h"
#include "engine/Runtime.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"

namespace {
constexpr int LINES = 22;
constexpr float LONG = 160, LOWEST = 10, HIGHEST = 540;
}

SpeedLines::SpeedLines()
{
	const float width = the<Theatre>().visibleSize().width;
	auto &chance = the<ShowRandom>();
	for(int i = 0; i < LINES; i++) {
		auto &line = addNew<Sprite>("runner_line.png");
		const float near = chance.between(0.4f, 1); // nearer lines are longer, brighter and faster
		line.setPosition(chance.between(0, width), chance.between(LOWEST, HIGHEST));
		line.setScale(near * 1.4f, near);
		line.setOpacity(190 * near);
		lines.push_back({&line, 1 + near});
	}
	setVisible(false);
}

void SpeedLines::moveLines(double dt, double groundSpeed)
{
	setVisible(true);
	const float width = the<Theatre>().visibleSize().width;
	auto &chance = the<ShowRandom>();
	for(auto &[line, faster] : lines) {
		line->setX(line->position().x - dt * groundSpeed * faster);
		if(line->position().x < -LONG)
			line->setPosition(width + chance.between(LONG, 2 * LONG), chance.between(LOWEST, HIGHEST));
	}
}
