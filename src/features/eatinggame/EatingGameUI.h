#pragma once
#include "core/Event.h"
#include "features/eatinggame/BunEater.h"
#include "ui/Screen.h"

inline constexpr EventName<> ON_EATING_GAME_RANK_LIST_CHANGE{"ON_EATING_GAME_RANK_LIST_CHANGE"};

// The contest: three contestants at a table, nine buns each. Shaking the phone makes the hero eat faster; on a
// computer, shaking the mouse or pressing the space key does.
class EatingGameUI : public Screen<EatingGameUI> {
public:
	static constexpr const char *NAME = "EatingGameUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void finishAnimation() override;
	void refresh() override;
	void destroy(bool keepTextures) override;
	// A round has a time limit, so nothing may interrupt it.
	bool blocksInterruptions() const override { return running; }

	void start_game();
	bool isRunning() const { return running; }
	int getBonusStamina() const; // the stamina earned by shaking
	static void showReward(int bonusStamina); // the contest closes when the player confirms the reward

private:
	void seatContestants();
	void fillRanking();
	void toggleRanking();
	void setRankingVisible(bool isVisible);
	void showGuide();
	void closeGuide();
	void updateButtons();
	int getUsedHundredths() const; // the time since the start in hundredths of a second, limited to a meal's length
	void showUsedTime();
	void showStaminaReward();

	void advanceRound(double dt);
	void advanceRivals(double dt);
	void onBunEaten(double dt);
	void onAcceleration(float x, float y, float z);
	void onShaken();
	void showBriefly(const char *nodeName);
	void askToFinish();
	void finishRound();

	std::vector<BunEater> eaters; // the hero first
	std::weak_ptr<Node> guide;
	Subscription accelerations;
	struct Reading {
		float x = 0, y = 0, z = 0;
	} lastReading;
	bool running = false, firstTime = false, ranksShown = false;
	// All in seconds: the time since the start, the part of the time gained by shaking that still has to be animated,
	// and the whole time gained by shaking.
	double usedTime = 0, timeToAnimate = 0, gainedTime = 0;
};
