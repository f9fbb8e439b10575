#pragma once
#include "engine/Node.h"

struct LackOfResGroup;
struct LackOfResRow;
class Alert;
class Layout;

// The panel of ways to get what the player lacks.
class SourceFinder {
public:
	using Sources = std::vector<const LackOfResRow *>;

	void find(int kind, int goodsId = 0); // see showLackOfResCfgAlert
	void finishPullCmd(int command); // a reply was stored; one of the ways waits for the trials'

	// Up to three pictures and three links, the first by priority. Links may be more when pictures are missing.
	struct Choice {
		Sources icons, links;
	};
	static Choice choose(Sources open);

private:
	void sortAndShowSources();
	void showPanel(Choice choice);
	int addIcons(Layout &layout, Choice &choice); // how many there are
	void addLinks(Layout &layout, const Choice &choice, int icons);
	void open(const LackOfResRow &source);

	const LackOfResGroup *group = nullptr;
	int goodsId = 0;
	Sources kept, waiting;
	std::weak_ptr<Alert> panel;
};
