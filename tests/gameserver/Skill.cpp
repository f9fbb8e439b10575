#include "gameserver/GameServer.h"
#include "net/messages/pt_21.h"

namespace {
constexpr int LEARNT_AT[] = {1, 3, 5, 8, 12}; // by a career's five skills
constexpr int SLOTS = 4, HIGHEST = 10;
enum Refusal {
	LEVEL_TOO_LOW = 1,
	NOT_LEARNT = 1,
	NO_SUCH_SLOT = 3,
	AT_HIGHEST = 4,
	LEARNT_ALREADY = 5,
	NOT_YET_LEARNT = 5
};

// The skills of the player's career. A new role knows and wears those that its level allows.
struct SkillBook {
	std::vector<DATA_SKILL_INFO> skills;

	static SkillBook &of(Player &player)
	{
		auto &book = player.its<SkillBook>();
		const auto &role = player.role.ga;
		const int first = 30001 + 100 * role.career;
		for(int i = 0; book.skills.size() < std::size(LEARNT_AT); i++) {
			const bool knows = role.lv >= LEARNT_AT[i];
			book.skills.push_back({first + i, knows, knows, uint8_t(knows && i < SLOTS ? i + 1 : 0)});
		}
		return book;
	}
	DATA_SKILL_INFO *find(int id)
	{
		const auto it = std::find_if(skills.begin(), skills.end(), [&](auto &skill) { return skill.id == id; });
		return it == skills.end() ? nullptr : &*it;
	}
	DATA_SKILL_INFO *learnt(int id)
	{
		auto *skill = find(id);
		return skill && skill->activated ? skill : nullptr;
	}
	void empty(int slot)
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

SCMD21007 learn(Player &player, int id)
{
	auto &book = SkillBook::of(player);
	auto *skill = book.find(id);
	if(!skill || skill->activated)
		return {LEARNT_ALREADY, id};
	if(player.role.ga.lv < LEARNT_AT[skill - book.skills.data()])
		return {LEVEL_TOO_LOW, id};
	*skill = {id, 1, 1, book.freeSlot()};
	return {0, id, skill->seq};
}

const Feature skill([](GameServer &server) {
	server.answer<CCMD21003>([](Player &player, const CCMD21003 &) { return SCMD21003{SkillBook::of(player).skills}; });
	server.answer<CCMD21004>([](Player &player, const CCMD21004 &asked) {
		auto &book = SkillBook::of(player);
		auto *skill = book.learnt(asked.id);
		if(!skill)
			return SCMD21004{NOT_LEARNT, asked.id, asked.seq};
		if(asked.seq < 1 || asked.seq > SLOTS)
			return SCMD21004{NO_SUCH_SLOT, asked.id, asked.seq};
		book.empty(asked.seq);
		skill->seq = asked.seq;
		return SCMD21004{0, asked.id, asked.seq};
	});
	server.answer<CCMD21005>([](Player &player, const CCMD21005 &asked) {
		auto *skill = SkillBook::of(player).learnt(asked.id);
		if(!skill || !skill->seq)
			return SCMD21005{NOT_LEARNT, asked.id};
		skill->seq = 0;
		return SCMD21005{0, asked.id};
	});
	server.answer<CCMD21006>([](Player &player, const CCMD21006 &asked) {
		auto *skill = SkillBook::of(player).learnt(asked.id);
		if(!skill)
			return SCMD21006{NOT_YET_LEARNT, asked.id};
		if(skill->level >= HIGHEST)
			return SCMD21006{AT_HIGHEST, asked.id, skill->level};
		return SCMD21006{0, asked.id, ++skill->level};
	});
	server.answer<CCMD21007>([](Player &player, const CCMD21007 &asked) { return learn(player, asked.id); });
});
}
