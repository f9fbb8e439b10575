#pragma once
#include "core/TimeLeft.h"
#include "net/PendingRequests.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_23.h"
#include <map>

// The arena: a ranking in which the player challenges copies of other players and watches the fight. A winner takes the
// loser's place if that is higher. Arena points are spent in a shop of their own.
class ArenaController {
public:
	static constexpr int REWARD_HOUR = 23; // the hour at which players get the daily reward for their rank

	void start();

	void query_info();
	void challenge(int rank);
	void buy_choice(); // buys another fight
	void askToBuyFight();
	void refresh_defender_list();
	void clean_cd();
	void didReadReport();
	void requestRankReward();
	void getArenaReward();
	void requestArenaWorship();
	void worship(ObjId player);
	void worshipWithAll();
	void request_arena_shop();
	void buy_arena_mall_good(int shopId, int units);

	const ArenaState &getArenaInfo() const { return info; } // defenders are sorted by rank
	const TimeLeft &get_remain_cd() const { return cooldown; }
	const ArenaRankReward &getWelfareInfo() const { return rankReward; }
	const ArenaChampions &getWorshipInfo() const { return worshipInfo; }
	const ArenaNews &getNoticeInfo() const { return news; }
	const std::map<int, DATA_SHOP_GOODS_ITEM> &getArenaMall() const { return mall; } // goods by id
	bool any_to_do() const;

	// Sets the screen that led the player to the arena. It opens again when the player closes the arena, even after
	// fights.
	void setReturnUI(std::string screen) { returnScreen = std::move(screen); }
	void onArenaScreenClosed();

private:
	void subscribeToFightMessages();
	void subscribeToRewardMessages();
	void onArenaInfo(const ArenaState &reply);
	void onChallenge(const ArenaOpponentChallenged &reply);
	void onFightResult(const ArenaFightResult &result);
	void onWorshipped(const ArenaChampionWorshipped &reply);

	ArenaState info;
	ArenaRankReward rankReward;
	ArenaChampions worshipInfo;
	ArenaNews news;
	TimeLeft cooldown;
	std::map<int, DATA_SHOP_GOODS_ITEM> mall;
	std::optional<ArenaOpponentChallenged> acceptedChallenge; // a challenge whose fight has not begun
	PendingRequests<ObjId> worships;
	bool buysFightsUnasked = false;
	std::string returnScreen;
};
