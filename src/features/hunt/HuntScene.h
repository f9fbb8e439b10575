#pragma once
#include "features/hunt/HuntGallery.h"
#include "ui/Screen.h"
#include "ui/widgets/CountDown.h"

class HuntBow;

// The hunt itself. A tap shoots at that point. On a computer the keys that move the hero move the sight, and the attack
// key shoots.
class HuntScene : public Screen<HuntScene> {
public:
	static constexpr const char *NAME = "HuntScene";

	HuntScene(int ground, double duration) : ground(ground), duration(duration) {}
	void initUI() override;
	void finishAnimation() override;
	void resizeStage() override;
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override { return true; } // an interruption would cost hunting time

	void restartScene(double seconds); // continues the hunt for this time
	void showResult();
	const HuntGallery &getGallery() const { return *gallery; }
	double getSecondsLeft() const { return clock.get_remain_time(); }

private:
	void showHuntingGround();
	void placeChests();
	void listenToInput();
	void beginHunt();
	void startWavesAndClock(double seconds);
	void updateHunt(double dt);
	void handleKeys(double dt);
	void showFreezeTime();
	void aimAt(Vec2 target);
	void shootAt(Vec2 target);
	void showPointsGained(Vec2 position, int points);
	void updatePointsDisplay();
	void showChestReward(int chestIndex) const;
	void buyNet() const;
	void askToLeave();
	void onTimeUp();

	const int ground;
	const double duration;
	CountDown clock;
	std::vector<int> chestPoints;
	HuntGallery *gallery = nullptr;
	HuntBow *bow = nullptr;
	Graph *hitMark = nullptr; // shows where the last shot hit
	Vec2 sightPosition;
	bool isStarted = false, areAnimalsFrozen = false;
	bool wasAttackPressed = true, wasNetPressed = true; // at first true, since the buttons may still be held
	double nextShotTime = 0; // earliest time for the next shot, on the game clock
};
