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
	bool holdsPlayer() const override { return running; } // the round is timed

	void start_game();
	bool isRunning() const { return running; }
	int getExtra() const; // bonus stamina earned by shaking
	static void showReward(int extra); // closes the contest when the player confirms it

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
	// In seconds: time since the start, time gained by shaking that still has to be animated, all time gained by
	// shaking.
	double used = 0, hurry = 0, bonus = 0;
};
