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
constexpr int BLACK_WIND_PASS = 41000209; // a barrier
enum Wear { NOT_OWNED = 1, OVER = 2, WORN_ALREADY = 3, IN_BATTLE = 4 };

Titles &titlesOf(Player &player)
{
	auto &titles = player.its<Titles>();
	titles.own.try_emplace(FIRST); // everybody gets this title for reaching the town
	if(hasPassed(player, BLACK_WIND_PASS))
		titles.own.try_emplace(OF_THE_PASS);
	if(player.its<SacredWeapons>().all.size() >= 3)
		titles.own.try_emplace(OF_THREE_WEAPONS);
	if(const int worn = player.role.ga.title_id) // a saved role may already wear one
		titles.own.try_emplace(worn);
	return titles;
}

SCMD28011 recordOf(Player &player)
{
	enum { LACKING, OWNED, WORN };
	auto &titles = titlesOf(player);
	SCMD28011 all{.cur_title_id = player.role.ga.title_id};
	for(auto &[id, row] : table<TitleCfg>().all()) {
		DATA_TITLE_ITEM item{.id = id, .attr = asRecord(row.attr_list)};
		if(const auto it = titles.own.find(id); it != titles.own.end() && !isOver(it->second)) {
			item.state = id == all.cur_title_id ? WORN : OWNED;
			item.remain_time = it->second ? int(it->second->seconds()) : 0;
			item.new_flag = !titles.seen[id];
		}
		all.titles.push_back(item);
	}
	return all;
}

void tellNew(Player &player)
{
	int16_t fresh = 0;
	for(auto &item : recordOf(player).titles)
		fresh += item.new_flag;
	player.push(SCMD28015{fresh});
}

void wear(Player &player, int title)
{
	auto &titles = titlesOf(player);
	const auto it = titles.own.find(title);
	const auto answer = [&](int ret) { player.push(SCMD28013{uint8_t(ret), ret ? player.role.ga.title_id : title}); };
	if(!isTown(player.scene))
		return answer(IN_BATTLE);
	if(it == titles.own.end())
		return answer(NOT_OWNED);
	if(isOver(it->second))
		return answer(OVER);
	if(player.role.ga.title_id == title)
		return answer(WORN_ALREADY);
	answer(0);
	titles.seen[title] = true;
	showLook<SCMD28014>(player, TITLE, &DATA_GEN_ATTR::title_id, title);
	strengthen(player, "title", table<TitleCfg>().get(title)->attr_list);
	tellNew(player);
}

void takeOffWhatIsOver(Player &player)
{
	const auto &own = player.its<Titles>().own;
	const auto worn = own.find(player.role.ga.title_id);
	if(!isTown(player.scene) || worn == own.end() || !isOver(worn->second))
		return;
	showLook<SCMD28014>(player, TITLE, &DATA_GEN_ATTR::title_id, 0);
	strengthen(player, "title", {});
}

const GoodsUse card(90450001, [](Player &player) {
	const bool isNew = !titlesOf(player).own.contains(BY_CARD);
	if(isNew)
		giveTitle(player, BY_CARD);
	return isNew;
});

const Kept gained("titles",
				  [](Player &player, Chest &chest) { chest(player.its<Titles>().own, player.its<Titles>().seen); });

const Feature titles([](GameServer &server) {
	server.greet(tellNew);
	server.go(takeOffWhatIsOver);
	server.answer<CCMD28011>([](Player &player, const CCMD28011 &) { return recordOf(player); });
	server.answer<CCMD28013>([](Player &player, const CCMD28013 &asked) { wear(player, asked.title_id); });
});
}

void giveTitle(Player &player, int title)
{
	const TitleRow *row = table<TitleCfg>().get(title);
	if(!row)
		return;
	titlesOf(player).own[title] = row->duration < 0 ? Lent() : TimeLeft(row->duration);
	tellNew(player);
}
