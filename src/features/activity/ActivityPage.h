#pragma once
#include "config/tables/ActivityCfg.h"
#include "engine/Layout.h"
#include "engine/Shapes.h"
#include "engine/Signal.h"
#include "features/activity/ActivityRules.h"
#include "ui/widgets/List.h"

// A page of the activity centre: a title, a short text beside it, and room for the content.
class TitledPage : public Node {
public:
	TitledPage(Size size, const std::string &title, const std::string &subtitle = {});

	Node &contentArea() const { return *areaNode; }
	void setContentArea(Node &area) { areaNode = &area; } // limits the content to a part of the page
	void setSubtitle(const std::string &subtitle);
	Layout &addLayout(const std::string &path); // adds the layout to contentArea()
	// Keeps the subscription until the page is removed.
	void keepSubscription(Subscription subscription) { subscriptions.push_back(std::move(subscription)); }

private:
	std::vector<std::shared_ptr<Layout>> forms;
	std::vector<Subscription> subscriptions;
	Node *areaNode;
};

// Asks whether to pay gold to end the waiting time, so that the event can be played again at once.
void askToSkipWaiting(const Activity &activity, const std::string &question);

// Where the player claimed the last reward. The list then scrolls the next claimable row to the same place, so that the
// player can claim it without moving the finger.
struct ClaimPlace {
	std::optional<float> offset;
	int row = 1;
	bool isListTouched = false; // don't scroll, because the player is already touching another row
};

// The page of an event. It is built anew whenever the event's record changes, so it keeps no state.
class ActivityPage : public TitledPage {
public:
	ActivityPage(Size size, const Activity &act, const ActivityTemplateRow &about, ClaimPlace &claims);

	const Activity act;
	const ActivityTemplateRow &about;

	// Fills a row with one of the event's rewards. `position` is the row's number, from 1.
	using Fill = std::function<void(Layout &row, const ActivityTier &tier, int position)>;
	struct Rows {
		const char *layout;
		int height;
		// Claims a reward. If left out, the reward is claimed by the tier's level.
		std::function<void(const ActivityTier &tier, int position)> claim = {};
		bool scrollsToNext = true; // whether to scroll to the next claimable row after a claim
	};
	// Lists the event's rewards in scrolling rows. The layout of a row needs the nodes that showClaimState fills.
	void showRewardTiers(Node &parent, Rows rowStyle, Fill renderRow);

private:
	void moveClaimPlaceToNextReward(float rowHeight);

	ClaimPlace &claims;
};
