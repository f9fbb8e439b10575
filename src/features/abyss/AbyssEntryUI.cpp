#include "features/abyss/AbyssEntryUI.h"
#include "config/tables/AbyssCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/abyss/AbyssBarrierSelectUI.h"
#include "features/abyss/AbyssController.h"
#include "features/abyss/AbyssGoods.h"
#include "features/abyss/AbyssInviteTeammateUI.h"
#include "features/role/RoleController.h"
#include "ui/ActivityAboutUI.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

namespace {
constexpr int GATES = 3;

bool isOpen(const AbyssSeriesRow &series)
{
	return the<RoleController>().get_lv() >= series.open_lv;
}

void renderGate(ListItem &cell, const AbyssSeriesRow *series)
{
	Layout &form = cell.load("ui/abyss_entry_item");
	const bool open = isOpen(*series);
	for(const char *lit : {"nodeOpen", "nodeMouth"})
		form.node(lit).setVisible(open);
	form.node("nodeLock").setVisible(!open);
	form.node<Label>("labelName").setText(series->name);
	form.node<Label>("labelOpenDesc").setText(text("abyss.open_abyss_barrier_level", series->open_lv));
	form.node<Label>("ttfOpenLevelTip").setText(text("abyss.open_level_tip"));
	form.node<Label>("labelBestResult").setText(text("multiCopy.level_tip", series->open_lv));
	auto &ruler = form.node<Sprite>("nodeIcon");
	ruler.setFrame("images/headandhalf/" + series->icon + ".png");
	ruler.setColor(open ? Color::WHITE : Rgb{58, 40, 52}); // only a silhouette while locked
	form.node("sprNote").setVisible(the<AbyssController>().isSerieCanPlay(series->id));
}
}

void showAbyssRewards(Node &parent, const std::vector<RewardEntry> &rewards)
{
	constexpr int IN_SIGHT = 6;
	parent.removeChildren();
	auto &list = List<RewardItem>::createIn(parent, {.repeat_x = IN_SIGHT, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) {
		showGoodTips({item}, cell, {.promised = true});
		cell.children().back()->setScale(cell.size().height / IconLook().size.height);
	};
	list.set_data(rewardsStrToRewardItems(rewards));
}

void AbyssEntryUI::showDlg()
{
	if(auto *raft = AbyssInviteTeammateUI::getBuiltInstance())
		raft->bringToFront();
	else
		Screen::showDlg();
}

void AbyssEntryUI::initUI()
{
	onButton("onOpenAbyss", [this] { openSelectedSeries(); });
	onButton("onAbout", [] { ActivityAboutUI::showDlg(text("about_abyss")); });
	auto &gates =
		List<const AbyssSeriesRow *>::createIn(node("nodeBarrierBG"), {.repeat_x = GATES, .align_page = true});
	gates.renderItemHandler = renderGate;
	gates.clickItemHandler = [this](const AbyssSeriesRow *chosen, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playButtonClickEffect();
		selectSeries(*chosen);
	};
	std::vector<const AbyssSeriesRow *> all;
	for(auto &[id, row] : the<AbyssCfg>().getSeries())
		all.push_back(&row);
	gates.setX(std::max(0, GATES - int(all.size())) * gates.size().width / GATES / 2); // centre fewer than 3 gates
	gates.set_data(all);
	gates.click_item(1);
}

void AbyssEntryUI::selectSeries(const AbyssSeriesRow &chosen)
{
	series = &chosen;
	const auto barriers = the<AbyssCfg>().getBarriersFromSeriesID(chosen.id);
	if(!barriers.empty())
		showAbyssRewards(node("nodeRewardBG"), barriers.front()->dis_rewards);
}

void AbyssEntryUI::openSelectedSeries() const
{
	if(!series)
		return;
	if(!isOpen(*series))
		return showFailMsg(text("abyss.open_serie_fail", series->open_lv));
	AbyssBarrierSelectUI::showDlg(*series);
}
