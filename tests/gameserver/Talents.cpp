#include "config/tables/TalentCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "net/messages/pt_21.h"
#include <set>

namespace {
enum State : uint8_t { ACTIVE = 1, READY = 2, CLOSED = 3 };
enum Refusal { LEVEL_TOO_LOW = 1, NO_COINS = 2, NO_EXPERIENCE = 3, NOT_YET = 4, ACTIVE_ALREADY = 5 };

struct Talents {
	std::set<int> active;
};

// The id of the talent that has to be active before this one, or 0. For a talent on the trunk this is the previous one,
// for a talent on a branch the trunk talent to which the branch belongs.
int requiredTalentId(const TalentRow &row)
{
	if(row.branch_value)
		return row.id - row.branch_value;
	return row.trunk_value > 1 ? row.id - 10 : row.level > 1 ? (row.level - 1) * 100 + 70 : 0;
}

State stateOf(Player &player, const TalentRow &row)
{
	const auto &active = player.data<Talents>().active;
	if(active.contains(row.id))
		return ACTIVE;
	return !requiredTalentId(row) || active.contains(requiredTalentId(row)) ? READY : CLOSED;
}

TalentActivated activate(Player &player, const ActivateTalent &asked)
{
	const TalentRow *row = table<TalentCfg>().get(asked.id);
	const State state = row ? stateOf(player, *row) : CLOSED;
	const auto refuse = [&](int why) { return TalentActivated{uint8_t(why), asked.id}; };
	if(state != READY)
		return refuse(state == ACTIVE ? ACTIVE_ALREADY : NOT_YET);
	if(player.role.ga.lv < row->required_lv)
		return refuse(LEVEL_TOO_LOW);
	if(player.role.ga.coin < row->need_coin)
		return refuse(NO_COINS);
	if(!pay(player, RewardType::eExperience, row->need_experience))
		return refuse(NO_EXPERIENCE);
	pay(player, RewardType::eCoin, row->need_coin);
	player.data<Talents>().active.insert(row->id);
	std::vector<AttrValue> gains;
	TalentActivated reply{0, asked.id};
	for(auto &[id, other] : table<TalentCfg>().all()) {
		if(player.data<Talents>().active.contains(id) && other.ba_type)
			gains.push_back({other.ba_type, other.ba_value});
		if(requiredTalentId(other) == row->id)
			reply.affect_list.push_back({id, READY});
	}
	setAttributesFrom(player, "talents", std::move(gains));
	return reply;
}

const Kept points("talents", [](Player &player, Archive &chest) { chest(player.data<Talents>().active); });

const Feature talents([](GameServer &server) {
	server.answer<RequestTalents>([](Player &player, const RequestTalents &asked) {
		TalentList reply{asked.level};
		for(auto &[id, row] : table<TalentCfg>().all())
			if(row.level == asked.level)
				reply.talent_infos.push_back({id, stateOf(player, row)});
		return reply;
	});
	server.answer<RequestActivatableTalent>([](Player &player, const RequestActivatableTalent &) {
		for(auto &[id, row] : table<TalentCfg>().all())
			if(!row.branch_value && stateOf(player, row) == READY)
				return ActivatableTalent{id};
		return ActivatableTalent{};
	});
	server.answer<ActivateTalent>(activate);
});
}
