#include "features/target/TargetTitles.h"
#include "config/tables/TargetCfg.h"
#include "core/SoundManager.h"
#include "engine/Label.h"

namespace {
constexpr int ROWS = 7;
}

bool hasClaimableTarget()
{
	const auto targets = the<TargetController>().listTargets();
	return std::any_of(targets.begin(), targets.end(), [](auto &it) { return it.isClaimable(); });
}

TargetTitles::TargetTitles(Node &parent, std::function<void(const Target &)> onSelected)
	: list(List<Target>::createIn(parent, {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL}))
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

bool TargetTitles::updateAndSelectTarget(int defaultIndex)
{
	auto targets = the<TargetController>().listTargets();
	const auto waiting = std::find_if(targets.begin(), targets.end(), [](auto &it) { return it.isClaimable(); });
	const bool some = !targets.empty(), waits = waiting != targets.end();
	const int first =
		waits ? int(waiting - targets.begin()) + 1 : std::clamp<int>(defaultIndex, 1, targets.size() + !some);
	list.set_data(std::move(targets));
	list.refresh();
	if(some)
		list.set_page(waits ? (first - 1) / ROWS + 1 : 1);
	list.click_item(first);
	return some;
}
