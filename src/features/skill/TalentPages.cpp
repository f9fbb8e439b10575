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

TalentController &talents()
{
	return the<TalentController>();
}

bool isTrunk(const TalentRow &row)
{
	return row.branch_value == 0 && row.sub_branch_value == 0;
}

int skillOf(const TalentRow &row) // the skill that this point teaches the hero's career; 0 for none
{
	const int skills[] = {0, row.carrer_1_skill, row.carrer_2_skill, row.carrer_3_skill};
	const int career = the<RoleController>().get_career();
	return career > 0 && career < std::ssize(skills) ? skills[career] : 0;
}

void light(Node &node, int effect, double depth = 0, int tag = 0)
{
	node.add(SceneEffect::create(effect, {.removes = false}), depth, tag);
}

bool showSkill(Node &node, int id)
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

void TalentPages::createTalentPointContent(int number, const std::vector<int> &ids)
{
	Page &page = pages[number] = {.root = std::make_shared<Node>()};
	const auto form = Layout::load("ui/talentAndSkill/talentPointView" + std::to_string(number % 2 ? 1 : 2));
	std::map<int, int> trunk;
	for(int id : ids)
		if(const TalentRow &row = *talents().getTalentPointInfoByID(id)->row; isTrunk(row))
			trunk[row.trunk_value] = id;
	Node *before = nullptr;
	for(int place = 1; trunk.contains(place); place++) { // stops at the first gap
		addTrunk(page, *form, trunk[place], before);
		before = page.nodes[trunk[place]];
	}
	for(int id : ids)
		if(!isTrunk(*talents().getTalentPointInfoByID(id)->row))
			addBranch(page, *form, id);
}

void TalentPages::addTrunk(Page &page, const Layout &form, int id, Node *before)
{
	const int place = talents().getTalentPointInfoByID(id)->row->trunk_value;
	const Node *mark = form.root()->findChild(PLACE + place);
	auto &node = page.root->addNew<MenuItem>();
	node.setAnchor({0.5f, 0.5f});
	node.setSize(TOUCH);
	node.setPosition(mark ? mark->position() : Vec2());
	node.onTap = [this, id](int, MenuItem &) { selectTrunk(id, true); };
	page.nodes[id] = &node.addNew<Node>();
	page.nodes[id]->setPosition(TOUCH.width / 2, TOUCH.height / 2);
	draw(*page.nodes[id], id);
	if(!before)
		return;
	const auto line = std::make_shared<Panel>("xtianfu_lanselianjiexian.png", Size{}, Insets{1, 1, 1, 1});
	page.root->add(line, -1);
	page.lines.push_back({before, page.nodes[id], line.get()});
}

void TalentPages::addBranch(Page &page, const Layout &form, int id)
{
	const TalentRow &row = *talents().getTalentPointInfoByID(id)->row;
	const auto trunk = std::find_if(page.nodes.begin(), page.nodes.end(), [&](auto &it) {
		const TalentRow &other = *talents().getTalentPointInfoByID(it.first)->row;
		return isTrunk(other) && other.trunk_value == row.trunk_value;
	});
	if(trunk == page.nodes.end())
		return;
	const Node *mark = form.root()->findChild(PLACE + row.trunk_value);
	mark = mark ? mark->findChild(row.branch_value) : nullptr;
	if(mark)
		page.places[id] = mark->position();
	auto item = std::make_shared<MenuItem>();
	item->setAnchor({0.5f, 0.5f});
	item->setSize(TOUCH);
	item->setVisible(false);
	item->onTap = [this, id](int, MenuItem &) {
		the<SoundManager>().playTabClickEffect();
		select(id);
	};
	trunk->second->add(item, 1);
	page.nodes[id] = &item->addNew<Node>();
	page.nodes[id]->setPosition(TOUCH.width / 2, TOUCH.height / 2);
	draw(*page.nodes[id], id);
	const auto line = std::make_shared<Panel>("xtianfu_hselianjiexian.png", Size{}, Insets{1, 1, 1, 1});
	page.root->add(line, -1);
	page.lines.push_back({trunk->second, page.nodes[id], line.get()});
}

void TalentPages::draw(Node &node, int id)
{
	const TalentPoint &point = *talents().getTalentPointInfoByID(id);
	const bool trunk = isTrunk(*point.row), active = point.state == TalentPoint::ACTIVATED;
	if(point.state < TalentPoint::ACTIVATED || point.state > TalentPoint::CLOSED)
		cclog("[Talent]: unknow talent point state %d", point.state);
	for(Node *child : node.children()) // Keep the branches, which are menu items.
		if(!dynamic_cast<MenuItem *>(child))
			child->remove();
	if(point.state == TalentPoint::ACTIVATABLE) {
		lastActivatable = id;
		light(node, CAN, -1);
	}
	if(active)
		light(node, trunk ? ALIGHT : BRANCH_ALIGHT, -1);
	if((!trunk || !showSkill(node, skillOf(*point.row))) && !active)
		node.addNew<Sprite>(trunk ? "xtianfu_jinseqiuhui.png" : "xtianfu_ziseqiuhui.png");
}

void TalentPages::layLines()
{
	const Page &page = pages[current];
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
	for(int page = std::max(1, current - 1); page <= std::min(PAGES, current + 1); page++)
		if(!pages.contains(page))
			talents().query_talent(page);
}

void TalentPages::show()
{
	fold();
	screen.node<Label>("ttfCurLevel").setText("");
	Node &view = screen.node("nodeTalentPointView");
	for(Node *child : view.children())
		child->remove();
	const auto page = pages.find(current);
	if(page == pages.end())
		return;
	view.add(page->second.root);
	page->second.root->everyFrame([this](double) { layLines(); });
	screen.node<MenuItem>("btnNext").setEnabled(current < PAGES);
	screen.node<MenuItem>("btnPrev").setEnabled(current > 1);
	if(const int id = defaultPoint()) {
		const TalentRow &row = *talents().getTalentPointInfoByID(id)->row;
		if(isTrunk(row))
			return selectTrunk(id, false);
		spread(row.trunk_value);
		select(id);
	}
}

// The next point to activate. Of several branches it is the cheapest one that the player can afford.
int TalentPages::defaultPoint() const
{
	const TalentPoint *last = talents().getTalentPointInfoByID(lastActivatable);
	if(!last || last->row->level != current) {
		const TalentPoint *first = talents().getFirstMainPointByLevel(current);
		return first ? first->row->id : 0;
	}
	if(isTrunk(*last->row))
		return lastActivatable;
	const auto branches = talents().getBranchPoints(lastActivatable);
	const auto affordable = std::find_if(branches.begin(), branches.end(),
										 [](int id) { return talents().check_if_talent_can_activate(id).can; });
	if(affordable != branches.end())
		return *affordable;
	const auto due = std::find_if(branches.begin(), branches.end(), [](int id) {
		return talents().getTalentPointInfoByID(id)->state == TalentPoint::ACTIVATABLE;
	});
	return due == branches.end() ? lastActivatable : *due;
}

void TalentPages::turn(int by)
{
	if(!checkPageExists(current, by, PAGES))
		return;
	const auto isLast = [&](auto &it) {
		const TalentPoint &point = it.second;
		return point.row->level == current && isTrunk(*point.row) && point.row->trunk_value == TRUNK_POINTS &&
			   point.state == TalentPoint::ACTIVATED;
	};
	const auto &points = talents().getTalentPointInfo();
	if(by > 0 && std::none_of(points.begin(), points.end(), isLast))
		return showFailMsg(text("talent.not_enough_lv"));
	current += by;
	show();
	preloadContent();
}

// ---------------------------------------------------------------- a point

Node *TalentPages::nodeOf(int id) const
{
	for(int page : {current, current + 1})
		if(const auto it = pages.find(page); it != pages.end() && it->second.nodes.contains(id))
			return it->second.nodes.at(id);
	return nullptr;
}

void TalentPages::select(int id)
{
	if(Node *before = nodeOf(selected))
		if(Node *mark = before->findChild(MARK))
			mark->remove();
	const TalentPoint *point = talents().getTalentPointInfoByID(id);
	selected = point ? id : 0;
	if(Node *node = nodeOf(selected))
		light(*node, CHOSEN, 2, MARK);
	if(point)
		showDetails(*point);
}

void TalentPages::selectTrunk(int id, bool sounds)
{
	if(sounds)
		the<SoundManager>().playTabClickEffect();
	select(id);
	fold();
	if(const TalentPoint *point = talents().getTalentPointInfoByID(id); point && point->state == TalentPoint::ACTIVATED)
		spread(point->row->trunk_value);
}

void TalentPages::fold()
{
	for(int id : std::exchange(open, {}))
		if(Node *node = nodeOf(id)) {
			Node &item = *node->parent();
			item.stopActions();
			item.run(sequence(moveTo(UNFOLD, {}), hide()));
		}
}

void TalentPages::spread(int trunk)
{
	for(auto &[id, node] : pages[current].nodes) {
		const TalentRow &row = *talents().getTalentPointInfoByID(id)->row;
		if(isTrunk(row) || row.trunk_value != trunk)
			continue;
		const auto place = pages[current].places.find(id);
		if(place == pages[current].places.end()) {
			showFailMsg(text("talent.conf_error", current % 2 ? 1 : 2, trunk, row.branch_value));
			continue;
		}
		Node &item = *node->parent();
		open.push_back(id);
		item.stopActions();
		item.setVisible(true);
		item.run(moveTo(UNFOLD, place->second));
		item.run(rotateBy(TURN, 360));
	}
}

void TalentPages::showDetails(const TalentPoint &point)
{
	const TalentRow &row = *point.row;
	const bool teaches = row.ba_type == 0 && row.ba_value == 0;
	const SkillRow *skill = the<SkillCfg>().get(skillOf(row));
	const auto &role = the<RoleController>();
	screen.node("ttfTalentDescTitle").setVisible(teaches);
	screen.node<Label>("ttfTalentDesc").setText(teaches && skill ? skill->desc : "");
	screen.node<Label>("ttfAttrAddTitle").setText(teaches ? "" : text("talent.ttf_attr_add_title"));
	screen.node<Label>("ttfAttrAdd")
		.setText(teaches ? "" : getBaTypeStr(row.ba_type) + "+" + std::to_string(row.ba_value));
	cost("ttfConsumeCoin", row.need_coin, role.get_coin());
	cost("ttfConsumeExperience", row.need_experience, role.get_experience());
	cost("ttfRequiredLv", row.required_lv, role.get_lv());
	const bool active = point.state == TalentPoint::ACTIVATED;
	screen.node<MenuItem>("btnActivate").setEnabled(!active);
	screen.node<Label>("ttfActivate").setText(text(active ? "talent.activated" : "talent.activate"));
}

void TalentPages::cost(const char *label, int amount, int there)
{
	screen.node<Label>(label).setText(std::to_string(amount));
	screen.node<Label>(label).setColor(colorOnInk(amount > there ? Color::RED : Color::WHITE));
}

void TalentPages::changed(int id, int state)
{
	const TalentPoint *point = talents().getTalentPointInfoByID(id);
	Node *node = nodeOf(id);
	if(!point || !node)
		return;
	const bool trunk = isTrunk(*point->row);
	if(trunk && skillOf(*point->row))
		screen.node("skillTanlentActivate").add(SceneEffect::create(SKILL_WON));
	draw(*node, id);
	if(trunk && point->row->level == current)
		selectTrunk(id, true);
	else
		select(id);
	if(trunk && point->row->trunk_value == 1 && state != TalentPoint::ACTIVATED)
		turn(1);
}

void TalentPages::activate()
{
	if(!selected)
		return showFailMsg(text("talent.selectedtalentpoint"));
	if(const auto check = talents().check_if_talent_can_activate(selected); check.lacks)
		return showLackOfResAlert(*check.lacks);
	talents().activate_talent(selected);
}
