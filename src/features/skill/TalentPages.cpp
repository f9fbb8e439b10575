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
constexpr int ALIGHT = 44, BRANCH_ALIGHT = 45, CHOSEN = 46, CAN = 47, SKILL_WON = 303; // effect ids
constexpr int PLACE = 10000, MARK = 46, TRUNK_POINTS = 7;
constexpr Size TOUCH{72, 72};
constexpr double UNFOLD = 0.2, TURN = 0.5;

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

void TalentPages::createTalentPointContent(int number, const std::vector<int> &pointIds)
{
	Page &page = pages[number] = {.root = std::make_shared<Node>()};
	const auto form = Layout::load("ui/talentAndSkill/talentPointView" + std::to_string(number % 2 ? 1 : 2));
	std::map<int, int> trunk;
	for(int id : pointIds)
		if(const TalentRow &row = *talentController().getTalentPointInfoByID(id)->row; isTrunk(row))
			trunk[row.trunk_value] = id;
	Node *before = nullptr;
	for(int place = 1; trunk.contains(place); place++) { // stops at the first gap
		addTrunkPoint(page, *form, trunk[place], before);
		before = page.nodes[trunk[place]];
	}
	for(int id : pointIds)
		if(!isTrunk(*talentController().getTalentPointInfoByID(id)->row))
			addBranchPoint(page, *form, id);
}

void TalentPages::addTrunkPoint(Page &page, const Layout &layout, int pointId, Node *previous)
{
	const int place = talentController().getTalentPointInfoByID(pointId)->row->trunk_value;
	const Node *mark = layout.root()->findChild(PLACE + place);
	auto &node = page.root->addNew<MenuItem>();
	node.setAnchor({0.5f, 0.5f});
	node.setSize(TOUCH);
	node.setPosition(mark ? mark->position() : Vec2());
	node.onTap = [this, pointId](int, MenuItem &) { selectTrunkPoint(pointId, true); };
	page.nodes[pointId] = &node.addNew<Node>();
	page.nodes[pointId]->setPosition(TOUCH.width / 2, TOUCH.height / 2);
	drawPoint(*page.nodes[pointId], pointId);
	if(!previous)
		return;
	const auto line = std::make_shared<Panel>("xtianfu_lanselianjiexian.png", Size{}, Insets{1, 1, 1, 1});
	page.root->add(line, -1);
	page.lines.push_back({previous, page.nodes[pointId], line.get()});
}

void TalentPages::addBranchPoint(Page &page, const Layout &layout, int pointId)
{
	const TalentRow &row = *talentController().getTalentPointInfoByID(pointId)->row;
	const auto trunk = std::find_if(page.nodes.begin(), page.nodes.end(), [&](auto &it) {
		const TalentRow &other = *talentController().getTalentPointInfoByID(it.first)->row;
		return isTrunk(other) && other.trunk_value == row.trunk_value;
	});
	if(trunk == page.nodes.end())
		return;
	const Node *mark = layout.root()->findChild(PLACE + row.trunk_value);
	mark = mark ? mark->findChild(row.branch_value) : nullptr;
	if(mark)
		page.places[pointId] = mark->position();
	auto item = std::make_shared<MenuItem>();
	item->setAnchor({0.5f, 0.5f});
	item->setSize(TOUCH);
	item->setVisible(false);
	item->onTap = [this, pointId](int, MenuItem &) {
		the<SoundManager>().playTabClickEffect();
		selectPoint(pointId);
	};
	trunk->second->add(item, 1);
	page.nodes[pointId] = &item->addNew<Node>();
	page.nodes[pointId]->setPosition(TOUCH.width / 2, TOUCH.height / 2);
	drawPoint(*page.nodes[pointId], pointId);
	const auto line = std::make_shared<Panel>("xtianfu_hselianjiexian.png", Size{}, Insets{1, 1, 1, 1});
	page.root->add(line, -1);
	page.lines.push_back({trunk->second, page.nodes[pointId], line.get()});
}

void TalentPages::drawPoint(Node &node, int pointId)
{
	const TalentPoint &point = *talentController().getTalentPointInfoByID(pointId);
	const bool trunk = isTrunk(*point.row), active = point.state == TalentPoint::ACTIVATED;
	if(point.state < TalentPoint::ACTIVATED || point.state > TalentPoint::CLOSED)
		cclog("[Talent]: unknow talent point state %d", point.state);
	for(Node *child : node.children()) // Keep the branches, which are menu items.
		if(!dynamic_cast<MenuItem *>(child))
			child->remove();
	if(point.state == TalentPoint::ACTIVATABLE) {
		lastActivatable = pointId;
		addLight(node, CAN, -1);
	}
	if(active)
		addLight(node, trunk ? ALIGHT : BRANCH_ALIGHT, -1);
	if((!trunk || !addSkillIcon(node, getTaughtSkill(*point.row))) && !active)
		node.addNew<Sprite>(trunk ? "xtianfu_jinseqiuhui.png" : "xtianfu_ziseqiuhui.png");
}

void TalentPages::updateLines()
{
	const Page &page = pages[currentPage];
	for(auto &line : page.lines) {
		const Vec2 from = page.root->worldToLocal(line.from->localToWorld({})),
				   to = page.root->worldToLocal(line.to->localToWorld({}));
		const Vec2 way = to - from;
		line.panel->setVisible(line.to->parent()->visible());
		line.panel->setAnchor({0, 0.5f});
		line.panel->setPosition(from);
		line.panel->setSize({std::max(1.f, way.length()), line.panel->size().height});
		line.panel->setRotation(-std::atan2(way.y, way.x) * 180 / float(M_PI));
	}
}

// ---------------------------------------------------------------- turning pages

void TalentPages::preloadContent()
{
	for(int page = std::max(1, currentPage - 1); page <= std::min(PAGES, currentPage + 1); page++)
		if(!pages.contains(page))
			talentController().query_talent(page);
}

void TalentPages::showCurrentPage()
{
	foldBranches();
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
	if(const int id = findPointToSelect()) {
		const TalentRow &row = *talentController().getTalentPointInfoByID(id)->row;
		if(isTrunk(row))
			return selectTrunkPoint(id, false);
		unfoldBranches(row.trunk_value);
		selectPoint(id);
	}
}

// The next point to activate. Of several branches it is the cheapest one that the player can afford.
int TalentPages::findPointToSelect() const
{
	const TalentPoint *last = talentController().getTalentPointInfoByID(lastActivatable);
	if(!last || last->row->level != currentPage) {
		const TalentPoint *first = talentController().getFirstMainPointByLevel(currentPage);
		return first ? first->row->id : 0;
	}
	if(isTrunk(*last->row))
		return lastActivatable;
	const auto branches = talentController().getBranchPoints(lastActivatable);
	const auto affordable = std::find_if(branches.begin(), branches.end(), [](int id) {
		return talentController().check_if_talent_can_activate(id).isPossible;
	});
	if(affordable != branches.end())
		return *affordable;
	const auto due = std::find_if(branches.begin(), branches.end(), [](int id) {
		return talentController().getTalentPointInfoByID(id)->state == TalentPoint::ACTIVATABLE;
	});
	return due == branches.end() ? lastActivatable : *due;
}

void TalentPages::turnPage(int step)
{
	if(!checkPageExists(currentPage, step, PAGES))
		return;
	const auto isLast = [&](auto &it) {
		const TalentPoint &point = it.second;
		return point.row->level == currentPage && isTrunk(*point.row) && point.row->trunk_value == TRUNK_POINTS &&
			   point.state == TalentPoint::ACTIVATED;
	};
	const auto &points = talentController().getTalentPointInfo();
	if(step > 0 && std::none_of(points.begin(), points.end(), isLast))
		return showFailMsg(text("talent.not_enough_lv"));
	currentPage += step;
	showCurrentPage();
	preloadContent();
}

// ---------------------------------------------------------------- a point

Node *TalentPages::findPointNode(int pointId) const
{
	for(int page : {currentPage, currentPage + 1})
		if(const auto it = pages.find(page); it != pages.end() && it->second.nodes.contains(pointId))
			return it->second.nodes.at(pointId);
	return nullptr;
}

void TalentPages::selectPoint(int pointId)
{
	if(Node *before = findPointNode(selectedPoint))
		if(Node *mark = before->findChild(MARK))
			mark->remove();
	const TalentPoint *point = talentController().getTalentPointInfoByID(pointId);
	selectedPoint = point ? pointId : 0;
	if(Node *node = findPointNode(selectedPoint))
		addLight(*node, CHOSEN, 2, MARK);
	if(point)
		showPointDetails(*point);
}

void TalentPages::selectTrunkPoint(int pointId, bool withSound)
{
	if(withSound)
		the<SoundManager>().playTabClickEffect();
	selectPoint(pointId);
	foldBranches();
	if(const TalentPoint *point = talentController().getTalentPointInfoByID(pointId);
	   point && point->state == TalentPoint::ACTIVATED)
		unfoldBranches(point->row->trunk_value);
}

void TalentPages::foldBranches()
{
	for(int id : std::exchange(unfoldedBranches, {}))
		if(Node *node = findPointNode(id)) {
			Node &item = *node->parent();
			item.stopActions();
			item.run(sequence(moveTo(UNFOLD, {}), hide()));
		}
}

void TalentPages::unfoldBranches(int trunkNumber)
{
	for(auto &[id, node] : pages[currentPage].nodes) {
		const TalentRow &row = *talentController().getTalentPointInfoByID(id)->row;
		if(isTrunk(row) || row.trunk_value != trunkNumber)
			continue;
		const auto place = pages[currentPage].places.find(id);
		if(place == pages[currentPage].places.end()) {
			showFailMsg(text("talent.conf_error", currentPage % 2 ? 1 : 2, trunkNumber, row.branch_value));
			continue;
		}
		Node &item = *node->parent();
		unfoldedBranches.push_back(id);
		item.stopActions();
		item.setVisible(true);
		item.run(moveTo(UNFOLD, place->second));
		item.run(rotateBy(TURN, 360));
	}
}

void TalentPages::showPointDetails(const TalentPoint &point)
{
	const TalentRow &row = *point.row;
	const bool teaches = row.ba_type == 0 && row.ba_value == 0;
	const SkillRow *skill = the<SkillCfg>().get(getTaughtSkill(row));
	const auto &role = the<RoleController>();
	screen.node("ttfTalentDescTitle").setVisible(teaches);
	screen.node<Label>("ttfTalentDesc").setText(teaches && skill ? skill->desc : "");
	screen.node<Label>("ttfAttrAddTitle").setText(teaches ? "" : text("talent.ttf_attr_add_title"));
	screen.node<Label>("ttfAttrAdd")
		.setText(teaches ? "" : getBaTypeStr(row.ba_type) + "+" + std::to_string(row.ba_value));
	showCost("ttfConsumeCoin", row.need_coin, role.get_coin());
	showCost("ttfConsumeExperience", row.need_experience, role.get_experience());
	showCost("ttfRequiredLv", row.required_lv, role.get_lv());
	const bool active = point.state == TalentPoint::ACTIVATED;
	screen.node<MenuItem>("btnActivate").setEnabled(!active);
	screen.node<Label>("ttfActivate").setText(text(active ? "talent.activated" : "talent.activate"));
}

void TalentPages::showCost(const char *labelName, int amount, int available)
{
	screen.node<Label>(labelName).setText(std::to_string(amount));
	screen.node<Label>(labelName).setColor(colorOnDarkBackground(amount > available ? Color::RED : Color::WHITE));
}

void TalentPages::onPointChanged(int pointId, int state)
{
	const TalentPoint *point = talentController().getTalentPointInfoByID(pointId);
	Node *node = findPointNode(pointId);
	if(!point || !node)
		return;
	const bool trunk = isTrunk(*point->row);
	if(trunk && getTaughtSkill(*point->row))
		screen.node("skillTanlentActivate").add(SceneEffect::create(SKILL_WON));
	drawPoint(*node, pointId);
	if(trunk && point->row->level == currentPage)
		selectTrunkPoint(pointId, true);
	else
		selectPoint(pointId);
	if(trunk && point->row->trunk_value == 1 && state != TalentPoint::ACTIVATED)
		turnPage(1);
}

void TalentPages::activateSelectedPoint()
{
	if(!selectedPoint)
		return showFailMsg(text("talent.selectedtalentpoint"));
	if(const auto check = talentController().check_if_talent_can_activate(selectedPoint); check.missingResource)
		return showLackOfResAlert(*check.missingResource);
	talentController().activate_talent(selectedPoint);
}
