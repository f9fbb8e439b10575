#include "features/team/RoomStage.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Sprite.h"
#include "features/team/TeamRoom.h"
#include "scene/Dress.h"
#include "ui/ArtNum.h"

namespace {
constexpr int FIGURE = 10, READY = 50, BOSS = 100; // tags of a slot's nodes; the slot's number is added
constexpr double COMES_AFTER = 0.05; // seconds until a new figure walks in
constexpr float POWER_SCALE = 0.5f;
constexpr Vec2 WORD{0, -26}; // position of the word "ready", below the figure's feet

std::string nodeName(const char *node, int slot)
{
	return node + std::to_string(slot);
}

std::shared_ptr<RoleGraph> createFigure(int resId, const Dress &what = {})
{
	const auto figure = RoleGraph::create(resId);
	dress(*figure, what);
	figure->addNew<Sprite>("hs.png").setDepth(-1);
	return figure;
}
}

RoomStage::RoomStage(Layout &form, const TeamRoom &room) : form(form), room(room)
{
	arrivalSubscription = the<Event>().Register(ON_MULTI_PLAYER_RUNEND, [this] { showNamePlates(); });
	hideNamePlates();
}

RoleGraph *RoomStage::findFigure(int slot) const
{
	return dynamic_cast<RoleGraph *>(form.node("nodeRoles").findChild(FIGURE + slot));
}

void RoomStage::showTeam(std::initializer_list<int> bossResIds)
{
	removeFigures();
	int place = 1;
	for(const int boss : bossResIds) {
		const auto figure = createFigure(boss);
		figure->setPosition(form.node(nodeName("nodeBoss", place)).position());
		figure->turnLeft();
		form.node("nodeRoles").add(figure, 0, BOSS + place++);
	}
	for(int slot = 1; slot <= room.countSlots(); slot++)
		addMemberFigure(slot);
}

void RoomStage::removeFigures()
{
	hideNamePlates();
	for(Node *child : form.node("nodeRoles").children())
		if(dynamic_cast<RoleGraph *>(child))
			child->remove();
}

void RoomStage::onRoomEvent(const RoomEvent &event)
{
	switch(event.what) {
	case RoomEvent::joined: return addMemberFigure(event.slot);
	case RoomEvent::quit: return walkMemberOut(event.slot);
	case RoomEvent::ready: return showReadyState(event.slot, event.value);
	case RoomEvent::sentAway: return hideNamePlates(); // until the next figure has stopped walking
	case RoomEvent::left: return removeFigures();
	default:;
	}
}

void RoomStage::addMemberFigure(int slot)
{
	if(RoleGraph *before = findFigure(slot))
		before->remove();
	const auto *member = room.getMember(slot);
	Node &stage = form.node("nodeRoles");
	const Node *place = stage.findChild(slot);
	if(!member || !place)
		return;
	const auto it = createFigure(the<RoleTpltCfg>().getByCareerGender(member->career, member->gender).res_id,
								 {.wing = member->wing_id, .weapon = member->shining_weapon});
	auto &word = it->addNew<Label>(text("multiCopy.state_ready"), TextStyle{.size = 18, .outline = 2});
	word.tag = READY;
	word.setPosition(WORD);
	it->setPosition(form.node("nodeStartPoint").position());
	stage.add(it, place->depth(), FIGURE + slot);
	it->run(sequence(wait(COMES_AFTER), call([&figure = *it, to = place->position()] { figure.walkTo(to); })));
	showReadyState(slot, slot > 1 && member->ready); // The leader, in slot 1, is never marked as ready.
}

void RoomStage::walkMemberOut(int slot)
{
	RoleGraph *who = findFigure(slot);
	if(!who)
		return;
	form.node(nodeName("nodePlayer", slot)).setVisible(false);
	showReadyState(slot, false); // The text would be mirrored when the figure turns round.
	who->walkTo(form.node("nodeStartPoint").position());
}

void RoomStage::showReadyState(int slot, bool ready)
{
	if(RoleGraph *who = findFigure(slot))
		who->findChild(READY)->setVisible(ready);
}

void RoomStage::hideNamePlates()
{
	for(int slot = 1; Node *plate = form.find(nodeName("nodePlayer", slot)); slot++)
		plate->setVisible(false);
}

void RoomStage::showNamePlates()
{
	hideNamePlates();
	for(int slot = 1; slot <= room.countSlots(); slot++) {
		const auto *member = room.getMember(slot);
		Node *plate = form.find(nodeName("nodePlayer", slot));
		if(!member || !plate) // The server may send more members than the layout has places.
			continue;
		form.node<Label>(nodeName("ttfLeaderName", slot)).setText(member->name);
		form.node<Label>(nodeName("ttfLeaderLevel", slot)).setText(text("multiCopy.level_tip", member->lv));
		Node &power = form.node(nodeName("nodePower", slot));
		power.removeChildren();
		const auto digits = createCentredDigitImages("common_zhandouli", member->power);
		digits->setScale(POWER_SCALE);
		power.add(digits);
		plate->setVisible(true);
	}
}
