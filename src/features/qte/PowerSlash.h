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
	PowerSlash(Victim victim, double seconds, SlashReward each, std::function<void(const SlashReward &gained)> ended);

	const SlashReward &gained() const { return reward; }
	int slashes() const { return slashCombo; }

private:
	enum class State { init, roleIn, showGuide1, showGuide2, action, end };
	struct Stroke {
		Vec2 from, to;
		double since;
	};

	void makeBackground();
	void comeIn();
	void advance(double dt);
	void fly(double dt);
	void roleInEnd();
	void showGestures();
	void begin();

	void touched(Vec2 at);
	void lifted();
	void act(double dt);
	void drawTrail();
	void countSlash();
	void cut(Vec2 at);
	Vec2 shakeVictim(); // returns the victim's offset
	void throwRewards(Vec2 from);
	void burst(Vec2 shaken);
	void collect();

	void close();
	void showExit();

	const double seconds;
	const SlashReward each; // value of a single drop
	const std::function<void(const SlashReward &)> ended;
	SlashReward reward;

	State state = State::init;
	double clock = 0, nextCheck = 0; // seconds since the victim came in
	Vec2 start, stop;
	float scale, before = 0;
	std::shared_ptr<Graph> victim;
	Node *ink = nullptr, *background = nullptr;
	Graph *red = nullptr;
	CounterShow *counter = nullptr;
	std::shared_ptr<Layout> column, guide;
	std::shared_ptr<Node> gestures;

	Drawing *trail = nullptr;
	std::vector<Stroke> strokes;
	std::optional<Vec2> finger;
	double swiped = 0;
	bool touchIsMoving = false, strikes = false, padHeld = true;
	int slashCombo = 0;
	std::vector<std::weak_ptr<FallenReward>> drops;
};
