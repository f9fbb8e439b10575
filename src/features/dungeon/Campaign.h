#pragma once
#include "core/Event.h"
#include "net/messages/pt_12.h"
#include "ui/RewardText.h"
#include <map>
#include <set>

// The player's progress in the campaign, as reported by the server: open barriers, their stars and rewards.
// DungeonController runs the barriers, and CampaignSweep repeats them without a fight.
class Campaign {
public:
	void start();

	struct Chapter {
		std::map<int, DATA_BARRIER_INFO> barrier_infos;
		struct Box {
			bool taken = false;
			RewardItems rewards;
		};
		std::map<int, Box> boxes; // by the number of stars needed to open them
	};
	const Chapter *getChapterInfo(int chapter) const; // null until the server has sent it
	const DATA_BARRIER_INFO *getBarrierInfo(int chapter, int barrier) const;
	const DATA_BARRIER_INFO *getBarrierInfo(int barrier) const;
	static int getDungeonType(int barrier); // returns a DungeonType, or 0 for an unknown barrier

	bool is_serie_enable(int serie) const;
	bool is_serie_finished(int serie) const;
	bool is_serie_firstgrade(int serie) const;
	int get_serie_star_num(int serie) const; // a barrier's evaluation is also its number of stars
	bool is_serie_reward_token(int serie) const { return takenSeries.contains(serie); }
	int get_chapter_star_num(int chapter) const;
	bool is_chapter_star_reward_token(int chapter, int star) const;
	RewardItems getBoxRewards(int chapter, int star) const;
	void takeChapterStarReward(int chapter, int star);
	void takeSerieReward(int serie);

	// An elite barrier that has just been unlocked. The state is true until EliteDungeonUI has played an effect for it.
	bool getOpenNextState() const { return isNewBarrierUnseen; }
	int getOpenBarrierID() const { return openedBarrier; }
	void setOpenNextState(bool state) { isNewBarrierUnseen = state; }
	void buy_elite_dungeon_times(int barrier);

	// Reward cards, which the player draws after a victory
	void freeDrawBarrierCard(int position);
	void goldDrawBarrierCard(int position);
	void autoDrawBarrierCard();

private:
	void subscribeToBarrierMessages();
	void subscribeToRewardMessages();
	void onChaptersReceived(const CampaignChapters &message);
	DATA_BARRIER_INFO *findBarrier(int barrier); // null until the server has sent it
	const Chapter::Box *findBox(int chapter, int star) const; // null if there is no such box

	std::map<int, Chapter> chapters;
	std::set<int> takenSeries;
	int openedBarrier = 0;
	bool isNewBarrierUnseen = false;
	Subscription sceneSubscription;
};

inline constexpr EventName<int> ON_BARRIER_INFO_CHANGE{"ON_BARRIER_INFO_CHANGE"};
inline constexpr EventName<> ON_CHAPTER_INFO_CHANGE{"ON_CHAPTER_INFO_CHANGE"};
inline constexpr EventName<int> ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS{"ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS"};
inline constexpr EventName<> ON_ELITEDUN_SWEEP_TIME_CHANGE{"ON_ELITEDUN_SWEEP_TIME_CHANGE"};
// A reward card was drawn: whether it was free, its position, and its rewards.
inline constexpr EventName<bool, int, const RewardItems &> ON_DRAW_BARRIER_CARD_RESULT{"ON_DRAW_BARRIER_CARD_RESULT"};
inline constexpr EventName<> ON_DRAW_BARRIER_CARD_FAILED{"ON_DRAW_BARRIER_CARD_FAILED"};
