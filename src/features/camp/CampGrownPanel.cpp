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

namespace {
constexpr int WAR_FROM = 3, WAR_FROM_ROLE = 42; // levels of the barracks and the hero that unlock the camp war
constexpr double MOVES = 0.2;
constexpr int IN_FRONT = 1000;
}

void CampGrownPanel::showOn(Node &screen)
{
	const auto &camp = the<CampController>();
	const auto shown = std::make_shared<CampGrownPanel>();
	const Size all = the<Theatre>().visibleSize();
	shown->addNew<Fill>(all, Rgb{0, 0, 0}).setOpacity(155);
	const auto form = Layout::load("ui/camp/bingyingshengji");
	shown->panel = form->root();
	scaleBlocksToScreen(*form->root());
	if(const auto *before = camp.getLevelRow(-1), *now = camp.getLevelRow(); before && now)
		shown->showChanges(*form, *before, *now);
	form->root()->setAnchor({0.5f, 0.5f});
	form->root()->setPosition(all.width / 2, all.height / 2);
	form->root()->setScale(0);
	shown->add(form->root());
	shown->addTouchListener({.began = [](const Touch &) { return true; },
							 .ended = [&its = *shown](const Touch &) { its.closeAnimated(); }});
	screen.add(shown, IN_FRONT);
	ignoreTapAfterReply(*shown); // a second tap on a visitor would close the panel unread
	form->root()->run(ease(Ease::backOut, scaleTo(MOVES, 1)));
}

void CampGrownPanel::showChanges(Layout &form, const CampLevelRow &before, const CampLevelRow &now)
{
	constexpr float LINE = 30;
	const auto write = [&](const char *name, const std::string &words) { form.node<Label>(name).setText(words); };
	form.node("nodeLv").add(createCentredDigitImages("common_num_yellow_", now.lv));
	write("ttfRewardVisitorNum", std::to_string(now.reward_visitor_num));
	write("ttfVisitorNum",
		  "+" + std::to_string(now.visitor_num_limit_simultaneously - before.visitor_num_limit_simultaneously));
	write("ttfFieldNum", std::to_string(now.facility_field_num));
	Node &field = form.node("ttfFieldTitle"), &fields = form.node("ttfFieldNum"),
		 &guest = form.node("ttfNewSoldierTitle"), &guests = form.node("ttfNewSoldierType"),
		 &war = form.node("ttfOpenCampWar");
	int hidden = 0;
	if(now.facility_field_num <= before.facility_field_num) {
		field.setVisible(false);
		fields.setVisible(false);
		hidden++;
	}
	const std::string old = format_visitor_quality(before.visitor_color_possibility),
					  all = format_visitor_quality(now.visitor_color_possibility);
	if(all.size() <= old.size()) {
		guest.setVisible(false);
		guests.setVisible(false);
		hidden++;
	} else {
		write("ttfNewSoldierType", all.substr(old.empty() ? 0 : old.size() + 1));
		if(hidden) {
			guest.setPosition(field.position());
			guests.setPosition(fields.position());
		}
	}
	war.setY(war.position().y + hidden * LINE);
	war.setVisible(now.lv == WAR_FROM && the<RoleController>().get_lv() >= WAR_FROM_ROLE);
}

void CampGrownPanel::closeAnimated()
{
	panel->stopActions();
	panel->run(sequence(ease(Ease::backIn, scaleTo(MOVES, 0)), call([this] { remove(); })));
}
