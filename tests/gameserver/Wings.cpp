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

std::vector<const WingRow *> wardrobe(const Player &player)
{
	return table<WingCfg>().getAllWings(player.role.ga.career, player.role.ga.gender);
}

Wings &wingsOf(Player &player)
{
	auto &wings = player.its<Wings>();
	if(const int worn = player.role.ga.wing_id) // a saved role may already wear one
		wings.own.try_emplace(worn);
	return wings;
}

// Lists all wings for the player's career, including those that the player doesn't have.
SCMD28001 recordOf(Player &player)
{
	enum { LACKING, OWNED, WORN, ON_TRIAL };
	const auto &wings = wingsOf(player);
	SCMD28001 all{.cur_wing_id = player.role.ga.wing_id};
	for(const WingRow *row : wardrobe(player)) {
		DATA_ACQUIRED_WING_ITEM item{.id = row->id, .attr = asRecord(row->attr_list)};
		if(const auto it = wings.own.find(row->id); it != wings.own.end() && !isOver(it->second)) {
			item.state = row->id == all.cur_wing_id ? (row->id == wings.onTrial ? ON_TRIAL : WORN) : OWNED;
			item.remain_time = it->second ? int(it->second->seconds()) : 0;
		}
		all.acquired_wings.push_back(item);
	}
	return all;
}

// Sends the list before SCMD28004, because the client redraws the list when that message arrives.
void wear(Player &player, int wing)
{
	player.role.ga.wing_id = wing;
	player.push(recordOf(player));
	showLook<SCMD28004>(player, WING, &DATA_GEN_ATTR::wing_id, wing);
	const WingRow *row = table<WingCfg>().get(wing);
	strengthen(player, "wing", row ? row->attr_list : std::vector<AttrValue>());
}

void change(Player &player, int wing)
{
	auto &own = wingsOf(player).own;
	const auto refuse = [&](int why) { player.push(SCMD28003{uint8_t(why), player.role.ga.wing_id}); };
	const auto it = own.find(wing);
	if(!isTown(player.scene))
		return refuse(IN_BATTLE);
	if(it == own.end())
		return refuse(NOT_OWNED);
	if(isOver(it->second))
		return refuse(OVER);
	const int now = player.role.ga.wing_id == wing ? 0 : wing;
	player.push(SCMD28003{0, now});
	wear(player, now);
}

// Starts the trial of the first wing for the player's career.
SCMD28005 tryOne(Player &player)
{
	auto &wings = player.its<Wings>();
	const int wing = wardrobe(player)[0]->id;
	if(wings.tried != offered)
		return {uint8_t(wings.tried == taken ? TRIED : ENDED)};
	if(wings.own.contains(wing))
		return {HAS_IT};
	if(player.role.ga.lv < OPENS_AT)
		return {LEVEL};
	wings.tried = taken;
	wings.onTrial = wing;
	wings.own[wing] = TimeLeft(TRIAL_SECONDS);
	wear(player, wing);
	return {0};
}

void checkTrial(Player &player)
{
	const auto &wings = player.its<Wings>();
	if(wings.tried == taken && isOver(wings.own.at(wings.onTrial)))
		endWingTrial(player);
}

void takeOffWhatIsOver(Player &player)
{
	if(!isTown(player.scene))
		return;
	checkTrial(player);
	const auto &own = player.its<Wings>().own;
	const auto worn = own.find(player.role.ga.wing_id);
	if(worn != own.end() && isOver(worn->second))
		wear(player, 0);
}

template <int PLACE> bool useCard(Player &player)
{
	return giveWing(player, wardrobe(player)[PLACE]->id);
}

const GoodsUse crowCard(90073201, useCard<0>);
const GoodsUse phoenixCard(90073202, useCard<1>);
const GoodsUse bluebirdCard(90073203, useCard<2>);
const GoodsUse frostCard(90073204, useCard<3>);
const GoodsUse skyCard(90073205, useCard<4>);
const GoodsUse craneCard(90073206, useCard<5>);

const Kept wardrobes("wings", [](Player &player, Chest &chest) {
	auto &its = player.its<Wings>();
	chest(its.own, its.onTrial, its.tried);
});

struct Invited {
	bool yes = false; // whether the client was told about the trial since the login
};

const Feature wings([](GameServer &server) {
	server.greet([](Player &player) {
		player.push(SCMD28007{player.its<Wings>().tried});
		player.its<Invited>().yes = false;
		checkTrial(player);
	});
	server.go([](Player &player) {
		if(player.role.ga.lv >= OPENS_AT && !std::exchange(player.its<Invited>().yes, true))
			player.push(SCMD28008{});
	});
	server.go(takeOffWhatIsOver);
	server.answer<CCMD28001>([](Player &player, const CCMD28001 &) { return recordOf(player); });
	server.answer<CCMD28003>([](Player &player, const CCMD28003 &asked) { change(player, asked.wing_id); });
	server.answer<CCMD28005>([](Player &player, const CCMD28005 &) { return tryOne(player); });
	server.answer<CCMD28006>([](Player &player, const CCMD28006 &) { endWingTrial(player); });
	server.answer<CCMD28007>([](Player &player, const CCMD28007 &) {
		checkTrial(player);
		return SCMD28007{player.its<Wings>().tried};
	});
});
}

bool giveWing(Player &player, int wing)
{
	const WingRow *row = table<WingCfg>().get(wing);
	auto &own = player.its<Wings>().own;
	const auto before = own.find(wing);
	if(!row || (before != own.end() && !before->second))
		return false;
	const double rest = before == own.end() ? 0 : before->second->seconds();
	own[wing] = row->duration < 0 ? Lent() : TimeLeft(rest + row->duration);
	player.push(recordOf(player));
	return true;
}

void endWingTrial(Player &player)
{
	auto &wings = player.its<Wings>();
	if(wings.tried != taken)
		return player.push(SCMD28006{1});
	wings.tried = ended;
	const int wing = std::exchange(wings.onTrial, 0);
	wings.own.erase(wing);
	if(player.role.ga.wing_id == wing)
		wear(player, 0);
	player.push(SCMD28006{0});
}
