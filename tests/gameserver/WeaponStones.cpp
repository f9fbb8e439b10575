#include "config/tables/GoodsCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/Enums.h"
#include "gameserver/Armory.h"
#include "gameserver/Progress.h"

// Weapon stones. Players find them at five places or buy them for fighting spirit, put them into the weapon, or feed
// them to other stones.
namespace {
enum Draw { NO_COINS = 1, FULL = 2, NO_GOLD = 3 };
enum Move { NOTHING_FOUND = 1, NO_ROOM = 2 };
enum Load { SLOT_CLOSED = 1, NO_STONE = 2, ONLY_FEED = 3 };
enum Unload { BAG_FULL = 1, NOT_LOADED = 2 };
enum Feed { TOP_LEVEL = 2, LOCKED = 3, GONE = 4 };
enum Exchange { NO_SPIRIT = 1, NO_CELL = 2, NOT_SOLD = 4 };
constexpr int PLACES = 5, GOLD_DRAW = 2, GOLD_PRICE = 50, VIP_WITH_GOLD = 3, FEED_STONE = 90;

// The chances to find each stone at the five places, in percent. Otherwise the player only finds fighting spirit.
constexpr int FEED = 86019001;
constexpr struct {
	int stone, chance[PLACES];
} FINDS[] = {
	{FEED, {50, 45, 40, 30, 20}},  {86010101, {8, 14, 15, 14, 12}}, {86010102, {8, 14, 15, 14, 12}},
	{86010103, {0, 4, 9, 13, 16}}, {86010104, {0, 4, 9, 13, 16}},	{86010201, {0, 0, 1, 4, 10}},
	{86010202, {0, 0, 1, 4, 10}},
};

int findAt(Armory &armory, int place)
{
	int luck = armory.chance() % 100;
	for(auto &[stone, chance] : FINDS)
		if((luck -= chance[place - 1]) < 0)
			return stone;
	return 0;
}

// Searches for a stone. A search for coins takes place at the current place, and then leads to the next one by chance,
// or back to the first. A search for gold takes place at the last one and doesn't change the current place.
SCMD15042 look(Player &player, int type)
{
	auto &armory = player.its<Armory>();
	const bool forGold = type == GOLD_DRAW;
	const auto *place = table<WeaponCfg>().get_draw_stone_conf(armory.place);
	int cell = 1;
	while(armory.found.contains(cell))
		cell++;
	if(cell > Armory::FOUND)
		return {FULL};
	if(forGold ? player.role.ga.vip < VIP_WITH_GOLD || !pay(player, RewardType::eGold, GOLD_PRICE)
			   : !pay(player, RewardType::eCoin, place->coin))
		return {uint8_t(forGold ? NO_GOLD : NO_COINS)};
	SCMD15042 reply{.goods_id = findAt(armory, forGold ? PLACES : armory.place)};
	if(reply.goods_id)
		armory.found[reply.cell = cell] = reply.goods_id;
	else
		give(player, {{RewardType::eFightingSpirit, reply.fighting_spirit = 10 * armory.place}});
	if(!forGold) {
		const int rate = player.role.ga.vip ? place->vip_next_place_rate : place->next_place_rate;
		armory.place = armory.place < PLACES && armory.happens(rate) ? armory.place + 1 : 1;
	}
	reply.new_place = armory.place;
	return reply;
}

SCMD15043 moveFound(Player &player)
{
	auto &armory = player.its<Armory>();
	if(armory.found.empty())
		return {NOTHING_FOUND};
	if(armory.bag.size() + armory.found.size() > Armory::STONES)
		return {NO_ROOM};
	SCMD15043 reply;
	for(auto &[cell, goods] : std::exchange(armory.found, {}))
		reply.new_stone_infos.push_back(*putStone(player, goods));
	return reply;
}

SCMD15044 load(Player &player, const CCMD15044 &asked)
{
	auto &armory = player.its<Armory>();
	const auto it = armory.bag.find(asked.stone_id);
	const WeaponRow *weapon = table<WeaponCfg>().get_weapon(player.role.ga.career, armory.forge);
	if(!weapon || asked.cell < 1 || asked.cell > weapon->inlay_num)
		return {SLOT_CLOSED};
	if(it == armory.bag.end())
		return {NO_STONE};
	if(table<GoodsCfg>().get(it->second.goods_id)->subtype == FEED_STONE)
		return {ONLY_FEED};
	SCMD15044 reply{0, asked.stone_id, asked.cell};
	const int16_t left = it->second.cell;
	const auto before = std::find_if(armory.loaded.begin(), armory.loaded.end(),
									 [&](auto &entry) { return entry.second.cell == asked.cell; });
	if(before != armory.loaded.end()) {
		reply.exchange_stone_id = before->first;
		before->second.cell = left;
		armory.bag.insert(armory.loaded.extract(before));
	}
	it->second.cell = asked.cell;
	armory.loaded.insert(armory.bag.extract(it));
	reply.power = tellArmoryStrength(player);
	return reply;
}

SCMD15045 unload(Player &player, ObjId id)
{
	auto &armory = player.its<Armory>();
	const auto it = armory.loaded.find(id);
	const int cell = armory.freeCell();
	if(it == armory.loaded.end())
		return {NOT_LOADED};
	if(!cell)
		return {BAG_FULL};
	it->second.cell = cell;
	armory.bag.insert(armory.loaded.extract(it));
	return {0, id, int16_t(cell), tellArmoryStrength(player)};
}

void gain(DATA_WEAPON_STONE &stone, int exp)
{
	auto &levels = table<WeaponCfg>();
	stone.exp += exp;
	while(levels.get_weapon_stone(stone.goods_id, stone.lv + 1)) {
		const int limit = levels.get_weapon_stone(stone.goods_id, stone.lv)->exp_limit;
		if(stone.exp < limit)
			return;
		stone.exp -= limit;
		stone.lv++;
	}
	stone.exp = 0;
}

int worthOf(const DATA_WEAPON_STONE &stone)
{
	int exp = stone.exp;
	for(int lv = 1; lv <= stone.lv; lv++)
		if(const auto *row = table<WeaponCfg>().get_weapon_stone(stone.goods_id, lv))
			exp += lv == stone.lv ? row->swallowed_exp : row->exp_limit;
	return exp;
}

SCMD15047 feed(Player &player, const CCMD15047 &asked)
{
	auto &armory = player.its<Armory>();
	DATA_WEAPON_STONE *stone = armory.find(asked.stone_id);
	if(!stone)
		return {GONE};
	if(!asked.swallowed_list.empty() && !table<WeaponCfg>().get_weapon_stone(stone->goods_id, stone->lv + 1))
		return {TOP_LEVEL};
	for(ObjId id : asked.swallowed_list) {
		const auto it = armory.bag.find(id);
		if(it == armory.bag.end() || id == asked.stone_id)
			return {GONE};
		if(it->second.is_locked)
			return {LOCKED};
	}
	int exp = 0;
	for(ObjId id : asked.swallowed_list)
		if(const auto eaten = armory.bag.extract(id))
			exp += worthOf(eaten.mapped());
	if(exp)
		gain(*stone, exp);
	const int power = tellArmoryStrength(player);
	return {0, *stone, asked.swallowed_list, power};
}

SCMD15048 exchange(Player &player, ObjId goods)
{
	const auto &sold = table<WeaponCfg>().get_all_exchange_conf();
	const auto it = sold.find(goods.low());
	if(it == sold.end())
		return {NOT_SOLD};
	if(!player.its<Armory>().freeCell())
		return {NO_CELL};
	if(!pay(player, RewardType::eFightingSpirit, it->second.spirit_num))
		return {NO_SPIRIT};
	return {0, *putStone(player, it->first)};
}

std::vector<DATA_WEAPON_STONE> inBag(Player &player)
{
	std::vector<DATA_WEAPON_STONE> stones;
	for(auto &[id, stone] : player.its<Armory>().bag)
		stones.push_back(stone);
	return stones;
}

// Sorts the bag, the best stones first, and closes gaps.
SCMD15049 tidy(Player &player)
{
	std::vector<DATA_WEAPON_STONE *> stones;
	for(auto &[id, stone] : player.its<Armory>().bag)
		stones.push_back(&stone);
	std::stable_sort(stones.begin(), stones.end(), [](auto *a, auto *b) {
		const auto rank = [](auto *stone) {
			return std::tuple(-table<GoodsCfg>().get(stone->goods_id)->color, stone->goods_id, -stone->lv);
		};
		return rank(a) < rank(b);
	});
	for(size_t i = 0; i < stones.size(); i++)
		stones[i]->cell = i + 1;
	return {inBag(player)};
}

const Feature weaponStones([](GameServer &server) {
	server.answer<CCMD15040>([](Player &player, const CCMD15040 &) { return SCMD15040{inBag(player)}; });
	server.answer<CCMD15041>([](Player &player, const CCMD15041 &) {
		auto &armory = player.its<Armory>();
		SCMD15041 reply{uint8_t(armory.place)};
		for(auto &[cell, goods] : armory.found)
			reply.tmp_bags.push_back({int16_t(cell), goods});
		return reply;
	});
	server.answer<CCMD15042>([](Player &player, const CCMD15042 &asked) { return look(player, asked.type); });
	server.answer<CCMD15043>([](Player &player, const CCMD15043 &) { return moveFound(player); });
	server.answer<CCMD15044>(load);
	server.answer<CCMD15045>([](Player &player, const CCMD15045 &asked) { return unload(player, asked.stone_id); });
	server.answer<CCMD15046>([](Player &player, const CCMD15046 &asked) {
		auto &bag = player.its<Armory>().bag;
		const auto it = bag.find(asked.stone_id);
		if(it != bag.end())
			it->second.is_locked = asked.is_locked;
		return SCMD15046{uint8_t(it == bag.end()), asked.stone_id, asked.is_locked};
	});
	server.answer<CCMD15047>(feed);
	server.answer<CCMD15048>([](Player &player, const CCMD15048 &asked) { return exchange(player, asked.stone_id); });
	server.answer<CCMD15049>([](Player &player, const CCMD15049 &) { return tidy(player); });
});
}
