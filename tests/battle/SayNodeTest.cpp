#include "battle/FigureTest.h"
#include "engine/Label.h"

namespace {
class SayNodeTest : public FigureTest {
protected:
	// The text in the speech bubble, or "" while the bubble is hidden.
	std::string speechText()
	{
		for(Node *child : hero.sayNode().mNode.children())
			if(const auto *words = dynamic_cast<Label *>(child))
				return hero.sayNode().mNode.visible() ? words->text() : "";
		return "no words";
	}

	Graph &hero = stage().addNew<Graph>(1);
};
}

TEST_F(SayNodeTest, LongerSpeechIsShownLonger)
{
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
	for(int round = 0; round < 3; round++) {
		EXPECT_EQ(speechText(), "甲");
		EXPECT_EQ(hero.sayNode().mNode.opacity(), 255);
		tick(1.5);
		EXPECT_EQ(speechText(), "甲");
		EXPECT_LT(hero.sayNode().mNode.opacity(), 200);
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
	const auto words = hero.sayNode().mNode.children().back();
	tick(0.1);
	EXPECT_GT(words->position().x, 0);
	hero.setPosition(stage().size().width - 50, 100);
	tick(0.1);
	EXPECT_LT(words->position().x, 0);
	hero.setPosition(50, 100);
	tick(0.1);
	EXPECT_GT(words->position().x, 0);
}

TEST_F(SayNodeTest, SpeechBubbleStaysWhereAStoryPlacedIt)
{
	hero.sayNode().mNode.setPosition(-70, 90);
	hero.say("甲");
	tick(0.1);
	const Vec2 position = hero.sayNode().mNode.position();
	EXPECT_EQ(position.x, -70);
	EXPECT_EQ(position.y, 90);
}
