/*
 * Manages a fixed list of five skills per hero. SkillBook::of fills the list on first use, and the
 * handlers go through it, so the entries exist before anything is looked up. Learning and
 * upgrading share payForLevel, which makes its checks before it takes anything. The `seq` of a
 * skill is its slot, or 0 for none, and the handlers see to it that no two skills share a slot.
 */
#include "config/tables/SkillCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "net/messages/pt_21.h"

// The skills of a player's hero: learning and upgrading them, and putting them into slots for battle.
namespace {
constexpr int SKILLS = 5; // per career
constexpr int SLOTS = 4; // for battle, counted from 1

int firstSkillId(const Player &player)
{
	// Each career has its own block of 100 ids: career 2 has the skills 30201 to 30205.
	return 30001 + 100 * player.role.ga.career;
}

int requiredLevel(int skillId)
{
	const SkillLevelRow *row = table<SkillCfg>().getSkillLevel(skillId, 1);
	// A skill without a row in the table counts as available from level 1.
	return row ? row->learnLevel : 1;
}

// The skills of the player's career. A new role has already learnt and equipped those that its level allows.
struct SkillBook {
	std::vector<DATA_SKILL_INFO> skills;

	static SkillBook &of(Player &player)
	{
		auto &book = player.data<SkillBook>();
		// Begins at the present size, so a complete book stays as it is and a shorter one only
		// gets the entries it lacks.
		for(int i = std::ssize(book.skills); i < SKILLS; i++) {
			const int id = firstSkillId(player) + i;
			const bool isLearnt = player.role.ga.lv >= requiredLevel(id);
			// The slot follows the position of the skill: the first four get slots 1 to 4 if they
			// are learnt, the fifth gets none.
			const int slot = isLearnt && i < SLOTS ? i + 1 : 0;
			// isLearnt serves as the level and as the flag, so a skill that isn't learnt has level
			// 0.
			book.skills.push_back({id, isLearnt, isLearnt, uint8_t(slot)});
		}
		return book;
	}

	DATA_SKILL_INFO *find(int id)
	{
		for(auto &skill : skills)
			if(skill.id == id)
				return &skill;
		return nullptr;
	}
	DATA_SKILL_INFO *findLearnt(int id)
	{
		auto *skill = find(id);
		return skill && skill->activated ? skill : nullptr;
	}
	// `slot` has to be at least 1, because 0 would find any skill that isn't equipped.
	DATA_SKILL_INFO *findInSlot(int slot)
	{
		for(auto &skill : skills)
			if(skill.seq == slot)
				return &skill;
		return nullptr;
	}
	uint8_t freeSlot() // 0 if there is none
	{
		for(int slot = 1; slot <= SLOTS; slot++)
			if(!findInSlot(slot))
				return slot;
		return 0;
	}
};

// Takes the price of this level. Returns 0, or the reason why the player can't learn it.
uint8_t payForLevel(Player &player, int skillId, int level)
{
	enum Refusal : uint8_t { LEVEL_TOO_LOW = 1, NO_COINS = 2, NO_EXPERIENCE = 3, HIGHEST_LEVEL = 4 };

	const SkillLevelRow *row = table<SkillCfg>().getSkillLevel(skillId, level);
	// A missing row means that the level is above the highest one.
	if(!row)
		return HIGHEST_LEVEL;
	if(player.role.ga.lv < row->learnLevel)
		return LEVEL_TOO_LOW;
	// Coins are only checked here and are taken last. Otherwise a player with too few coins would
	// already have lost the experience.
	if(player.role.ga.coin < row->learnCoin)
		return NO_COINS;
	if(!pay(player, RewardType::eExperience, row->learnEnergy))
		return NO_EXPERIENCE;
	pay(player, RewardType::eCoin, row->learnCoin);
	return 0;
}

SkillLearned learnSkill(Player &player, const LearnSkill &request)
{
	enum Refusal : uint8_t { ALREADY_LEARNT = 5 };

	auto &book = SkillBook::of(player);
	auto *skill = book.find(request.id);
	// An id that isn't in the book, such as one of another career, gets the same answer.
	if(!skill || skill->activated)
		return {ALREADY_LEARNT, request.id};
	if(const uint8_t refusal = payForLevel(player, request.id, 1))
		return {refusal, request.id};

	*skill = {.id = request.id, .level = 1, .activated = 1, .seq = book.freeSlot()};
	// The new skill went into the lowest free slot. The slot is 0 if all four are taken.
	return {0, request.id, skill->seq};
}

SkillUpgraded upgradeSkill(Player &player, const UpgradeSkill &request)
{
	enum Refusal : uint8_t { NOT_LEARNT = 5 };

	auto *skill = SkillBook::of(player).findLearnt(request.id);
	if(!skill)
		return {NOT_LEARNT, request.id};
	// The price is that of the next level: a skill of level 3 pays for level 4. A refusal returns
	// the unchanged level.
	if(const uint8_t refusal = payForLevel(player, request.id, skill->level + 1))
		return {refusal, request.id, skill->level};

	skill->level++;
	return {0, request.id, skill->level};
}

// Puts a skill into a slot. The skill that was there before isn't in any slot any more.
SkillEquipped equipSkill(Player &player, const EquipSkill &request)
{
	enum Refusal : uint8_t { NOT_LEARNT = 1, NO_SUCH_SLOT = 3 };

	auto &book = SkillBook::of(player);
	auto *skill = book.findLearnt(request.id);
	if(!skill)
		return {NOT_LEARNT, request.id, request.seq};
	// Has to come before findInSlot(), which would take slot 0 for a skill without a slot.
	if(request.seq < 1 || request.seq > SLOTS)
		return {NO_SUCH_SLOT, request.id, request.seq};

	// The slot is emptied before it is filled. In the other order, the search could find the new
	// skill itself and remove it. A skill that moves from slot 1 to 3 leaves slot 1 empty; the two
	// skills aren't swapped.
	if(auto *replacedSkill = book.findInSlot(request.seq))
		replacedSkill->seq = 0;
	skill->seq = request.seq;
	return {0, request.id, request.seq};
}

SkillUnequipped unequipSkill(Player &player, const UnequipSkill &request)
{
	enum Refusal : uint8_t { NOT_IN_SLOT = 1 };

	auto *skill = SkillBook::of(player).findLearnt(request.id);
	if(!skill || !skill->seq)
		return {NOT_IN_SLOT, request.id};
	skill->seq = 0;
	return {0, request.id};
}

const Kept keptSkills("skills", [](Player &player, Archive &archive) { archive(SkillBook::of(player).skills); });

const Feature skill([](GameServer &server) {
	server.answer<RequestSkills>([](Player &player, const RequestSkills &) { return SkillList{skillsOf(player)}; });
	server.answer<LearnSkill>(learnSkill);
	server.answer<UpgradeSkill>(upgradeSkill);
	server.answer<EquipSkill>(equipSkill);
	server.answer<UnequipSkill>(unequipSkill);
});
}

const std::vector<DATA_SKILL_INFO> &skillsOf(Player &player)
{
	return SkillBook::of(player).skills;
}

void sendNewSkills(Player &player, int oldLevel)
{
	const int firstId = firstSkillId(player);
	// Compares with the level that the hero has now, so it must already be raised. From level 5 to
	// 12, a skill for level 10 is sent, but one for level 5 isn't, because it was available
	// before.
	for(int id = firstId; id < firstId + SKILLS; id++)
		if(requiredLevel(id) > oldLevel && requiredLevel(id) <= player.role.ga.lv)
			player.push(SkillLearnable{id});
}
