#pragma once
#include "features/qte/QTEGame.h"
#include "features/qte/SlashReward.h"
#include <optional>

class CounterShow;
class Drawing;
class FallenReward;
class Graph;
class Layout;
struct Touch;

// The finishing move on a defeated boss. For a few seconds, each swipe across the screen cuts him, and coins and
// experience drop out. The mouse and the attack button work, too.
class PowerSlash : public QTEGame {
public:
	struct Victim {
		int resId;
		Vec2 at; // on the screen
	};
	PowerSlash(Victim monster, double seconds, SlashReward dropValue,
			   std::function<void(const SlashReward &gained)> onEnded);

	const SlashReward &getReward() const { return reward; }
	int getSlashCount() const { return slashCombo; }

private:
	// The guide has two parts, and is only shown once for each character.
	enum class State { init, roleIn, showGuide1, showGuide2, action, end };
	struct Stroke {
		Vec2 from, to;
		double since; // in the time of `clock`
	};

	void makeBackground();
	void startVictimEntry();
	void updateCurrentPhase(double dt);
	void moveVictimIn(double dt);
	void roleInEnd();
	void showGestureGuide();
	void beginSlashing();

	void onTouchMoved(Vec2 position);
	void onTouchEnded();
	void updateSlashing(double dt);
	void drawTrail();
	void countSlash();
	void showCut(Vec2 position);
	Vec2 shakeVictim(); // returns the victim's offset
	void dropRewards(Vec2 start);
	void addDrop(const char *icon, int value, const char *labelName, Vec2 start);
	void showLava(Vec2 victimOffset);
	void collectDrops();

	void endSlashing();
	void showExit();

	const double seconds;
	const SlashReward valuePerDrop;
	const std::function<void(const SlashReward &)> endCallback;
	SlashReward reward;

	State state = State::init;
	double clock = 0, nextCheck = 0; // seconds since the victim came in
	Vec2 entryPosition, restPosition;
	float scale, previousDistance = 0;
	std::shared_ptr<Graph> victim;
	Node *ink = nullptr, *background = nullptr;
	Graph *redGraph = nullptr;
	CounterShow *counter = nullptr;
	std::shared_ptr<Layout> rewardColumn, guide;
	std::shared_ptr<Node> gestures;

	Drawing *trail = nullptr;
	std::vector<Stroke> strokes;
	std::optional<Vec2> finger;
	double lastSwipe = 0;
	bool touchIsMoving = false, pressedSinceCheck = false;
	bool wasAttackHeld = true; // at first true, since the player may still hold the button from the fight
	int slashCombo = 0;
	std::vector<std::weak_ptr<FallenReward>> drops;
};
