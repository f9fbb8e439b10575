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
enum Pool { BREEZE = 1, GOLDEN = 3, SECOND = 13 };
enum Refusal : uint8_t { NO_COINS = 1, NO_GOLD = 2, CLOSED = 6, SECRET_FOR_VIPS = 1 };
constexpr int COINS = 5000, TEN_FOR_COINS = 45000, GOLD = 40, TEN_FOR_GOLD = 360, SECRET = 100;
// FREE_BREEZES is the number of free draws per day. The others are the seconds from one free draw to the next.
constexpr int FREE_BREEZES = 5, BREEZE_REST = 600, GOLDEN_REST = 2 * 86400;
// SPIRIT is the difference between the goods ids of a sacred weapon and of its spirit.
constexpr int VIP_WITH_SECRET = 8, SPIRIT = 10000;
// Goods id of the jade stones that a player always wins with the first single draw for gold. The tutorial needs them.
constexpr int JADE = 82140201;
constexpr int FIRST_LAMP = 91410001, LAMPS = 3, FODDER = 88050001; // FIRST_LAMP and FODDER are goods ids

int goldPricePercent() // current gold prices of draws, in percent of the normal ones; lower during an event
{
	constexpr int FULL = 100, LESS = 90;
	return the<ActivityCalendar>().findOpenEvent(ActivityKind::cheapDraws) ? LESS : FULL;
}

struct TodaysDraws {
	int free = 0;
};

int goodsForCareer(Player &player, int goodsId)
{
	return goodsIdForCareer(goodsId, player.role.ga.career);
}

// The prizes of the secret draw: all goods for which the goods table names this draw as a source.
std::vector<DATA_REWARD_ITEM> secretPrizes(Player &player)
{
	constexpr int SPIRITS = 10;
	std::vector<DATA_REWARD_ITEM> all;
	for(auto &[id, goods] : table<GoodsCfg>().all())
		if(std::ranges::find(goods.output, "drawspec") != goods.output.end() && goodsForCareer(player, id) == id) {
			const bool single = goods.type == GoodType::eEquip || goods.type == GoodType::eStone;
			all.push_back({RewardType::eGoods, single ? 1 : SPIRITS, id});
		}
	return all;
}

template <class Rows, class Weight> auto &pickWeighted(Lottery &lottery, const Rows &rows, Weight weight)
{
	int sum = 0;
	for(auto &row : rows)
		sum += weight(row);
	int random = lottery.random() % sum;
	for(auto &row : rows)
		if((random -= weight(row)) < 0)
			return row;
	throw std::logic_error("a pool without weights");
}

DATA_REWARD_ITEM drawPrize(Lottery &lottery, const std::map<int, DrawRow> &pool)
{
	const DrawRow &row = pickWeighted(lottery, pool, [](auto &it) { return it.second.weight; }).second;
	return {RewardType::eGoods, row.goods_num, row.goods_id};
}

// Some prizes, such as sacred weapons, become more likely the longer the player hasn't won them.
DATA_REWARD_ITEM drawGoldenPrize(Lottery &lottery)
{
	const auto weight = [&](auto &it) {
		const GoldenDrawRow &row = it.second;
		const int waits = row.inc_drawtimes ? lottery.drawsSinceWon[row.goods_id] / row.inc_drawtimes : 0;
		return row.init_weight + waits * row.inc_weight;
	};
	const GoldenDrawRow &row = pickWeighted(lottery, table<DrawCfg>().getGoldPrizes(), weight).second;
	for(auto &[goods, it] : table<DrawCfg>().getGoldPrizes())
		lottery.drawsSinceWon[goods] = goods == row.goods_id ? 0 : lottery.drawsSinceWon[goods] + 1;
	return {RewardType::eGoods, row.goods_num, row.goods_id};
}

// Ten draws and a guaranteed good prize have to fit into a list of ten entries. So the tenth draw is repeated until it
// equals an earlier one and can be merged with it.
template <class Draw>
std::vector<DATA_REWARD_ITEM> drawTenPrizes(Lottery &lottery, const Draw &draw,
											const std::map<int, DrawRow> &guaranteedPool)
{
	std::vector<DATA_REWARD_ITEM> all;
	while(all.size() < 9)
		all.push_back(draw());
	for(bool joined = false; !joined;) {
		const DATA_REWARD_ITEM tenth = draw();
		const auto same = std::ranges::find(all, tenth.goods_id, &DATA_REWARD_ITEM::goods_id);
		if((joined = same != all.end() && !table<DrawCfg>().checkGoldenSpecByID(tenth.goods_id)))
			same->num += tenth.num;
	}
	all.push_back(drawPrize(lottery, guaranteedPool));
	return all;
}

// Sacred weapons are activated at once. A weapon that the player already has is turned into its spirits.
LotteryDrawn handOver(Player &player, std::vector<DATA_REWARD_ITEM> prizes)
{
	LotteryDrawn reply;
	for(auto &prize : prizes) {
		prize.goods_id = goodsForCareer(player, prize.goods_id);
		const auto weapons = table<SacredWeaponCfg>().get_all_sacred_weapons();
		const auto weapon = std::ranges::find(weapons, prize.goods_id, &SacredWeaponRow::icon);
		if(weapon == weapons.end())
			giveRewards(player, {prize});
		else if(activateSacredWeapon(player, (*weapon)->id))
			reply.active_info.push_back((*weapon)->id);
		else {
			const int spirit = prize.goods_id + SPIRIT;
			const int num = table<SacredWeaponCfg>().get_base_star((*weapon)->id, 0)->required_goods[0].num;
			putIntoBag(player, spirit, num);
			reply.already_active_info.push_back({(*weapon)->id, spirit, num});
		}
	}
	reply.draw_result = std::move(prizes);
	return reply;
}

// Takes the price of a draw. Returns 0, or the reason why the player can't draw.
uint8_t takePrice(Player &player, int pool, bool ten)
{
	auto &lottery = player.data<Lottery>();
	const double now = the<WallClock>().now();
	if(pool == BREEZE && !ten && availableFreeBreezeDraws(player)) {
		player.dailyData<TodaysDraws>().free++;
		lottery.nextFreeBreeze = now + BREEZE_REST;
		return 0;
	}
	if(pool == BREEZE && ten && takeFromBag(player, DRAW_BREEZE10_GOODS_ID, 1))
		return 0;
	if(pool == BREEZE)
		return pay(player, RewardType::eCoin, ten ? TEN_FOR_COINS : COINS) ? 0 : NO_COINS;
	double &nextFree = pool == GOLDEN ? lottery.nextFreeGolden : lottery.nextFreeSecond;
	if(!ten && nextFree <= now) {
		nextFree = now + GOLDEN_REST;
		return 0;
	}
	return pay(player, RewardType::eGold, (ten ? TEN_FOR_GOLD : GOLD) * goldPricePercent() / 100) ? 0 : NO_GOLD;
}

LotteryDrawn draw(Player &player, int kind)
{
	auto &lottery = player.data<Lottery>();
	const auto &cfg = table<DrawCfg>();
	const bool ten = kind == BREEZE + 1 || kind == GOLDEN + 1 || kind == SECOND + 1;
	const int pool = kind - ten;
	if(pool != BREEZE && pool != GOLDEN && pool != SECOND)
		return {CLOSED};
	if(const uint8_t refusal = takePrice(player, pool, ten))
		return {refusal};
	const auto one = [&] {
		if(pool == BREEZE)
			return drawPrize(lottery, cfg.getCoinPrizes());
		return lottery.points || ten ? drawGoldenPrize(lottery) : DATA_REWARD_ITEM{RewardType::eGoods, 2, JADE};
	};
	const auto &guaranteedPool = pool == BREEZE ? cfg.getGuaranteedCoinPrizes() : cfg.getGuaranteedGoldPrizes();
	auto reply = handOver(player, ten ? drawTenPrizes(lottery, one, guaranteedPool) : std::vector{one()});
	lottery.points += pool == BREEZE ? 0 : ten ? 10 : 1;
	const int times = ten ? 10 : 1;
	countDailyTaskProgress(player, FunctionIDS::Draw, times);
	for(int event : {ActivityKind::drawRanks, ActivityKind::drawSteps, ActivityKind::todaysDraws})
		countActivityProgress(player, event, times);
	if(the<ActivityCalendar>().findOpenEvent(ActivityKind::lampsWithDraws))
		putIntoBag(player, FIRST_LAMP + lottery.random() % LAMPS, times);
	if(the<ActivityCalendar>().findOpenEvent(ActivityKind::mountsAndDraws))
		putIntoBag(player, FODDER, times);
	countActivityProgress(player, ActivityKind::drawsOfEachKind, times, pool == BREEZE ? 1 : 2);
	sendBadgeCounts(player);
	return reply;
}

SecretLotteryDrawn drawSecret(Player &player)
{
	if(player.role.ga.vip < VIP_WITH_SECRET)
		return {SECRET_FOR_VIPS};
	if(!pay(player, RewardType::eGold, SECRET * goldPricePercent() / 100))
		return {NO_GOLD};
	const auto secrets = secretPrizes(player);
	SecretLotteryDrawn reply{0, {secrets[player.data<Lottery>().random() % secrets.size()]}};
	giveRewards(player, reply.drew_goods);
	countDailyTaskProgress(player, FunctionIDS::Draw);
	return reply;
}

// Updates the badge in town when the number of free draws changes.
void updateFreeDraws(Player &player)
{
	auto &reported = player.data<Lottery>().reportedFreeDraws;
	const int free = availableFreeBreezeDraws(player) + availableFreeGoldenDraws(player);
	if(std::exchange(reported, free).value_or(free) != free)
		sendBadgeCounts(player);
}

const Kept drawn("lottery", [](Player &player, Archive &chest) {
	auto &his = player.data<Lottery>();
	chest(his.nextFreeBreeze, his.nextFreeGolden, his.nextFreeSecond, his.points, his.drawsSinceWon, his.random);
});

const Kept free("freeDraws", serializeToday<TodaysDraws, &TodaysDraws::free>);

const Feature lottery([](GameServer &server) {
	server.callOnPlayerTick(updateFreeDraws);
	answerAndUpdateDaily<RequestLotteryState>(server, makeLotteryInfo);
	server.answer<DrawLottery>([](Player &player, const DrawLottery &asked) { return draw(player, asked.type); });
	server.answer<RequestSecretLotteryPrizes>([](Player &player, const RequestSecretLotteryPrizes &) {
		const auto all = secretPrizes(player);
		return SecretLotteryPrizes{{all.front()}, {all.end() - 3, all.end()}};
	});
	server.answer<DrawSecretLottery>([](Player &player, const DrawSecretLottery &) { return drawSecret(player); });
});
}

int availableFreeBreezeDraws(Player &player)
{
	const int remaining = FREE_BREEZES - player.dailyData<TodaysDraws>().free;
	return player.data<Lottery>().nextFreeBreeze <= the<WallClock>().now() ? remaining : 0;
}

int availableFreeGoldenDraws(Player &player)
{
	return player.data<Lottery>().nextFreeGolden <= the<WallClock>().now();
}

LotteryState makeLotteryInfo(Player &player)
{
	auto &lottery = player.data<Lottery>();
	return {.remain_free_draw_breeze_limit = FREE_BREEZES - player.dailyData<TodaysDraws>().free,
			.remain_free_draw_breeze_time = secondsUntil(lottery.nextFreeBreeze),
			.remain_free_draw_golden_time = secondsUntil(lottery.nextFreeGolden),
			.remain_free_draw_second_golden_time = secondsUntil(lottery.nextFreeSecond),
			.draw_breeze_need = COINS,
			.draw_breeze10_need = TEN_FOR_COINS,
			.draw_golden_need = GOLD * goldPricePercent() / 100,
			.draw_golden10_need = TEN_FOR_GOLD * goldPricePercent() / 100,
			.draw_secret_need = SECRET * goldPricePercent() / 100,
			.discount = goldPricePercent(),
			.remain_draw_point = lottery.points,
			.is_act10_active = the<ActivityCalendar>().findOpenEvent(ActivityKind::drawRanks) != nullptr,
			.is_act30_active = the<ActivityCalendar>().findOpenEvent(ActivityKind::mountsAndDraws) != nullptr};
}
