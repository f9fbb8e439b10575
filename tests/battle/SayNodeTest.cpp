/*
 * Lets a figure speak and follows the text, opacity and position of its speech bubble over time.
 * The helpers read the bubble straight from the node tree, so they depend on the order of its
 * children.
 */
#include "battle/FigureTest.h"
#include "engine/Label.h"

namespace {
class SayNodeTest : public FigureTest {
protected:
	const Node &bubble() { return *hero.sayNode().children().front(); }
	const Label &words() { return dynamic_cast<const Label &>(*bubble().children().back()); }
	// Asks isSpeaking first, so that the children are only read while a bubble is shown.
	std::string speechText() { return hero.sayNode().isSpeaking() ? words().text() : ""; }

	Graph &hero = stage().addNew<Graph>(1);
};
}

TEST_F(SayNodeTest, LongerSpeechIsShownLonger)
{
	// The "#" separates two pages of 0.7 s each, so the page changes between 0.65 and 0.75 s.
	EXPECT_NEAR(hero.say("甲#乙"), 1.4, 1e-6);
	EXPECT_EQ(speechText(), "甲");
	tick(0.65);
	EXPECT_EQ(speechText(), "甲");
	tick(0.1);
	EXPECT_EQ(speechText(), "乙");
	tick(0.6);
	EXPECT_EQ(speechText(), "乙");
	tick(0.1);
	EXPECT_EQ(speechText(), "");

	struct Case {
		std::string text;
		Speech speech;
		double seconds;
	};
	// A page takes 0.5 s plus 0.2 s per character, not per byte: 0.5 + 4 * 0.2 = 1.3. Empty pages
	// take no time. In the last case three pages of 3 s and a single fade of 2 s make 11, without
	// the pause.
	for(const Case &expected : {Case{"四个汉字", {}, 1.3},
								{"##a##", {}, 0.7},
								{"#", {}, 0},
								{"", {.fadeTime = 2}, 0},
								{"a#b#c", {.showTime = 3, .fadeTime = 2, .repeatPause = 10}, 11}})
		EXPECT_NEAR(hero.say(expected.text, expected.speech), expected.seconds, 1e-6) << expected.text;
}

TEST_F(SayNodeTest, RepeatedSpeechEndsWhenAnotherTextIsShown)
{
	hero.say("甲", {.showTime = 1, .fadeTime = 1, .repeatPause = 2});
	// A cycle lasts 1 + 1 + 2 = 4 s and a round 4.1 s, so the checks drift by only 0.1 s per round
	// and stay within their phases.
	for(int round = 0; round < 3; round++) {
		EXPECT_EQ(speechText(), "甲");
		EXPECT_EQ(bubble().opacity(), 255);
		tick(1.5);
		EXPECT_EQ(speechText(), "甲");
		EXPECT_LT(bubble().opacity(), 200);
		tick(0.7);
		EXPECT_EQ(speechText(), "");
		tick(1.9);
	}
	hero.sayNode().showContent("乙");
	tick(10);
	EXPECT_EQ(speechText(), "乙");
	hero.sayNode().hide();
	tick(10);
	EXPECT_EQ(speechText(), "");
}

TEST_F(SayNodeTest, SpeechBubbleChangesSidesAtTheEdgeOfTheStage)
{
	hero.sayNode().showContent("甲");
	tick(0.1);
	EXPECT_GT(words().position().x, 0);
	hero.setPosition(stage().size().width - 50, 100);
	tick(0.1);
	EXPECT_LT(words().position().x, 0);
	hero.setPosition(50, 100);
	tick(0.1);
	EXPECT_GT(words().position().x, 0);
}

TEST_F(SayNodeTest, SpeechBubbleStaysWhereAStoryPlacedIt)
{
	hero.say("甲");
	const float usualX = bubble().position().x;
	// The second place mirrors the usual one, so it must not be mistaken for a mere change of
	// sides.
	for(const Vec2 position : {Vec2{-70, 90}, {-usualX, 90}}) {
		hero.sayNode().moveBubble(position);
		hero.say("甲");
		tick(0.1);
		EXPECT_EQ(bubble().position(), position);
	}
}
