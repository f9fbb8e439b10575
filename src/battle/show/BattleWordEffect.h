#pragma once
#include "battle/show/Graph.h"

// The word over a fighter that was hit, or wasn't.
class BattleWordEffect : public Graph {
public:
	static std::shared_ptr<BattleWordEffect> create(int resId);
	using Graph::Graph;

	void playDodge() { checkPlay("dodge"); }
	void playCrit() { checkPlay("crit"); }
	void playBlock() { checkPlay("block"); }
	void playBackAtk() { checkPlay("backAtk"); }
	void checkPlay(const std::string &word); // a word that the resource lacks goes away

protected:
	void animationHandler(const std::string &movement) override;
};
