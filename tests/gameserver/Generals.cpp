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
// The hero gets 1 / SHARE_FOR_HERO of each general's attributes. OPENS_AT is the required level.
constexpr int SHARE_FOR_HERO = 8, OPENS_AT = 10;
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

void addAttribute(DATA_BATTLE_ATTR &to, int type, int value)
{
	if(type == BattleAttribute::hp)
		to.hp = to.hpLim = to.hp + value;
	for(auto &field : FIELDS)
		if(field.type == type)
			to.*field.value += value;
}

// Each level adds one eighth to the base values, each star one sixth.
void updateGeneralAttributes(DATA_GENERAL_INFO &general)
{
	const double grown = (1 + 0.125 * (general.lv - 1)) * (1 + (general.star_lv - 1) / 6.0);
	general.ba = {};
	for(auto &[type, value] : table<GeneralCfg>().get(general.base_id)->base_attr_list)
		addAttribute(general.ba, type, value * grown);
	general.power = general.ba.power = count_ba_attr_list_power(parse_ba_list(general.ba));
	general.add_power = general.power / SHARE_FOR_HERO;
}

struct TotalBonus {
	int power = 0;
	DATA_BATTLE_ATTR ba;
};

TotalBonus calculateTotalBonus(Player &player)
{
	TotalBonus all;
	for(auto &[id, general] : player.data<Generals>().owned) {
		all.power += general.add_power;
		for(auto &[type, value] : parse_ba_list(general.ba))
			addAttribute(all.ba, type, value / SHARE_FOR_HERO);
	}
	return all;
}

template <class Reply> Reply makeUpgradeReply(Player &player, DATA_GENERAL_INFO &general)
{
	updateGeneralAttributes(general);
	const TotalBonus all = calculateTotalBonus(player);
	setAttributesFrom(player, "generals", parse_ba_list(all.ba));
	sendActiveGeneral(player);
	return {0, general, all.power, all.ba};
}

// ---------------------------------------------------------------- books

struct BookContent {
	int64_t exp = 0, coins = 0;
	std::map<int, int> books;
};

BookContent readBooks(const std::vector<DATA_REWARD_ITEM> &materials)
{
	BookContent lesson;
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
void addGeneralExperience(DATA_GENERAL_INFO &general, int64_t exp, int maxLevel)
{
	exp += general.upgrade_exp;
	for(const GeneralUpgradeRow *next; (next = table<GeneralCfg>().get_base_upgrade(general.lv + 1)); general.lv++) {
		if(exp < next->exp_required || general.lv >= maxLevel) {
			general.upgrade_exp = std::min<int64_t>(exp, next->exp_required - 1);
			return;
		}
		exp -= next->exp_required;
	}
	general.upgrade_exp = 0;
}

GeneralFed feedBooks(Player &player, const FeedGeneral &asked)
{
	DATA_GENERAL_INFO *general = player.data<Generals>().findGeneral(asked.general_id);
	if(!general)
		return {NOT_WON};
	const GeneralUpgradeRow *next = table<GeneralCfg>().get_base_upgrade(general->lv + 1);
	if(!next)
		return {HIGHEST_LEVEL};
	const BookContent lesson = readBooks(asked.materials);
	for(auto &[book, num] : lesson.books)
		if(player.data<Bag>().count(book) < num)
			return {NO_BOOKS};
	if(lesson.books.empty())
		return {NO_BOOKS};
	const int maxLevel = player.role.ga.lv;
	if(general->lv >= maxLevel && general->upgrade_exp + lesson.exp >= next->exp_required)
		return {OVER_ROLE_LEVEL};
	if(lesson.coins > player.role.ga.coin || !pay(player, RewardType::eCoin, lesson.coins))
		return {NO_COINS};
	for(auto &[book, num] : lesson.books)
		takeFromBag(player, book, num);
	addGeneralExperience(*general, lesson.exp, maxLevel);
	return makeUpgradeReply<GeneralFed>(player, *general);
}

// ---------------------------------------------------------------- raising stars and recruiting

GeneralStarUpgraded raiseStar(Player &player, const UpgradeGeneralStar &asked)
{
	DATA_GENERAL_INFO *general = player.data<Generals>().findGeneral(asked.general_id);
	if(!general)
		return {UNKNOWN};
	const GeneralUpstarRow *next = table<GeneralCfg>().get_base_upstar(general->star_lv + 1);
	if(!next)
		return {HIGHEST_STAR};
	const int spirit = table<GeneralCfg>().get(general->base_id)->spirit_id;
	if(player.data<Bag>().count(spirit) < next->spirit_required)
		return {NO_SPIRITS};
	if(!pay(player, RewardType::eCoin, next->coin_required))
		return {TOO_DEAR};
	takeFromBag(player, spirit, next->spirit_required);
	general->star_lv++;
	return makeUpgradeReply<GeneralStarUpgraded>(player, *general);
}

GeneralRecruited recruitGeneral(Player &player, const RecruitGeneral &asked)
{
	const GeneralRow *row = table<GeneralCfg>().get(asked.base_general_id);
	if(!row)
		return {NOBODY};
	if(player.data<Generals>().owned.contains(row->id))
		return {HERE_ALREADY};
	if(!takeFromBag(player, row->spirit_id, row->active_spirit_need))
		return {TOO_FEW_SPIRITS};
	return makeUpgradeReply<GeneralRecruited>(player, giveGeneral(player, row->id, 1, row->star_lv_after_active));
}

FightingGeneralSet setActiveGeneral(Player &player, const SetFightingGeneral &asked)
{
	auto &generals = player.data<Generals>();
	DATA_GENERAL_INFO *general = generals.findGeneral(asked.general_id);
	if(!general)
		return {NOT_HIS, asked.type};
	if(general->fight && asked.type)
		return {READY_ALREADY, asked.type, general->base_id};
	if(asked.type)
		for(auto &[id, other] : generals.owned)
			other.fight = 0;
	general->fight = asked.type;
	sendActiveGeneral(player);
	return {0, asked.type, general->base_id};
}

GeneralList makeGeneralList(Player &player)
{
	const TotalBonus all = calculateTotalBonus(player);
	GeneralList company{.total_add_power = all.power, .total_add_ba = all.ba};
	for(auto &[id, general] : player.data<Generals>().owned)
		company.infos.push_back(general);
	return company;
}

// Players get some goods for generals once their level opens the feature.
struct FirstGoods {
	bool given = false;
};

void sendGeneralsOnEntry(Player &player)
{
	if(player.role.ga.lv >= OPENS_AT && !std::exchange(player.data<FirstGoods>().given, true))
		for(auto [goods, num] : {std::pair{87010001, 30}, {87010002, 12}, {87020001, 34}, {87020002, 6}})
			putIntoBag(player, goods, num);
	// The client needs the list for the badge in town, which must not count generals that the player already has.
	player.push(makeGeneralList(player));
	sendActiveGeneral(player);
}

const Kept company("generals", [](Player &player, Archive &archive) {
	archive(player.data<Generals>().owned, player.data<FirstGoods>().given);
});

const Feature generals([](GameServer &server) {
	server.callOnPlayerEntered(sendGeneralsOnEntry);
	server.answer<RequestGenerals>([](Player &player, const RequestGenerals &) { return makeGeneralList(player); });
	server.answer<RequestFightingGeneral>(
		[](Player &player, const RequestFightingGeneral &) { sendActiveGeneral(player); });
	server.answer<FeedGeneral>(feedBooks);
	server.answer<UpgradeGeneralStar>(raiseStar);
	server.answer<SetFightingGeneral>(setActiveGeneral);
	server.answer<RecruitGeneral>(recruitGeneral);
});
}

DATA_GENERAL_INFO *Generals::findGeneral(ObjId id)
{
	for(auto &[row, general] : owned)
		if(general.id == id)
			return &general;
	return nullptr;
}

DATA_GENERAL_INFO &giveGeneral(Player &player, int generalId, int level, int star)
{
	auto &info = player.data<Generals>().owned[generalId];
	info = {.id = ObjId(player.id.value() * 100 + generalId), .base_id = generalId, .lv = level, .star_lv = star};
	updateGeneralAttributes(info);
	// The new general adds to the hero's attributes.
	player.data<AttributeGains>().bySource["generals"] = parse_ba_list(calculateTotalBonus(player).ba);
	return info;
}

void sendActiveGeneral(Player &player)
{
	FightingGeneral message;
	for(auto &[id, general] : player.data<Generals>().owned)
		if(general.fight)
			message.info = general;
	player.push(message);
}
