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

	const SCMD23000 &getArenaInfo() const { return info; } // defenders are sorted by rank
	const TimeLeft &get_remain_cd() const { return cooldown; }
	const SCMD23003 &getWelfareInfo() const { return rankReward; }
	const SCMD23006 &getWorshipInfo() const { return worshipInfo; }
	const SCMD23009 &getNoticeInfo() const { return news; }
	const std::map<int, DATA_SHOP_GOODS_ITEM> &getArenaMall() const { return mall; } // goods by id
	bool any_to_do() const;

	// Sets the screen that led the player to the arena. It opens again when the player closes the arena, even after
	// fights.
	void setReturnUI(std::string screen) { returnScreen = std::move(screen); }
	void onArenaScreenClosed();

private:
	void subscribeToFightMessages();
	void subscribeToRewardMessages();
	void onArenaInfo(const SCMD23000 &reply);
	void onChallenge(const SCMD23001 &reply);
	void onFightResult(const SCMD23002 &result);
	void onWorshipped(const SCMD23007 &reply);

	SCMD23000 info;
	SCMD23003 rankReward;
	SCMD23006 worshipInfo;
	SCMD23009 news;
	TimeLeft cooldown;
	std::map<int, DATA_SHOP_GOODS_ITEM> mall;
	std::optional<SCMD23001> acceptedChallenge; // a challenge whose fight has not begun
	PendingRequests<ObjId> worships;
	bool buysFightsUnasked = false;
	std::string returnScreen;
};
