/*
 * Runs short fights with special fighters to check the points where a subclass or the scene
 * changes what Obj does: notifications about moves, sounds, idle animations and the right to
 * change health. The overrides record what they are told in strings or vectors, so the tests check
 * the order and number of calls as well as the final state.
 */
#include "battle/BattleAuthority.h"
#include "battle/FightTest.h"
#include "battle/fighter/Acts.h"
#include "battle/show/BattleShow.h"
#include "engine/Audio.h"
#include "scene/actors/MainRole.h"

using enum SkillEffectType::Value;
using enum ObjState::Value;

// How subclasses of Obj change the common behaviour of fighters.
class KindTest : public FightTest {
protected:
	class Trap : public Obj {
	public:
		using Obj::Obj;
		std::string events;

	private:
		void onSkillMoveLaunched() override { events += "launched "; }
		void hitEnemy() override { events += "hit "; }
		void onActCompleted(const Act &act) override
		{
			// Other acts, such as standing, are reported here too and must not be recorded.
			if(act.state == eSKILL)
				events += "completed ";
		}
	};
};

// This includes a bullet that hits long after its move has ended.
TEST_F(KindTest, SubclassIsNotifiedWhenAMoveStartsHitsOrEnds)
{
	auto &trap = addToScene(std::make_shared<Trap>(BODY, ObjType::eAssistNPC), {100, 0});
	addFighter(ObjType::eMonster, {200, 0});
	// The first attack hits during the move. The bullet flies at speed 100 towards a monster 100
	// units away, which takes longer than the 0.5 s of the move, so its hit follows "completed".
	trap.launchSkillMove(makeSkillMove({{.actType = aWGAttack, .actValue2 = "1"},
										{.actType = aBeginBulletEffect, .actValue1 = "800"},
										{.actType = aSetBulletSize, .actValue1 = "40", .actValue2 = "20"},
										{.actType = aSetBulletHSpeed, .actValue1 = "100"},
										{.actType = aWGAttack, .actValue2 = "1"},
										{.actType = aLaunchBullet, .actValue1 = "1", .actValue2 = "1"}}));
	run(3);
	EXPECT_EQ(trap.events, "launched hit completed hit ");
}

// The hurt sound is chosen after the damage, so that it can depend on the remaining health.
TEST_F(KindTest, FighterPlaysItsHurtSoundWhenHit)
{
	struct SoundingFighter : Obj {
		using Obj::Obj;
		int hurtSoundNumber() const override { return attr.hp > 0 ? 7 : 8; }
	};
	BattleShow show(stage(), stage());
	scene.show = &show;
	std::vector<std::string> sounds;
	the<Audio>().onPlay = [&](const std::string &file) { sounds.push_back(file); };

	auto &hero = addFighter(ObjType::eRole, {100, 0});
	// A blow costs 540 to 660 health. The first leaves 240 to 360 and gives sound 7, the second
	// brings the health down to 0 and gives sound 8.
	addToScene(std::make_shared<SoundingFighter>(BODY, ObjType::eMonster), {200, 0}).attr.hp = 900;
	const auto &blow =
		makeSkillMove({{.actType = aSetHitSound, .actValue1 = "3"}, {.actType = aWGAttack, .actValue2 = "1"}});

	for(int i = 0; i < 2; i++) {
		hero.launchSkillMove(blow);
		run(1);
	}

	const std::string hit = "sound/skill/3.wav";
	EXPECT_EQ(sounds, (std::vector<std::string>{"sound/monster/7.wav", hit, "sound/monster/8.wav", hit}));
}

TEST_F(KindTest, FighterUsesItsConfiguredIdleAnimation)
{
	addFigureResource(2, {{"stand", 0}, {"run", 0}, {"fightIdle", 0}});
	// addToScene preloads only BODY, so figure 2 has to be added here to be available at once.
	the<ArmCache>().addResourceId(2);
	auto &hero = addToScene(std::make_shared<MainRole>(2), {500, 0});
	EXPECT_EQ(scene.hero(), &hero);
	hero.ownIdleMovement = "fightIdle";
	hero.setFixOrient(ObjOrientation::eRight);
	scene.areas.current = Rect{0, 0, 600, 100};
	std::vector<Ended> ends;
	const auto onEnd = [&](Ended end) { ends.push_back(end); };

	hero.walkTo({100, 0}, onEnd);
	// The fixed direction wins over the walk to the left.
	EXPECT_FALSE(hero.isFaceLeft());
	run(1);
	EXPECT_EQ(hero.position(), (Vec2{100, 0}));
	EXPECT_EQ(hero.currentAnimation(), "fightIdle");
	EXPECT_FALSE(hero.wasStoppedByEdge);

	hero.walkTo({100, 0}, onEnd); // the hero is already there
	// The second walk ends within walkTo, as no time has passed since.
	EXPECT_EQ(ends, (std::vector{Ended::done, Ended::done}));

	// From x = 100 the left edge of the area is reached after 0.25 s.
	hero.startWalk({.velocity = {-400, 0}});
	run(1);
	EXPECT_TRUE(hero.wasStoppedByEdge);

	hero.ownIdleMovement = "cheer"; // an animation that the figure lacks
	hero.stand();
	EXPECT_EQ(hero.currentAnimation(), "stand");

	scene.onGuard = true;
	// On guard the hero plays "fightIdle" although his own idle movement is still the missing
	// "cheer".
	hero.interruptAndStand();
	EXPECT_EQ(hero.currentAnimation(), "fightIdle");
}

TEST_F(KindTest, OnlyTheHostOfAFightCalculatesHealth)
{
	struct RecordingAuthority : BattleAuthority {
		bool isBattleDecidedHere() const override { return isHost; }
		void onLifeChanged(const Obj &obj) override { reportedHealth.push_back(obj.attr.hp); }
		bool isHost = true;
		std::vector<double> reportedHealth;
	};
	const auto authority = std::make_shared<RecordingAuthority>();
	scene.authority = authority;
	auto &fighter = addFighter(ObjType::eRole, {100, 0}, plainAttributes(1000));

	fighter.changeHp(-300);
	fighter.changeHp(500); // limited to full health
	fighter.setHp(600); // used for messages of the server, so the change isn't reported back
	authority->isHost = false;
	fighter.changeHp(-100);
	EXPECT_EQ(fighter.attr.hp, 600);
	// 1000 - 300 gives 700, and adding 500 is cut to 1000. Neither setHp nor the change refused to
	// a fighter who isn't on the host adds an entry.
	EXPECT_EQ(authority->reportedHealth, (std::vector<double>{700, 1000}));
}
