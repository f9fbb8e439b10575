#pragma once
#include "core/Event.h"
#include "net/messages/pt_12.h"
#include "ui/RewardText.h"
#include <functional>
#include <map>
#include <set>

// The player's progress in the campaign, as reported by the server: open barriers, their stars and rewards, and the
// current sweep. DungeonController runs the barriers themselves.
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

	// Sweeps: the player repeats a barrier several times without a fight.
	void startSweepInfo(); // requests the number of sweep tickets
	void startSweep(int barrier, int times, bool drawCards);
	void cancelSweep();
	bool isSweeping() const { return sweeping; }
	int getSweepRemainTimes() const { return remainSweeps; }
	int getSweepToolsNum() const { return sweepTools; } // the number of sweep tickets
	// Rewards of the current sweep, by goods id, or by type for currencies.
	const std::map<int, RewardItem> &getSweepRewardInfo() const { return sweepRewards; }
	void clearSweepReward() { sweepRewards.clear(); }

	// Reward cards, which the player draws after a victory
	void freeDrawBarrierCard(int position);
	void goldDrawBarrierCard(int position);
	void autoDrawBarrierCard();

	// The screen that led the player to the chapter map. It opens again when the map closes, or after the fight.
	void setReturnUI(std::function<void()> reopen);
	void onDungeonEntered(int barrier);

	// Both lead the hero to the entrance of the barrier. They only work in a town.
	void findPathToBarrier(int barrier); // for its goods; the server must have sent the barrier's state
	void leadPlayerToBarrier(int barrier); // for a task

private:
	void subscribeToBarrierMessages();
	void subscribeToRewardMessages();
	void subscribeToSweepMessages();
	DATA_BARRIER_INFO *findBarrier(int barrier);
	const Chapter::Box *findBox(int chapter, int star) const; // null if there is no such box
	void onChaptersReceived(const CampaignChapters &message);
	void onSweepRunEnded(const BarrierSweepProgress &run);
	void endSweep();
	void reopenReturnUI();
	void check_return_to_UI(); // reopens the return screen after a fight
	void dlgClosed(const std::string &layout); // reopens it if the player closes the chapter map without a fight

	std::map<int, Chapter> chapters;
	std::set<int> takenSeries;
	bool isNewBarrierUnseen = false, sweeping = false;
	bool fought = false; // the player has entered a barrier since the last visit to a town
	int lastEntered = 0; // the last barrier requested; the server may have refused it
	int openedBarrier = 0, remainSweeps = 0, sweepTools = 0;
	std::map<int, RewardItem> sweepRewards;
	std::function<void()> returnUI; // empty if no screen has to open again
	Subscription dialogSubscription, disconnectSubscription, sceneSubscription;
};

inline constexpr EventName<int> ON_BARRIER_INFO_CHANGE{"ON_BARRIER_INFO_CHANGE"};
inline constexpr EventName<> ON_CHAPTER_INFO_CHANGE{"ON_CHAPTER_INFO_CHANGE"};
inline constexpr EventName<int> ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS{"ON_BARRIER_SERIES_REWARD_TAKEN_SUCCESS"};
inline constexpr EventName<> ON_ELITEDUN_SWEEP_TIME_CHANGE{"ON_ELITEDUN_SWEEP_TIME_CHANGE"};
inline constexpr EventName<> ON_DUNGEON_SWEEP_SUC{"ON_DUNGEON_SWEEP_SUC"};
inline constexpr EventName<> ON_CANCEL_DUNGEON_SWEEP_SUC{"ON_CANCEL_DUNGEON_SWEEP_SUC"};
// A run of the sweep has ended: its goods, summed by id, and all its rewards.
inline constexpr EventName<const std::map<int, RewardItem> &, const RewardItems &> ON_SWEEP_REWARD_UPDATE{
	"ON_SWEEP_REWARD_UPDATE"};
// A reward card was drawn: whether it was free, its position, and its rewards.
inline constexpr EventName<bool, int, const RewardItems &> ON_DRAW_BARRIER_CARD_RESULT{"ON_DRAW_BARRIER_CARD_RESULT"};
inline constexpr EventName<> ON_DRAW_BARRIER_CARD_FAILED{"ON_DRAW_BARRIER_CARD_FAILED"};
