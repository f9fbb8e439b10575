/*
 * Controls which page of the talent tree is shown, which point is selected, and what the details
 * and the activate button do for it. Pages are created as the server sends them and kept by
 * number, so turning back to one needs no new request. currentPage may name a page that hasn't
 * arrived yet, and the view is empty then. A selection goes through selectPoint, which moves the
 * mark, while lastActivatable helps to decide where a newly shown page begins. Folding and
 * unfolding use pages.at(currentPage), so that page must exist by then.
 */
#include "features/skill/TalentPages.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/SkillCfg.h"
#include "config/tables/TalentCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/role/RoleController.h"
#include "features/skill/TalentPage.h"
#include "ui/CombatPower.h"
#include "ui/FloatingMsg.h"
#include "ui/LackOfRes.h"
#include "ui/widgets/PageList.h"
#include "ui/widgets/Palette.h"

namespace {
TalentController &talentController()
{
	return the<TalentController>();
}

// Whether the last trunk point of the page is active. The next page stays closed until then.
bool isPageComplete(int page)
{
	constexpr int TRUNK_POINTS = 7;
	for(auto &[id, point] : talentController().getTalentPointInfo()) {
		const TalentRow &row = *point.row;
		// A page whose seventh trunk point isn't known yet counts as incomplete.
		const bool isLastPoint = row.level == page && isInTrunk(row) && row.trunk_value == TRUNK_POINTS;
		if(isLastPoint && point.state == TalentPoint::ACTIVATED)
			return true;
	}
	return false;
}
}

TalentPages::TalentPages(const DialogUI &screen) : screen(screen)
{
	the<Frames>().addSheet("ui/xtianfu");
}

// ---------------------------------------------------------------- pages

void TalentPages::createTalentPointContent(int pageNumber, const std::vector<int> &pointIds)
{
	const auto onTapped = [this](const TalentRow &row) { onPointTapped(row); };
	const auto page = std::make_shared<TalentPage>(pageNumber, pointIds, onTapped);
	pages[pageNumber] = page;
	// If several points are activatable, the last one is remembered, with branches coming after
	// the trunk.
	for(const int id : page->getPointIds())
		rememberIfActivatable(id);
}

void TalentPages::preloadContent()
{
	// Page 1 gives 1 to 2, page 5 gives 4 to 6, and page 25 gives 24 to 25. Pages that are already
	// here aren't requested again.
	const int firstPage = std::max(1, currentPage - 1), lastPage = std::min(PAGES, currentPage + 1);
	for(int page = firstPage; page <= lastPage; page++) {
		if(!pages.contains(page))
			talentController().query_talent(page);
	}
}

void TalentPages::showCurrentPage()
{
	// Pages stay in the map when they leave the view, so branches left unfolded would still be
	// open on the next visit.
	for(auto &[number, page] : pages)
		page->hideBranches();
	screen.node<Label>("ttfCurLevel").setText("");
	Node &view = screen.node("nodeTalentPointView");
	view.removeChildren();

	const auto page = pages.find(currentPage);
	if(page == pages.end())
		return;
	view.add(page->second);
	screen.node<MenuItem>("btnNext").setEnabled(currentPage < PAGES);
	screen.node<MenuItem>("btnPrev").setEnabled(currentPage > 1);
	selectNextPoint();
}

void TalentPages::turnPage(int step)
{
	if(!beginPageTurn(currentPage, step, PAGES))
		return;
	if(step > 0 && !isPageComplete(currentPage))
		return showFailMsg(text("talent.not_enough_lv"));

	selectPoint(0); // The next page may not have arrived yet.
	currentPage += step;
	showCurrentPage();
	// Uses the new currentPage: after a turn from 3 to 4 it requests whichever of pages 3, 4 and 5
	// are missing.
	preloadContent();
}

// ---------------------------------------------------------------- the selected point

void TalentPages::selectNextPoint()
{
	const TalentPoint *point = talentController().getTalentPointInfoByID(findPointToSelect());
	if(!point)
		return;
	if(isInTrunk(*point->row))
		return selectTrunkPoint(*point->row);
	// Branches are hidden while folded, so selecting one without this would mark a point that
	// can't be seen.
	pages.at(currentPage)->unfoldBranches(point->row->trunk_value);
	selectPoint(point->row->id);
}

// The next point to activate. Of several branches it is the cheapest one that the player can afford.
int TalentPages::findPointToSelect() const
{
	const TalentPoint *activatablePoint = talentController().getTalentPointInfoByID(lastActivatable);
	if(!activatablePoint || activatablePoint->row->level != currentPage) {
		const TalentPoint *firstPoint = talentController().getFirstMainPointByLevel(currentPage);
		return firstPoint ? firstPoint->row->id : 0;
	}
	if(isInTrunk(*activatablePoint->row))
		return lastActivatable;

	// The branches are sorted by price, so the first match is the cheapest. Suppose two
	// activatable branches cost 100 and 300 coins and the player has 200: the first search finds
	// the one for 100. Once that one is active, the first search finds nothing and the second
	// returns the one for 300.
	const auto branches = talentController().getBranchPoints(lastActivatable);
	const auto affordable = std::find_if(branches.begin(), branches.end(), [](int id) {
		return talentController().check_if_talent_can_activate(id).isPossible;
	});
	if(affordable != branches.end())
		return *affordable;

	const auto activatable = std::find_if(branches.begin(), branches.end(), [](int id) {
		return talentController().getTalentPointInfoByID(id)->state == TalentPoint::ACTIVATABLE;
	});
	return activatable == branches.end() ? lastActivatable : *activatable;
}

void TalentPages::rememberIfActivatable(int pointId)
{
	if(talentController().getTalentPointInfoByID(pointId)->state == TalentPoint::ACTIVATABLE)
		lastActivatable = pointId;
}

void TalentPages::onPointTapped(const TalentRow &row)
{
	the<SoundManager>().playTabClickEffect();
	if(isInTrunk(row))
		selectTrunkPoint(row);
	else
		selectPoint(row.id);
}

void TalentPages::selectPoint(int pointId)
{
	// The page with this point marks it, and the others drop their mark. An id that
	// TalentController doesn't know clears the selection but leaves the previous details on the
	// screen.
	for(auto &[number, page] : pages)
		page->markPoint(pointId);

	const TalentPoint *point = talentController().getTalentPointInfoByID(pointId);
	selectedPoint = point ? pointId : 0;
	if(point)
		showPointDetails(*point);
}

// Only for points on the current page.
void TalentPages::selectTrunkPoint(const TalentRow &row)
{
	selectPoint(row.id);
	TalentPage &page = *pages.at(currentPage);
	// This starts folding all branches of the page. unfoldBranches then stops it for those of this
	// trunk point.
	page.foldBranches();
	if(talentController().getTalentPointInfoByID(row.id)->state == TalentPoint::ACTIVATED)
		page.unfoldBranches(row.trunk_value);
}

void TalentPages::onPointChanged(int pointId, int state)
{
	constexpr int SKILL_LEARNT_EFFECT = 303;
	const TalentPoint *point = talentController().getTalentPointInfoByID(pointId);
	TalentPage *page = point ? findCurrentOrNextPage(point->row->level) : nullptr;
	if(!page || !page->hasPoint(pointId))
		return;

	const TalentRow &row = *point->row;
	if(isInTrunk(row) && getTaughtSkill(row))
		screen.node("skillTanlentActivate").add(SceneEffect::create(SKILL_LEARNT_EFFECT));
	// Has to come before turnPage, which reaches findPointToSelect and so depends on
	// lastActivatable.
	rememberIfActivatable(pointId);
	page->drawPoint(pointId);

	// selectTrunkPoint folds the branches of the current page, so a point of the next page is only
	// selected.
	if(isInTrunk(row) && row.level == currentPage) {
		the<SoundManager>().playTabClickEffect();
		selectTrunkPoint(row);
	} else {
		selectPoint(pointId);
	}

	// When the last trunk point of page 3 is activated, the first point of page 4 can arrive here
	// as ACTIVATABLE. TalentController has stored the activated point by then, so turnPage finds
	// page 3 complete and moves on to page 4.
	const bool isStartOfNewPage = isInTrunk(row) && row.trunk_value == 1 && state != TalentPoint::ACTIVATED;
	if(isStartOfNewPage)
		turnPage(1);
}

// Activating the last point of the current page changes the first point of the next one.
TalentPage *TalentPages::findCurrentOrNextPage(int number) const
{
	const auto page = pages.find(number);
	const bool isNear = number == currentPage || number == currentPage + 1;
	return isNear && page != pages.end() ? page->second.get() : nullptr;
}

void TalentPages::showPointDetails(const TalentPoint &point)
{
	const TalentRow &row = *point.row;
	const bool teachesSkill = row.ba_type == 0 && row.ba_value == 0; // otherwise it raises an attribute
	const SkillRow *skill = the<SkillCfg>().get(getTaughtSkill(row));
	screen.node("ttfTalentDescTitle").setVisible(teachesSkill);
	screen.node<Label>("ttfTalentDesc").setText(teachesSkill && skill ? skill->desc : "");
	screen.node<Label>("ttfAttrAddTitle").setText(teachesSkill ? "" : text("talent.ttf_attr_add_title"));
	screen.node<Label>("ttfAttrAdd")
		.setText(teachesSkill ? "" : getBaTypeStr(row.ba_type) + "+" + std::to_string(row.ba_value));

	const auto &role = the<RoleController>();
	showCost("ttfConsumeCoin", row.need_coin, role.get_coin());
	showCost("ttfConsumeExperience", row.need_experience, role.get_experience());
	showCost("ttfRequiredLv", row.required_lv, role.get_lv());

	const bool isActive = point.state == TalentPoint::ACTIVATED;
	screen.node<MenuItem>("btnActivate").setEnabled(!isActive);
	screen.node<Label>("ttfActivate").setText(text(isActive ? "talent.activated" : "talent.activate"));
}

void TalentPages::showCost(const char *labelName, int amount, int available)
{
	screen.node<Label>(labelName).setText(std::to_string(amount));
	// Red means too little. An amount equal to what is available stays white.
	screen.node<Label>(labelName).setColor(colorOnDarkBackground(amount > available ? Color::RED : Color::WHITE));
}

void TalentPages::activateSelectedPoint()
{
	if(!selectedPoint)
		return showFailMsg(text("talent.selectedtalentpoint"));
	const auto check = talentController().check_if_talent_can_activate(selectedPoint);
	// Only a missing resource stops the request here. For a point that isn't activatable the check
	// names none, so the request is passed on and the server's reply decides.
	if(check.missingResource)
		return showLackOfResAlert(*check.missingResource);
	talentController().activate_talent(selectedPoint);
}
