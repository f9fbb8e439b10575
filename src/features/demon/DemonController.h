#pragma once
#include "core/Event.h"
#include "core/TimeLeft.h"
#include "net/messages/pt_13.h"
#include <map>
#include <optional>

// A demon that the player has found or called, or that a friend has shared.
struct Demon : DATA_DEMON_INFO {
	TimeLeft fightTimeLeft, fleeTimeLeft;

	bool isSlain() const { return hp <= 0; }
	bool hasUnclaimedReward() const { return reward_state == 1; }
};

struct DemonFightResult : DemonFightReported {
	int totalContribution = 0; // merit of today, including this fight
};

// The demon hunt. A demon keeps its damage until it is defeated or flees, so several players can fight it one after
// another. Damage brings merit, by which the players are ranked each day. A fight costs hero cards; the player gets a
// new one every hour.
class DemonController {
public:
	static constexpr int MAX_HERO_CARD_NUM = 12, HERO_CARD_PRICE = 10; // price in gold

	void start();

	void query_info();
	void query_cur_active_demon();
	void fight_demon(ObjId demon, int cards, bool buyMissingCards); // `cards`: how many hero cards to spend
	void share_demon(ObjId demon);
	void buy_hero_card();
	void query_rank_info();
	void query_rank_yesterday();
	void query_rank_rewards();
	void query_contribution_reward_states();
	void take_contribution_rewards();
	void take_found_rewards(ObjId demon);
	void call_demon(int color);
	void reportFight(int64_t demonLife); // tells the server how much life the demon has left

	std::vector<Demon> get_demon_info() const; // sorted by colour, the best first, then by the time left
	const Demon *findDemon(ObjId demon) const;
	int get_hero_card_num() const { return cards; }
	const TimeLeft &getTimeToNextCard() const { return nextCard; }
	int get_contribution() const { return contribution; }
	int get_cur_active_demon() const { return activeDemons; }
	int get_my_rank() const { return ranking.player_rank; }
	const std::vector<DATA_RANK_PLAYER> &get_rank_list() const { return ranking.rank_players; }
	const std::vector<DATA_RANK_PLAYER> &get_rank_list_yesterday() const { return yesterday; }
	const std::vector<DATA_DEMON_RANK_REWARD> &get_rank_rewards() const { return rankRewards; }
	enum RewardState { EARLY = 1, READY, TAKEN };
	int get_contribution_reward_state(int id) const;
	int countClaimableRewards() const;

	bool isHuntClosed() const { return isClosed; }
	bool is_function_open() const;
	void open_function() { isClosed = false; } // called when the player unlocks the hunt
	void check_pending_demon_result(); // shows the result of the last fight, unless the player has seen it

	bool buysCardsUnasked = false;

private:
	void subscribeToDemonMessages();
	void subscribeToMeritMessages();
	void subscribeToFightMessages();
	void storeDemon(const DATA_DEMON_INFO &info);
	static void onDemonFound();
	static void playFoundEffect();
	void onFightResult(const DemonFightReported &reply);

	std::map<ObjId, Demon> demons;
	int cards = 0, contribution = 0, activeDemons = 0;
	bool isClosed = false;
	TimeLeft nextCard;
	DemonRanking ranking;
	std::vector<DATA_RANK_PLAYER> yesterday;
	std::vector<DATA_DEMON_RANK_REWARD> rankRewards;
	std::map<int, int> rewardStates; // RewardStates by id of the reward
	DemonFightStarted admission; // the server's permission for the last fight
	ObjId foughtDemon;
	std::optional<DemonFightResult> result; // to be shown in town
};

inline constexpr EventName<> ON_DEMON_INFO_UPDATE{"ON_DEMON_INFO_UPDATE"}; // the list or life of the demons has changed
inline constexpr EventName<int> ON_DEMON_CALL_RESULT{"ON_DEMON_CALL_RESULT"}; // 0 if a demon has come
