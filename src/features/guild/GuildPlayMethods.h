#pragma once
#include "config/tables/GuildCfg.h"
#include "ui/widgets/List.h"
#include <set>

class DialogUI;

// The activities of a guild, as pictures in its hall. An activity that is open right now glows.
class GuildPlayMethods {
public:
	explicit GuildPlayMethods(Node &parent);

	void refresh() { activityList.refresh(); } // call when the guild's level changes, which unlocks activities
	void updateOpenActivities(); // call when an activity may have opened or closed
	void showNextPage();
	void showPreviousPage();

private:
	void renderActivity(ListItem &cell, const GuildPlayMethodRow &row);
	void openActivity(int id);
	void updateAssaultRules();

	List<GuildPlayMethodRow> &activityList;
	std::set<int> openActivities;
	// The screen with the rules of the assault, if it is open. It also shows whether the assault has begun.
	std::weak_ptr<DialogUI> assaultRules;
};
