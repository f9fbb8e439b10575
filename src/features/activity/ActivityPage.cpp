#include "features/activity/ActivityPage.h"
#include "engine/Label.h"
#include "features/activity/ActivityController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/widgets/ClaimRow.h"

ActivityPoster::ActivityPoster(Size size, const std::string &title, const std::string &beside) : space(this)
{
	setSize(size);
	Layout &form = load("ui/showActivities/poster");
	form.node<Label>("ttfTitle").setText(title);
	space = &form.node("nodeRoom");
	setBeside(beside);
}

void ActivityPoster::setBeside(const std::string &words)
{
	forms.front()->node<Label>("ttfBeside").setText(words);
}

Layout &ActivityPoster::load(const std::string &path)
{
	forms.push_back(Layout::load(path, {}, space->size()));
	space->add(forms.back()->root());
	return *forms.back();
}

void askToEndRest(const Activity &of, const std::string &question)
{
	showAlert(AlertOKCancel{.content = question,
							.okCallback = [ask = EndRest{of.act_suite_id, of.act_ins_id, of.act_temp_id}] {
								the<GameSocket>().sendOnce(ask);
							}});
}

ActivityPage::ActivityPage(Size size, const Activity &act, const ActivityTemplateRow &about, ClaimPlace &claims)
	: ActivityPoster(size, about.title, periodOf(act)), act(act), about(about), claims(claims)
{
}

void ActivityPage::listTiers(Node &place, Rows how, Fill fill)
{
	const float height = place.size().height;
	const int shown = std::max<int>(1, std::lround(height / how.height));
	const float pitch = height / shown; // The rows fill the list, so that no part of an empty row is visible.
	auto &rows = List<ActivityTier>::createIn(
		place, {.repeat_y = shown, .direction = DIRECTION_VERTICAL, .enable_click = false});
	rows.renderItemHandler = [this, &rows, how, fill = std::move(fill)](ListItem &cell, const ActivityTier &tier) {
		Layout &row = cell.load(how.layout);
		const TierState state = stateOf(tier);
		showClaimState(row, {.isClaimable = state == TierState::claimable,
							 .isClaimed = state == TierState::claimed,
							 .onClaim = [=, this, &rows, place = cell.get_cell_id()] {
								 claims = {rows.offset().y, place};
								 if(how.claim)
									 how.claim(tier, place);
								 else
									 the<ActivityController>().claim(act, tier.level);
							 }});
		fill(row, tier, cell.get_cell_id());
	};
	rows.set_data(act.act_reward_infos);
	if(!claims.offset)
		return;
	if(how.goesOn && !claims.stays) {
		const auto &tiers = act.act_reward_infos;
		const auto waits =
			std::find_if(tiers.begin(), tiers.end(), [](auto &tier) { return stateOf(tier) == TierState::claimable; });
		const int next = waits == tiers.end() ? 1 : waits - tiers.begin() + 1;
		claims = {*claims.offset + (next - claims.row) * pitch, next};
	}
	rows.setOffset({0, std::clamp(*claims.offset, rows.minOffset().y, 0.f)});
}
