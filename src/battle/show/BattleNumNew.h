#pragma once
#include "battle/show/Graph.h"

// The damage number that flies up from a fighter who was hit, away from the attacker. Removes itself at the end.
class BattleNumNew : public Graph {
public:
	static std::shared_ptr<BattleNumNew> create(int resId, bool attackerFacesLeft);
	BattleNumNew(int resId, bool attackerFacesLeft);

	// The sheet armature/101 has digits in several colours: "White", "Red", "Orange" and others. The number 0 isn't
	// shown.
	void setBattleNumber(int64_t number, const std::string &color, bool withSign = false);
	void start(); // shows the number as soon as the figure has loaded

private:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;
	void realStart();
	std::vector<std::string> unusedFlightPaths(const std::vector<std::string> &paths) const;

	const bool mSrcFaceLeft;
	const std::shared_ptr<Node> digits = std::make_shared<Node>();
	bool mStarted = false;
};
