/*
 * Shows where the player can get a resource that is lacking, as a panel of icons and links.
 * showSources collects the sources the player can go to; if trials are among them, everything
 * waits until a TrialList message comes in through finishPullCmd. sortAndShowSources then picks
 * the sources for the panel and builds it, and a tap on one leads to openSource. available and
 * awaitedTrials carry the sources across the wait, while group and fragmentId stay set for the
 * title and for openSource.
 */
#include "ui/SourceFinder.h"
#include "config/tables/AlertCfg.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/activity/ActivityController.h"
#include "features/equip/MaterialOutPutUI.h"
#include "features/trial/TrialBarrierController.h"
#include "net/messages/pt_12.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Navigation.h"
#include "ui/NodeTools.h"
#include "ui/ScreenLock.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"
#include <utility>

namespace {
constexpr float SOURCE_GAP = 10; // between two icons or links

std::string getIconFrame(const LackOfResRow &source, const char *state)
{
	return "mainUI_" + source.functionIcon + "_" + state + ".png";
}

// Sources whose icon is missing become additional links.
void replaceMissingIcons(SourceFinder::Choice &choice)
{
	const auto isIconMissing = [](const LackOfResRow *source) {
		return !the<Frames>().find(getIconFrame(*source, "Normal"));
	};
	// The copy must come before the erase. The limit for links doesn't apply here: three links and
	// one icon without a picture make four links.
	std::ranges::copy_if(choice.icons, std::back_inserter(choice.links), isIconMissing);
	std::erase_if(choice.icons, isIconMissing);
}
}

void SourceFinder::showSources(int resourceKind, int missingFragmentId)
{
	const LackOfResGroup *resourceGroup = the<AlertCfg>().getLackOfResCfg(resourceKind);
	if(!resourceGroup)
		return showFailMsg(text("alert.no_match_function"));
	group = resourceGroup;
	fragmentId = missingFragmentId;

	// A search whose lock ended before the reply may have left sources here.
	available.clear();
	Sources trials;
	for(const LackOfResRow *source : resourceGroup->sources) {
		if(!canGoToFunction(source->functionID))
			continue;
		if(source->functionID == FunctionIDS::TrialBarrier)
			trials.push_back(source);
		else
			available.push_back(source);
	}
	if(trials.empty())
		return sortAndShowSources();

	// Stop waiting for the reply when the lock ends, since a later reply may belong to another request.
	the<ScreenLock>().showLoadingEffect().onLeft = [this] { awaitedTrials.clear(); };
	// Assigned after the new lock is set, because that removes an earlier lock, whose onLeft would
	// clear the new list.
	awaitedTrials = std::move(trials);
	for(size_t i = 0; i < awaitedTrials.size(); i++)
		the<TrialBarrierController>().query_info();
}

void SourceFinder::finishPullCmd(int command)
{
	// Screens passes on every handled message. The first TrialList serves all waiting trials; it
	// empties the list, so the replies to the other requests are ignored.
	if(command != TrialList::command.number || awaitedTrials.empty())
		return;
	available.insert(available.end(), awaitedTrials.begin(), awaitedTrials.end());
	awaitedTrials.clear();
	sortAndShowSources();
}

SourceFinder::Choice SourceFinder::chooseForPanel(Sources sources)
{
	constexpr size_t MAX_ICONS = 3, MAX_LINKS = 3;
	constexpr int LAST_ICON_PRIORITY = 3; // sources after this priority are links
	std::sort(sources.begin(), sources.end(),
			  [](auto *a, auto *b) { return std::tie(a->priority, a->id) < std::tie(b->priority, b->id); });

	// With priorities 0, 1, 1, 2, 3 and 5, the icons are 1, 1 and 2. The 3 finds no free place for
	// an icon and becomes a link like the 5, and the 0 takes the last link. Negative priorities
	// are left out, and sources beyond the limits are dropped.
	Choice choice;
	for(const LackOfResRow *source : sources) {
		if(source->priority <= 0)
			continue;
		const bool mayBeIcon = source->priority <= LAST_ICON_PRIORITY;
		if(mayBeIcon && choice.icons.size() < MAX_ICONS)
			choice.icons.push_back(source);
		else if(choice.links.size() < MAX_LINKS)
			choice.links.push_back(source);
	}

	// Sources without a priority fill the remaining places for links.
	for(const LackOfResRow *source : sources)
		if(source->priority == 0 && choice.links.size() < MAX_LINKS)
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
	// The plaque is fitted to the title, so the text must be set first.
	title.setText(text("alert.lack_of_res_title", group->name));
	fitPanelToTitle(layout->node<Panel>("plaque"), title);

	replaceMissingIcons(choice); // after loading the layout, which also loads the icons
	addIcons(*layout, choice.icons);
	addLinks(*layout, choice);
	// If there are only icons or only links, they are in the middle of the panel.
	const float middleY = layout->node("bg").position().y - 4;
	if(choice.links.empty())
		layout->node("nodeMenuImage").setY(middleY);
	if(choice.icons.empty())
		layout->node("nodeMenuLabel").setY(middleY);

	layout->setOptionalHandler("onBtnClose", [this](int, Node &) {
		the<SoundManager>().playButtonClickEffect();
		hideAlert(panel.lock());
		// A quick second tap was meant for the panel, not for the nodes below it.
		ignoreDoubleTap(*the<Theatre>().stage());
	});
	panel = showAlert(std::make_shared<Alert>(layout));
}

void SourceFinder::addIcons(Layout &layout, const Sources &sources)
{
	Node &row = layout.node("nodeMenuImage");
	std::vector<Node *> icons;
	for(const LackOfResRow *source : sources) {
		auto &icon = row.addNew<MenuItem>(getIconFrame(*source, "Normal"), getIconFrame(*source, "Selected"));
		// The handler keeps a pointer to the table row, so the rows must outlive the panel.
		icon.onTap = [this, source](int, MenuItem &) { openSource(*source); };
		if(source->recommend) {
			auto &badge = icon.addNew<Sprite>("common_tuijian.png");
			badge.setPosition(std::round(icon.size().width * 0.2f), std::round(icon.size().height * 0.8f));
		}
		icons.push_back(&icon);
		icon.name = "source" + std::to_string(icons.size());
	}
	alignInRow(icons, SOURCE_GAP);
}

void SourceFinder::addLinks(Layout &layout, const Choice &choice)
{
	if(choice.links.empty())
		return;
	Node &row = layout.node("nodeMenuLabel");
	row.setVisible(true);
	const auto createLabel = [](const std::string &text, Rgb color) {
		auto label = std::make_shared<Label>(text, 20);
		label->setColor(color);
		return label;
	};

	const auto caption = createLabel(text("alert.other_source"), Color::BROWN);
	row.add(caption);
	// The caption counts as one label, so the links need no extra 1 in their numbers: with two
	// icons, the first link is 2 + 1, source3, and the next is source4.
	std::vector<Node *> labels{caption.get()}; // the caption and the links
	for(const LackOfResRow *source : choice.links) {
		const auto name = createLabel(source->functionName, colorOnDarkBackground(Color::GREEN));
		enableUnderline(*name);
		auto &link = row.addNew<MenuItem>(name);
		link.onTap = [this, source](int, MenuItem &) { openSource(*source); };
		// The numbers continue those of the icons.
		link.name = "source" + std::to_string(choice.icons.size() + labels.size());
		labels.push_back(&link);
	}
	alignInRow(labels, SOURCE_GAP);
}

void SourceFinder::openSource(const LackOfResRow &source)
{
	constexpr bool CLOSES_DIALOGS = true;
	// source refers to the table row, not to the panel, so it stays valid after the panel is
	// hidden.
	hideAlert(panel.lock());
	// If the activity has ended, the player stays on this screen, where a quick second tap could press something.
	ignoreDoubleTap(*the<Theatre>().stage());

	const bool isActivity = source.functionID == FunctionIDS::Activities;
	const int activityId = source.params.value_or(0);
	// showSources checks only the function, not the single activity, and an activity can end while
	// the panel is open, so it is checked at the tap.
	if(isActivity && !the<ActivityController>().isActivityOpen(activityId))
		return showFailMsg(text("alert.activity_not_open"));
	if(!isActivity && source.resType == GoodType::eEquipFragment) {
		// Uses the fragment id given to the latest showSources; the function in the source's row
		// is not opened.
		MaterialOutPutUI::showDlg(fragmentId);
		return;
	}
	goToFunction(source.functionID, {source.params}, CLOSES_DIALOGS);
}
