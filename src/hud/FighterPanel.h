#pragma once
#include <memory>
#include <string>

class Gauge;
class HPBarMove;
class Hud;
class Label;
class Node;
class Sprite;

// Somebody who fights, in a corner of a HUD: his head, name and level, life and force. They stand in nodes with his
// side's name in theirs: "nodeMainHp", "ttfMainHp". The right one is the left one in a mirror.
class FighterPanel {
public:
	struct Look { // frames of its bars
		const char *life = "duel_life.png", *force = "duel_force.png";
	};
	FighterPanel(Hud &hud, const std::string &side, bool mirrored = false);
	FighterPanel(Hud &hud, const std::string &side, bool mirrored, Look look);

	void introduce(const std::string &name, int level, std::shared_ptr<Sprite> head); // null keeps the one before
	void showLife(double now, double limit, bool animated, bool numbers = true);
	void showForce(double now, double limit); // where there is a place for it

private:
	Node &head;
	Label &name, &level, &lifeWords;
	HPBarMove &life;
	Gauge *force = nullptr;
	Label *forceWords = nullptr;
	const bool mirrored;
};

float percentOf(double now, double limit); // nothing of nothing is 0
