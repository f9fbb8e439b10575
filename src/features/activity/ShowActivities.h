#pragma once
#include "features/activity/ActivityPage.h"
#include "ui/Screen.h"

// An entry of the activity centre: a picture from images/activity, a title, and its page.
struct ActivityEntry {
	std::string icon, title;
	bool marked = false; // shows a badge
	int event = 0; // id of the server's event, by which other screens open the entry
	std::function<void(Node &content, ClaimPlace &claims)> show;
};
std::vector<ActivityEntry> listActivities();

struct ActivityLink { // argument of a link that opens the entry at this position of the list
	int position = 1;
};

// The activity centre: a list of all current events, and the page of the chosen one.
class ShowActivities : public Screen<ShowActivities> {
public:
	static constexpr const char *NAME = "ShowActivities";
	explicit ShowActivities(const ScreenArg &arg = {});
	static void showDlg(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	// While a page plays an animation, the player can't leave it, and replies don't redraw it.
	void setPageLocked(bool locked);

private:
	void selectEntry(int position);
	void keepEntryChosen(const std::vector<ActivityEntry> &newEntries);
	void chooseEvent(const std::vector<ActivityEntry> &entries, int event);
	void scrollToChosenEntry();
	void refreshEntryList(); // also limits chosenPosition to the entries
	void showPage();

	std::optional<int> requestedEvent; // id of the event that refresh() shows next
	int chosenPosition = 1; // position of the shown entry in the list, from 1
	bool isPageLocked = false;
	ClaimPlace claims;
	List<ActivityEntry> *entryList = nullptr;
};
