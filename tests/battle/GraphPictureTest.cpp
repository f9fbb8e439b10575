/*
 * Draws figures with their names, speech and effects offscreen and judges them by the pixels. Each
 * test adds nodes, lets time pass with tick so that figures can load and move, and then calls
 * drawStage, which replaces drawnPixels; a picture needed for a later comparison has to be copied
 * first.
 */
#include "battle/show/AtkGuide.h"
#include "battle/show/BattleWordEffect.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/ResCfg.h"
#include "config/tables/TitleCfg.h"
#include "engine/OffscreenTest.h"
#include "engine/Shapes.h"

class GraphPictureTest : public OffscreenTest {
protected:
	GraphPictureTest() { the<ResCfg>().load(); }
};

TEST_F(GraphPictureTest, TextsOfAMirroredHeroAreNotMirrored)
{
	the<TitleCfg>().load();
	auto &hero = addNode<Graph>({480, 200}, 1);
	hero.loadAnimate();
	hero.setName("赵无痕");
	hero.updateTitle(1);
	hero.say("来者何人？");
	tick(0.5);
	hero.runAnimation("inactive"); // in this movement the hero leans to one side
	tick(0.1);
	hero.pauseAnimation();
	drawStage();
	const Pixels right = drawnPixels;
	hero.turnLeft();
	drawStage();
	savePicture("turned_hero");
	// The hero leans, so turning has to change the picture. This also shows that the comparisons
	// below can tell two directions apart.
	EXPECT_FALSE(right.rgba == drawnPixels.rgba);
	// With the body hidden only the texts remain, so equal pixels for both directions mean that
	// they are neither mirrored nor shifted.
	hero.setAnimationVisible(false);
	drawStage();
	const Pixels textsLeft = drawnPixels;
	hero.turnRight();
	drawStage();
	EXPECT_TRUE(textsLeft.rgba == drawnPixels.rgba);
	EXPECT_FALSE(right.rgba == drawnPixels.rgba);
}

TEST_F(GraphPictureTest, HeroesWithNamesSpeechAndEffects)
{
	addNode<Fill>({0, 0}, Size{960, 640}, Rgb{0xE8, 0xC8, 0x8A});
	const char *names[] = {"赵无痕", "柳如烟", "沈青锋", "苏小小", "诸葛明", "花解语"};
	std::vector<Graph *> heroes;
	for(int id = 1; id <= 6; id++) {
		auto ring = SceneEffect::create(54, {.removes = false});
		// Six columns of 160 units fill the width of 960, with the heroes at 80, 240 and so on up
		// to 880.
		ring->setPosition(160 * id - 80, 250);
		stage().add(ring);
		auto &hero = addNode<Graph>(Vec2{160.f * id - 80, 250}, id);
		hero.setName(names[id - 1], Rgb{0xFF, 0xE4, 0});
		hero.loadAnimate();
		if(id % 2 == 0)
			hero.turnLeft();
		heroes.push_back(&hero);
	}
	heroes[1]->say("来者何人？报上名来！");
	heroes[4]->say("兵者，诡道也。能而示之不能，用而示之不用。", {.showTime = 9});
	heroes[2]->runAnimation("hit6");
	auto below = AtkGuide::create(205, 1, {}, "连点攻击"), beside = AtkGuide::create(205, 3, "right", "捡起兵器");
	below->setPosition(0, heroes[3]->getResourceHeight());
	heroes[3]->sayNode().addExtraChild(below);
	beside->setPosition(-40, 80);
	heroes[2]->sayNode().addExtraChild(beside);
	tick(1.5);
	// Requested again, so that the picture taken 0.4 s later shows an early moment of the blow.
	heroes[2]->runAnimation("hit6");
	auto word = BattleWordEffect::create(102);
	addNode<Node>({240, 470}).add(word);
	word->playCrit();
	stage().add(SceneEffect::create(30100, {.removes = false, .movement = "effect4"}));
	stage().children().back()->setPosition(480, 250);
	tick(0.4);
	drawStage();
	savePicture("heroes");
	for(Graph *hero : heroes) // something is drawn at the position of each hero
		EXPECT_NE(colorAt(hero->position().x, 300), (Rgb{0xE8, 0xC8, 0x8A})) << hero->mResId;
}
