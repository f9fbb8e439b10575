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

namespace {
constexpr int TITLE = 48, FIRST = 1, OF_THE_PASS = 2, BY_CARD = 6, OF_THREE_WEAPONS = 7;
constexpr int BLACK_WIND_PASS = 41000209; // barrier id
enum Wear { NOT_OWNED = 1, OVER = 2, WORN_ALREADY = 3, IN_BATTLE = 4 };

Titles &updateAndGetTitles(Player &player)
{
	auto &titles = player.data<Titles>();
	titles.owned.try_emplace(FIRST); // everybody gets this title for reaching the town
	if(hasPassedBarrier(player, BLACK_WIND_PASS))
		titles.owned.try_emplace(OF_THE_PASS);
	if(player.data<SacredWeapons>().all.size() >= 3)
		titles.owned.try_emplace(OF_THREE_WEAPONS);
	if(const int worn = player.role.ga.title_id) // a saved role may already wear a title
		titles.owned.try_emplace(worn);
	return titles;
}

TitleList makeTitleList(Player &player)
{
	enum { LACKING, OWNED, WORN };
	auto &titles = updateAndGetTitles(player);
	TitleList all{.cur_title_id = player.role.ga.title_id};
	for(auto &[id, row] : table<TitleCfg>().all()) {
		DATA_TITLE_ITEM item{.id = id, .attr = makeAttributeRecord(row.attr_list)};
		if(const auto it = titles.owned.find(id); it != titles.owned.end() && !hasExpired(it->second)) {
			item.state = id == all.cur_title_id ? WORN : OWNED;
			item.remain_time = it->second ? int(it->second->seconds()) : 0;
			item.new_flag = !titles.wornBefore[id];
		}
		all.titles.push_back(item);
	}
	return all;
}

void sendNewTitleCount(Player &player)
{
	int16_t fresh = 0;
	for(auto &item : makeTitleList(player).titles)
		fresh += item.new_flag;
	player.push(NewTitleCount{fresh});
}

void wearTitle(Player &player, int title)
{
	auto &titles = updateAndGetTitles(player);
	const auto it = titles.owned.find(title);
	const auto answer = [&](int ret) { player.push(TitleChosen{uint8_t(ret), ret ? player.role.ga.title_id : title}); };
	if(!isTown(player.scene))
		return answer(IN_BATTLE);
	if(it == titles.owned.end())
		return answer(NOT_OWNED);
	if(hasExpired(it->second))
		return answer(OVER);
	if(player.role.ga.title_id == title)
		return answer(WORN_ALREADY);
	answer(0);
	titles.wornBefore[title] = true;
	changeLook<PlayerTitleChanged>(player, TITLE, &DATA_GEN_ATTR::title_id, title);
	setAttributesFrom(player, "title", table<TitleCfg>().get(title)->attr_list);
	sendNewTitleCount(player);
}

void takeOffExpiredTitle(Player &player)
{
	const auto &own = player.data<Titles>().owned;
	const auto worn = own.find(player.role.ga.title_id);
	if(!isTown(player.scene) || worn == own.end() || !hasExpired(worn->second))
		return;
	changeLook<PlayerTitleChanged>(player, TITLE, &DATA_GEN_ATTR::title_id, 0);
	setAttributesFrom(player, "title", {});
}

const GoodsUse card(90450001, [](Player &player) {
	const bool isNew = !updateAndGetTitles(player).owned.contains(BY_CARD);
	if(isNew)
		giveTitle(player, BY_CARD);
	return isNew;
});

const Kept gained("titles", [](Player &player, Archive &chest) {
	chest(player.data<Titles>().owned, player.data<Titles>().wornBefore);
});

const Feature titles([](GameServer &server) {
	server.callOnPlayerEntered(sendNewTitleCount);
	server.callOnPlayerTick(takeOffExpiredTitle);
	server.answer<RequestTitles>([](Player &player, const RequestTitles &) { return makeTitleList(player); });
	server.answer<ChooseTitle>([](Player &player, const ChooseTitle &asked) { wearTitle(player, asked.title_id); });
});
}

void giveTitle(Player &player, int titleId)
{
	const TitleRow *row = table<TitleCfg>().get(titleId);
	if(!row)
		return;
	updateAndGetTitles(player).owned[titleId] = row->duration < 0 ? ItemTimeLimit() : TimeLeft(row->duration);
	sendNewTitleCount(player);
}
