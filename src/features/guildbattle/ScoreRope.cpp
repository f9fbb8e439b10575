#include "features/guildbattle/ScoreRope.h"
#include "engine/Gauge.h"
#include "engine/Runtime.h"

namespace {
constexpr Size FRAME_MARGINS{36, 8}; // how much larger the frame is than the bar
constexpr float SPARK_HEIGHT = 2; // relative to the bar
}

ScoreRope::ScoreRope(Size size, bool attackersOnLeft) : width(size.width)
{
	constexpr const char *ATTACKERS = "war_pull_attack.png", *DEFENDERS = "war_pull_defend.png";
	the<Frames>().addSheet("ui/guildwar");
	addNew<Panel>("war_rope.png", Size{size.width + FRAME_MARGINS.width, size.height + FRAME_MARGINS.height});

	// The part of the camp on the right fills the whole bar. The other part covers it from the left.
	addNew<Sprite>(attackersOnLeft ? DEFENDERS : ATTACKERS).stretchTo(size);
	leftPart = &addNew<Gauge>(attackersOnLeft ? ATTACKERS : DEFENDERS);
	leftPart->stretchTo(size);

	spark = &addNew<Sprite>("war_spark.png");
	spark->setScale(SPARK_HEIGHT * size.height / spark->size().height);
	showScores(0, 0);
}

void ScoreRope::showScores(int leftScore, int rightScore)
{
	const int totalScore = leftScore + rightScore;
	const float leftShare = totalScore > 0 ? float(leftScore) / totalScore : 0.5f;
	leftPart->setPercent(100 * leftShare);
	spark->setX(width * (leftShare - 0.5f));
}
