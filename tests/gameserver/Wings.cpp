#include "config/tables/WingCfg.h"
#include "core/Enums.h"
#include "gameserver/Finery.h"
#include "gameserver/Goods.h"
#include "gameserver/Kept.h"
#include "gameserver/Looks.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "gameserver/Wardrobe.h"
#include "net/messages/pt_28.h"

// Wings: giving them to players, wearing them, and the trial of the first ones.
namespace {
constexpr int OPENS_AT = 13; // the required player level

// In the order of the design table, which has six wings for every career.
std::vector<const WingRow *> wingsForCareer(const Player &player)
{
	return table<WingCfg>().getAllWings(player.role.ga.career, player.role.ga.gender);
}

// A role of an old save may wear wings that aren't in `owned` yet, and keeps them for ever. Call this to find out which
// wings a player owns; data<Wings>() is enough for wings with a time limit, and for the trial.
Wings &updateAndGetWings(Player &player)
{
	auto &wings = player.data<Wings>();
	if(const int wornWing = player.role.ga.wing_id)
		wings.owned.try_emplace(wornWing);
	return wings;
}

// Lists all wings for the player's career, including those that the player doesn't have.
WingList makeWingList(Player &player)
{
	enum State : uint8_t { NOT_OWNED, OWNED, WORN, WORN_ON_TRIAL };

	const auto &wings = updateAndGetWings(player);
	const int wornWing = player.role.ga.wing_id;
	WingList list{.cur_wing_id = wornWing};
	for(const WingRow *row : wingsForCareer(player)) {
		DATA_ACQUIRED_WING_ITEM item{.id = row->id, .state = NOT_OWNED, .attr = makeAttributeRecord(row->attr_list)};
		const auto ownedWing = wings.owned.find(row->id);
		if(ownedWing != wings.owned.end() && !hasExpired(ownedWing->second)) {
			item.state = OWNED;
			if(row->id == wornWing)
				item.state = row->id == wings.trialWing ? WORN_ON_TRIAL : WORN;
			const ItemTimeLimit &timeLimit = ownedWing->second;
			item.remain_time = timeLimit ? int(timeLimit->seconds()) : 0;
		}
		list.acquired_wings.push_back(item);
	}
	return list;
}

// Sends the list before PlayerWingsChanged, because the client redraws the list when that message arrives.
void wearWing(Player &player, int wingId) // 0 for none
{
	constexpr int WING_ATTRIBUTE = 47;
	player.role.ga.wing_id = wingId;
	player.push(makeWingList(player));
	changeLook<PlayerWingsChanged>(player, WING_ATTRIBUTE, &DATA_GEN_ATTR::wing_id, wingId);

	const WingRow *row = table<WingCfg>().get(wingId);
	player.data<AttributeGains>().bySource["wing"] = row ? row->attr_list : std::vector<AttrValue>();
	updateWornAttributes(player); // because wings also strengthen the equipment
}

// Takes the wings off if the hero wears them.
void toggleWing(Player &player, int wingId)
{
	enum Refusal : uint8_t { NOT_OWNED = 1, EXPIRED = 2, IN_BATTLE = 3 };

	const auto refuse = [&](Refusal reason) { player.push(WingsToggled{reason, player.role.ga.wing_id}); };
	const auto &owned = updateAndGetWings(player).owned;
	const auto ownedWing = owned.find(wingId);
	if(!isTown(player.scene))
		return refuse(IN_BATTLE);
	if(ownedWing == owned.end())
		return refuse(NOT_OWNED);
	if(hasExpired(ownedWing->second))
		return refuse(EXPIRED);

	const bool isWorn = player.role.ga.wing_id == wingId;
	const int newWing = isWorn ? 0 : wingId;
	player.push(WingsToggled{0, newWing});
	wearWing(player, newWing);
}

// ---------------------------------------------------------------- the trial

// Starts the trial of the first wing for the player's career.
WingTrialStarted startWingTrial(Player &player)
{
	enum Refusal : uint8_t { ALREADY_STARTED = 1, ALREADY_ENDED = 2, ALREADY_OWNED = 3, LEVEL_TOO_LOW = 4 };
	constexpr int TRIAL_SECONDS = 3 * 86400;

	auto &wings = updateAndGetWings(player);
	const int wing = wingsForCareer(player)[0]->id;
	if(wings.trialState == Wings::TRIAL_RUNNING)
		return {ALREADY_STARTED};
	if(wings.trialState == Wings::TRIAL_ENDED)
		return {ALREADY_ENDED};
	if(wings.owned.contains(wing))
		return {ALREADY_OWNED};
	if(player.role.ga.lv < OPENS_AT)
		return {LEVEL_TOO_LOW};

	wings.trialState = Wings::TRIAL_RUNNING;
	wings.trialWing = wing;
	wings.owned[wing] = TimeLeft(TRIAL_SECONDS);
	wearWing(player, wing);
	return {0};
}

void endExpiredTrial(Player &player)
{
	const auto &wings = player.data<Wings>();
	if(wings.trialState == Wings::TRIAL_RUNNING && hasExpired(wings.owned.at(wings.trialWing)))
		endWingTrial(player);
}

void takeOffExpiredWing(Player &player)
{
	if(!isTown(player.scene))
		return;
	endExpiredTrial(player);
	const auto &owned = player.data<Wings>().owned;
	const auto wornWing = owned.find(player.role.ga.wing_id);
	if(wornWing != owned.end() && hasExpired(wornWing->second))
		wearWing(player, 0);
}

struct TrialNotice {
	bool wasSent = false; // whether the client was told about the trial since the login, or since it showed the wings
};

// If the trial has expired, endWingTrial sends another message, which replaces this state.
void sendTrialState(Player &player)
{
	player.push(WingTrialState{player.data<Wings>().trialState});
	player.data<TrialNotice>().wasSent = false;
	endExpiredTrial(player);
}

void sendTrialNotice(Player &player)
{
	bool &wasSent = player.data<TrialNotice>().wasSent;
	if(player.role.ga.lv < OPENS_AT || wasSent)
		return;
	wasSent = true;
	player.push(WingTrialOpen{});
}

// ---------------------------------------------------------------- cards that give wings

// INDEX is the position of the wings among those for the player's career.
template <int INDEX> bool useCard(Player &player)
{
	return giveWing(player, wingsForCareer(player)[INDEX]->id);
}

const GoodsUse crowCard(90073201, useCard<0>);
const GoodsUse phoenixCard(90073202, useCard<1>);
const GoodsUse bluebirdCard(90073203, useCard<2>);
const GoodsUse frostCard(90073204, useCard<3>);
const GoodsUse skyCard(90073205, useCard<4>);
const GoodsUse craneCard(90073206, useCard<5>);

const Kept keptWings("wings", [](Player &player, Archive &archive) {
	auto &wings = player.data<Wings>();
	archive(wings.owned, wings.trialWing, wings.trialState);
});

const Feature wings([](GameServer &server) {
	server.callOnPlayerEntered(sendTrialState);
	server.callOnPlayerTick(sendTrialNotice);
	server.callOnPlayerTick(takeOffExpiredWing);
	server.answer<RequestWings>([](Player &player, const RequestWings &) {
		player.data<TrialNotice>().wasSent = false; // so that players who closed the offer find it again
		return makeWingList(player);
	});
	server.answer<ToggleWings>([](Player &player, const ToggleWings &request) { toggleWing(player, request.wing_id); });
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
	if(!row)
		return false;

	auto &wings = updateAndGetWings(player);
	const auto ownedWing = wings.owned.find(wingId);
	double remainingSeconds = 0;
	if(ownedWing != wings.owned.end()) {
		const ItemTimeLimit &timeLimit = ownedWing->second;
		if(!timeLimit)
			return false;
		remainingSeconds = timeLimit->seconds();
	}

	const bool isPermanent = row->duration < 0;
	wings.owned[wingId] = isPermanent ? ItemTimeLimit() : TimeLeft(remainingSeconds + row->duration);
	if(wingId == wings.trialWing) { // the player owns the wing now, so the end of the trial must not take it away
		wings.trialState = Wings::TRIAL_ENDED;
		wings.trialWing = 0;
		player.push(WingTrialState{wings.trialState});
	}
	player.push(makeWingList(player));
	return true;
}

void endWingTrial(Player &player)
{
	enum Refusal : uint8_t { NO_TRIAL = 1 };

	auto &wings = player.data<Wings>();
	if(wings.trialState != Wings::TRIAL_RUNNING)
		return player.push(WingTrialFinished{NO_TRIAL});

	const int wing = wings.trialWing;
	wings.trialState = Wings::TRIAL_ENDED;
	wings.trialWing = 0;
	wings.owned.erase(wing);
	if(player.role.ga.wing_id == wing)
		wearWing(player, 0);
	player.push(WingTrialFinished{0});
}
