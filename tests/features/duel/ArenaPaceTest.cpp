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
		constexpr int LIVES = 3, SKILLS = 4, BEST = 10;
		DATA_BATTLE_ATTR attr;
		fillAttributeRecord(attr, heroAttributesAtLevel(level));
		attr.hp = attr.hpLim = attr.hp * LIVES;
		Rival rival;
		rival.player_id = ObjId(500 + camp);
		rival.career = career;
		rival.gender = 1;
		rival.lv = level;
		rival.x = camp == 1 ? 300 : 860;
		rival.y = 100;
		rival.battle_attr = attr;
		for(int i = 1; i <= SKILLS; i++)
			rival.skills.push_back({30000 + 100 * career + i, uint8_t(std::min(BEST, level / 3)), 1, uint8_t(i)});
		Role &role = *addCopyToScene(rival);
		role.side.camp = camp;
		role.superBodyOverride = true;
		role.AIStart();
		return role;
	}
	double measureFightSeconds(int career, int otherCareer, int level)
	{
		Role &first = addFighter(1, career, level), &second = addFighter(2, otherCareer, level);
		double seconds = 0;
		for(; first.attr.hp > 0 && second.attr.hp > 0 && seconds < 300; seconds += 0.1)
			tick(0.1);
		for(Role *it : {&first, &second})
			if(it->scene())
				the<Scene>().objLeaveScene(*it);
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
		for(int one = Career::eSpear; one <= Career::eFefan; one++)
			for(int other = one; other <= Career::eFefan; other++)
				for(int round = 0; round < ROUNDS; round++) {
					const double seconds = measureFightSeconds(one, other, level);
					EXPECT_TRUE(seconds > 20 && seconds < 90)
						<< "career " << one << " against " << other << " at level " << level << ": " << seconds;
				}
}
