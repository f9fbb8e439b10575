#pragma once
#include "config/tables/ActivityCfg.h"
#include "engine/Layout.h"
#include "engine/Shapes.h"
#include "engine/Signal.h"
#include "features/activity/ActivityRules.h"
#include "ui/widgets/List.h"

// A poster of the activity centre: a title, a line beside it, and room for its page.
class ActivityPoster : public Node {
public:
	ActivityPoster(Size size, const std::string &title, const std::string &beside = {});

	Node &room() const { return *space; }
	void setRoom(Node &to) { space = &to; } // what a page leaves for its part
	void setBeside(const std::string &words);
	Layout &load(const std::string &path); // into the room
	void keep(Subscription subscription) { subscriptions.push_back(std::move(subscription)); } // as long as it hangs

private:
	std::vector<std::shared_ptr<Layout>> forms;
	std::vector<Subscription> subscriptions;
	Node *space;
};

// Gold lets him play again at once, if the player agrees.
void askToEndRest(const Activity &of, const std::string &question);

// Where the player claimed something last: the next row that waits comes to the same place.
struct ClaimPlace {
	std::optional<float> offset;
	int row = 1;
	bool stays = false; // his finger is on another one already
};

// The page of one of the server's events. It is made anew whenever its record changes, so it only shows.
class ActivityPage : public ActivityPoster {
public:
	ActivityPage(Size size, const Activity &act, const ActivityTemplateRow &about, ClaimPlace &claims);

	const Activity act;
	const ActivityTemplateRow &about;

	// The event's rewards in rows that scroll, each in this layout, which has what showClaim fills.
	using Fill = std::function<void(Layout &row, const ActivityTier &tier, int place)>; // from 1
	struct Rows {
		const char *layout;
		int height;
		std::function<void(const ActivityTier &tier, int place)> claim = {}; // by its level when left out
		bool goesOn = true; // after a claim, to the next row that waits
	};
	void listTiers(Node &place, Rows how, Fill fill);

private:
	ClaimPlace &claims;
};
