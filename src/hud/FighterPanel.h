#pragma once
#include <memory>
#include <string>

class Gauge;
class HPBarMove;
class Hud;
class Label;
class Node;
class Sprite;

// A fighter in a corner of a HUD: portrait, name, level, life and force. `side` is a part of the node names in the
// layout, as in "nodeMainHp" and "ttfMainHp". The panel on the right is mirrored.
class FighterPanel {
public:
	struct Look { // names of the bars' pictures
		const char *life = "duel_life.png", *force = "duel_force.png";
	};
	FighterPanel(Hud &hud, const std::string &side, bool mirrored = false);
	FighterPanel(Hud &hud, const std::string &side, bool mirrored, Look look);

	// If `portrait` is null, the previous one stays.
	void showIdentity(const std::string &fighterName, int fighterLevel, std::shared_ptr<Sprite> portrait);
	void showLife(double current, double limit, bool animated, bool withNumbers = true);
	void showForce(double current, double limit); // does nothing if the layout has no place for it

private:
	Node &head;
	Label &name, &level, &lifeLabel;
	HPBarMove &life;
	Gauge *force = nullptr;
	Label *forceLabel = nullptr;
	const bool mirrored;
};

float toPercent(double current, double limit); // 0 if `limit` is 0
