/*
 * Fills the list of growth targets from TargetController and decides which one is selected. Taps
 * and selections by code both end in clickItemHandler, which passes the target on to the owner's
 * callback.
 */
#include "features/target/TargetTitles.h"
#include "config/tables/TargetCfg.h"
#include "core/SoundManager.h"
#include "engine/Label.h"

namespace {
constexpr int VISIBLE_TITLES = 7;
}

bool hasClaimableTarget()
{
	const auto targets = the<TargetController>().listTargets();
	return std::any_of(targets.begin(), targets.end(), [](auto &it) { return it.isClaimable(); });
}

TargetTitles::TargetTitles(Node &parent, std::function<void(const Target &)> onSelected)
	: list(List<Target>::createIn(parent, {.repeat_y = VISIBLE_TITLES, .direction = DIRECTION_VERTICAL}))
{
	list.renderItemHandler = [](ListItem &cell, const Target &target) {
		Layout &form = cell.load("ui/target/target_title_item");
		form.node<Label>("ttfTitle").setText(target.row->title);
		form.node("nodeReward").setVisible(target.isClaimable());
	};
	list.clickItemHandler = [onSelected = std::move(onSelected)](const Target &target, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		onSelected(target);
	};
}

// The position is clamped to the list, whose upper bound counts as at least 1, because std::clamp
// needs bounds in ascending order even when there are no targets.
bool TargetTitles::updateAndSelectTarget(int defaultPosition)
{
	auto targets = the<TargetController>().listTargets();
	// Must be read before `targets` is moved into the list below.
	const bool hasTargets = !targets.empty();

	// Pages and positions are numbered from 1.
	int position = std::clamp<int>(defaultPosition, 1, std::max<size_t>(1, targets.size()));
	int page = 1;
	const auto claimable = std::find_if(targets.begin(), targets.end(), [](auto &it) { return it.isClaimable(); });
	if(claimable != targets.end()) {
		// With 7 titles to a page, index 6 gives position 7 on page 1, and index 7 gives position
		// 8 on page 2.
		const int index = claimable - targets.begin();
		position = index + 1;
		page = index / VISIBLE_TITLES + 1;
	}

	list.set_data(std::move(targets));
	list.refresh();
	if(hasTargets)
		list.set_page(page);
	list.click_item(position);
	return hasTargets;
}
