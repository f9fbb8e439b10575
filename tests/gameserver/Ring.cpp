#include "config/tables/RingCfg.h"
#include "gameserver/Kept.h"
#include "gameserver/Ladders.h"

// The ring: a ranking like the arena's, but the player controls the hero in the fights.
namespace {
enum Refusal : uint8_t { none, NO_COINS = 1, NOTHING_WAITS = 1, RESTED = 1, NO_GOLD };
// Opponents to choose from; coins by which the price of a refresh rises each time.
constexpr int OFFERED = 3, DEARER = 500;
constexpr int POINTS_WON = 60, POINTS_LOST = 20;

struct Refreshes {
	int times = 0;
};

Ladder of(Player &player)
{
	return {player, FunctionIDS::Ring};
}

std::vector<DATA_RING_DEFENDER> defenders(Player &player)
{
	const Ladder ladder = of(player);
	std::vector<DATA_RING_DEFENDER> all;
	for(int rank : ladder.offered(OFFERED, 1 + player.today<Refreshes>().times % OFFERED)) {
		auto who = ladder.describe<DATA_RING_DEFENDER>(rank);
		const auto &role = playerOf(player.server, who.player_id)->role.ga;
		who.wing_id = role.wing_id;
		who.shining_weapon = role.shining_weapon;
		all.push_back(who);
	}
	return all;
}

SCMD23206 news(Player &player)
{
	const Ladder ladder = of(player);
	return {uint8_t(ladder.unread()), ladder.wageState() == 1};
}

const Kept refreshes("ringRefreshes", keepToday<Refreshes, &Refreshes::times>);

const Feature ring([](GameServer &server) {
	server.greet([](Player &player) { player.push(news(player)); });
	server.go([](Player &player) {
		if(of(player).hasNews(24))
			player.push(news(player));
	});
	server.answer<CCMD23200>([](Player &player, const CCMD23200 &) {
		const Ladder ladder = of(player);
		return SCMD23200{.rank = ladder.rank(),
						 .cd = ladder.rest(),
						 .arena_point = *purse(player, RewardType::eArenaPoint),
						 .remain_fight_times = ladder.times(),
						 .remain_buy_times = ladder.buysLeft(),
						 .buy_gold = Ladder::PRICE,
						 .refresh_defender_times = player.today<Refreshes>().times,
						 .ring_defenders = defenders(player),
						 .ring_reports = ladder.reports<DATA_RING_REPORT>()};
	});
	server.answer<CCMD23201>(
		[](Player &player, const CCMD23201 &asked) { return of(player).challenge<SCMD23201>(asked.player_id); });
	server.answer<CCMD23202>([](Player &player, const CCMD23202 &told) -> std::optional<SCMD23202> {
		const bool won = told.result == 1;
		if(!of(player).settle(told.cipher_key, won))
			return {};
		const std::vector<DATA_REWARD_ITEM> gains{{RewardType::eArenaPoint, won ? POINTS_WON : POINTS_LOST, 0}};
		give(player, gains);
		return SCMD23202{uint8_t(won ? 1 : 2), gains, of(player).rank(), Ladder::REST};
	});
	server.answer<CCMD23203>([](Player &player, const CCMD23203 &) {
		const Ladder ladder = of(player);
		return SCMD23203{ladder.wageRank(), uint8_t(ladder.wageState())};
	});
	server.answer<CCMD23204>([](Player &player, const CCMD23204 &) {
		const auto wage = of(player).takeWage(table<RingCfg>());
		player.push(news(player));
		return SCMD23204{wage.empty() ? NOTHING_WAITS : none, wage};
	});
	server.answer<CCMD23205>([](Player &player, const CCMD23205 &) {
		return SCMD23205{of(player).buy(), of(player).buysLeft(), Ladder::PRICE};
	});
	server.answer<CCMD23207>([](Player &player, const CCMD23207 &) {
		int &refreshes = player.today<Refreshes>().times;
		if(!pay(player, RewardType::eCoin, DEARER * (refreshes + 1)))
			return SCMD23207{.ret = NO_COINS};
		refreshes++;
		player.push(SCMD23208{defenders(player)});
		return SCMD23207{.refresh_defender_times = refreshes};
	});
	server.answer<CCMD23209>([](Player &player, const CCMD23209 &) {
		Ladder ladder = of(player);
		return SCMD23209{!ladder.rest() ? RESTED : ladder.calm() ? none : NO_GOLD};
	});
	server.answer<CCMD23210>([](Player &player, const CCMD23210 &) {
		of(player).read();
		player.push(news(player));
	});
});
}
