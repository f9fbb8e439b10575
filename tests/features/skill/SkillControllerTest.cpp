/*
 * Checks the client's knowledge of skills: which are learnt, at what level, and in which slot.
 * Requests go to the server and its replies change the controller's list, while receive() pushes
 * replies that the server would not give by itself. Other tests set the client's role or an
 * opponent's skills directly and look at what the controller concludes. Most checks follow a tick,
 * because the list changes only when a message arrives.
 */
#include "features/skill/SkillController.h"
#include "GameTest.h"
#include "config/tables/SkillCfg.h"
#include "core/Enums.h"
#include "features/role/RoleController.h"
#include "hud/Huds.h"
#include "net/messages/pt_21.h"

namespace {
constexpr int FIRST = 30101, SECOND = 30102, THIRD = 30103; // skills of the spear; a new role has learnt only the first
constexpr int NORMAL_ATTACK = 30100;
constexpr int CLUB = 47000001, CLUB_SKILL = 21301; // a weapon that can be picked up in a fight
constexpr ObjId OPPONENT{77};
}

class SkillControllerTest : public GameTest {
protected:
	SkillControllerTest()
	{
		enterGame();
		// The list has to be loaded before a test starts, since getSlot() dereferences the entry
		// it finds.
		skills().query_skill();
		tick(0.2);
	}
	static SkillController &skills() { return the<SkillController>(); }
	// Gives 0 for a skill that is in no slot. The id must belong to a skill in the list.
	static int getSlot(int skillId) { return skills().get_skill_info_by_id(skillId)->seq; }
	template <ServerMessage M> void receive(const M &message)
	{
		server().pushAll(message);
		tick(0.2);
	}
};

TEST_F(SkillControllerTest, LearnsEquipsAndUpgradesSkills)
{
	int slotChanges = 0;
	int learntSkill = 0, learntSlot = 0;
	const auto loadedSubscription = the<Event>().Register(ON_LOADED_SKILL_CHANGE, [&] { slotChanges++; });
	const auto activatedSubscription = the<Event>().Register(ON_SKILL_ACTIVATED, [&](int id, int slot) {
		learntSkill = id;
		learntSlot = slot;
	});
	EXPECT_EQ(skills().get_all_skill_infos().size(), 5);
	EXPECT_EQ(getSlot(FIRST), 1);

	skills().activate_skill(SECOND); // at level 1 the server refuses it
	tick(0.2);
	EXPECT_FALSE(skills().get_skill_info_by_id(SECOND)->activated);

	// Pushed by hand, because the server has just refused to teach the skill at this level.
	receive(SkillLearned{0, SECOND, 2});
	EXPECT_EQ(learntSkill, SECOND);
	EXPECT_EQ(learntSlot, 2);

	receive(SkillEquipped{0, FIRST, 2}); // replaces the second skill in slot 2
	EXPECT_EQ(getSlot(FIRST), 2);
	EXPECT_EQ(getSlot(SECOND), 0);
	EXPECT_FALSE(skills().get_skill_info_by_seq(1));

	skills().unload_skill(FIRST);
	tick(0.2);
	EXPECT_EQ(getSlot(FIRST), 0);

	skills().upgrade_skill(FIRST); // refused: level and experience are too low
	tick(0.2);
	EXPECT_EQ(skills().get_skill_info_by_id(FIRST)->level, 1);

	auto &role = server().onlinePlayers()[0]->role.ga;
	// Raised on the server's role, since it is the server that accepts or refuses the upgrade.
	role.lv = 20;
	role.experience = 10000;
	skills().upgrade_skill(FIRST);
	tick(0.2);
	EXPECT_EQ(skills().get_skill_info_by_id(FIRST)->level, 2);
	// The three changes are the second skill entering slot 2, the first skill replacing it there,
	// and the first skill being removed. Upgrades and refusals leave the slots alone.
	EXPECT_EQ(slotChanges, 3);

	receive(SkillUpgraded{0, 999, 3}); // a skill that the role doesn't have
	EXPECT_EQ(skills().get_all_skill_infos().size(), 5);
}

TEST_F(SkillControllerTest, SeveralSkillsCanBeEquippedOnASlowConnection)
{
	// Accepts any skill, so the test can equip two that the role has not learnt.
	server().answer<EquipSkill>([](Player &, const EquipSkill &request) {
		return SkillEquipped{0, request.id, request.seq};
	});
	setLatency(0.4);
	const int requestsBefore = server().countReceived<EquipSkill>();
	// The taps fall at 0, 0.1, 0.2 and 0.3 seconds, all before the first reply can arrive at a
	// latency of 0.4. The repeated ones must be dropped, but a pending request for one skill must
	// not block the other.
	for(int taps = 0; taps < 2; taps++) {
		skills().load_skill(SECOND, 3);
		tick(0.1);
		skills().load_skill(THIRD, 4);
		tick(0.1);
	}

	tick(1);
	EXPECT_EQ(server().countReceived<EquipSkill>() - requestsBefore, 2) << "each skill is equipped only once";
	EXPECT_EQ(getSlot(SECOND), 3);
	EXPECT_EQ(getSlot(THIRD), 4);
}

TEST_F(SkillControllerTest, TellsWhatIsMissingForAnUpgrade)
{
	auto &role = the<RoleController>().getRoleInfo();
	const auto &cost = *the<SkillCfg>().getSkillLevel(FIRST, 2);
	// Sets the client's role and then asks, so the result depends on these three numbers and the
	// cost of level 2.
	const auto checkUpgrade = [&](int level, int coins, int energy) {
		role.lv = level;
		role.coin = coins;
		role.experience = energy;
		return skills().check_if_skill_can_upgrade(FIRST);
	};

	EXPECT_TRUE(checkUpgrade(cost.learnLevel, cost.learnCoin, cost.learnEnergy)); // just enough
	// Everything is missing here, yet the level is named. Coins come next and experience last, as
	// the following cases show.
	EXPECT_EQ(checkUpgrade(cost.learnLevel - 1, 0, 0).missingResource, LackOfResType::eLevel);
	EXPECT_EQ(checkUpgrade(cost.learnLevel, cost.learnCoin - 1, 0).missingResource, LackOfResType::eCoin);
	EXPECT_EQ(checkUpgrade(cost.learnLevel, cost.learnCoin, cost.learnEnergy - 1).missingResource,
			  LackOfResType::eExperience);

	// Called just to give the role plenty of everything.
	checkUpgrade(100, 1000000, 1000000);
	EXPECT_TRUE(skills().any_skill_can_activate());

	const int maxLevel = the<SkillCfg>().getMaxSkillLevel(FIRST);
	skills().set_skill_info({FIRST, uint8_t(maxLevel), 1, 1});
	skills().set_skill_info({NORMAL_ATTACK, 1, 1, 0});
	// Covers a skill at its highest level, one not yet learnt, the normal attack and an unknown
	// id. None can be upgraded, and no resource would help, so none may be named as missing.
	for(int id : {FIRST, SECOND, NORMAL_ATTACK, 999}) {
		const auto check = skills().check_if_skill_can_upgrade(id);
		EXPECT_FALSE(check.isPossible || check.missingResource) << id;
	}
}

TEST_F(SkillControllerTest, OnlyTheLatestNewSkillIsAnnouncedInTown)
{
	the<Huds>().nullMode(); // hides the town's HUD
	std::vector<int> announced;
	const auto subscription =
		the<Event>().Register(ON_SKILL_ACTIVATABLE_NOTICE, [&](int id) { announced.push_back(id); });
	// Both skills become learnable while the notice can't be shown. The first check announces the
	// later one, the second check stays silent, and the set still keeps both.
	receive(SkillLearnable{SECOND});
	receive(SkillLearnable{THIRD});
	skills().check_skill_activate_notice();
	skills().check_skill_activate_notice();
	EXPECT_EQ(announced, std::vector{THIRD});
	EXPECT_EQ(skills().getNewAcitivalbelSkills(), (std::set{SECOND, THIRD}));
}

TEST_F(SkillControllerTest, KnowsTheSkillsOfOpponents)
{
	// The values are id, level, activated and slot. The first skill is in slot 2, the second is
	// learnt but in no slot, and the third has slot 3 but is not activated, so just the second
	// button has a skill.
	skills().setOtherRoleSkillInfoList(OPPONENT, {{30201, 3, 1, 2}, {30202, 1, 1, 0}, {30203, 1, 0, 3}});
	ASSERT_TRUE(skills().get_skill_info_by_ui_slot(OPPONENT, EventType::eAtkSkill2));
	EXPECT_EQ(skills().get_skill_info_by_ui_slot(OPPONENT, EventType::eAtkSkill2)->level, 3);
	for(int button : {EventType::eAtkSkill1, EventType::eAtkSkill3})
		EXPECT_FALSE(skills().get_skill_info_by_ui_slot(OPPONENT, button));
}

TEST_F(SkillControllerTest, PickedUpWeaponReplacesTheAttackUntilItBreaks)
{
	skills().setOtherRoleSkillInfo(OPPONENT, 1, {30101, 1, 1, 1});
	const auto getAttack = [&] { return skills().get_normal_attack_id(OPPONENT, Career::eSpear); };
	EXPECT_EQ(skills().change_weapon(OPPONENT, 12, 3).durability, 0); // there is no such weapon
	// A durability of 0 stands for the full one of the weapon, here 12, whereas the 2 below is
	// taken as it is.
	EXPECT_EQ(skills().change_weapon(OPPONENT, CLUB, 0).durability, 12);
	const auto change = skills().change_weapon(OPPONENT, CLUB, 2);
	EXPECT_EQ(change.previousWeapon.durability, 12);
	EXPECT_EQ(getAttack(), CLUB_SKILL);
	EXPECT_FALSE(skills().get_skill_info_by_ui_slot(OPPONENT, EventType::eAtkSkill1));
	// Two uses bring the durability from 2 to 1 to 0. At 0 the weapon is gone, and both the
	// spear's attack and the skill buttons come back.
	EXPECT_EQ(skills().use_change_weapon(OPPONENT), 1);
	EXPECT_EQ(skills().use_change_weapon(OPPONENT), 0);
	EXPECT_EQ(getAttack(), NORMAL_ATTACK);
	EXPECT_TRUE(skills().get_skill_info_by_ui_slot(OPPONENT, EventType::eAtkSkill1));
}
