/*
 * Stages fights between two computer-controlled heroes and checks how long they last. A fighter is
 * built as a Rival record, copied into the scene and handed to the AI; the test then advances time
 * in small ticks until one is dead and compares the elapsed seconds with the allowed range.
 */
#include "features/duel/Rival.h"
#include "gameserver/HeroGrowth.h"
#include "scene/BrawlHeroTest.h"
#include "scene/brains/RoleBrain.h"

namespace {
// Lets the AI fight for two heroes, as in the arena.
class ArenaPaceTest : public BrawlHeroTest {
protected:
	Role &addFighter(int camp, int career, int level)
	{
		constexpr int LIVES = 3;
		constexpr int SKILL_COUNT = 4;
		constexpr int MAX_SKILL_LEVEL = 10;
		DATA_BATTLE_ATTR attr;
		fillAttributeRecord(attr, heroAttributesAtLevel(level));
		// Both life and its limit are tripled, so the fighter starts with full life.
		attr.hp = attr.hpLim = attr.hp * LIVES;
		Rival rival;
		rival.player_id = ObjId(500 + camp);
		rival.career = career;
		rival.gender = 1;
		rival.lv = level;
		rival.x = camp == 1 ? 300 : 860;
		rival.y = 100;
		rival.battle_attr = attr;
		// Skill levels are a third of the hero's level, capped at 10: level 12 gives 4, levels 30
		// and 45 give 10.
		for(int i = 1; i <= SKILL_COUNT; i++)
			rival.skills.push_back(
				{30000 + 100 * career + i, uint8_t(std::min(MAX_SKILL_LEVEL, level / 3)), 1, uint8_t(i)});
		Role &role = *addCopyToScene(rival);
		role.side.camp = camp;
		role.superBodyOverride = true;
		role.AIStart();
		return role;
	}
	double measureFightSeconds(int career, int otherCareer, int level)
	{
		Role &first = addFighter(1, career, level);
		Role &second = addFighter(2, otherCareer, level);
		double seconds = 0;
		// A fight without a winner stops near 300 seconds, which then fails the 90 second limit
		// instead of hanging.
		while(first.attr.hp > 0 && second.attr.hp > 0 && seconds < 300) {
			tick(0.1);
			seconds += 0.1;
		}
		// The fighters must be gone before the next pairing; a dead one may already have left the
		// scene.
		for(Role *fighter : {&first, &second})
			if(fighter->scene())
				the<Scene>().objLeaveScene(*fighter);
		tick(0.2);
		return seconds;
	}
};
}

TEST_F(ArenaPaceTest, FightsOfEqualHeroesLast20To90Seconds)
{
	constexpr int ROUNDS = 3;
	the<Scene>().objLeaveScene(hero());
	for(int level : {12, 30, 45})
		for(int career = Career::eSpear; career <= Career::eFefan; career++)
			for(int otherCareer = career; otherCareer <= Career::eFefan; otherCareer++)
				for(int round = 0; round < ROUNDS; round++) {
					const double seconds = measureFightSeconds(career, otherCareer, level);
					EXPECT_TRUE(seconds > 20 && seconds < 90) << "career " << career << " against " << otherCareer
															  << " at level " << level << ": " << seconds;
				}
}
