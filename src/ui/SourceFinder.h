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

	void showSources(int resourceKind, int fragmentId = 0); // see showLackOfResCfgAlert
	// Called for each reply of the server. Trials are only listed after the reply with their state.
	void finishPullCmd(int command);

	// Up to three icons and three links, ordered by priority.
	struct Choice {
		Sources icons, links;
	};
	static Choice chooseForPanel(Sources sources);

private:
	void sortAndShowSources();
	void showPanel(Choice choice);
	void addIcons(Layout &layout, const Sources &sources);
	void addLinks(Layout &layout, const Choice &choice);
	void openSource(const LackOfResRow &source);

	// The last search
	const LackOfResGroup *group = nullptr;
	int fragmentId = 0; // 0 if no equipment fragment is missing
	Sources available; // the sources found so far
	Sources awaitedTrials; // will be available when the server has sent the state of the trials

	std::weak_ptr<Alert> panel;
};
