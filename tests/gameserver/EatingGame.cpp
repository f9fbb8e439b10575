#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "net/messages/pt_13.h"

// The bun contest: each player may take part once at noon and once in the evening.
namespace {
// Contests from the hour EVENING on count as the evening contest. LONGEST is in hundredths of a second.
constexpr int EVENING = 15, STAMINA = 50, MOST_EXTRA = 10, LONGEST = 6000;
enum Refusal : uint8_t { WRONG = 1, HAD_JOINED };

struct Meals {
	std::map<int, bool> eatenByContest; // key 0 is the contest at noon, key 1 the one in the evening
};

struct ReportedContest {
	std::optional<ContestStatus::Value> status;
	int key = 0; // the client sends this key back when it reports the result; 0 if no report is expected
};

struct Champions {
	std::vector<DATA_EATING_RANK_ITEM> all{
		{1, "燕小七", 2, 2, 3820}, {2, "南山樵", 3, 1, 4165}, {3, "铁衣", 1, 1, 4500}};
};

bool &hasEatenNow(Player &player)
{
	return player.dailyData<Meals>().eatenByContest[the<Days>().date().tm_hour >= EVENING];
}

ContestStatus::Value contestStatus(Player &player)
{
	return hasEatenNow(player) ? ContestStatus::GAME_STATUS_HAD_JOINED : ContestStatus::GAME_STATUS_NORMAL;
}

void sendContestStatus(Player &player)
{
	player.push(BunContestStatusChanged{*(player.data<ReportedContest>().status = contestStatus(player))});
}

// Whether the player ate everything instead of stopping early. The reported extra stamina shows this: only a player who
// eats everything gets a point for every four seconds left. Nobody can finish in less than the time FASTEST.
bool hasEatenEverything(const ReportBunContest &report)
{
	constexpr int POINT = 400, FASTEST = LONGEST / 5;
	return report.used_time >= FASTEST &&
		   (report.addition_ps == MOST_EXTRA || report.used_time + (report.addition_ps + 1) * POINT >= LONGEST);
}

void addToContestRanking(const Player &player, int time)
{
	auto &all = the<Champions>().all;
	const auto &role = player.role.ga;
	const auto before = std::ranges::find(all, role.name, &DATA_EATING_RANK_ITEM::player_name);
	if(before != all.end() && before->used_time <= time)
		return;
	if(before != all.end())
		all.erase(before);
	all.push_back(
		{.player_name = role.name, .career = uint8_t(role.career), .gender = uint8_t(role.gender), .used_time = time});
	std::ranges::stable_sort(all, {}, &DATA_EATING_RANK_ITEM::used_time);
	all.resize(3);
	for(size_t i = 0; i < all.size(); i++)
		all[i].rank = i + 1;
}

BunContestResult finishContest(Player &player, const ReportBunContest &report)
{
	int &key = player.data<ReportedContest>().key;
	const bool possible = report.used_time >= 0 && report.used_time <= LONGEST && report.addition_ps >= 0 &&
						  report.addition_ps <= MOST_EXTRA;
	if(!key || report.cipher_key != key || !possible)
		return {WRONG};
	key = 0;
	giveRewards(player, {{.type = RewardType::ePs, .num = STAMINA + report.addition_ps}});
	if(hasEatenEverything(report))
		addToContestRanking(player, report.used_time);
	countDailyTaskProgress(player, FunctionIDS::EatingGame);
	return {0, the<Champions>().all};
}

const Kept meals("meals", serializeToday<Meals, &Meals::eatenByContest>);

const Feature eatingGame([](GameServer &server) {
	server.callOnPlayerEntered(sendContestStatus);
	server.callOnPlayerTick([](Player &player) {
		// The status changes when the player has eaten, and when a contest begins or ends.
		if(player.data<ReportedContest>().status != contestStatus(player))
			sendContestStatus(player);
	});
	server.answer<RequestBunContestState>([](Player &player, const RequestBunContestState &) {
		return BunContestState{contestStatus(player), the<Champions>().all};
	});
	server.answer<StartBunContest>([](Player &player, const StartBunContest &) {
		if(hasEatenNow(player))
			return BunContestStarted{HAD_JOINED};
		hasEatenNow(player) = true;
		return BunContestStarted{0, player.data<ReportedContest>().key = 1300 + int(player.id.value() % 100)};
	});
	server.answer<ReportBunContest>(finishContest);
	server.answer<LeaveBunContest>([](Player &, const LeaveBunContest &) { return BunContestLeft{}; });
});
}
