#include "features/target/TargetTitles.h"
#include "config/tables/TargetCfg.h"
#include "core/SoundManager.h"
#include "engine/Label.h"

namespace {
constexpr int ROWS = 7;
}

bool anyTargetWaits()
{
	const auto targets = the<TargetController>().targets();
	return std::any_of(targets.begin(), targets.end(), [](auto &it) { return it.waits(); });
}

TargetTitles::TargetTitles(Node &place, std::function<void(const Target &)> show)
	: list(List<Target>::createIn(place, {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL}))
{
	list.renderItemHandler = [](ListItem &cell, const Target &target) {
		Layout &form = cell.load("ui/target/target_title_item");
		form.node<Label>("ttfTitle").setText(target.row->title);
		form.node("nodeReward").setVisible(target.waits());
	};
	list.clickItemHandler = [show = std::move(show)](const Target &target, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		show(target);
	};
}

bool TargetTitles::fill(int otherwise)
{
	auto targets = the<TargetController>().targets();
	const auto waiting = std::find_if(targets.begin(), targets.end(), [](auto &it) { return it.waits(); });
	const bool some = !targets.empty(), waits = waiting != targets.end();
	const int first =
		waits ? int(waiting - targets.begin()) + 1 : std::clamp<int>(otherwise, 1, targets.size() + !some);
	list.set_data(std::move(targets));
	list.refresh();
	if(some)
		list.set_page(waits ? (first - 1) / ROWS + 1 : 1);
	list.click_item(first);
	return some;
}
