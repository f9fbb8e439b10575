#include "gameserver/Lottery.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/SacredWeapons.h"
#include "gameserver/Tasks.h"
#include "gameserver/Welfare.h"

// The lottery: three pools for everybody, and a secret one for VIPs.
namespace {
// The type of a single draw in requests. Ten draws from the same pool have the next higher number.
enum Pool { BREEZE = 1, GOLDEN = 3, SECOND_GOLDEN = 13 };
constexpr int BREEZE_PRICE = 5000, TEN_BREEZE_PRICE = 45000; // coins
constexpr int GOLDEN_PRICE = 40, TEN_GOLDEN_PRICE = 360, SECRET_PRICE = 100; // gold, before the discount
constexpr int FREE_BREEZES_PER_DAY = 5;

struct TodaysDraws {
	int freeBreezes = 0;
};

int goldPricePercent() // current gold prices of draws, in percent of the normal ones; lower during two events
{
	constexpr int FULL_PRICE = 100, EVENT_PRICE = 90;
	auto &calendar = the<ActivityCalendar>();
	const bool isEvent =
		calendar.findOpenEvent(ActivityKind::cheapDraws) || calendar.findOpenEvent(ActivityKind::mergedDraws);
	return isEvent ? EVENT_PRICE : FULL_PRICE;
}

int currentGoldPrice(int normalPrice)
{
	return normalPrice * goldPricePercent() / 100;
}

// ---------------------------------------------------------------- drawing prizes

template <class Rows, class GetWeight>
auto &pickWeighted(Lottery &lottery, const Rows &rows, const GetWeight &getWeight)
{
	int totalWeight = 0;
	for(auto &row : rows)
		totalWeight += getWeight(row);

	int random = lottery.random() % totalWeight;
	for(auto &row : rows) {
		random -= getWeight(row);
		if(random < 0)
			return row;
	}
	throw std::logic_error("a pool without weights");
}

DATA_REWARD_ITEM drawPrize(Lottery &lottery, const std::map<int, DrawRow> &pool)
{
	const DrawRow &row = pickWeighted(lottery, pool, [](auto &entry) { return entry.second.weight; }).second;
	return {RewardType::eGoods, row.goods_num, row.goods_id};
}

// Some prizes, such as sacred weapons, become more likely the longer the player hasn't won them.
int goldenPrizeWeight(Lottery &lottery, const GoldenDrawRow &row)
{
	if(!row.inc_drawtimes)
		return row.init_weight;
	const int increases = lottery.drawsSinceWon[row.goods_id] / row.inc_drawtimes;
	return row.init_weight + increases * row.inc_weight;
}

DATA_REWARD_ITEM drawGoldenPrize(Lottery &lottery)
{
	const auto &prizes = table<DrawCfg>().getGoldPrizes();
	const GoldenDrawRow &prize =
		pickWeighted(lottery, prizes, [&](auto &entry) { return goldenPrizeWeight(lottery, entry.second); }).second;
	for(auto &[goodsId, row] : prizes)
		lottery.drawsSinceWon[goodsId]++;
	lottery.drawsSinceWon[prize.goods_id] = 0;
	return {RewardType::eGoods, prize.goods_num, prize.goods_id};
}

// The result of a single draw.
DATA_REWARD_ITEM drawOnePrize(Lottery &lottery, Pool pool)
{
	return pool == BREEZE ? drawPrize(lottery, table<DrawCfg>().getCoinPrizes()) : drawGoldenPrize(lottery);
}

// Ten draws and a guaranteed good prize have to fit into a list of ten entries. So the tenth draw is repeated until it
// equals an earlier one and can be merged with it.
std::vector<DATA_REWARD_ITEM> drawTenPrizes(Lottery &lottery, Pool pool)
{
	const auto &cfg = table<DrawCfg>();
	std::vector<DATA_REWARD_ITEM> prizes;
	while(prizes.size() < 9)
		prizes.push_back(drawOnePrize(lottery, pool));

	while(true) {
		const auto drawsSinceWon = lottery.drawsSinceWon;
		const DATA_REWARD_ITEM tenthPrize = drawOnePrize(lottery, pool);
		const auto samePrize = std::ranges::find(prizes, tenthPrize.goods_id, &DATA_REWARD_ITEM::goods_id);
		if(samePrize != prizes.end() && !cfg.checkGoldenSpecByID(tenthPrize.goods_id)) {
			samePrize->num += tenthPrize.num;
			break;
		}
		lottery.drawsSinceWon = drawsSinceWon; // the player doesn't get this prize, so the draw doesn't count
	}

	const auto &guaranteedPool = pool == BREEZE ? cfg.getGuaranteedCoinPrizes() : cfg.getGuaranteedGoldPrizes();
	prizes.push_back(drawPrize(lottery, guaranteedPool));
	return prizes;
}

// ---------------------------------------------------------------- the three pools for everybody

// Sacred weapons are activated at once. A weapon that the player already has is turned into its spirits.
LotteryDrawn givePrizes(Player &player, std::vector<DATA_REWARD_ITEM> prizes)
{
	constexpr int WEAPON_TO_SPIRIT = 10000; // difference between the goods ids of a sacred weapon and of its spirit
	const auto &weaponCfg = table<SacredWeaponCfg>();

	LotteryDrawn reply;
	for(auto &prize : prizes) {
		prize.goods_id = goodsIdForCareer(prize.goods_id, player.role.ga.career);
		const auto weapons = weaponCfg.get_all_sacred_weapons();
		const auto weapon = std::ranges::find(weapons, prize.goods_id, &SacredWeaponRow::icon);
		if(weapon == weapons.end()) {
			giveRewards(player, {prize});
			continue;
		}

		const int weaponId = (*weapon)->id;
		if(activateSacredWeapon(player, weaponId)) {
			reply.active_info.push_back(weaponId);
			continue;
		}
		const int spiritId = prize.goods_id + WEAPON_TO_SPIRIT;
		const int spirits = weaponCfg.get_base_star(weaponId, 0)->required_goods[0].num;
		putIntoBag(player, spiritId, spirits);
		reply.already_active_info.push_back({weaponId, spiritId, spirits});
	}
	reply.draw_result = std::move(prizes);
	return reply;
}

enum Refusal : uint8_t { NONE, NO_COINS, NO_GOLD, UNKNOWN_POOL = 6 };

Refusal payForBreeze(Player &player, bool isTenDraws)
{
	constexpr int COOLDOWN_SECONDS = 600; // from one free draw to the next
	if(!isTenDraws && availableFreeBreezeDraws(player) > 0) {
		player.dailyData<TodaysDraws>().freeBreezes++;
		player.data<Lottery>().nextFreeBreeze = the<WallClock>().now() + COOLDOWN_SECONDS;
		return NONE;
	}
	if(isTenDraws && takeFromBag(player, DRAW_BREEZE10_GOODS_ID, 1))
		return NONE;
	const int coins = isTenDraws ? TEN_BREEZE_PRICE : BREEZE_PRICE;
	return pay(player, RewardType::eCoin, coins) ? NONE : NO_COINS;
}

Refusal payForGolden(Player &player, Pool pool, bool isTenDraws)
{
	constexpr int COOLDOWN_SECONDS = 2 * 86400; // from one free draw to the next
	auto &lottery = player.data<Lottery>();
	double &nextFree = pool == GOLDEN ? lottery.nextFreeGolden : lottery.nextFreeSecond;
	const double now = the<WallClock>().now();
	if(!isTenDraws && nextFree <= now) {
		nextFree = now + COOLDOWN_SECONDS;
		return NONE;
	}
	const int gold = currentGoldPrice(isTenDraws ? TEN_GOLDEN_PRICE : GOLDEN_PRICE);
	return pay(player, RewardType::eGold, gold) ? NONE : NO_GOLD;
}

void countDrawsForEvents(Player &player, Pool pool, int draws)
{
	constexpr int FIRST_LAMP = 91410001, LAMP_KINDS = 3, FODDER = 88050001; // FIRST_LAMP and FODDER are goods ids
	for(int event : {ActivityKind::drawRanks, ActivityKind::drawSteps, ActivityKind::todaysDraws})
		countActivityProgress(player, event, draws);
	if(the<ActivityCalendar>().findOpenEvent(ActivityKind::lampsWithDraws))
		putIntoBag(player, FIRST_LAMP + player.data<Lottery>().random() % LAMP_KINDS, draws);
	if(the<ActivityCalendar>().findOpenEvent(ActivityKind::mountsAndDraws))
		putIntoBag(player, FODDER, draws);
	countActivityProgress(player, ActivityKind::drawsOfEachKind, draws, pool == BREEZE ? 1 : 2);
}

LotteryDrawn drawLottery(Player &player, const DrawLottery &request)
{
	const bool isTenDraws =
		request.type == BREEZE + 1 || request.type == GOLDEN + 1 || request.type == SECOND_GOLDEN + 1;
	const Pool pool = Pool(request.type - (isTenDraws ? 1 : 0));
	if(pool != BREEZE && pool != GOLDEN && pool != SECOND_GOLDEN)
		return {UNKNOWN_POOL};

	const Refusal refusal = pool == BREEZE ? payForBreeze(player, isTenDraws) : payForGolden(player, pool, isTenDraws);
	if(refusal != NONE)
		return {refusal};

	// A player always wins jade stones with the first single draw for gold. The tutorial needs them.
	const DATA_REWARD_ITEM firstGoldenPrize{RewardType::eGoods, 2, 82140201};
	auto &lottery = player.data<Lottery>();
	std::vector<DATA_REWARD_ITEM> prizes;
	if(isTenDraws)
		prizes = drawTenPrizes(lottery, pool);
	else if(pool != BREEZE && lottery.points == 0)
		prizes = {firstGoldenPrize};
	else
		prizes = {drawOnePrize(lottery, pool)};
	auto reply = givePrizes(player, std::move(prizes));

	const int draws = isTenDraws ? 10 : 1;
	if(pool != BREEZE)
		lottery.points += draws;
	countDailyTaskProgress(player, FunctionIDS::Draw, draws);
	countDrawsForEvents(player, pool, draws);
	sendBadgeCounts(player);
	return reply;
}

// ---------------------------------------------------------------- the secret pool

// The prizes of the secret draw: all goods for which the goods table names this draw as a source.
std::vector<DATA_REWARD_ITEM> secretPrizes(Player &player)
{
	constexpr int SPIRITS = 10;
	std::vector<DATA_REWARD_ITEM> prizes;
	for(auto &[id, goods] : table<GoodsCfg>().all()) {
		const bool isSecretPrize = std::ranges::count(goods.output, "drawspec") > 0;
		if(!isSecretPrize || goodsIdForCareer(id, player.role.ga.career) != id)
			continue;
		const bool isSingle = goods.type == GoodType::eEquip || goods.type == GoodType::eStone;
		prizes.push_back({RewardType::eGoods, isSingle ? 1 : SPIRITS, id});
	}
	return prizes;
}

SecretLotteryPrizes showSecretPrizes(Player &player, const RequestSecretLotteryPrizes &)
{
	const auto prizes = secretPrizes(player);
	return {{prizes.front()}, {prizes.end() - 3, prizes.end()}};
}

SecretLotteryDrawn drawSecret(Player &player, const DrawSecretLottery &)
{
	enum Refusal : uint8_t { VIP_LEVEL_TOO_LOW = 1, NO_GOLD };
	constexpr int MIN_VIP_LEVEL = 8;
	if(player.role.ga.vip < MIN_VIP_LEVEL)
		return {VIP_LEVEL_TOO_LOW};
	if(!pay(player, RewardType::eGold, currentGoldPrice(SECRET_PRICE)))
		return {NO_GOLD};

	const auto prizes = secretPrizes(player);
	const DATA_REWARD_ITEM &prize = prizes[player.data<Lottery>().random() % prizes.size()];
	giveRewards(player, {prize});
	countDailyTaskProgress(player, FunctionIDS::Draw);
	return {0, {prize}};
}

// ---------------------------------------------------------------- the feature

// Updates the badge in town when the number of free draws changes.
void updateFreeDraws(Player &player)
{
	auto &reportedFreeDraws = player.data<Lottery>().reportedFreeDraws;
	const int freeDraws = availableFreeBreezeDraws(player) + availableFreeGoldenDraws(player);
	const bool hasChanged = reportedFreeDraws && *reportedFreeDraws != freeDraws;
	reportedFreeDraws = freeDraws;
	if(hasChanged)
		sendBadgeCounts(player);
}

const Kept keptLottery("lottery", [](Player &player, Archive &archive) {
	auto &lottery = player.data<Lottery>();
	archive(lottery.nextFreeBreeze, lottery.nextFreeGolden, lottery.nextFreeSecond, lottery.points,
			lottery.drawsSinceWon, lottery.random);
});

const Kept keptFreeDraws("freeDraws", serializeToday<TodaysDraws, &TodaysDraws::freeBreezes>);

const Feature lottery([](GameServer &server) {
	server.callOnPlayerTick(updateFreeDraws);
	answerAndUpdateDaily<RequestLotteryState>(server, makeLotteryInfo);
	server.answer<DrawLottery>(drawLottery);
	server.answer<RequestSecretLotteryPrizes>(showSecretPrizes);
	server.answer<DrawSecretLottery>(drawSecret);
});
}

int availableFreeBreezeDraws(Player &player)
{
	if(player.data<Lottery>().nextFreeBreeze > the<WallClock>().now())
		return 0;
	return FREE_BREEZES_PER_DAY - player.dailyData<TodaysDraws>().freeBreezes;
}

int availableFreeGoldenDraws(Player &player)
{
	return player.data<Lottery>().nextFreeGolden <= the<WallClock>().now() ? 1 : 0;
}

LotteryState makeLotteryInfo(Player &player)
{
	auto &lottery = player.data<Lottery>();
	return {.remain_free_draw_breeze_limit = FREE_BREEZES_PER_DAY - player.dailyData<TodaysDraws>().freeBreezes,
			.remain_free_draw_breeze_time = secondsUntil(lottery.nextFreeBreeze),
			.remain_free_draw_golden_time = secondsUntil(lottery.nextFreeGolden),
			.remain_free_draw_second_golden_time = secondsUntil(lottery.nextFreeSecond),
			.draw_breeze_need = BREEZE_PRICE,
			.draw_breeze10_need = TEN_BREEZE_PRICE,
			.draw_golden_need = currentGoldPrice(GOLDEN_PRICE),
			.draw_golden10_need = currentGoldPrice(TEN_GOLDEN_PRICE),
			.draw_secret_need = currentGoldPrice(SECRET_PRICE),
			.discount = goldPricePercent(),
			.remain_draw_point = lottery.points,
			.is_act10_active = the<ActivityCalendar>().findOpenEvent(ActivityKind::drawRanks) != nullptr,
			.is_act30_active = the<ActivityCalendar>().findOpenEvent(ActivityKind::mountsAndDraws) != nullptr};
}
