#pragma once
#include "core/TimeLeft.h"
#include "net/PendingRequests.h"
#include "net/messages/pt_13.h"

struct RewardItems;

// The state of a gift in the welfare lists. Events use other values: see TierState.
enum class GiftState : uint8_t { early = 1, claimable, taken };

// Welfare: gifts for online time, login days, levels, VIP levels, signing in and codes. The server decides what the
// player has earned. After each gift, its lists are requested again, which refreshes the open screens.
class RewardController {
public:
	enum Page { ONLINE = 1, DAILY, LEVEL, VIP, SIGN_IN, CODE }; // of the welfare screen
	void start();

	void requestRewardStates();
	void requestVipGiftStates();
	void takeOnlineGift(int minute);
	void takeLoginGift(int day);
	void takeAllLoginGifts();
	void takeLevelGift(int level);
	void takeSevenDayGift(int day);
	void takeVipGift(int level);
	void redeemCode(const std::string &code);
	void signIn(); // for today
	void makeUpSignIn(int weekday); // for an earlier day of the week

	const WelfareGifts &getRewards() const { return rewards; } // the gifts for online time, login days and levels
	const TimeLeft &getTimeToOnlineGift() const { return timeToOnlineGift; }
	const VipState &getVip() const { return vip; }
	const WeeklySignIns &getSignInInfo() const { return signInInfo; }
	const PrizeBoard &getPrizeDrawInfo() const { return prizes; }
	const VitalityState &getVitality() const { return vitality; } // no screen shows it yet
	const ClaimableRewardCounts &getGiftCounts() const { return counts; } // numbers of gifts that can be taken
	int getTotalRewardNum() const;
	int getRemainVipRewardNum() const; // VIP levels that the player has reached, but whose gift he hasn't taken
	// True from the request for a gift until the updated lists have arrived.
	bool isTakingGift() const { return pendingGifts.isReplyPending(); }
	bool canSignIn() const { return counts.sign_in_num == 1; }
	bool hasNewLoginGift() const; // the server counts more login gifts than its last lists contain
	bool isLoginRewardVisible() const; // true while the gifts of the first seven days are on offer
	bool shouldShowPage(Page page) const; // false once the player has taken a gift from every row of the page
	Page openPage = ONLINE; // the tab that the welfare screen shows first

private:
	template <ClientMessage M> void sendGiftRequestOnce(const M &request, int giftNumber);
	void subscribeToTakenGifts();
	void onVipGiftTaken(const VipGiftClaimed &reply);
	void onSevenDayGiftTaken(const SevenDayGiftClaimed &reply);
	void onSignedIn(size_t weekday, const RewardItems &gifts);
	template <class Taken> bool reportGiftResult(const Taken &reply);
	template <class Taken> void subscribeToGiftReply();

	WelfareGifts rewards;
	TimeLeft timeToOnlineGift;
	VipState vip;
	WeeklySignIns signInInfo;
	VitalityState vitality;
	PrizeBoard prizes;
	ClaimableRewardCounts counts;
	bool offersSevenDays = false;
	PendingRequests<int> pendingVipGifts; // levels, because the replies don't contain them
	// The command and number of each requested gift, until the updated lists have arrived.
	PendingRequests<std::pair<int, int>> pendingGifts;
	PendingRequests<int> pendingMakeUps; // the requested weekdays
};
