#pragma once
#include "engine/Node.h"
#include "net/messages/pt_45.h"

class Graph;
class Label;
class Panel;
class Sprite;

// A field or stable on the map of the barracks: its state, its workers, and the broom or shovel that the player has to
// use.
class CampPlace : public Node {
public:
	CampPlace(FacilityType::Value type, int id);

	void showLocked(); // for a field or stable that needs a higher level of the barracks
	void showFacility(const DATA_CAMP_FACILITY &facility, bool canOpen);
	void playOpenedEffect();
	void onTapped();

private:
	bool isField() const;
	void showClosed(bool canOpen);
	void showGround(const std::string &condition); // without workers, lock and tips
	void setStateText(const std::string &stateText, Rgb color);
	std::string requiredLevelText() const;
	void showWorkers();
	void addFarmer(float x);
	void addHorse();
	void updateCountdown();
	void showTool(int resId, std::function<void()> onUsed);
	void removeTool();
	void showBroom();
	void askToOpen();
	void openFacility();

	const FacilityType::Value type;
	const int id;
	Sprite *ground, *lock;
	Node *workers, *tools;
	Panel *board;
	Label *state, *tips;
	std::weak_ptr<Graph> tool; // a broom or a shovel
};
