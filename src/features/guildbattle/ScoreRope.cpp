#include "features/guildbattle/ScoreRope.h"
#include "engine/Gauge.h"
#include "engine/Runtime.h"

namespace {
constexpr Size ENDS{36, 8}; // how much larger the frame is than the bar
constexpr float SPARK = 2; // height, relative to the bar
}

ScoreRope::ScoreRope(Size size, bool attackersOnLeft) : width(size.width)
{
	the<Frames>().addSheet("ui/guildwar");
	constexpr const char *LIGHTS[] = {"war_pull_defend.png", "war_pull_attack.png"};
	addNew<Panel>("war_rope.png", Size{size.width + ENDS.width, size.height + ENDS.height});
	addNew<Sprite>(LIGHTS[!attackersOnLeft]).stretchTo(size);
	leftPart = &addNew<Gauge>(LIGHTS[attackersOnLeft]);
	leftPart->stretchTo(size);
	spark = &addNew<Sprite>("war_spark.png");
	spark->setScale(SPARK * size.height / spark->size().height);
	showScores(0, 0);
}

void ScoreRope::showScores(int leftScore, int rightScore)
{
	const float share = leftScore + rightScore > 0 ? float(leftScore) / (leftScore + rightScore) : 0.5f;
	leftPart->setPercent(100 * share);
	spark->setX(width * (share - 0.5f));
}
