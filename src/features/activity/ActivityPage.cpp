#include "features/activity/ActivityPage.h"
#include "engine/Label.h"
#include "features/activity/ActivityController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/widgets/ClaimRow.h"

TitledPage::TitledPage(Size size, const std::string &title, const std::string &subtitle) : areaNode(this)
{
	setSize(size);
	Layout &form = addLayout("ui/showActivities/poster");
	form.node<Label>("ttfTitle").setText(title);
	areaNode = &form.node("nodeRoom");
	setSubtitle(subtitle);
}

void TitledPage::setSubtitle(const std::string &subtitle)
{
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
	showAlert(
		AlertOKCancel{.content = question,
					  .okCallback = [ask = EndRest{activity.act_suite_id, activity.act_ins_id, activity.act_temp_id}] {
						  the<GameSocket>().sendUnlessRepeated(ask);
					  }});
}

ActivityPage::ActivityPage(Size size, const Activity &act, const ActivityTemplateRow &about, ClaimPlace &claims)
	: TitledPage(size, about.title, eventPeriodText(act)), act(act), about(about), claims(claims)
{
}

void ActivityPage::showRewardTiers(Node &parent, Rows rowStyle, Fill renderRow)
{
	const float height = parent.size().height;
	const int shown = std::max<int>(1, std::lround(height / rowStyle.height));
	const float pitch = height / shown; // The rows fill the list, so that no part of an empty row is visible.
	auto &rows = List<ActivityTier>::createIn(
		parent, {.repeat_y = shown, .direction = DIRECTION_VERTICAL, .enable_click = false});
	rows.renderItemHandler = [this, &rows, rowStyle, renderRow = std::move(renderRow)](ListItem &cell,
																					   const ActivityTier &tier) {
		Layout &row = cell.load(rowStyle.layout);
		const TierState state = tierState(tier);
		showClaimState(row, {.isClaimable = state == TierState::claimable,
							 .isClaimed = state == TierState::claimed,
							 .onClaim = [=, this, &rows, parent = cell.get_cell_id()] {
								 claims = {rows.offset().y, parent};
								 if(rowStyle.claim)
									 rowStyle.claim(tier, parent);
								 else
									 the<ActivityController>().claimReward(act, tier.level);
							 }});
		renderRow(row, tier, cell.get_cell_id());
	};
	rows.set_data(act.act_reward_infos);
	if(!claims.offset)
		return;
	if(rowStyle.scrollsToNext && !claims.isListTouched) {
		const auto &tiers = act.act_reward_infos;
		const auto waits = std::find_if(tiers.begin(), tiers.end(),
										[](auto &tier) { return tierState(tier) == TierState::claimable; });
		const int next = waits == tiers.end() ? 1 : waits - tiers.begin() + 1;
		claims = {*claims.offset + (next - claims.row) * pitch, next};
	}
	rows.setOffset({0, std::clamp(*claims.offset, rows.minOffset().y, 0.f)});
}
