/*
 * Works out which titles a player owns, for how long, and which one is worn. Ownership lives in
 * the player's Titles data, while the worn title is role.ga.title_id, where 0 means none. Lists
 * and requests go through updateAndGetTitles, which first adds titles whose conditions are met, so
 * a passed barrier needs no report to this code. Expired entries stay in `owned`, so whoever reads
 * it must also check hasExpired.
 */
#include "config/tables/TitleCfg.h"
#include "gameserver/Finery.h"
#include "gameserver/Goods.h"
#include "gameserver/Kept.h"
#include "gameserver/Looks.h"
#include "gameserver/Progress.h"
#include "gameserver/SacredWeapons.h"
#include "gameserver/Strength.h"
#include "gameserver/Targets.h"
#include "gameserver/Town.h"
#include "net/messages/pt_28.h"

// Titles: giving them to players, and wearing them.
namespace {
// The titles that this file gives. The others are in TitleFor.
constexpr int FIRST_TITLE = 1, PASS_TITLE = 2, CARD_TITLE = 6, WEAPONS_TITLE = 7;
constexpr int BLACK_WIND_PASS = 41000209; // barrier id
constexpr size_t WEAPONS_FOR_TITLE = 3;

// try_emplace leaves an existing entry alone, so repeated calls don't change a running time limit.
// The entries added here have no limit.
Titles &updateAndGetTitles(Player &player)
{
	auto &titles = player.data<Titles>();
	titles.owned.try_emplace(FIRST_TITLE); // everybody gets this title for reaching the town
	if(hasPassedBarrier(player, BLACK_WIND_PASS))
		titles.owned.try_emplace(PASS_TITLE);
	if(player.data<SacredWeapons>().all.size() >= WEAPONS_FOR_TITLE)
		titles.owned.try_emplace(WEAPONS_TITLE);
	if(const int wornTitle = player.role.ga.title_id) // a saved role may already wear a title
		titles.owned.try_emplace(wornTitle);
	return titles;
}

// Lists all titles, including those that the player doesn't have.
TitleList makeTitleList(Player &player)
{
	enum State : uint8_t { NOT_OWNED, OWNED, WORN };

	auto &titles = updateAndGetTitles(player);
	const int wornTitle = player.role.ga.title_id;
	TitleList list{.cur_title_id = wornTitle};
	for(auto &[id, row] : table<TitleCfg>().all()) {
		DATA_TITLE_ITEM item{.id = id, .state = NOT_OWNED, .attr = makeAttributeRecord(row.attr_list)};
		const auto ownedTitle = titles.owned.find(id);
		// An expired title is listed like one that was never owned.
		if(ownedTitle != titles.owned.end() && !hasExpired(ownedTitle->second)) {
			const ItemTimeLimit &timeLimit = ownedTitle->second;
			item.state = id == wornTitle ? WORN : OWNED;
			item.remain_time = timeLimit ? int(timeLimit->seconds()) : 0;
			// A title stays new until wearTitle marks it as worn.
			item.new_flag = !titles.wornBefore[id];
		}
		list.titles.push_back(item);
	}
	return list;
}

void sendNewTitleCount(Player &player)
{
	int16_t count = 0;
	for(auto &item : makeTitleList(player).titles)
		if(item.new_flag)
			count++;
	player.push(NewTitleCount{count});
}

void changeTitle(Player &player, int titleId) // 0 for none
{
	constexpr int TITLE_ATTRIBUTE = 48;
	changeLook<PlayerTitleChanged>(player, TITLE_ATTRIBUTE, &DATA_GEN_ATTR::title_id, titleId);
	const TitleRow *row = table<TitleCfg>().get(titleId);
	setAttributesFrom(player, "title", row ? row->attr_list : std::vector<AttrValue>());
}

void wearTitle(Player &player, int titleId)
{
	enum Refusal : uint8_t { NOT_OWNED = 1, EXPIRED = 2, ALREADY_WORN = 3, IN_BATTLE = 4 };

	// A refusal sends back the title that is still worn, not the requested one.
	const auto refuse = [&](Refusal reason) { player.push(TitleChosen{reason, player.role.ga.title_id}); };
	auto &titles = updateAndGetTitles(player);
	const auto ownedTitle = titles.owned.find(titleId);
	if(!isTown(player.scene))
		return refuse(IN_BATTLE);
	// Has to come before the expiry check, which reads the entry that was found.
	if(ownedTitle == titles.owned.end())
		return refuse(NOT_OWNED);
	if(hasExpired(ownedTitle->second))
		return refuse(EXPIRED);
	if(player.role.ga.title_id == titleId)
		return refuse(ALREADY_WORN);

	player.push(TitleChosen{0, titleId});
	// Must happen before sendNewTitleCount, or the title just put on would still count as new.
	titles.wornBefore[titleId] = true;
	changeTitle(player, titleId);
	sendNewTitleCount(player);
}

// Outside towns an expired title stays on; it comes off at the first tick back in a town.
void takeOffExpiredTitle(Player &player)
{
	const auto &owned = player.data<Titles>().owned;
	const auto wornTitle = owned.find(player.role.ga.title_id);
	if(isTown(player.scene) && wornTitle != owned.end() && hasExpired(wornTitle->second))
		changeTitle(player, 0);
}

const GoodsUse titleCard(90450001, [](Player &player) {
	const bool isNew = !updateAndGetTitles(player).owned.contains(CARD_TITLE);
	if(isNew)
		giveTitle(player, CARD_TITLE);
	return isNew;
});

const Kept keptTitles("titles", [](Player &player, Archive &archive) {
	auto &titles = player.data<Titles>();
	// Without wornBefore, titles worn long ago would count as new again after loading.
	archive(titles.owned, titles.wornBefore);
});

const Feature titles([](GameServer &server) {
	server.callOnPlayerEntered(sendNewTitleCount);
	server.callOnPlayerTick(takeOffExpiredTitle);
	server.answer<RequestTitles>([](Player &player, const RequestTitles &) { return makeTitleList(player); });
	server.answer<ChooseTitle>([](Player &player, const ChooseTitle &request) { wearTitle(player, request.title_id); });
});
}

// Giving a title again replaces its entry, so a limited one starts its full duration anew,
// whatever was left. A negative duration means no limit, and an id without a table row is ignored.
void giveTitle(Player &player, int titleId)
{
	const TitleRow *row = table<TitleCfg>().get(titleId);
	if(!row)
		return;
	const bool isPermanent = row->duration < 0;
	updateAndGetTitles(player).owned[titleId] = isPermanent ? ItemTimeLimit() : TimeLeft(row->duration);
	sendNewTitleCount(player);
}
