#pragma once
#include "battle/show/Graph.h"

// The number that flies up where somebody was struck, away from the attacker. It goes by itself.
class BattleNumNew : public Graph {
public:
	static std::shared_ptr<BattleNumNew> create(int resId, bool attackerFacesLeft);
	BattleNumNew(int resId, bool attackerFacesLeft);

	// Its digits lie in the sheet armature/101 in several colours: "White", "Red", "Orange" and others. None for 0.
	void setBattleNumber(int64_t number, const std::string &color, bool withSign = false);
	void start(); // as soon as it is loaded

private:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;
	void realStart();
	std::vector<std::string> freeWays(const std::vector<std::string> &ways) const;

	const bool mSrcFaceLeft;
	const std::shared_ptr<Node> digits = std::make_shared<Node>();
	bool mStarted = false;
};
