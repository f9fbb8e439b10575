/*
 * Checks how drop items reach the hero, from landing on the ground to being picked up, collected
 * or expiring. `addItem` puts an item beside the hero into the scene; the tests then let time pass
 * or move him onto it, and read health, weapon, coins and the number of items left. Health works
 * on touch, weapons and launchers need the attack button, and coins come in by themselves.
 */
#include "scene/actors/DropItem.h"
#include "battle/skill/SkillMove.h"
#include "features/dungeon/DungeonController.h"
#include "features/skill/SkillController.h"
#include "scene/BrawlHeroTest.h"
#include "scene/SceneEvents.h"

namespace {
constexpr int CLUB = 47000001, SPEAR_SKILL = 30102;
}

class DropItemTest : public BrawlHeroTest {
protected:
	// The local pointer ends here, so the reference is valid only while the scene or another owner
	// keeps the item.
	DropItem &addItem(const PickUp &reward, float distance = 0)
	{
		const auto item = DropItem::create(reward);
		item->setPosition(hero().position() + Vec2{distance, 0});
		the<Scene>().objJoinScene(item);
		return *item;
	}
	int countItems() const { return the<Scene>().findObjsByType(ObjType::eDropItem).size(); }
};

TEST_F(DropItemTest, HeroPicksUpAnItemByWalkingOntoIt)
{
	hero().attr.hp = 1000;
	auto &flask = addItem({{RewardType::eInBattleHpUp, 0}}, 300); // 0 restores all health
	tick(0.5);
	// The slide may go either way, so the flask lies about 412 or 188 units from the hero.
	EXPECT_NEAR(std::abs(flask.position().x - hero().position().x - 300), 112, 20); // the flask slid while it fell
	EXPECT_EQ(hero().attr.hp, 1000);
	hero().setPosition(flask.position());
	tick(0.1);
	EXPECT_EQ(hero().attr.hp, hero().attr.hpLim);
	tick(1);
	EXPECT_EQ(countItems(), 0);
}

TEST_F(DropItemTest, WeaponIsPickedUpWithTheAttackButton)
{
	auto &club = addItem({{RewardType::eChangeWeapon, 1, CLUB}, 5});
	tick(0.5);
	hero().setPosition(club.position());
	tick(0.2);
	EXPECT_EQ(countItems(), 1);
	pressPadButton("buttonB");
	EXPECT_EQ(the<SkillController>().query_change_weapon(hero().getInstID()).durability, 5);
	EXPECT_FALSE(hero().skillMove); // the button didn't start an attack, too
	hero().setPosition(Vec2{100, 60});
	auto &launcher = addItem({{RewardType::eSkillLauncher, 1, SPEAR_SKILL}});
	tick(1);
	hero().setPosition(launcher.position());
	tick(0.1);
	pressPadButton("buttonB");
	ASSERT_TRUE(hero().skillMove); // the launcher fires at once
	EXPECT_EQ(hero().skillMove->row.skill_id, SPEAR_SKILL);
}

TEST_F(DropItemTest, CoinsCountOnceHoweverTheyAreCollected)
{
	const auto coins = [] {
		int sum = 0;
		for(auto &item : the<DungeonController>().getDungeonCollections())
			sum += item.num;
		return sum;
	};
	addItem({{RewardType::eCoin, 100}}, 500);
	tick(3);
	EXPECT_EQ(coins(), 0);
	tick(3);
	EXPECT_EQ(coins(), 100); // collected automatically after a while
	auto &won = addItem({{RewardType::eCoin, 10}}, 500);
	tick(1);
	// The coins are claimed three times and then left to their timer, yet the sum may grow only
	// from 100 to 110.
	the<Event>().Trigger(ON_DUNGEON_PASSED);
	the<Event>().Trigger(ON_DUNGEON_PASSED);
	won.beCollected();
	tick(6);
	EXPECT_EQ(coins(), 110);
	addItem({{RewardType::eChangeWeapon, 1, CLUB}}, 500);
	// The weapon must outlast 19 s and be gone after 23 s.
	tick(19);
	EXPECT_EQ(countItems(), 1);
	tick(4);
	EXPECT_EQ(countItems(), 0); // the weapon expired
	EXPECT_EQ(coins(), 110);
}

TEST_F(DropItemTest, HealingItemDoesNotReviveADeadHero)
{
	hero().forceDeath();
	addItem({{RewardType::eInBattleHpUp, 100}}, 500);
	tick(12);
	EXPECT_EQ(countItems(), 0);
	EXPECT_EQ(hero().attr.hp, 0);
}
