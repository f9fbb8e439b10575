#include "gameserver/Generals.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "ui/CombatPower.h"

namespace {
constexpr int SHARE = 8, OPENS_AT = 10; // the hero gets one eighth of each general's attributes; the required level
enum Feeding { NO_COINS = 1, NO_BOOKS = 2, OVER_ROLE_LEVEL = 3, NOT_WON = 4, HIGHEST_LEVEL = 5 };
enum Star { NO_SPIRITS = 1, TOO_DEAR = 2, HIGHEST_STAR = 3, UNKNOWN = 4 };
enum Ready { NOT_HIS = 1, READY_ALREADY = 2 };
enum Coming { TOO_FEW_SPIRITS = 1, HERE_ALREADY = 3, NOBODY = 5 };

struct Field {
	int type;
	int DATA_BATTLE_ATTR::*value;
} constexpr FIELDS[] = {{BattleAttribute::total_attack, &DATA_BATTLE_ATTR::total_attack},
						{BattleAttribute::total_defence, &DATA_BATTLE_ATTR::total_defence},
						{BattleAttribute::hit, &DATA_BATTLE_ATTR::hit},
						{BattleAttribute::crit, &DATA_BATTLE_ATTR::crit},
						{BattleAttribute::tenacity, &DATA_BATTLE_ATTR::tenacity},
						{BattleAttribute::ap, &DATA_BATTLE_ATTR::ap}};

void add(DATA_BATTLE_ATTR &to, int type, int value)
{
	if(type == BattleAttribute::hp)
		to.hp = to.hpLim = to.hp + value;
	for(auto &field : FIELDS)
		if(field.type == type)
			to.*field.value += value;
}

// Each level adds one eighth to the base values, each star one sixth.
void grow(DATA_GENERAL_INFO &general)
{
	const double grown = (1 + 0.125 * (general.lv - 1)) * (1 + (general.star_lv - 1) / 6.0);
	general.ba = {};
	for(auto &[type, value] : table<GeneralCfg>().get(general.base_id)->base_attr_list)
		add(general.ba, type, value * grown);
	general.power = general.ba.power = count_ba_attr_list_power(parse_ba_list(general.ba));
	general.add_power = general.power / SHARE;
}

struct Together {
	int power = 0;
	DATA_BATTLE_ATTR ba;
};

Together together(Player &player)
{
	Together all;
	for(auto &[id, general] : player.its<Generals>().won) {
		all.power += general.add_power;
		for(auto &[type, value] : parse_ba_list(general.ba))
			add(all.ba, type, value / SHARE);
	}
	return all;
}

template <class Reply> Reply raised(Player &player, DATA_GENERAL_INFO &general)
{
	grow(general);
	const Together all = together(player);
	strengthen(player, "generals", parse_ba_list(all.ba));
	tellOnCamp(player);
	return {0, general, all.power, all.ba};
}

// ---------------------------------------------------------------- books

struct Lesson {
	int64_t exp = 0, coins = 0;
	std::map<int, int> books;
};

Lesson lessonOf(const std::vector<DATA_REWARD_ITEM> &materials)
{
	Lesson lesson;
	for(auto &item : materials) {
		const GoodsRow *goods = table<GoodsCfg>().get(item.goods_id);
		if(!goods || goods->type != GoodType::eGeneralGoods || goods->subtype != 2 || item.num <= 0)
			return {};
		lesson.exp += int64_t(goods->other_data.at(0)) * item.num;
		lesson.coins += int64_t(goods->other_data.at(1)) * item.num;
		lesson.books[item.goods_id] += item.num;
	}
	return lesson;
}

// Adds experience, up to the highest level that is allowed now. Experience beyond it is lost.
void learn(DATA_GENERAL_INFO &general, int64_t exp, int cap)
{
	exp += general.upgrade_exp;
	for(const GeneralUpgradeRow *next; (next = table<GeneralCfg>().get_base_upgrade(general.lv + 1)); general.lv++) {
		if(exp < next->exp_required || general.lv >= cap) {
			general.upgrade_exp = std::min<int64_t>(exp, next->exp_required - 1);
			return;
		}
		exp -= next->exp_required;
	}
	general.upgrade_exp = 0;
}

SCMD13502 feed(Player &player, const CCMD13502 &asked)
{
	DATA_GENERAL_INFO *general = player.its<Generals>().find(asked.general_id);
	if(!general)
		return {NOT_WON};
	const GeneralUpgradeRow *next = table<GeneralCfg>().get_base_upgrade(general->lv + 1);
	if(!next)
		return {HIGHEST_LEVEL};
	const Lesson lesson = lessonOf(asked.materials);
	for(auto &[book, num] : lesson.books)
		if(player.its<Bag>().count(book) < num)
			return {NO_BOOKS};
	if(lesson.books.empty())
		return {NO_BOOKS};
	const int cap = player.role.ga.lv;
	if(general->lv >= cap && general->upgrade_exp + lesson.exp >= next->exp_required)
		return {OVER_ROLE_LEVEL};
	if(lesson.coins > player.role.ga.coin || !pay(player, RewardType::eCoin, lesson.coins))
		return {NO_COINS};
	for(auto &[book, num] : lesson.books)
		takeFromBag(player, book, num);
	learn(*general, lesson.exp, cap);
	return raised<SCMD13502>(player, *general);
}

// ---------------------------------------------------------------- spirits

SCMD13503 raiseStar(Player &player, const CCMD13503 &asked)
{
	DATA_GENERAL_INFO *general = player.its<Generals>().find(asked.general_id);
	if(!general)
		return {UNKNOWN};
	const GeneralUpstarRow *next = table<GeneralCfg>().get_base_upstar(general->star_lv + 1);
	if(!next)
		return {HIGHEST_STAR};
	const int spirit = table<GeneralCfg>().get(general->base_id)->spirit_id;
	if(player.its<Bag>().count(spirit) < next->spirit_required)
		return {NO_SPIRITS};
	if(!pay(player, RewardType::eCoin, next->coin_required))
		return {TOO_DEAR};
	takeFromBag(player, spirit, next->spirit_required);
	general->star_lv++;
	return raised<SCMD13503>(player, *general);
}

SCMD13505 call(Player &player, const CCMD13505 &asked)
{
	const GeneralRow *row = table<GeneralCfg>().get(asked.base_general_id);
	if(!row)
		return {NOBODY};
	if(player.its<Generals>().won.contains(row->id))
		return {HERE_ALREADY};
	if(!takeFromBag(player, row->spirit_id, row->active_spirit_need))
		return {TOO_FEW_SPIRITS};
	return raised<SCMD13505>(player, win(player, row->id, 1, row->star_lv_after_active));
}

SCMD13504 makeReady(Player &player, const CCMD13504 &asked)
{
	auto &generals = player.its<Generals>();
	DATA_GENERAL_INFO *general = generals.find(asked.general_id);
	if(!general)
		return {NOT_HIS, asked.type};
	if(general->fight && asked.type)
		return {READY_ALREADY, asked.type, general->base_id};
	if(asked.type)
		for(auto &[id, other] : generals.won)
			other.fight = 0;
	general->fight = asked.type;
	tellOnCamp(player);
	return {0, asked.type, general->base_id};
}

SCMD13500 companyOf(Player &player)
{
	const Together all = together(player);
	SCMD13500 company{.total_add_power = all.power, .total_add_ba = all.ba};
	for(auto &[id, general] : player.its<Generals>().won)
		company.infos.push_back(general);
	return company;
}

// Players get some goods for generals once their level opens the feature.
struct FirstGoods {
	bool given = false;
};

void welcome(Player &player)
{
	if(player.role.ga.lv >= OPENS_AT && !std::exchange(player.its<FirstGoods>().given, true))
		for(auto [goods, num] : {std::pair{87010001, 30}, {87010002, 12}, {87020001, 34}, {87020002, 6}})
			putIntoBag(player, goods, num);
	player.push(companyOf(player)); // so that the badge in town doesn't count generals that the player already has
	tellOnCamp(player);
}

const Kept company("generals", [](Player &player, Chest &archive) {
	archive(player.its<Generals>().won, player.its<FirstGoods>().given);
});

const Feature generals([](GameServer &server) {
	server.greet(welcome);
	server.answer<CCMD13500>([](Player &player, const CCMD13500 &) { return companyOf(player); });
	server.answer<CCMD13501>([](Player &player, const CCMD13501 &) { tellOnCamp(player); });
	server.answer<CCMD13502>(feed);
	server.answer<CCMD13503>(raiseStar);
	server.answer<CCMD13504>(makeReady);
	server.answer<CCMD13505>(call);
});
}

DATA_GENERAL_INFO *Generals::find(ObjId id)
{
	for(auto &[row, general] : won)
		if(general.id == id)
			return &general;
	return nullptr;
}

DATA_GENERAL_INFO &win(Player &player, int general, int level, int star)
{
	auto &info = player.its<Generals>().won[general];
	info = {.id = ObjId(player.id.value() * 100 + general), .base_id = general, .lv = level, .star_lv = star};
	grow(info);
	// The new general adds to the hero's attributes.
	player.its<Gains>().bySource["generals"] = parse_ba_list(together(player).ba);
	return info;
}

void tellOnCamp(Player &player)
{
	SCMD13501 told;
	for(auto &[id, general] : player.its<Generals>().won)
		if(general.fight)
			told.info = general;
	player.push(told);
}
