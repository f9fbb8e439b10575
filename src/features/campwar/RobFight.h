#pragma once
#include "net/messages/pt_45.h"
#include "scene/Bout.h"
#include "ui/RewardText.h"
#include <set>

class Obj;

// A vein is robbed: copies of its owner and of those who help him stand against the hero, who has three minutes to
// fell them all.
class RobFight : public Bout {
public:
	explicit RobFight(int key);

	// May come before the hero has the place before him.
	void defend(const std::vector<DATA_CAMP_WAR_DEFENDER_INFO> &who);
	void decided(const SCMD45108 &told); // by the server

private:
	void entered() override;
	void addPanels(Hud &hud) override;
	void inNextArea() override;
	Victory victory() override;
	void giveUp() override;

	void join();
	void fell(const Obj &who);
	void report(RobberyResult::Value result);

	const int key;
	std::vector<DATA_CAMP_WAR_DEFENDER_INFO> waiting; // until he stands there
	bool standing = false;
	std::set<ObjId> enemies; // who still stand, beasts of the place included
	size_t flanked = 0; // so many stand at his sides
	RewardItems rewards;
};
