/*
 * Keeps each player's generals and handles the requests to feed, star up, recruit and activate
 * them. A request is checked first and paid for last, so a refusal leaves the player's goods,
 * coins and generals unchanged. After an upgrade, completeUpgrade() recalculates the general from
 * its table row, level and star, then sums the shares of all owned generals into the hero's
 * attributes under the source "generals". The general who fights is marked by `fight` and pushed
 * to the client separately. The generals are kept together with the flag for the first goods.
 */
#include "gameserver/Generals.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Strength.h"
#include "ui/CombatPower.h"

// Generals, who fight beside the hero and add to the hero's attributes.
namespace {
constexpr int OPENS_AT = 10; // the required player level

// ---------------------------------------------------------------- attributes

constexpr int SHARE_FOR_HERO = 8; // the hero gets 1 / SHARE_FOR_HERO of each general's attributes

// Maps attribute types to their fields. Hp is missing because addAttribute() has to set two fields
// for it.
constexpr struct {
	int type;
	int DATA_BATTLE_ATTR::*field;
} ATTRIBUTES[] = {{BattleAttribute::total_attack, &DATA_BATTLE_ATTR::total_attack},
				  {BattleAttribute::total_defence, &DATA_BATTLE_ATTR::total_defence},
				  {BattleAttribute::hit, &DATA_BATTLE_ATTR::hit},
				  {BattleAttribute::crit, &DATA_BATTLE_ATTR::crit},
				  {BattleAttribute::tenacity, &DATA_BATTLE_ATTR::tenacity},
				  {BattleAttribute::ap, &DATA_BATTLE_ATTR::ap}};

// Types that are neither hp nor in ATTRIBUTES change nothing.
void addAttribute(DATA_BATTLE_ATTR &target, int type, int value)
{
	if(type == BattleAttribute::hp) {
		target.hp += value;
		target.hpLim = target.hp;
	}
	for(auto &attribute : ATTRIBUTES)
		if(attribute.type == type)
			target.*attribute.field += value;
}

// Each level adds one eighth to the base values, each star one sixth.
void updateGeneralAttributes(DATA_GENERAL_INFO &general)
{
	// With level 9 and star 4, the factors are 1 + 0.125 * 8 = 2 and 1 + 3 / 6 = 1.5, so a base
	// value of 100 becomes 300.
	const double levelFactor = 1 + 0.125 * (general.lv - 1);
	const double starFactor = 1 + (general.star_lv - 1) / 6.0;
	const double factor = levelFactor * starFactor;

	// Starts from zero, because addAttribute() adds to what is there. Repeated calls therefore
	// give the same result.
	general.ba = {};
	// The general's row must exist, since the lookup isn't checked. The product is cut to a whole
	// number when it is passed on.
	for(auto &[type, baseValue] : table<GeneralCfg>().get(general.base_id)->base_attr_list)
		addAttribute(general.ba, type, baseValue * factor);
	general.power = count_ba_attr_list_power(parse_ba_list(general.ba));
	general.ba.power = general.power;
	general.add_power = general.power / SHARE_FOR_HERO;
}

// What all generals together add to the hero.
struct TotalBonus {
	int power = 0;
	DATA_BATTLE_ATTR attributes;
};

TotalBonus calculateTotalBonus(Player &player)
{
	TotalBonus total;
	for(auto &[id, general] : player.data<Generals>().owned) {
		total.power += general.add_power;
		// Each general's value is divided before it is added, so the fractions are lost one by
		// one: two generals with 15 attack give 1 + 1 = 2, not 30 / 8 = 3. All owned generals
		// count, not just the one who fights.
		for(auto &[type, value] : parse_ba_list(general.ba))
			addAttribute(total.attributes, type, value / SHARE_FOR_HERO);
	}
	return total;
}

// Updates the attributes of a general who has improved, and those of the hero. Returns the reply with the new values.
template <class Reply> Reply completeUpgrade(Player &player, DATA_GENERAL_INFO &general)
{
	// This must come first, because the total is built from the attributes stored in each general.
	updateGeneralAttributes(general);
	const TotalBonus total = calculateTotalBonus(player);
	// Passes the sum over all generals, not just what this upgrade added.
	setAttributesFrom(player, "generals", parse_ba_list(total.attributes));
	sendActiveGeneral(player);
	// The leading 0 means success; refusals put their reason there. Each Reply type must take
	// these four values in this order.
	return {0, general, total.power, total.attributes};
}

// ---------------------------------------------------------------- books

// What a general learns from some books, and the price for it.
struct Lesson {
	int64_t exp = 0, coins = 0;
	std::map<int, int> books; // number by goods id; empty if some of the goods aren't books
};

Lesson makeLesson(const std::vector<DATA_REWARD_ITEM> &materials)
{
	constexpr int BOOK_SUBTYPE = 2;

	Lesson lesson;
	for(auto &item : materials) {
		const GoodsRow *goods = table<GoodsCfg>().get(item.goods_id);
		const bool isBook = goods && goods->type == GoodType::eGeneralGoods && goods->subtype == BOOK_SUBTYPE;
		// One bad item rejects the whole request. A negative number would otherwise lower the
		// price and the experience.
		if(!isBook || item.num <= 0)
			return {};
		const int exp = goods->other_data.at(0), coins = goods->other_data.at(1);
		lesson.exp += int64_t(exp) * item.num;
		lesson.coins += int64_t(coins) * item.num;
		// Entries for the same book are merged. If 3 and 2 of a book came separately, a bag with 3
		// would pass a check of each entry, but it fails the check for 5.
		lesson.books[item.goods_id] += item.num;
	}
	return lesson;
}

// Adds experience, up to the highest level that is allowed now. Experience beyond it is lost.
void addGeneralExperience(DATA_GENERAL_INFO &general, int64_t exp, int maxLevel)
{
	// Suppose a general at level 3 has 50 experience and gets 200, and levels 4 and 5 need 100 and
	// 200. The sum of 250 pays for level 4, and the remaining 150 is kept as progress towards
	// level 5.
	exp += general.upgrade_exp;
	while(const GeneralUpgradeRow *nextLevel = table<GeneralCfg>().get_base_upgrade(general.lv + 1)) {
		if(exp < nextLevel->exp_required || general.lv >= maxLevel) {
			// Below the requirement, this keeps `exp` as it is. At the level limit it stops one
			// short, for example at 99 of 100.
			general.upgrade_exp = std::min<int64_t>(exp, nextLevel->exp_required - 1);
			return;
		}
		exp -= nextLevel->exp_required;
		general.lv++;
	}
	// The table has no further level, so there is nothing to make progress towards.
	general.upgrade_exp = 0;
}

GeneralFed feedBooks(Player &player, const FeedGeneral &request)
{
	enum Refusal : uint8_t { NO_COINS = 1, NO_BOOKS = 2, ABOVE_PLAYER_LEVEL = 3, NOT_OWNED = 4, HIGHEST_LEVEL = 5 };

	DATA_GENERAL_INFO *general = player.data<Generals>().findGeneral(request.general_id);
	if(!general)
		return {NOT_OWNED};
	const GeneralUpgradeRow *nextLevel = table<GeneralCfg>().get_base_upgrade(general->lv + 1);
	if(!nextLevel)
		return {HIGHEST_LEVEL};
	const Lesson lesson = makeLesson(request.materials);
	if(lesson.books.empty())
		return {NO_BOOKS};
	for(auto &[book, num] : lesson.books)
		if(player.data<Bag>().count(book) < num)
			return {NO_BOOKS};
	const int maxLevel = player.role.ga.lv;
	// A general at the player's level can still collect experience as long as it doesn't complete
	// the next level. With 60 of 100, books worth 39 are accepted and books worth 40 are refused.
	if(general->lv >= maxLevel && general->upgrade_exp + lesson.exp >= nextLevel->exp_required)
		return {ABOVE_PLAYER_LEVEL};
	// The 64-bit price is compared first, so pay() never gets a sum above the player's coins.
	// Paying is the last check, because it already takes the coins.
	if(lesson.coins > player.role.ga.coin || !pay(player, RewardType::eCoin, lesson.coins))
		return {NO_COINS};

	for(auto &[book, num] : lesson.books)
		takeFromBag(player, book, num);
	addGeneralExperience(*general, lesson.exp, maxLevel);
	return completeUpgrade<GeneralFed>(player, *general);
}

// ---------------------------------------------------------------- raising stars and recruiting

GeneralStarUpgraded raiseStar(Player &player, const UpgradeGeneralStar &request)
{
	enum Refusal : uint8_t { NO_SPIRITS = 1, NO_COINS = 2, HIGHEST_STAR = 3, NOT_OWNED = 4 };

	DATA_GENERAL_INFO *general = player.data<Generals>().findGeneral(request.general_id);
	if(!general)
		return {NOT_OWNED};
	const GeneralUpstarRow *nextStar = table<GeneralCfg>().get_base_upstar(general->star_lv + 1);
	if(!nextStar)
		return {HIGHEST_STAR};
	const int spirit = table<GeneralCfg>().get(general->base_id)->spirit_id;
	// Checked before paying, or a player without enough spirits would lose the coins.
	if(player.data<Bag>().count(spirit) < nextStar->spirit_required)
		return {NO_SPIRITS};
	if(!pay(player, RewardType::eCoin, nextStar->coin_required))
		return {NO_COINS};

	takeFromBag(player, spirit, nextStar->spirit_required);
	general->star_lv++;
	return completeUpgrade<GeneralStarUpgraded>(player, *general);
}

GeneralRecruited recruitGeneral(Player &player, const RecruitGeneral &request)
{
	enum Refusal : uint8_t { NO_SPIRITS = 1, ALREADY_OWNED = 3, UNKNOWN_GENERAL = 5 };

	const GeneralRow *row = table<GeneralCfg>().get(request.base_general_id);
	if(!row)
		return {UNKNOWN_GENERAL};
	if(player.data<Generals>().owned.contains(row->id))
		return {ALREADY_OWNED};
	// This both checks and takes the spirits, so it has to follow the other refusals.
	if(!takeFromBag(player, row->spirit_id, row->active_spirit_need))
		return {NO_SPIRITS};

	DATA_GENERAL_INFO &general = giveGeneral(player, row->id, 1, row->star_lv_after_active);
	return completeUpgrade<GeneralRecruited>(player, general);
}

// ---------------------------------------------------------------- the general who fights beside the hero

FightingGeneralSet setActiveGeneral(Player &player, const SetFightingGeneral &request)
{
	enum Refusal : uint8_t { NOT_OWNED = 1, ALREADY_ACTIVE = 2 };

	auto &generals = player.data<Generals>();
	DATA_GENERAL_INFO *general = generals.findGeneral(request.general_id);
	if(!general)
		return {NOT_OWNED, request.type};
	const bool shallFight = request.type != 0;
	// Type 0 withdraws the general and is accepted even if the general wasn't fighting.
	if(shallFight && general->fight)
		return {ALREADY_ACTIVE, request.type, general->base_id};

	// At most one general may fight, so the others are withdrawn first.
	if(shallFight)
		for(auto &[id, otherGeneral] : generals.owned)
			otherGeneral.fight = 0;
	general->fight = request.type;
	sendActiveGeneral(player);
	return {0, request.type, general->base_id};
}

GeneralList makeGeneralList(Player &player)
{
	const TotalBonus total = calculateTotalBonus(player);
	GeneralList list{.total_add_power = total.power, .total_add_ba = total.attributes};
	for(auto &[id, general] : player.data<Generals>().owned)
		list.infos.push_back(general);
	return list;
}

// Players get some goods for generals once their level opens the feature.
struct FirstGoods {
	bool given = false;
};

void onPlayerEntered(Player &player)
{
	// Also reaches roles that enter with a sufficient level but haven't received the goods yet.
	giveFirstGoodsForGenerals(player);
	// The client needs the list for the badge in town, which must not count generals that the player already has.
	player.push(makeGeneralList(player));
	sendActiveGeneral(player);
}

const Kept keptGenerals("generals", [](Player &player, Archive &archive) {
	auto &owned = player.data<Generals>().owned;
	archive(owned, player.data<FirstGoods>().given);
	// Other functions here use the row of an owned general without checking it, so `owned` must
	// not hold generals whose row is gone.
	forgetRemovedRows<GeneralCfg>(owned);
});

const Feature generals([](GameServer &server) {
	server.callOnPlayerEntered(onPlayerEntered);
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
	// The map is keyed by table row, but requests carry the general's own id, hence the search.
	for(auto &[baseId, general] : owned)
		if(general.id == id)
			return &general;
	return nullptr;
}

// Replaces a general that the player already has, including level and stars. It sends nothing to
// the client, which is left to the caller.
DATA_GENERAL_INFO &giveGeneral(Player &player, int generalId, int level, int star)
{
	auto &general = player.data<Generals>().owned[generalId];
	// Player 1201001 and general 7 give the id 120100107.
	general = {.id = ObjId(player.id.value() * 100 + generalId), .base_id = generalId, .lv = level, .star_lv = star};
	updateGeneralAttributes(general);
	// The new general adds to the hero's attributes.
	player.data<AttributeGains>().bySource["generals"] = parse_ba_list(calculateTotalBonus(player).attributes);
	return general;
}

void giveFirstGoodsForGenerals(Player &player)
{
	constexpr GoodsNum FIRST_GOODS[] = {{87010001, 30}, {87010002, 12}, {87020001, 34}, {87020002, 6}};
	bool &given = player.data<FirstGoods>().given;
	// Below the level, `given` stays false, so a later call can still hand out the goods.
	if(player.role.ga.lv < OPENS_AT || given)
		return;
	given = true;
	for(auto &[goodsId, num] : FIRST_GOODS)
		putIntoBag(player, goodsId, num);
}

void sendActiveGeneral(Player &player)
{
	// If no general fights, the message goes out with its default `info`.
	FightingGeneral message;
	for(auto &[id, general] : player.data<Generals>().owned)
		if(general.fight)
			message.info = general;
	player.push(message);
}
