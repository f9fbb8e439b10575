#include "config/tables/WingCfg.h"
#include "core/Enums.h"
#include "gameserver/Finery.h"
#include "gameserver/Goods.h"
#include "gameserver/Kept.h"
#include "gameserver/Looks.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "net/messages/pt_28.h"

namespace {
constexpr int WING = 47, TRIAL_SECONDS = 3 * 86400, OPENS_AT = 13;
enum Change { NOT_OWNED = 1, OVER = 2, IN_BATTLE = 3, CLOSED = 4 };
enum Trial { TRIED = 1, ENDED = 2, HAS_IT = 3, LEVEL = 4 };
enum Status : uint8_t { offered = 1, taken = 2, ended = 3 };

std::vector<const WingRow *> wingsForCareer(const Player &player)
{
	return table<WingCfg>().getAllWings(player.role.ga.career, player.role.ga.gender);
}

Wings &updateAndGetWings(Player &player)
{
	auto &wings = player.data<Wings>();
	if(const int worn = player.role.ga.wing_id) // a saved role may already wear wings
		wings.owned.try_emplace(worn);
	return wings;
}

// Lists all wings for the player's career, including those that the player doesn't have.
WingList makeWingList(Player &player)
{
	enum { LACKING, OWNED, WORN, ON_TRIAL };
	const auto &wings = updateAndGetWings(player);
	WingList all{.cur_wing_id = player.role.ga.wing_id};
	for(const WingRow *row : wingsForCareer(player)) {
		DATA_ACQUIRED_WING_ITEM item{.id = row->id, .attr = makeAttributeRecord(row->attr_list)};
		if(const auto it = wings.owned.find(row->id); it != wings.owned.end() && !hasExpired(it->second)) {
			item.state = row->id == all.cur_wing_id ? (row->id == wings.trialWing ? ON_TRIAL : WORN) : OWNED;
			item.remain_time = it->second ? int(it->second->seconds()) : 0;
		}
		all.acquired_wings.push_back(item);
	}
	return all;
}

// Sends the list before PlayerWingsChanged, because the client redraws the list when that message arrives.
void wearWing(Player &player, int wing)
{
	player.role.ga.wing_id = wing;
	player.push(makeWingList(player));
	changeLook<PlayerWingsChanged>(player, WING, &DATA_GEN_ATTR::wing_id, wing);
	const WingRow *row = table<WingCfg>().get(wing);
	setAttributesFrom(player, "wing", row ? row->attr_list : std::vector<AttrValue>());
}

void wearOrTakeOff(Player &player, int wing)
{
	auto &own = updateAndGetWings(player).owned;
	const auto refuse = [&](int why) { player.push(WingsToggled{uint8_t(why), player.role.ga.wing_id}); };
	const auto it = own.find(wing);
	if(!isTown(player.scene))
		return refuse(IN_BATTLE);
	if(it == own.end())
		return refuse(NOT_OWNED);
	if(hasExpired(it->second))
		return refuse(OVER);
	const int now = player.role.ga.wing_id == wing ? 0 : wing;
	player.push(WingsToggled{0, now});
	wearWing(player, now);
}

// Starts the trial of the first wing for the player's career.
WingTrialStarted startWingTrial(Player &player)
{
	auto &wings = player.data<Wings>();
	const int wing = wingsForCareer(player)[0]->id;
	if(wings.trialState != offered)
		return {uint8_t(wings.trialState == taken ? TRIED : ENDED)};
	if(wings.owned.contains(wing))
		return {HAS_IT};
	if(player.role.ga.lv < OPENS_AT)
		return {LEVEL};
	wings.trialState = taken;
	wings.trialWing = wing;
	wings.owned[wing] = TimeLeft(TRIAL_SECONDS);
	wearWing(player, wing);
	return {0};
}

void endExpiredTrial(Player &player)
{
	const auto &wings = player.data<Wings>();
	if(wings.trialState == taken && hasExpired(wings.owned.at(wings.trialWing)))
		endWingTrial(player);
}

void takeOffExpiredWing(Player &player)
{
	if(!isTown(player.scene))
		return;
	endExpiredTrial(player);
	const auto &own = player.data<Wings>().owned;
	const auto worn = own.find(player.role.ga.wing_id);
	if(worn != own.end() && hasExpired(worn->second))
		wearWing(player, 0);
}

template <int PLACE> bool useCard(Player &player)
{
	return giveWing(player, wingsForCareer(player)[PLACE]->id);
}

const GoodsUse crowCard(90073201, useCard<0>);
const GoodsUse phoenixCard(90073202, useCard<1>);
const GoodsUse bluebirdCard(90073203, useCard<2>);
const GoodsUse frostCard(90073204, useCard<3>);
const GoodsUse skyCard(90073205, useCard<4>);
const GoodsUse craneCard(90073206, useCard<5>);

const Kept wardrobes("wings", [](Player &player, Archive &chest) {
	auto &its = player.data<Wings>();
	chest(its.owned, its.trialWing, its.trialState);
});

struct TrialNotice {
	bool wasSent = false; // whether the client was told about the trial since the login
};

const Feature wings([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		player.push(WingTrialState{player.data<Wings>().trialState});
		player.data<TrialNotice>().wasSent = false;
		endExpiredTrial(player);
	});
	server.callOnPlayerTick([](Player &player) {
		if(player.role.ga.lv >= OPENS_AT && !std::exchange(player.data<TrialNotice>().wasSent, true))
			player.push(WingTrialOpen{});
	});
	server.callOnPlayerTick(takeOffExpiredWing);
	server.answer<RequestWings>([](Player &player, const RequestWings &) { return makeWingList(player); });
	server.answer<ToggleWings>([](Player &player, const ToggleWings &asked) { wearOrTakeOff(player, asked.wing_id); });
	server.answer<StartWingTrial>([](Player &player, const StartWingTrial &) { return startWingTrial(player); });
	server.answer<FinishWingTrial>([](Player &player, const FinishWingTrial &) { endWingTrial(player); });
	server.answer<RequestWingTrialState>([](Player &player, const RequestWingTrialState &) {
		endExpiredTrial(player);
		return WingTrialState{player.data<Wings>().trialState};
	});
});
}

bool giveWing(Player &player, int wingId)
{
	const WingRow *row = table<WingCfg>().get(wingId);
	auto &own = player.data<Wings>().owned;
	const auto owned = own.find(wingId);
	if(!row || (owned != own.end() && !owned->second))
		return false;
	const double rest = owned == own.end() ? 0 : owned->second->seconds();
	own[wingId] = row->duration < 0 ? ItemTimeLimit() : TimeLeft(rest + row->duration);
	player.push(makeWingList(player));
	return true;
}

void endWingTrial(Player &player)
{
	auto &wings = player.data<Wings>();
	if(wings.trialState != taken)
		return player.push(WingTrialFinished{1});
	wings.trialState = ended;
	const int wing = std::exchange(wings.trialWing, 0);
	wings.owned.erase(wing);
	if(player.role.ga.wing_id == wing)
		wearWing(player, 0);
	player.push(WingTrialFinished{0});
}
