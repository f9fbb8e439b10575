#pragma once
#include "engine/Node.h"
#include "net/messages/pt_45.h"

class Graph;
class Label;
class Panel;
class Sprite;

// A field or a stall of the barracks as it stands on the map: who works there, what is to be swept or dug open.
class CampPlace : public Node {
public:
	CampPlace(FacilityType::Value type, int id);

	void showLocked(); // the barracks are too small for it
	void show(const DATA_CAMP_FACILITY &its, bool mayOpen);
	void celebrate(); // it is open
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
