#pragma once
#include "battle/show/Graph.h"

// The word over a fighter, for example for a critical hit or a dodge.
class BattleWordEffect : public Graph {
public:
	static std::shared_ptr<BattleWordEffect> create(int resId);
	using Graph::Graph;

	void playDodge() { checkPlay("dodge"); }
	void playCrit() { checkPlay("crit"); }
	void playBlock() { checkPlay("block"); }
	void playBackAtk() { checkPlay("backAtk"); }
	void checkPlay(const std::string &word); // removes the effect if the resource lacks the word

protected:
	void animationHandler(const std::string &movement) override;
};
