#include "config/tables/TalentCfg.h"
#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "net/messages/pt_21.h"
#include <set>

// The talent tree. Each talent raises one of the hero's attributes, and opens the next ones.
namespace {
enum TalentState : uint8_t { ACTIVE = 1, READY = 2, CLOSED = 3 };

struct Talents {
	std::set<int> active;
};

// The id of the talent that has to be active before this one, or 0. For a talent on the trunk this is the previous one,
// for a talent on a branch the trunk talent to which the branch belongs.
int requiredTalentId(const TalentRow &row)
{
	if(row.branch_value)
		return row.id - row.branch_value;
	if(row.trunk_value > 1)
		return row.id - 10;
	const bool isOnFirstPage = row.level <= 1;
	return isOnFirstPage ? 0 : (row.level - 1) * 100 + 70; // the last talent on the trunk of the previous page
}

TalentState talentState(Player &player, const TalentRow &row)
{
	const auto &active = player.data<Talents>().active;
	if(active.contains(row.id))
		return ACTIVE;
	const int requiredId = requiredTalentId(row);
	return !requiredId || active.contains(requiredId) ? READY : CLOSED;
}

void updateTalentAttributes(Player &player)
{
	std::vector<AttrValue> attributes;
	for(auto &[id, row] : table<TalentCfg>().all())
		if(player.data<Talents>().active.contains(id) && row.ba_type)
			attributes.push_back({row.ba_type, row.ba_value});
	setAttributesFrom(player, "talents", std::move(attributes));
}

TalentActivated activateTalent(Player &player, const ActivateTalent &request)
{
	enum Refusal : uint8_t { LEVEL_TOO_LOW = 1, NO_COINS = 2, NO_EXPERIENCE = 3, NOT_READY = 4, ALREADY_ACTIVE = 5 };
	const auto refuse = [&](Refusal reason) { return TalentActivated{reason, request.id}; };

	const TalentRow *row = table<TalentCfg>().get(request.id);
	const TalentState state = row ? talentState(player, *row) : CLOSED;
	if(state == ACTIVE)
		return refuse(ALREADY_ACTIVE);
	if(state == CLOSED)
		return refuse(NOT_READY);
	if(player.role.ga.lv < row->required_lv)
		return refuse(LEVEL_TOO_LOW);
	if(player.role.ga.coin < row->need_coin)
		return refuse(NO_COINS);
	if(!pay(player, RewardType::eExperience, row->need_experience))
		return refuse(NO_EXPERIENCE);
	pay(player, RewardType::eCoin, row->need_coin);

	player.data<Talents>().active.insert(row->id);
	updateTalentAttributes(player);

	TalentActivated reply{0, request.id};
	for(auto &[id, otherRow] : table<TalentCfg>().all())
		if(requiredTalentId(otherRow) == row->id)
			reply.affect_list.push_back({id, READY});
	return reply;
}

TalentList makeTalentList(Player &player, int page)
{
	TalentList reply{page};
	for(auto &[id, row] : table<TalentCfg>().all())
		if(row.level == page)
			reply.talent_infos.push_back({id, talentState(player, row)});
	return reply;
}

// Returns the id 0 if no talent on the trunk is ready.
ActivatableTalent findReadyTrunkTalent(Player &player)
{
	for(auto &[id, row] : table<TalentCfg>().all())
		if(!row.branch_value && talentState(player, row) == READY)
			return {id};
	return {};
}

const Kept keptTalents("talents", [](Player &player, Archive &archive) { archive(player.data<Talents>().active); });

const Feature talents([](GameServer &server) {
	server.answer<RequestTalents>(
		[](Player &player, const RequestTalents &request) { return makeTalentList(player, request.level); });
	server.answer<RequestActivatableTalent>(
		[](Player &player, const RequestActivatableTalent &) { return findReadyTrunkTalent(player); });
	server.answer<ActivateTalent>(activateTalent);
});
}
