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
	void destroy(bool keepTextures) override;
	bool blocksInterruptions() const override { return true; } // an interruption would cost hunting time

	void restartScene(double seconds); // continues the hunt for this time
	void showResult();
	const HuntGallery &getGallery() const { return *gallery; }
	double getTimeLeft() const { return clock.get_remain_time(); }

private:
	void showGround();
	void placeChests();
	void listen();
	void begin();
	void run(double seconds);
	void advance(double dt);
	void steer(double dt);
	void showFrost();
	void aim(Vec2 at);
	void shoot(Vec2 at);
	void showGain(Vec2 at, int points);
	void updatePointsDisplay();
	void tellChest(int place) const;
	void castNet() const;
	void askToLeave();
	void timeIsUp();

	const int ground;
	const double duration;
	CountDown clock;
	std::vector<int> thresholds;
	HuntGallery *gallery = nullptr;
	HuntBow *bow = nullptr;
	Graph *mark = nullptr; // shows where the last shot hit
	Vec2 sight;
	bool started = false, frozen = false, attackHeld = true, netHeld = true;
	double nextShot = 0; // earliest time for the next shot, on the game clock
};
