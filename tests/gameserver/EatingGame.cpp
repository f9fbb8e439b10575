#include "core/Enums.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "net/messages/pt_13.h"

// The bun contest: each player may take part once at noon and once in the evening.
namespace {
constexpr int EVENING_HOUR = 15; // from this hour on, a contest counts as the one in the evening
constexpr int CONTEST_TIME = 6000; // in hundredths of a second, like all reported times
constexpr int USUAL_STAMINA = 50, MAX_EXTRA_STAMINA = 10;

struct Meals {
	std::map<int, bool> eatenByContest; // key 0 is the contest at noon, key 1 the one in the evening
};

struct ReportedContest {
	std::optional<ContestStatus::Value> status;
	int key = 0; // the client sends this key back when it reports the result; 0 if no report is expected
};

struct Champions {
	std::vector<DATA_EATING_RANK_ITEM> ranking{
		{1, "燕小七", 2, 2, 3820}, {2, "南山樵", 3, 1, 4165}, {3, "铁衣", 1, 1, 4500}};
};

bool &hasEatenNow(Player &player)
{
	const bool isEvening = the<Days>().date().tm_hour >= EVENING_HOUR;
	return player.dailyData<Meals>().eatenByContest[isEvening];
}

// ---------------------------------------------------------------- status

ContestStatus::Value contestStatus(Player &player)
{
	return hasEatenNow(player) ? ContestStatus::GAME_STATUS_HAD_JOINED : ContestStatus::GAME_STATUS_NORMAL;
}

void sendContestStatus(Player &player)
{
	const auto status = contestStatus(player);
	player.data<ReportedContest>().status = status;
	player.push(BunContestStatusChanged{status});
}

// The status changes when the player has eaten, and when a contest begins or ends.
void updateContestStatus(Player &player)
{
	if(player.data<ReportedContest>().status != contestStatus(player))
		sendContestStatus(player);
}

BunContestState makeContestState(Player &player, const RequestBunContestState &)
{
	return {contestStatus(player), the<Champions>().ranking};
}

// ---------------------------------------------------------------- the contest

BunContestStarted startContest(Player &player, const StartBunContest &)
{
	enum Refusal : uint8_t { ALREADY_EATEN = 2 };
	if(hasEatenNow(player))
		return {ALREADY_EATEN};

	hasEatenNow(player) = true;
	int &key = player.data<ReportedContest>().key;
	key = 1300 + int(player.id.value() % 100);
	return {.cipher_key = key};
}

// A player who leaves before the result can take part again, for example after closing the screen before the start.
BunContestLeft leaveContest(Player &player, const LeaveBunContest &)
{
	int &key = player.data<ReportedContest>().key;
	const bool isResultMissing = key != 0;
	if(isResultMissing)
		hasEatenNow(player) = false;
	key = 0;
	return {};
}

// Whether the player ate everything instead of stopping early. The reported extra stamina shows this: only a player who
// eats everything gets a point for every four seconds left.
bool hasEatenEverything(const ReportBunContest &request)
{
	constexpr int TIME_PER_POINT = 400, FASTEST_TIME = CONTEST_TIME / 5; // nobody can finish faster
	if(request.used_time < FASTEST_TIME)
		return false;
	const int nextPointTime = (request.addition_ps + 1) * TIME_PER_POINT;
	return request.addition_ps == MAX_EXTRA_STAMINA || request.used_time + nextPointTime >= CONTEST_TIME;
}

// Adds the player's result to the ranking, unless the player already has a better one.
void addToContestRanking(const Player &player, int time)
{
	auto &ranking = the<Champions>().ranking;
	const auto &role = player.role.ga;
	const auto oldRow = std::ranges::find(ranking, role.name, &DATA_EATING_RANK_ITEM::player_name);
	if(oldRow != ranking.end()) {
		if(oldRow->used_time <= time)
			return;
		ranking.erase(oldRow);
	}

	ranking.push_back(
		{.player_name = role.name, .career = uint8_t(role.career), .gender = uint8_t(role.gender), .used_time = time});
	std::ranges::stable_sort(ranking, {}, &DATA_EATING_RANK_ITEM::used_time);
	ranking.resize(3);
	for(size_t i = 0; i < ranking.size(); i++)
		ranking[i].rank = i + 1;
}

BunContestResult finishContest(Player &player, const ReportBunContest &request)
{
	enum Refusal : uint8_t { WRONG_RESULT = 1 };
	int &key = player.data<ReportedContest>().key;
	const bool isPossible = request.used_time >= 0 && request.used_time <= CONTEST_TIME && request.addition_ps >= 0 &&
							request.addition_ps <= MAX_EXTRA_STAMINA;
	if(!key || request.cipher_key != key || !isPossible)
		return {WRONG_RESULT};

	key = 0;
	giveRewards(player, {{.type = RewardType::ePs, .num = USUAL_STAMINA + request.addition_ps}});
	if(hasEatenEverything(request))
		addToContestRanking(player, request.used_time);
	countDailyTaskProgress(player, FunctionIDS::EatingGame);
	return {.rank_list = the<Champions>().ranking};
}

const Kept meals("meals", serializeToday<Meals, &Meals::eatenByContest>);

// Only roles are saved, so each role contains a copy of the ranking.
const Kept champions("eatingChampions", [](Player &, Archive &archive) { archive(the<Champions>().ranking); });

const Feature eatingGame([](GameServer &server) {
	server.callOnPlayerEntered(sendContestStatus);
	server.callOnPlayerTick(updateContestStatus);
	server.answer<RequestBunContestState>(makeContestState);
	server.answer<StartBunContest>(startContest);
	server.answer<ReportBunContest>(finishContest);
	server.answer<LeaveBunContest>(leaveContest);
});
}
