#include "ui/SourceFinder.h"
#include "config/tables/AlertCfg.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/activity/ActivityController.h"
#include "features/equip/MaterialOutPutUI.h"
#include "features/trial/TrialBarrierController.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Navigation.h"
#include "ui/NodeTools.h"
#include "ui/ScreenLock.h"
#include "ui/widgets/Palette.h"
#include <utility>

namespace {
constexpr size_t MOST_ICONS = 3, MOST_LINKS = 3;
constexpr int LOWEST_ICON_PRIORITY = 3;
constexpr int TRIALS_REPLY = 12570;
constexpr float WAY_GAP = 10;
}

void SourceFinder::showSources(int resourceKind, int fragmentId)
{
	const LackOfResGroup *found = the<AlertCfg>().getLackOfResCfg(resourceKind);
	if(!found)
		return showFailMsg(text("alert.no_match_function"));
	group = found;
	goodsId = fragmentId;
	available.clear();
	Sources trials;
	for(const LackOfResRow *source : found->sources)
		if(canGoToFunction(source->functionID))
			(source->functionID == FunctionIDS::TrialBarrier ? trials : available).push_back(source);
	if(trials.empty())
		return sortAndShowSources();
	// Stop waiting for the reply when the lock ends, since a later reply may belong to another request.
	the<ScreenLock>().showLoadingEffect().onLeft = [this] { awaitedTrials.clear(); };
	awaitedTrials = std::move(trials);
	for(size_t i = 0; i < awaitedTrials.size(); i++)
		the<TrialBarrierController>().query_info();
}

void SourceFinder::finishPullCmd(int command)
{
	if(command != TRIALS_REPLY || awaitedTrials.empty())
		return;
	available.insert(available.end(), awaitedTrials.begin(), awaitedTrials.end());
	awaitedTrials.clear();
	sortAndShowSources();
}

SourceFinder::Choice SourceFinder::chooseForPanel(Sources sources)
{
	std::sort(sources.begin(), sources.end(),
			  [](auto *a, auto *b) { return std::tie(a->priority, a->id) < std::tie(b->priority, b->id); });
	Choice choice;
	for(const LackOfResRow *source : sources)
		if(source->priority > 0 && source->priority <= LOWEST_ICON_PRIORITY && choice.icons.size() < MOST_ICONS)
			choice.icons.push_back(source);
		else if(source->priority > 0 && choice.links.size() < MOST_LINKS)
			choice.links.push_back(source);
	for(const LackOfResRow *source : sources)
		if(source->priority == 0 && choice.links.size() < MOST_LINKS)
			choice.links.push_back(source);
	return choice;
}

void SourceFinder::sortAndShowSources()
{
	Choice choice = chooseForPanel(std::exchange(available, {}));
	if(choice.icons.empty() && choice.links.empty())
		showFailMsg(text("alert.not_open_match_function"));
	else
		showPanel(std::move(choice));
	the<ScreenLock>().unlockScreen();
}

void SourceFinder::showPanel(Choice choice)
{
	const auto layout = Layout::load("ui/alert/lackOfResUI");
	auto &title = layout->node<Label>("labelTitle");
	title.setText(text("alert.lack_of_res_title", group->name));
	fitPanelToTitle(layout->node<Panel>("plaque"), title);
	const int icons = addIcons(*layout, choice);
	addLinks(*layout, choice, icons);
	const float middle = layout->node("bg").position().y - 4; // for panels with only icons or only links
	if(choice.links.empty())
		layout->node("nodeMenuImage").setY(middle);
	if(!icons)
		layout->node("nodeMenuLabel").setY(middle);
	layout->setOptionalHandler("onBtnClose", [this](int, Node &) {
		the<SoundManager>().playButtonClickEffect();
		hideAlert(panel.lock());
		// A quick second tap was meant for the panel, not for the nodes below it.
		ignoreSecondTap(*the<Theatre>().stage());
	});
	panel = showAlert(std::make_shared<Alert>(layout));
}

int SourceFinder::addIcons(Layout &layout, Choice &choice)
{
	Node &place = layout.node("nodeMenuImage");
	std::vector<Node *> items;
	for(const LackOfResRow *source : choice.icons) {
		const std::string frame = "mainUI_" + source->functionIcon;
		if(!the<Frames>().find(frame + "_Normal.png")) {
			choice.links.push_back(source);
			continue;
		}
		auto &item = place.addNew<MenuItem>(frame + "_Normal.png", frame + "_Selected.png");
		item.onTap = [this, source](int, MenuItem &) { openSource(*source); };
		if(source->recommend)
			item.addNew<Sprite>("common_tuijian.png")
				.setPosition(std::round(item.size().width * 0.2f), std::round(item.size().height * 0.8f));
		items.push_back(&item);
		item.name = "source" + std::to_string(items.size());
	}
	alignInRow(items, WAY_GAP);
	return items.size();
}

void SourceFinder::addLinks(Layout &layout, const Choice &choice, int iconCount)
{
	if(choice.links.empty())
		return;
	Node &place = layout.node("nodeMenuLabel");
	place.setVisible(true);
	const auto write = [](const std::string &text, Rgb color) {
		auto label = std::make_shared<Label>(text, 20);
		label->setColor(color);
		return label;
	};
	const auto caption = write(text("alert.other_source"), Color::BROWN);
	place.add(caption);
	std::vector<Node *> items{caption.get()};
	for(const LackOfResRow *source : choice.links) {
		const auto name = write(source->functionName, colorOnDarkBackground(Color::GREEN));
		enableUnderline(*name);
		auto &item = place.addNew<MenuItem>(name);
		item.onTap = [this, source](int, MenuItem &) { openSource(*source); };
		item.name = "source" + std::to_string(iconCount + items.size());
		items.push_back(&item);
	}
	alignInRow(items, WAY_GAP);
}

void SourceFinder::openSource(const LackOfResRow &source)
{
	hideAlert(panel.lock());
	// If the activity has ended, the player stays on this screen, where a quick second tap could press something.
	ignoreSecondTap(*the<Theatre>().stage());
	const int activity = source.params.value_or(0);
	if(source.functionID == FunctionIDS::Activities && !the<ActivityController>().isActivityOpen(activity))
		return showFailMsg(text("alert.activity_not_open"));
	if(source.functionID != FunctionIDS::Activities && source.resType == GoodType::eEquipFragment)
		return void(MaterialOutPutUI::showDlg(goodsId));
	goToFunction(source.functionID, {source.params}, true);
}
