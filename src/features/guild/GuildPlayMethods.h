#pragma once
#include "config/tables/GuildCfg.h"
#include "ui/widgets/List.h"
#include <set>

class DialogUI;

// The activities of a guild, as pictures in its hall. An activity that is open right now glows.
class GuildPlayMethods {
public:
	explicit GuildPlayMethods(Node &place);

	void refresh() { list.refresh(); } // call when the guild's level changes, which unlocks activities
	void showWhatIsLive();
	void nextPage();
	void prevPage();

private:
	void render(ListItem &cell, const GuildPlayMethodRow &row);
	void show(int id);

	List<GuildPlayMethodRow> &list;
	std::set<int> live;
	// The screen with the rules of the assault, if it is open. It also shows whether the assault has begun.
	std::weak_ptr<DialogUI> assaultRules;
};
