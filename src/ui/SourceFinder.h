#pragma once
#include "engine/Node.h"

struct LackOfResGroup;
struct LackOfResRow;
class Alert;
class Layout;

// The panel with ways to get a missing resource.
class SourceFinder {
public:
	using Sources = std::vector<const LackOfResRow *>;

	void showSources(int resourceKind, int goodsId = 0); // see showLackOfResCfgAlert
	// Called for each reply of the server. Trials are only listed after the reply with their state.
	void finishPullCmd(int command);

	// Up to three icons and three links, ordered by priority. Sources whose icon is missing become additional links.
	struct Choice {
		Sources icons, links;
	};
	static Choice chooseForPanel(Sources sources);

private:
	void sortAndShowSources();
	void showPanel(Choice choice);
	int addIcons(Layout &layout, Choice &choice); // returns the number of icons
	void addLinks(Layout &layout, const Choice &choice, int iconCount);
	void openSource(const LackOfResRow &source);

	const LackOfResGroup *group = nullptr;
	int goodsId = 0;
	Sources available, awaitedTrials;
	std::weak_ptr<Alert> panel;
};
