#include "battle/FigureTest.h"
#include "battle/show/AtkGuide.h"
#include "battle/show/BattleWordEffect.h"
#include "battle/show/EffectMgr.h"
#include "battle/show/GogoEffect.h"
#include "battle/show/SceneEffect.h"
#include "battle/show/SkillEffect.h"
#include "engine/Label.h"

namespace {
class EffectTest : public FigureTest {
protected:
	EffectTest()
	{
		addFigureResource(1, {{"effect1", 1}, {"effect2", 2}, {"dodge", 1}});
		addResourceRow(9); // without a file every movement takes 0.3 s
	}

	int ended = 0;
	std::function<void()> end = [this] { ended++; };
};
}

TEST_F(EffectTest, EffectsAreRemovedHiddenOrKeptAfterTheirAnimation)
{
	enum After { gone, hidden, shown };
	struct Case {
		const char *name;
		std::shared_ptr<Graph> effect;
		double length; // seconds that the movement takes
		double rest; // seconds from the end of the movement until the effect is removed
		After after;
		int calls;
	};
	const Case cases[] = {
		{"scene", SceneEffect::create(1, {.onEnded = end}), 1, 0.1, gone, 1},
		{"scene, no file", SceneEffect::create(9, {.onEnded = end}), 0.3, 0.1, gone, 1},
		{"scene, no resource", SceneEffect::create(99, {.onEnded = end}), 0.3, 0.1, gone, 1},
		{"chosen", SceneEffect::create(1, {.onEnded = end, .movement = "effect2"}), 2, 0.1, gone, 1},
		{"chosen, stays", SceneEffect::create(1, {.removes = false, .onEnded = end}), 1, 0.1, shown, 1},
		{"skill", SkillEffect::create(1, {.movement = 2}), 2, 0, hidden, 0},
		{"skill, unknown number", SkillEffect::create(1, {.movement = 3}), 1, 0, hidden, 0},
		{"skill, goes", SkillEffect::create(1, {.removes = true}), 1, 0.1, gone, 0},
		{"skill, stays", SkillEffect::create(1, {.hidesAfterwards = false}), 1, 0, shown, 0},
		{"word", BattleWordEffect::create(1), 1, 0.6, gone, 0},
		{"guide", AtkGuide::create(1, 7), 1, 0, shown, 0},
	};
	for(auto &it : cases) {
		ended = 0;
		stage().add(it.effect);
		for(int i = 0; i < 120 && !it.effect->isResLoaded(); i++)
			tick(1.0 / 60);
		it.effect->setVisible(true);
		tick(it.length + it.rest - 0.05);
		EXPECT_TRUE(it.effect->parent() && it.effect->visible()) << it.name;
		EXPECT_EQ(ended, 0) << it.name;
		tick(0.2);
		const After now = !it.effect->parent() ? gone : it.effect->visible() ? shown : hidden;
		EXPECT_EQ(now, it.after) << it.name;
		EXPECT_EQ(ended, it.calls) << it.name;
		if(it.effect->parent())
			it.effect->remove();
	}
}

TEST_F(EffectTest, WaitingEffectIsHiddenUntilItIsStarted)
{
	const auto effect = SceneEffect::create(1, {.onEnded = end, .startsHidden = true});
	stage().add(effect);
	effect->start(); // ignored before it has loaded
	tick(3);
	EXPECT_FALSE(effect->visible());
	effect->start();
	EXPECT_TRUE(effect->visible());
	EXPECT_EQ(currentMovement(*effect), "effect1");
	tick(1.2);
	EXPECT_EQ(effect->parent(), nullptr);
	EXPECT_EQ(ended, 1);
}

TEST_F(EffectTest, ASkillsEffectCanBeReplayed)
{
	const auto effect = SkillEffect::create(1, {.movement = 2});
	stage().add(effect);
	effect->replay(1); // ignored before it has loaded
	tick(2.5);
	ASSERT_FALSE(effect->visible());
	for(auto [number, movement] : {std::pair{2, "effect2"}, {1, "effect1"}, {5, "effect1"}}) {
		effect->replay(number);
		tick(0.5);
		EXPECT_TRUE(effect->visible());
		EXPECT_EQ(currentMovement(*effect), movement) << number;
	}
	tick(1);
	EXPECT_FALSE(effect->visible());
}

TEST_F(EffectTest, ArrowHidesForASecondAfterEachAnimation)
{
	addFigureResource(2, {{"run", 2}});
	const auto arrow = GogoEffect::create(2);
	stage().add(arrow);
	while(!arrow->isResLoaded())
		tick(1.0 / 60);
	tick(1.9);
	for(int round = 0; round < 3; round++) {
		EXPECT_TRUE(arrow->visible());
		tick(0.2);
		EXPECT_FALSE(arrow->visible());
		tick(0.8);
		EXPECT_FALSE(arrow->visible());
		tick(0.1);
		EXPECT_TRUE(arrow->visible());
		tick(1.9);
	}
}

TEST_F(EffectTest, WordEffectWithoutAnAnimationIsRemoved)
{
	const auto loaded = BattleWordEffect::create(1);
	stage().add(loaded);
	tick(0.2);
	EXPECT_FALSE(loaded->visible());
	loaded->playCrit();
	EXPECT_EQ(loaded->parent(), nullptr);

	const auto guide = AtkGuide::create(1, 7, "dodge", "先打弓手");
	const auto *title = dynamic_cast<Label *>(guide->getArmature()->attachedNode("wenzi"));
	ASSERT_TRUE(title);
	EXPECT_EQ(title->text(), "先打弓手");
	EXPECT_EQ(currentMovement(*guide), "dodge");
}

TEST_F(EffectTest, ManyEffectsAtOnceAreSpreadOverSeveralFrames)
{
	auto &spawner = the<EffectMgr>();
	auto &clock = the<GameClock>();
	std::vector<int> made;
	const auto burst = [&](int count) {
		made.clear();
		for(int i = 0; i < count; i++)
			spawner.request<BattleWordEffect>(
				{100, float(i)}, i,
				[&made, i](BattleWordEffect &word) {
					EXPECT_EQ(word.position(), (Vec2{100, float(i)}));
					EXPECT_EQ(word.depth(), i);
					made.push_back(i);
					word.playDodge();
				},
				1);
	};
	const auto madeAfter = [&](double seconds) {
		clock.tick(seconds);
		spawner.update(stage());
		return made.size();
	};
	burst(5);
	EXPECT_EQ(madeAfter(0.02), 2u);
	clock.appTimerPause(); // effects don't age during a pause
	EXPECT_EQ(madeAfter(5), 4u);
	clock.appTimerResume();
	EXPECT_EQ(madeAfter(0.02), 5u);
	EXPECT_EQ(made, (std::vector{0, 1, 2, 3, 4}));

	burst(5);
	EXPECT_EQ(madeAfter(0.07), 2u);
	EXPECT_EQ(madeAfter(0.02), 2u); // the other effects are too old by now and dropped
	EXPECT_EQ(madeAfter(0), 2u);
}
