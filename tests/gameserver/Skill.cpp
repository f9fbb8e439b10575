#include "config/tables/SkillCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Skills.h"
#include "net/messages/pt_21.h"

namespace {
constexpr int SKILLS = 5, SLOTS = 4; // number of skills per career; slots for skills that are in use
enum Refusal {
	LEVEL_TOO_LOW = 1,
	NO_COINS = 2,
	NO_EXPERIENCE = 3,
	NOT_LEARNT = 1,
	NO_SUCH_SLOT = 3,
	AT_HIGHEST = 4,
	LEARNT_ALREADY = 5,
	NOT_YET_LEARNT = 5
};

int firstSkillId(const Player &player)
{
	return 30001 + 100 * player.role.ga.career;
}

int requiredLevel(int skillId)
{
	const SkillLevelRow *row = table<SkillCfg>().getSkillLevel(skillId, 1);
	return row ? row->learnLevel : 1;
}

// Takes the price of this level. Returns 0, or the reason why the player can't learn it.
int payForLevel(Player &player, int id, int level)
{
	const SkillLevelRow *row = table<SkillCfg>().getSkillLevel(id, level);
	if(!row)
		return AT_HIGHEST;
	if(player.role.ga.lv < row->learnLevel)
		return LEVEL_TOO_LOW;
	if(player.role.ga.coin < row->learnCoin)
		return NO_COINS;
	if(!pay(player, RewardType::eExperience, row->learnEnergy))
		return NO_EXPERIENCE;
	pay(player, RewardType::eCoin, row->learnCoin);
	return 0;
}

// The skills of the player's career. A new role has already learnt and equipped those that its level allows.
struct SkillBook {
	std::vector<DATA_SKILL_INFO> skills;

	static SkillBook &of(Player &player)
	{
		auto &book = player.data<SkillBook>();
		for(int i = 0; std::ssize(book.skills) < SKILLS; i++) {
			const int id = firstSkillId(player) + i;
			const bool knows = player.role.ga.lv >= requiredLevel(id);
			book.skills.push_back({id, knows, knows, uint8_t(knows && i < SLOTS ? i + 1 : 0)});
		}
		return book;
	}
	DATA_SKILL_INFO *find(int id)
	{
		const auto it = std::find_if(skills.begin(), skills.end(), [&](auto &skill) { return skill.id == id; });
		return it == skills.end() ? nullptr : &*it;
	}
	DATA_SKILL_INFO *findLearnt(int id)
	{
		auto *skill = find(id);
		return skill && skill->activated ? skill : nullptr;
	}
	void clearSlot(int slot)
	{
		for(auto &skill : skills)
			if(skill.seq == slot)
				skill.seq = 0;
	}
	uint8_t freeSlot() const
	{
		for(int slot = 1; slot <= SLOTS; slot++)
			if(std::none_of(skills.begin(), skills.end(), [&](auto &skill) { return skill.seq == slot; }))
				return slot;
		return 0;
	}
};

SkillLearned learnSkill(Player &player, int id)
{
	auto &book = SkillBook::of(player);
	auto *skill = book.find(id);
	if(!skill || skill->activated)
		return {LEARNT_ALREADY, id};
	if(const int refused = payForLevel(player, id, 1))
		return {uint8_t(refused), id};
	*skill = {id, 1, 1, book.freeSlot()};
	return {0, id, skill->seq};
}

const Kept book("skills", [](Player &player, Archive &chest) { chest(SkillBook::of(player).skills); });

const Feature skill([](GameServer &server) {
	server.answer<RequestSkills>(
		[](Player &player, const RequestSkills &) { return SkillList{SkillBook::of(player).skills}; });
	server.answer<EquipSkill>([](Player &player, const EquipSkill &asked) {
		auto &book = SkillBook::of(player);
		auto *skill = book.findLearnt(asked.id);
		if(!skill)
			return SkillEquipped{NOT_LEARNT, asked.id, asked.seq};
		if(asked.seq < 1 || asked.seq > SLOTS)
			return SkillEquipped{NO_SUCH_SLOT, asked.id, asked.seq};
		book.clearSlot(asked.seq);
		skill->seq = asked.seq;
		return SkillEquipped{0, asked.id, asked.seq};
	});
	server.answer<UnequipSkill>([](Player &player, const UnequipSkill &asked) {
		auto *skill = SkillBook::of(player).findLearnt(asked.id);
		if(!skill || !skill->seq)
			return SkillUnequipped{NOT_LEARNT, asked.id};
		skill->seq = 0;
		return SkillUnequipped{0, asked.id};
	});
	server.answer<UpgradeSkill>([](Player &player, const UpgradeSkill &asked) {
		auto *skill = SkillBook::of(player).findLearnt(asked.id);
		if(!skill)
			return SkillUpgraded{NOT_YET_LEARNT, asked.id};
		if(const int refused = payForLevel(player, asked.id, skill->level + 1))
			return SkillUpgraded{refused, asked.id, skill->level};
		return SkillUpgraded{0, asked.id, ++skill->level};
	});
	server.answer<LearnSkill>([](Player &player, const LearnSkill &asked) { return learnSkill(player, asked.id); });
});
}

const std::vector<DATA_SKILL_INFO> &skillsOf(Player &player)
{
	return SkillBook::of(player).skills;
}

void sendNewSkills(Player &player, int oldLevel)
{
	for(int id = firstSkillId(player); id < firstSkillId(player) + SKILLS; id++)
		if(requiredLevel(id) > oldLevel && requiredLevel(id) <= player.role.ga.lv)
			player.push(SkillLearnable{id});
}
