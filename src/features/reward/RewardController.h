#pragma once
#include "core/TimeLeft.h"
#include "net/PendingRequests.h"
#include "net/messages/pt_13.h"

// The state of a gift in the welfare lists. Events use other values: see TierState.
enum class GiftState : uint8_t { early = 1, claimable, taken };

// Welfare: gifts for online time, login days, levels, VIP levels, signing in and codes. The server decides what the
// player has earned. After each gift, its lists are requested again, which refreshes the open screens.
class RewardController {
public:
	enum Page { ONLINE = 1, DAILY, LEVEL, VIP, SIGN_IN, CODE }; // of the welfare screen
	void start();

	void requestRewards();
	void requestVip();
	void takeOnline(int minute);
	void takeLogin(int day);
	void takeAllLogins();
	void takeLevel(int level);
	void takeSevenDays(int day);
	void takeVip(int level);
	void useCode(const std::string &code);
	void signIn(); // for today
	void makeUpSignIn(int weekday); // for an earlier day of the week

	const SCMD13029 &getRewards() const { return rewards; } // the gifts for online time, login days and levels
	const TimeLeft &nextOnline() const { return online; }
	const SCMD13020 &getVip() const { return vip; }
	const SCMD13260 &getSignIn() const { return week; }
	const SCMD13050 &getPrizeBoard() const { return prizes; }
	const SCMD13231 &getVitality() const { return vitality; } // no screen shows it yet
	const SCMD13028 &getCounts() const { return counts; } // numbers of gifts that can be taken
	int getTotalRewardNum() const;
	int getRemainVipRewardNum() const; // VIP levels that the player has reached, but whose gift he hasn't taken
	bool isTaking() const
	{
		return taking.isReplyPending();
	} // true from a request until the updated lists have arrived
	bool canSignIn() const { return counts.sign_in_num == 1; }
	bool isNewDay() const; // the server counts more login gifts than its last lists contain
	bool isLoginRewardVisible() const; // true while the gifts of the first seven days are on offer
	bool hasPage(Page page) const; // false once the player has taken a gift from every row of the page
	Page openPage = ONLINE; // the tab that the welfare screen shows first

private:
	template <ClientMessage M> void take(const M &gift, int which);
	void hearTakes();
	template <class Taken> bool isTaken(const Taken &reply);
	template <class Taken> void onTaken();

	SCMD13029 rewards;
	TimeLeft online;
	SCMD13020 vip;
	SCMD13260 week;
	SCMD13231 vitality;
	SCMD13050 prizes;
	SCMD13028 counts;
	bool offersSevenDays = false;
	PendingRequests<int> takingVip; // its reply doesn't name the level
	// The command and number of each requested gift, until the updated lists have arrived.
	PendingRequests<std::pair<int, int>> taking;
	PendingRequests<int> makingUp; // the requested weekdays
};
