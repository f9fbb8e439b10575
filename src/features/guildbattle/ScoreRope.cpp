#include "features/guildbattle/ScoreRope.h"
#include "engine/Gauge.h"
#include "engine/Runtime.h"

namespace {
constexpr Size ENDS{36, 8}; // how much larger the frame is than the light
constexpr float SPARK = 2; // height, relative to the light
}

ScoreRope::ScoreRope(Size size, bool attackersLeft) : width(size.width)
{
	the<Frames>().addSheet("ui/guildwar");
	constexpr const char *LIGHTS[] = {"war_pull_defend.png", "war_pull_attack.png"};
	addNew<Panel>("war_rope.png", Size{size.width + ENDS.width, size.height + ENDS.height});
	addNew<Sprite>(LIGHTS[!attackersLeft]).stretchTo(size);
	pulled = &addNew<Gauge>(LIGHTS[attackersLeft]);
	pulled->stretchTo(size);
	spark = &addNew<Sprite>("war_spark.png");
	spark->setScale(SPARK * size.height / spark->size().height);
	show(0, 0);
}

void ScoreRope::show(int left, int right)
{
	const float share = left + right > 0 ? float(left) / (left + right) : 0.5f;
	pulled->setPercent(100 * share);
	spark->setX(width * (share - 0.5f));
}
