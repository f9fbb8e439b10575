#pragma once
#include "net/messages/pt_45.h"
#include "scene/Bout.h"
#include "ui/RewardText.h"
#include <set>

class Obj;

// A robbery: the hero has three minutes to defeat copies of the vein's owner and helpers.
class RobFight : public Bout {
public:
	explicit RobFight(int key);

	// May be called before the hero has entered the scene.
	void addDefenders(const std::vector<DATA_CAMP_WAR_DEFENDER_INFO> &defenders);
	void showRobberyResult(const RobberyReported &result);

private:
	void onHeroEntered() override;
	void addHudPanels(Hud &hud) override;
	void onNextAreaEntered() override;
	Victory getVictoryRewards() override;
	void giveUp() override;

	void placeDefenders();
	void onDefeated(const Obj &fighter);
	void sendResult(RobberyResult::Value result);

	const int key;
	std::vector<DATA_CAMP_WAR_DEFENDER_INFO> waitingDefenders; // defenders who join after the hero
	bool hasHeroEntered = false;
	std::set<ObjId> enemies; // copies and monsters that aren't defeated yet
	size_t copiesAtFlanks = 0;
	RewardItems rewards;
};
