#include "config/tables/ArenaCfg.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Ladders.h"

// The arena: players fight copies of other players, and worship the best three.
namespace {
enum Refusal : uint8_t { none, NOTHING_WAITS = 1, SHARED = 2, RESTED = 2, NO_GOLD = 1, DONE = 1, HIMSELF = 3, GONE };
constexpr int OFFERED = 5, PAID_AT = 23, ADMIRED = 3, PRICE_FOR_ALL = 50;
constexpr int POINTS_WON = 60, POINTS_LOST = 20, COINS_WON = 3000, COINS_LOST = 1000;
constexpr int INCENSE[ADMIRED] = {2000, 1500, 1000}; // coins for the worshipper, by the rank of the worshipped player
constexpr int LESSON = 20; // strategy points for the worshipper, the same for every rank
constexpr int THANKS = 50; // coins for the worshipped player, each time

struct Today {
	int batch = 1;
	bool worshipped = false, sharedWithAll = false;
	bool told = false; // the client knows whether the player can worship today
};
struct Admirers {
	int times = 0;
};

Ladder of(Player &player)
{
	return {player, FunctionIDS::Arena};
}

std::vector<DATA_ARENA_DEFENDER> defenders(Player &player)
{
	const Ladder ladder = of(player);
	std::vector<DATA_ARENA_DEFENDER> all;
	for(int rank : ladder.offered(OFFERED, player.today<Today>().batch))
		all.push_back(ladder.describe<DATA_ARENA_DEFENDER>(rank));
	return all;
}

SCMD23009 news(Player &player)
{
	const Ladder ladder = of(player);
	player.today<Today>().told = true;
	return {!player.today<Today>().worshipped, uint8_t(ladder.unread()), ladder.wageState() == 1};
}

int admirersOf(Player &who, int rank)
{
	constexpr int ALREADY[ADMIRED] = {128, 96, 41};
	return (isPlayed(who) ? 0 : ALREADY[rank - 1]) + who.its<Admirers>().times;
}

SCMD23006 shrines(Player &player)
{
	const Ladder ladder = of(player);
	SCMD23006 told{.admire_inspire_cost = PRICE_FOR_ALL, .admire_flag = player.today<Today>().worshipped};
	for(int rank = 1; rank <= ADMIRED; rank++) {
		const auto who = playerOf(player.server, ladder.at(rank));
		const auto &role = who->role.ga;
		told.admire_infos.push_back(
			{.player_id = who->id,
			 .name = role.name,
			 .career = role.career,
			 .gender = role.gender,
			 .admire_times = admirersOf(*who, rank),
			 .reward_items = {{RewardType::eCoin, INCENSE[rank - 1], 0}, {RewardType::eVitality, LESSON, 0}}});
		if(const int times = admirersOf(*who, rank); times && who->id == player.id)
			told.admired_rewards = {{RewardType::eCoin, THANKS * times, 0}};
	}
	return told;
}

SCMD23007 worship(Player &player, ObjId whom)
{
	const auto told = shrines(player).admire_infos;
	const auto it = std::ranges::find(told, whom, &DATA_ARENA_ADMIRE_INFO::player_id);
	if(player.today<Today>().worshipped)
		return {.ret = DONE};
	if(whom == player.id)
		return {.ret = HIMSELF};
	if(it == told.end())
		return {.ret = GONE};
	player.today<Today>().worshipped = true;
	const auto admired = playerOf(player.server, whom);
	admired->its<Admirers>().times++;
	give(*admired, {{RewardType::eCoin, THANKS, 0}});
	give(player, it->reward_items);
	player.push(news(player));
	return {.reward_items = it->reward_items};
}

const Kept today("arenaToday", keepToday<Today, &Today::worshipped, &Today::sharedWithAll>);

const Feature arena([](GameServer &server) {
	server.greet([](Player &player) { player.push(news(player)); });
	server.go([](Player &player) {
		if(of(player).hasNews(PAID_AT) || !player.today<Today>().told)
			player.push(news(player));
	});
	server.answer<CCMD23000>([](Player &player, const CCMD23000 &) {
		const Ladder ladder = of(player);
		return SCMD23000{.rank = ladder.rank(),
						 .remain_fight_times = ladder.times(),
						 .remain_buy_times = ladder.buysLeft(),
						 .buy_gold = Ladder::PRICE,
						 .arena_defenders = defenders(player),
						 .arena_reports = ladder.reports<DATA_ARENA_REPORT>(),
						 .arena_point = *purse(player, RewardType::eArenaPoint),
						 .remain_cd = ladder.rest()};
	});
	server.answer<CCMD23001>([](Player &player, const CCMD23001 &asked) {
		Ladder ladder = of(player);
		auto accepted = ladder.challenge<SCMD23001>(ladder.at(asked.rank));
		if(const auto other = playerOf(player.server, accepted.defender_id))
			accepted.defender_mount_id = other->role.ga.mount_id;
		return accepted;
	});
	server.answer<CCMD23002>([](Player &player, const CCMD23002 &report) -> std::optional<SCMD23002> {
		const bool won = report.result == 1;
		if(!of(player).settle(report.cipher_key, won))
			return {};
		const std::vector<DATA_REWARD_ITEM> gains{{RewardType::eCoin, won ? COINS_WON : COINS_LOST, 0},
												  {RewardType::eArenaPoint, won ? POINTS_WON : POINTS_LOST, 0}};
		give(player, gains);
		return SCMD23002{uint8_t(won ? 1 : 2), gains, of(player).rank()};
	});
	server.answer<CCMD23003>([](Player &player, const CCMD23003 &) {
		const Ladder ladder = of(player);
		return SCMD23003{ladder.wageRank(), uint8_t(ladder.wageState())};
	});
	server.answer<CCMD23004>([](Player &player, const CCMD23004 &) {
		const auto wage = of(player).takeWage(table<ArenaCfg>());
		player.push(news(player));
		return SCMD23004{wage.empty() ? NOTHING_WAITS : none, wage};
	});
	server.answer<CCMD23005>([](Player &player, const CCMD23005 &) {
		return SCMD23005{of(player).buy(), of(player).buysLeft(), Ladder::PRICE};
	});
	server.answer<CCMD23006>([](Player &player, const CCMD23006 &) { return shrines(player); });
	server.answer<CCMD23007>([](Player &player, const CCMD23007 &asked) { return worship(player, asked.player_id); });
	server.answer<CCMD23008>([](Player &player, const CCMD23008 &) {
		bool &done = player.today<Today>().sharedWithAll;
		if(done)
			return SCMD23008{SHARED};
		done = pay(player, RewardType::eGold, PRICE_FOR_ALL);
		return SCMD23008{done ? none : NO_GOLD};
	});
	server.answer<CCMD23010>([](Player &player, const CCMD23010 &) {
		of(player).read();
		player.push(news(player));
	});
	server.answer<CCMD23011>([](Player &player, const CCMD23011 &) {
		Ladder ladder = of(player);
		return SCMD23011{!ladder.rest() ? RESTED : ladder.calm() ? none : NO_GOLD};
	});
	server.answer<CCMD23012>([](Player &player, const CCMD23012 &) {
		int &batch = player.today<Today>().batch;
		batch = batch % 2 + 1;
		return SCMD23012{.arena_defenders = defenders(player)};
	});
});
}
