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
	bool blocksInterruptions() const override
	{
		return running;
	} // a round has a time limit, so nothing may interrupt it

	void start_game();
	bool isRunning() const { return running; }
	int getExtra() const; // earned by shaking
	static void showReward(int extra); // the contest closes when the player confirms the reward

private:
	void seat();
	void fillRanks();
	void toggleRanks();
	void slideRanks(bool in);
	void showGuide();
	void closeGuide();
	void showState();
	void showTime();
	void showExtra();

	void advance(double dt);
	void felt(float x, float y, float z);
	void shake();
	void pop(const char *name);
	void askToFinish();
	void finish();

	std::vector<BunEater> eaters; // the hero first
	std::weak_ptr<Node> guide;
	Subscription hand;
	struct Reading {
		float x = 0, y = 0, z = 0;
	} before;
	bool running = false, firstTime = false, ranksShown = false;
	// All in seconds: the time since the start, the part of the time gained by shaking that still has to be animated,
	// and the whole time gained by shaking.
	double used = 0, hurry = 0, bonus = 0;
};
