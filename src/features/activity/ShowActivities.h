#pragma once
#include "features/activity/ActivityPage.h"
#include "ui/Screen.h"

// What stands on the notice board: a slip with a picture of images/activity and a title, and its page.
struct ActivityEntry {
	std::string icon, title;
	bool marked = false; // something waits there
	int event = 0; // of the server's, by which other screens lead to it
	std::function<void(Node &place, ClaimPlace &claims)> show;
};
std::vector<ActivityEntry> listActivities();

struct ActivitySlip { // a link names one by its place on the board
	int place = 1;
};

// The activity centre: everything that goes on now, and the page of what is chosen.
class ShowActivities : public Screen<ShowActivities> {
public:
	static constexpr const char *NAME = "ShowActivities";
	explicit ShowActivities(const ScreenArg &arg = {});
	static void showDlg(const ScreenArg &arg = {});

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void hold(bool still); // while a page plays something: nobody leaves it, and no answer cuts it short

private:
	void choose(int place);
	void fillSlips(); // the player stays where he is
	void showPage();

	std::optional<int> event; // to begin with
	int chosen = 1; // from 1
	bool held = false;
	ClaimPlace claims;
	List<ActivityEntry> *slips = nullptr;
};
