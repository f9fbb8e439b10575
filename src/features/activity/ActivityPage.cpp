/*
 * Builds the frame of a page and the scrolling list of an event's rewards. TitledPage loads the
 * poster layout first, and later layouts go into the current content area. ActivityPage adds the
 * event's record and a reference to a ClaimPlace that belongs to the caller. A tap on a reward
 * stores the list's offset and row there, and the page built after the claim uses them to put the
 * next claimable reward under the player's finger.
 */
#include "features/activity/ActivityPage.h"
#include "engine/Label.h"
#include "features/activity/ActivityController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/widgets/ClaimRow.h"

TitledPage::TitledPage(Size size, const std::string &title, const std::string &subtitle) : areaNode(this)
{
	// Must come before addLayout, which sizes the poster by areaNode. That is still the page
	// itself at this point.
	setSize(size);
	Layout &form = addLayout("ui/showActivities/poster");
	form.node<Label>("ttfTitle").setText(title);
	areaNode = &form.node("nodeRoom");
	setSubtitle(subtitle);
}

void TitledPage::setSubtitle(const std::string &subtitle)
{
	// The first layout is always the poster, because the constructor loads it before anything else
	// can be added.
	forms.front()->node<Label>("ttfBeside").setText(subtitle);
}

Layout &TitledPage::addLayout(const std::string &path)
{
	forms.push_back(Layout::load(path, {}, areaNode->size()));
	areaNode->add(forms.back()->root());
	return *forms.back();
}

void askToSkipWaiting(const Activity &activity, const std::string &question)
{
	// The request is copied into the callback, because `activity` may no longer exist when the
	// player answers.
	const EndActivityRest request{activity.act_suite_id, activity.act_ins_id, activity.act_temp_id};
	showAlert(
		AlertOKCancel{.content = question, .okCallback = [request] { the<GameSocket>().sendUnlessRepeated(request); }});
}

ActivityPage::ActivityPage(Size size, const Activity &act, const ActivityTemplateRow &about, ClaimPlace &claims)
	: TitledPage(size, about.title, eventPeriodText(act)), act(act), about(about), claims(claims)
{
}

void ActivityPage::showRewardTiers(Node &parent, Rows rowStyle, Fill renderRow)
{
	// The rows fill the list, so that no part of an empty row is visible.
	const float listHeight = parent.size().height;
	// A list 400 high with rows of 90 has room for 4.4 rows, so it shows 4 and stretches them to
	// 100. At least one row is shown.
	const int visibleRows = std::max<int>(1, std::lround(listHeight / rowStyle.height));
	const float rowHeight = listHeight / visibleRows;

	auto &rows = List<ActivityTier>::createIn(
		parent, {.repeat_y = visibleRows, .direction = DIRECTION_VERTICAL, .enable_click = false});
	rows.renderItemHandler = [this, &rows, rowStyle, renderRow = std::move(renderRow)](ListItem &cell,
																					   const ActivityTier &tier) {
		const int position = cell.get_cell_id();
		const auto claim = [=, this, &rows] {
			// Stored before the claim is sent, because the reply can lead to a new page, which
			// finds the place here.
			claims = {rows.offset().y, position};
			if(rowStyle.claim)
				rowStyle.claim(tier, position);
			else
				the<ActivityController>().claimReward(act, tier.level);
		};

		Layout &row = cell.load(rowStyle.layout);
		const TierState state = tierState(tier);
		showClaimState(
			row,
			{.isClaimable = state == TierState::claimable, .isClaimed = state == TierState::claimed, .onClaim = claim});
		renderRow(row, tier, position);
	};
	rows.set_data(act.act_reward_infos);

	const bool hasClaimed = claims.offset.has_value();
	if(!hasClaimed)
		return;
	if(rowStyle.scrollsToNext && !claims.isListTouched)
		moveClaimPlaceToNextReward(rowHeight);
	// The scrolling range ends at 0, and the moved place can lie outside it, for example near the
	// last rows.
	rows.setOffset({0, std::clamp(*claims.offset, rows.minOffset().y, 0.f)});
}

// Changes the list's offset, so that the next claimable row appears where the player has claimed the last reward.
void ActivityPage::moveClaimPlaceToNextReward(float rowHeight)
{
	const auto &tiers = act.act_reward_infos;
	const auto nextTier = std::ranges::find(tiers, TierState::claimable, tierState);
	// If no reward is claimable, the target is row 1. Otherwise, with rows of 100, a claim in row
	// 2 at offset -300 and the next reward in row 5, the offset becomes -300 + 3 * 100 = 0.
	const int nextRow = nextTier == tiers.end() ? 1 : nextTier - tiers.begin() + 1;
	claims = {*claims.offset + (nextRow - claims.row) * rowHeight, nextRow};
}
