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
	void show(const DATA_CAMP_FACILITY &its, bool mayOpen);
	void celebrate(); // plays the effect of a field or stable that has just been opened
	void tap();

private:
	void lay(const std::string &ground, bool locked);
	void write(const std::string &words, Rgb color);
	std::string opensAt() const;
	void work();
	void showTime();
	void takeTool(int resId, std::function<void()> used);
	void dropTool();
	void sweep();
	void askToOpen();
	void open();

	const FacilityType::Value type;
	const int id;
	Sprite *ground, *lock;
	Node *workers, *tools;
	Panel *board;
	Label *state, *tips;
	std::weak_ptr<Graph> tool; // a broom or a shovel
};
