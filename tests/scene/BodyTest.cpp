#include "battle/skill/SkillMove.h"
#include "config/tables/MonsterCfg.h"
#include "scene/BrawlHeroTest.h"

namespace {
constexpr int BOSS = 42000101;
}

TEST_F(BrawlHeroTest, ForAWhileHeIsAMonster)
{
	MainRole &himself = hero();
	const ObjId id = himself.getInstID();
	const Vec2 at = himself.position();
	himself.changeBody(1, 2); // there is no such monster
	tick(0.1);
	EXPECT_EQ(&hero(), &himself);
	pad("buttonB");
	ASSERT_EQ(himself.getState(), ObjState::eSKILL);
	himself.changeBody(BOSS, 2);
	tick(0.1);
	ASSERT_NE(&hero(), &himself);
	EXPECT_TRUE(hero().isBodyChanged());
	EXPECT_EQ(hero().getInstID(), id);
	EXPECT_EQ(hero().position(), at);
	EXPECT_EQ(hero().followers, himself.followers);
	const MonsterRow &row = *the<MonsterCfg>().get(BOSS);
	EXPECT_EQ(hero().attr.hp, row.hpLim);
	EXPECT_EQ(hero().getNormalAttackId(), row.skillUnsort[0].id);
	hero().changeBody(42000001, 9); // not from there
	pad("buttonB");					// he strikes as it does
	ASSERT_TRUE(hero().skillMove);
	EXPECT_EQ(hero().skillMove->row.skill_id, row.skillUnsort[0].id);
	tick(3);
	EXPECT_EQ(&hero(), &himself);
	EXPECT_EQ(himself.getState(), ObjState::eIDLE); // not still in that blow
	himself.unchangeBody(); // it is his own
	tick(0.1);
	EXPECT_EQ(&hero(), &himself);
}
