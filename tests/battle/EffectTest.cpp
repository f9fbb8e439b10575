/*
 * Checks how long the effects of a fight stay on the stage and what becomes of them afterwards.
 * The fixture registers a figure whose movements have known lengths, so the tests can look shortly
 * before and shortly after the expected end. Effects load while the engine ticks, which is why
 * several tests wait for isResLoaded() or show that an early call is ignored. The last test works
 * without waiting for figures and drives the queue of EffectMgr with the game clock alone.
 */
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
		// The numbers are the lengths in seconds: effect1 and dodge take 1 s, effect2 takes 2 s.
		addFigureResource(1, {{"effect1", 1}, {"effect2", 2}, {"dodge", 1}});
		addResourceRow(9); // without a file every movement takes 0.3 s
	}

	int ended = 0;
	std::function<void()> end = [this] { ended++; };
};
}

TEST_F(EffectTest, EffectsAreRemovedHiddenOrKeptAfterTheirAnimation)
{
	enum State { removed, hidden, visible };
	// One effect with its expected end. The shared pointer keeps it alive after its removal, so
	// its state can still be read.
	struct Case {
		const char *name;
		std::shared_ptr<Graph> effect;
		double movementSeconds;
		double removalSeconds; // from the end of the movement until the effect is removed
		State stateAfterwards;
		int callbackCalls;
	};
	// Resource 99 has no row at all and behaves like 9, which has a row but no file. An unknown
	// skill movement falls back to effect1 and therefore takes 1 s. An effect that stays still
	// reports the end of its animation.
	const Case cases[] = {
		{"scene", SceneEffect::create(1, {.onEnded = end}), 1, 0.1, removed, 1},
		{"scene, no file", SceneEffect::create(9, {.onEnded = end}), 0.3, 0.1, removed, 1},
		{"scene, no resource", SceneEffect::create(99, {.onEnded = end}), 0.3, 0.1, removed, 1},
		{"chosen", SceneEffect::create(1, {.onEnded = end, .movement = "effect2"}), 2, 0.1, removed, 1},
		{"chosen, stays", SceneEffect::create(1, {.removes = false, .onEnded = end}), 1, 0.1, visible, 1},
		{"skill", SkillEffect::create(1, {.movement = 2}), 2, 0, hidden, 0},
		{"skill, unknown number", SkillEffect::create(1, {.movement = 3}), 1, 0, hidden, 0},
		{"skill, goes", SkillEffect::create(1, {.removes = true}), 1, 0.1, removed, 0},
		{"skill, stays", SkillEffect::create(1, {.hidesAfterwards = false}), 1, 0, visible, 0},
		{"word", BattleWordEffect::create(1), 1, 0.6, removed, 0},
		{"guide", AtkGuide::create(1, 7), 1, 0, visible, 0},
	};

	const auto stateOf = [](const Graph &effect) {
		// Must come first, because a removed effect may still be marked as visible.
		if(!effect.parent())
			return removed;
		return effect.visible() ? visible : hidden;
	};
	for(const Case &expected : cases) {
		ended = 0;
		Graph &effect = *expected.effect;
		stage().add(expected.effect);
		// Waits at most 2 s for the figure, in single frames, so that hardly any of the animation
		// is over when the measuring begins.
		for(int i = 0; i < 120 && !effect.isResLoaded(); i++)
			tick(1.0 / 60);
		// A word effect stays hidden after loading until a word is played, which nobody does here.
		effect.setVisible(true);

		// Looks 0.05 s before the expected end and then 0.15 s after it. The word effect, for
		// example, must be visible at 1.55 s and gone at 1.75 s.
		tick(expected.movementSeconds + expected.removalSeconds - 0.05);
		EXPECT_EQ(stateOf(effect), visible) << expected.name;
		EXPECT_EQ(ended, 0) << expected.name;

		tick(0.2);
		EXPECT_EQ(stateOf(effect), expected.stateAfterwards) << expected.name;
		EXPECT_EQ(ended, expected.callbackCalls) << expected.name;
		if(effect.parent())
			effect.remove();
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
	// Enough for the 1 s of effect1 and the 0.1 s until the removal.
	tick(1.2);
	EXPECT_EQ(effect->parent(), nullptr);
	EXPECT_EQ(ended, 1);
}

TEST_F(EffectTest, ASkillsEffectCanBeReplayed)
{
	const auto effect = SkillEffect::create(1, {.movement = 2});
	stage().add(effect);
	effect->replay(1); // ignored before it has loaded
	// Covers loading and the 2 s of effect2. The effect is then hidden but still on the stage, as
	// a replay needs it.
	tick(2.5);
	ASSERT_FALSE(effect->visible());

	const struct {
		int number;
		const char *movement;
	} cases[] = {{2, "effect2"}, {1, "effect1"}, {5, "effect1"}};
	// Each replay after the first breaks off one that has run for only 0.5 s. Number 5 doesn't
	// exist and falls back to effect1.
	for(auto &expected : cases) {
		effect->replay(expected.number);
		tick(0.5);
		EXPECT_TRUE(effect->visible());
		EXPECT_EQ(currentMovement(*effect), expected.movement) << expected.number;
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
	// The arrow shows for 2 s and hides for 1 s. The ticks of a round add up to 3 s as well, so
	// each round begins 1.9 s into the animation.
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
	const auto effect = BattleWordEffect::create(1);
	stage().add(effect);
	tick(0.2);
	EXPECT_FALSE(effect->visible());
	// The figure has a movement for a dodge but none for a critical hit. With nothing to play the
	// effect goes at once, since no end of an animation would ever remove it.
	effect->playCrit();
	EXPECT_EQ(effect->parent(), nullptr);

	const auto guide = AtkGuide::create(1, 7, "dodge", "先打弓手");
	const auto *title = dynamic_cast<Label *>(guide->getArmature()->attachedNode("wenzi"));
	ASSERT_TRUE(title);
	EXPECT_EQ(title->text(), "先打弓手");
	EXPECT_EQ(currentMovement(*guide), "dodge");
}

TEST_F(EffectTest, ManyEffectsAtOnceAreSpreadOverSeveralFrames)
{
	auto &effects = the<EffectMgr>();
	auto &clock = the<GameClock>();
	std::vector<int> createdWords;
	const auto requestWords = [&](int count) {
		createdWords.clear();
		for(int i = 0; i < count; i++) {
			const Vec2 position{100, float(i)};
			// The callback runs later, in effects.update(), when the loop is over, so i and
			// position are captured by value. As i is also the depth and the y, the callback can
			// check that it got its own request.
			const auto onCreated = [&createdWords, i, position](BattleWordEffect &word) {
				EXPECT_EQ(word.position(), position);
				EXPECT_EQ(word.depth(), i);
				createdWords.push_back(i);
				word.playDodge();
			};
			effects.request<BattleWordEffect>(position, i, onCreated, 1);
		}
	};
	// Returns the number of words created since the last requestWords(), not just those of this
	// update.
	const auto countAfter = [&](double seconds) {
		clock.tick(seconds);
		effects.update(stage());
		return createdWords.size();
	};

	// An update creates two effects at most, in the order of the requests: 2, 4, then 5.
	requestWords(5);
	EXPECT_EQ(countAfter(0.02), 2u);
	clock.appTimerPause(); // effects don't age during a pause
	EXPECT_EQ(countAfter(5), 4u);
	clock.appTimerResume();
	EXPECT_EQ(countAfter(0.02), 5u);
	EXPECT_EQ(createdWords, (std::vector{0, 1, 2, 3, 4}));

	requestWords(5);
	// Requests that are 0.07 s old are still served, but at 0.09 s the remaining three are
	// dropped.
	EXPECT_EQ(countAfter(0.07), 2u);
	EXPECT_EQ(countAfter(0.02), 2u); // the other effects are too old by now and dropped
	EXPECT_EQ(countAfter(0), 2u);
}
