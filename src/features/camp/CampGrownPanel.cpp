/*
 * Builds a panel over the current screen that compares two neighbouring level rows of the
 * barracks, and closes it at a touch. showOn loads the layout, lets showChanges fill in the texts,
 * and then starts the opening animation. The outer node holds the dark background and the touch
 * listener, while the inner panel is the part that grows and shrinks. Closing therefore animates
 * the inner panel first and removes the outer node at the end.
 */
#include "features/camp/CampGrownPanel.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/camp/CampController.h"
#include "features/camp/CampRules.h"
#include "features/role/RoleController.h"
#include "ui/ArtNum.h"
#include "ui/NodeTools.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr double ANIMATION_SECONDS = 0.2;

void setText(Layout &layout, const char *name, const std::string &labelText)
{
	layout.node<Label>(name).setText(labelText);
}

// Returns the visitor qualities that are only possible at the new level.
std::string formatNewQualities(const CampLevelRow &oldLevel, const CampLevelRow &newLevel)
{
	// Both texts list the qualities from the lowest up, so the old one is the beginning of the new
	// one and comparing lengths is enough. From "白-绿" to "白-绿-蓝", the old text and one separator
	// are cut off and "蓝" remains.
	const std::string oldQualities = format_visitor_quality(oldLevel.visitor_color_possibility);
	const std::string allQualities = format_visitor_quality(newLevel.visitor_color_possibility);
	if(allQualities.size() <= oldQualities.size())
		return "";
	const size_t separatorLength = oldQualities.empty() ? 0 : 1;
	return allQualities.substr(oldQualities.size() + separatorLength);
}
}

void CampGrownPanel::showOn(Node &screen)
{
	constexpr int IN_FRONT = 1000;
	const Size screenSize = the<Theatre>().visibleSize();
	const auto grownPanel = std::make_shared<CampGrownPanel>();
	grownPanel->addNew<Fill>(screenSize, Rgb{0, 0, 0}).setOpacity(155);

	const auto layout = Layout::load("ui/camp/bingyingshengji");
	Node &panel = *layout->root();
	grownPanel->panel = layout->root();
	scaleBlocksToScreen(panel);
	const auto &camp = the<CampController>();
	const CampLevelRow *oldLevel = camp.getLevelRow(-1), *newLevel = camp.getLevelRow();
	// Without both rows there is nothing to compare, and the panel opens with the texts of the
	// layout file.
	if(oldLevel && newLevel)
		showChanges(*layout, *oldLevel, *newLevel);
	panel.setAnchor({0.5f, 0.5f});
	panel.setPosition(screenSize.width / 2, screenSize.height / 2);
	panel.setScale(0);
	grownPanel->add(layout->root());

	// The listener belongs to the panel, so it captures a plain reference; a shared pointer here
	// would make the panel keep itself alive.
	grownPanel->addTouchListener({.began = [](const Touch &) { return true; },
								  .ended = [&self = *grownPanel](const Touch &) { self.closeAnimated(); }});
	screen.add(grownPanel, IN_FRONT);
	ignoreImpatientTap(*grownPanel); // a second tap on a visitor would close the panel unread
	panel.run(ease(Ease::backOut, scaleTo(ANIMATION_SECONDS, 1)));
}

void CampGrownPanel::showChanges(Layout &layout, const CampLevelRow &oldLevel, const CampLevelRow &newLevel)
{
	constexpr float LINE_HEIGHT = 30;
	constexpr int CAMP_LEVEL_FOR_WAR = 3, HERO_LEVEL_FOR_WAR = 42;

	const int newPlaces = newLevel.visitor_num_limit_simultaneously - oldLevel.visitor_num_limit_simultaneously;
	layout.node("nodeLv").add(createCentredDigitImages("common_num_yellow_", newLevel.lv));
	setText(layout, "ttfRewardVisitorNum", std::to_string(newLevel.reward_visitor_num));
	setText(layout, "ttfVisitorNum", "+" + std::to_string(newPlaces));
	setText(layout, "ttfFieldNum", std::to_string(newLevel.facility_field_num));

	// Hide lines without a change, and move the lines below them up.
	Node &fieldTitle = layout.node("ttfFieldTitle"), &fieldNumber = layout.node("ttfFieldNum");
	Node &qualityTitle = layout.node("ttfNewSoldierTitle"), &qualities = layout.node("ttfNewSoldierType");
	int hiddenLines = 0;
	const bool hasNewFields = newLevel.facility_field_num > oldLevel.facility_field_num;
	// A hidden field line leaves a gap, which the quality line takes over below if it has
	// something to show.
	if(!hasNewFields) {
		fieldTitle.setVisible(false);
		fieldNumber.setVisible(false);
		hiddenLines++;
	}

	const std::string newQualities = formatNewQualities(oldLevel, newLevel);
	if(newQualities.empty()) {
		qualityTitle.setVisible(false);
		qualities.setVisible(false);
		hiddenLines++;
	} else {
		setText(layout, "ttfNewSoldierType", newQualities);
		if(!hasNewFields) {
			qualityTitle.setPosition(fieldTitle.position());
			qualities.setPosition(fieldNumber.position());
		}
	}

	Node &warLine = layout.node("ttfOpenCampWar");
	// Each hidden line moves this one up by 30, so it rises by 60 if neither fields nor qualities
	// are new.
	warLine.setY(warLine.position().y + hiddenLines * LINE_HEIGHT);
	const bool isHeroReadyForWar = the<RoleController>().get_lv() >= HERO_LEVEL_FOR_WAR;
	warLine.setVisible(newLevel.lv == CAMP_LEVEL_FOR_WAR && isHeroReadyForWar);
}

void CampGrownPanel::closeAnimated()
{
	// A touch may come while the panel is still growing or already shrinking. Stopping the running
	// action lets it shrink from its present size, and replaces an earlier closing sequence, so
	// that remove() isn't run twice.
	panel->stopActions();
	panel->run(sequence(ease(Ease::backIn, scaleTo(ANIMATION_SECONDS, 0)), call([this] { remove(); })));
}
