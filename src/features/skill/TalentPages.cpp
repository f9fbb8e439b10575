#include "features/skill/TalentPages.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/SkillCfg.h"
#include "config/tables/TalentCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/role/RoleController.h"
#include "ui/CombatPower.h"
#include "ui/FloatingMsg.h"
#include "ui/LackOfRes.h"
#include "ui/Portraits.h"
#include "ui/widgets/PageList.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int TRUNK_POINTS = 7; // on each page
constexpr Size TOUCH_AREA{72, 72};
constexpr double UNFOLD_SECONDS = 0.2;

TalentController &talentController()
{
	return the<TalentController>();
}

bool isTrunk(const TalentRow &row)
{
	return row.branch_value == 0 && row.sub_branch_value == 0;
}

int getTaughtSkill(const TalentRow &row) // the skill that this point teaches the hero's career; 0 for none
{
	const int skills[] = {0, row.carrer_1_skill, row.carrer_2_skill, row.carrer_3_skill};
	const int career = the<RoleController>().get_career();
	return career > 0 && career < std::ssize(skills) ? skills[career] : 0;
}

// The layout has a node for the position of each trunk point. Its children are the positions of the branches.
Node *findTrunkPosition(const Layout &layout, int trunkNumber)
{
	constexpr int FIRST_TAG = 10000;
	return layout.root()->findChild(FIRST_TAG + trunkNumber);
}

void addLight(Node &node, int effect, double depth = 0, int tag = 0)
{
	node.add(SceneEffect::create(effect, {.removes = false}), depth, tag);
}

bool addSkillIcon(Node &node, int id)
{
	const auto icon = id ? getSkillIcon(id) : nullptr;
	if(!icon)
		return false;
	icon->setScale(0.8f);
	node.add(icon);

	const SkillRow *row = the<SkillCfg>().get(id);
	auto &name = node.addNew<Label>(row ? row->name : "", 20);
	name.setAnchor({0.5f, 0.5f});
	name.setColor({250, 200, 10});
	name.setPosition(0, -46);
	return true;
}
}

TalentPages::TalentPages(const DialogUI &screen) : screen(screen)
{
	the<Frames>().addSheet("ui/xtianfu");
}

// ---------------------------------------------------------------- a page

void TalentPages::createTalentPointContent(int pageNumber, const std::vector<int> &pointIds)
{
	Page &page = pages[pageNumber];
	page = {.root = std::make_shared<Node>()};
	const auto form = Layout::load("ui/talentAndSkill/talentPointView" + std::to_string(pageNumber % 2 ? 1 : 2));

	std::map<int, int> trunkPointIds; // by their number in the trunk
	for(const int id : pointIds) {
		const TalentRow &row = *talentController().getTalentPointInfoByID(id)->row;
		if(isTrunk(row))
			trunkPointIds[row.trunk_value] = id;
	}
	Node *previousPoint = nullptr;
	for(int number = 1; trunkPointIds.contains(number); number++) { // stops at the first gap
		const int id = trunkPointIds[number];
		addTrunkPoint(page, *form, id, previousPoint);
		previousPoint = page.nodes[id];
	}

	for(const int id : pointIds) {
		if(!isTrunk(*talentController().getTalentPointInfoByID(id)->row))
			addBranchPoint(page, *form, id);
	}
}

void TalentPages::addTrunkPoint(Page &page, const Layout &layout, int pointId, Node *previous)
{
	const int trunkNumber = talentController().getTalentPointInfoByID(pointId)->row->trunk_value;
	const Node *position = findTrunkPosition(layout, trunkNumber);
	auto &touchArea = page.root->addNew<MenuItem>();
	touchArea.setAnchor({0.5f, 0.5f});
	touchArea.setSize(TOUCH_AREA);
	touchArea.setPosition(position ? position->position() : Vec2());
	touchArea.onTap = [this, pointId](int, MenuItem &) { selectTrunkPoint(pointId, true); };

	addPointNode(page, touchArea, pointId);
	if(previous)
		addLine(page, *previous, *page.nodes[pointId], "xtianfu_lanselianjiexian.png");
}

void TalentPages::addPointNode(Page &page, Node &touchArea, int pointId)
{
	auto &node = touchArea.addNew<Node>();
	node.setPosition(TOUCH_AREA.width / 2, TOUCH_AREA.height / 2);
	page.nodes[pointId] = &node;
	rememberIfActivatable(pointId);
	drawPoint(node, pointId);
}

void TalentPages::addLine(Page &page, Node &from, Node &to, const char *picture)
{
	const auto line = std::make_shared<Panel>(picture, Size{}, Insets{1, 1, 1, 1});
	page.root->add(line, -1);
	page.lines.push_back({&from, &to, line.get()});
}

void TalentPages::addBranchPoint(Page &page, const Layout &layout, int pointId)
{
	const TalentRow &row = *talentController().getTalentPointInfoByID(pointId)->row;
	const auto trunkEntry = std::find_if(page.nodes.begin(), page.nodes.end(), [&](auto &entry) {
		const TalentRow &otherRow = *talentController().getTalentPointInfoByID(entry.first)->row;
		return isTrunk(otherRow) && otherRow.trunk_value == row.trunk_value;
	});
	if(trunkEntry == page.nodes.end())
		return;
	Node &trunkNode = *trunkEntry->second;

	const Node *trunkPosition = findTrunkPosition(layout, row.trunk_value);
	const Node *branchPosition = trunkPosition ? trunkPosition->findChild(row.branch_value) : nullptr;
	if(branchPosition)
		page.unfoldedPositions[pointId] = branchPosition->position();

	const auto touchArea = std::make_shared<MenuItem>();
	touchArea->setAnchor({0.5f, 0.5f});
	touchArea->setSize(TOUCH_AREA);
	touchArea->setVisible(false);
	touchArea->onTap = [this, pointId](int, MenuItem &) {
		the<SoundManager>().playTabClickEffect();
		selectPoint(pointId);
	};
	trunkNode.add(touchArea, 1);

	addPointNode(page, *touchArea, pointId);
	addLine(page, trunkNode, *page.nodes[pointId], "xtianfu_hselianjiexian.png");
}

void TalentPages::drawPoint(Node &node, int pointId)
{
	constexpr int ACTIVE_TRUNK_EFFECT = 44, ACTIVE_BRANCH_EFFECT = 45, ACTIVATABLE_EFFECT = 47;
	const TalentPoint &point = *talentController().getTalentPointInfoByID(pointId);
	if(point.state < TalentPoint::ACTIVATED || point.state > TalentPoint::CLOSED)
		cclog("[Talent]: unknow talent point state %d", point.state);

	for(Node *child : node.children()) {
		const bool isBranch = dynamic_cast<MenuItem *>(child);
		if(!isBranch)
			child->remove();
	}

	const bool isInTrunk = isTrunk(*point.row);
	const bool isActive = point.state == TalentPoint::ACTIVATED;
	if(point.state == TalentPoint::ACTIVATABLE)
		addLight(node, ACTIVATABLE_EFFECT, -1);
	if(isActive)
		addLight(node, isInTrunk ? ACTIVE_TRUNK_EFFECT : ACTIVE_BRANCH_EFFECT, -1);

	const bool hasSkillIcon = isInTrunk && addSkillIcon(node, getTaughtSkill(*point.row));
	if(!hasSkillIcon && !isActive)
		node.addNew<Sprite>(isInTrunk ? "xtianfu_jinseqiuhui.png" : "xtianfu_ziseqiuhui.png");
}

void TalentPages::rememberIfActivatable(int pointId)
{
	if(talentController().getTalentPointInfoByID(pointId)->state == TalentPoint::ACTIVATABLE)
		lastActivatable = pointId;
}

void TalentPages::updateLines()
{
	const Page &page = pages[currentPage];
	for(auto &line : page.lines) {
		const Vec2 start = page.root->worldToLocal(line.from->localToWorld({}));
		const Vec2 end = page.root->worldToLocal(line.to->localToWorld({}));
		const Vec2 offset = end - start;
		line.panel->setVisible(line.to->parent()->visible());
		line.panel->setAnchor({0, 0.5f});
		line.panel->setPosition(start);
		line.panel->setSize({std::max(1.f, offset.length()), line.panel->size().height});
		line.panel->setRotation(-std::atan2(offset.y, offset.x) * 180 / float(M_PI));
	}
}

// ---------------------------------------------------------------- turning pages

void TalentPages::preloadContent()
{
	const int firstPage = std::max(1, currentPage - 1), lastPage = std::min(PAGES, currentPage + 1);
	for(int page = firstPage; page <= lastPage; page++) {
		if(!pages.contains(page))
			talentController().query_talent(page);
	}
}

void TalentPages::showCurrentPage()
{
	hideBranches();
	screen.node<Label>("ttfCurLevel").setText("");
	Node &view = screen.node("nodeTalentPointView");
	for(Node *child : view.children())
		child->remove();

	const auto page = pages.find(currentPage);
	if(page == pages.end())
		return;
	view.add(page->second.root);
	page->second.root->everyFrame([this](double) { updateLines(); });
	screen.node<MenuItem>("btnNext").setEnabled(currentPage < PAGES);
	screen.node<MenuItem>("btnPrev").setEnabled(currentPage > 1);

	const int pointId = findPointToSelect();
	if(!pointId)
		return;
	const TalentRow &row = *talentController().getTalentPointInfoByID(pointId)->row;
	if(isTrunk(row))
		return selectTrunkPoint(pointId, false);
	unfoldBranches(row.trunk_value);
	selectPoint(pointId);
}

// The next point to activate. Of several branches it is the cheapest one that the player can afford.
int TalentPages::findPointToSelect() const
{
	const TalentPoint *activatablePoint = talentController().getTalentPointInfoByID(lastActivatable);
	if(!activatablePoint || activatablePoint->row->level != currentPage) {
		const TalentPoint *firstPoint = talentController().getFirstMainPointByLevel(currentPage);
		return firstPoint ? firstPoint->row->id : 0;
	}
	if(isTrunk(*activatablePoint->row))
		return lastActivatable;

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

void TalentPages::turnPage(int step)
{
	if(!beginPageTurn(currentPage, step, PAGES))
		return;

	const auto completesPage = [&](auto &entry) {
		const TalentPoint &point = entry.second;
		const bool isLastPoint =
			point.row->level == currentPage && isTrunk(*point.row) && point.row->trunk_value == TRUNK_POINTS;
		return isLastPoint && point.state == TalentPoint::ACTIVATED;
	};
	const auto &points = talentController().getTalentPointInfo();
	if(step > 0 && std::none_of(points.begin(), points.end(), completesPage))
		return showFailMsg(text("talent.not_enough_lv"));

	selectPoint(0);
	currentPage += step;
	showCurrentPage();
	preloadContent();
}

// ---------------------------------------------------------------- a point

Node *TalentPages::findPointNode(int pointId) const
{
	for(const int number : {currentPage, currentPage + 1}) {
		const auto page = pages.find(number);
		if(page != pages.end() && page->second.nodes.contains(pointId))
			return page->second.nodes.at(pointId);
	}
	return nullptr;
}

void TalentPages::selectPoint(int pointId)
{
	constexpr int SELECTED_EFFECT = 46, SELECTED_TAG = 46;
	Node *oldNode = findPointNode(selectedPoint);
	Node *oldMark = oldNode ? oldNode->findChild(SELECTED_TAG) : nullptr;
	if(oldMark)
		oldMark->remove();

	const TalentPoint *point = talentController().getTalentPointInfoByID(pointId);
	selectedPoint = point ? pointId : 0;
	if(Node *node = findPointNode(selectedPoint))
		addLight(*node, SELECTED_EFFECT, 2, SELECTED_TAG);
	if(point)
		showPointDetails(*point);
}

void TalentPages::selectTrunkPoint(int pointId, bool withSound)
{
	if(withSound)
		the<SoundManager>().playTabClickEffect();
	selectPoint(pointId);
	foldBranches();
	const TalentPoint *point = talentController().getTalentPointInfoByID(pointId);
	if(point && point->state == TalentPoint::ACTIVATED)
		unfoldBranches(point->row->trunk_value);
}

void TalentPages::foldBranches()
{
	for(const int id : unfoldedBranches) {
		Node *node = findPointNode(id);
		if(!node)
			continue;
		Node &touchArea = *node->parent();
		touchArea.stopActions();
		touchArea.run(sequence(moveTo(UNFOLD_SECONDS, {}), hide()));
	}
	unfoldedBranches.clear();
}

// Without an animation, since it would stop when another page is shown.
void TalentPages::hideBranches()
{
	for(auto &[number, page] : pages)
		for(auto &[id, node] : page.nodes) {
			if(isTrunk(*talentController().getTalentPointInfoByID(id)->row))
				continue;
			Node &touchArea = *node->parent();
			touchArea.stopActions();
			touchArea.setPosition({});
			touchArea.setRotation(0);
			touchArea.setVisible(false);
		}
	unfoldedBranches.clear();
}

void TalentPages::unfoldBranches(int trunkNumber)
{
	constexpr double TURN_SECONDS = 0.5;
	for(auto &[id, node] : pages[currentPage].nodes) {
		const TalentRow &row = *talentController().getTalentPointInfoByID(id)->row;
		if(isTrunk(row) || row.trunk_value != trunkNumber)
			continue;

		const auto &positions = pages[currentPage].unfoldedPositions;
		const auto position = positions.find(id);
		if(position == positions.end()) {
			showFailMsg(text("talent.conf_error", currentPage % 2 ? 1 : 2, trunkNumber, row.branch_value));
			continue;
		}

		Node &touchArea = *node->parent();
		unfoldedBranches.push_back(id);
		touchArea.stopActions();
		touchArea.setVisible(true);
		touchArea.run(moveTo(UNFOLD_SECONDS, position->second));
		touchArea.run(rotateBy(TURN_SECONDS, 360));
	}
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
	screen.node<Label>(labelName).setColor(colorOnDarkBackground(amount > available ? Color::RED : Color::WHITE));
}

void TalentPages::onPointChanged(int pointId, int state)
{
	constexpr int SKILL_LEARNT_EFFECT = 303;
	const TalentPoint *point = talentController().getTalentPointInfoByID(pointId);
	Node *node = findPointNode(pointId);
	if(!point || !node)
		return;

	const bool isInTrunk = isTrunk(*point->row);
	if(isInTrunk && getTaughtSkill(*point->row))
		screen.node("skillTanlentActivate").add(SceneEffect::create(SKILL_LEARNT_EFFECT));
	rememberIfActivatable(pointId);
	drawPoint(*node, pointId);
	if(isInTrunk && point->row->level == currentPage)
		selectTrunkPoint(pointId, true);
	else
		selectPoint(pointId);

	const bool isStartOfNewPage = isInTrunk && point->row->trunk_value == 1 && state != TalentPoint::ACTIVATED;
	if(isStartOfNewPage)
		turnPage(1);
}

void TalentPages::activateSelectedPoint()
{
	if(!selectedPoint)
		return showFailMsg(text("talent.selectedtalentpoint"));
	const auto check = talentController().check_if_talent_can_activate(selectedPoint);
	if(check.missingResource)
		return showLackOfResAlert(*check.missingResource);
	talentController().activate_talent(selectedPoint);
}
