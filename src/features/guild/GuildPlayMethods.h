#pragma once
#include "config/tables/GuildCfg.h"
#include "ui/widgets/List.h"
#include <set>

class DialogUI;

// What the members of a guild do together, as pictures on the wall of its hall. One that goes on right now glows.
class GuildPlayMethods {
public:
	explicit GuildPlayMethods(Node &place);

	void refresh() { list.refresh(); } // some open by the guild's level
	void showWhatIsLive();
	void nextPage();
	void prevPage();

private:
	void render(ListItem &cell, const GuildPlayMethodRow &row);
	void show(int id);

	List<GuildPlayMethodRow> &list;
	std::set<int> live;
	std::weak_ptr<DialogUI> assaultRules; // while they are open, they tell whether it has begun
};
