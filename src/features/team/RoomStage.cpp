/*
 * Draws a room's team as figures under one parent node, where tags tell place marks, members and
 * bosses apart. showTeam() builds the whole scene, and later room events add, move or mark single
 * figures. Member data is read from the TeamRoom at the moment of drawing, so the room has to be
 * updated before it fires an event. Name plates are separate from the figures: they are hidden
 * while the team changes and filled when the event for a finished walk arrives.
 */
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
// These tags share a parent with the place marks 1, 2 and so on. For number 2, the mark has tag 2,
// the member's figure 12 and the boss 102, so the ranges must not meet.
constexpr int FIRST_FIGURE_TAG = 10, FIRST_BOSS_TAG = 100; // the slot's number is added
// This tag is looked up among a figure's own children, so it cannot clash with the tags above.
constexpr int READY_LABEL_TAG = 50;

std::string getSlotNodeName(const char *prefix, int slot)
{
	return prefix + std::to_string(slot);
}

std::shared_ptr<RoleGraph> createFigure(int resId, const Dress &clothes = {})
{
	const auto figure = RoleGraph::create(resId);
	dress(*figure, clothes);
	// A negative depth puts this sprite behind the figure.
	figure->addNew<Sprite>("hs.png").setDepth(-1);
	return figure;
}
}

RoomStage::RoomStage(Layout &layout, const TeamRoom &room) : layout(layout), room(room)
{
	arrivalSubscription = the<Event>().Register(ON_MULTI_PLAYER_RUNEND, [this] { showNamePlates(); });
	hideNamePlates();
}

RoleGraph *RoomStage::findFigure(int slot) const
{
	// The cast also gives null if no child has the tag, so callers need just one check.
	return dynamic_cast<RoleGraph *>(layout.node("nodeRoles").findChild(FIRST_FIGURE_TAG + slot));
}

void RoomStage::showTeam(std::initializer_list<int> bossResIds)
{
	removeFigures();
	int place = 1;
	for(const int bossResId : bossResIds) {
		const auto figure = createFigure(bossResId);
		figure->setPosition(layout.node(getSlotNodeName("nodeBoss", place)).position());
		figure->turnLeft();
		layout.node("nodeRoles").add(figure, 0, FIRST_BOSS_TAG + place);
		place++;
	}
	for(int slot = 1; slot <= room.countSlots(); slot++)
		addMemberFigure(slot);
}

void RoomStage::removeFigures()
{
	hideNamePlates();
	// The place marks are children of the same node and must stay, so only figures are removed.
	for(Node *child : layout.node("nodeRoles").children())
		if(dynamic_cast<RoleGraph *>(child))
			child->remove();
}

void RoomStage::onRoomEvent(const RoomEvent &event)
{
	switch(event.what) {
	case RoomEvent::memberJoined: return addMemberFigure(event.slot);
	case RoomEvent::memberLeft: return walkMemberOut(event.slot);
	case RoomEvent::memberReady: return showReadyState(event.slot, event.value);
	case RoomEvent::memberRemoved: return hideNamePlates(); // until the next figure has stopped walking
	case RoomEvent::left: return removeFigures();
	default:;
	}
}

void RoomStage::addMemberFigure(int slot)
{
	constexpr double SECONDS_UNTIL_WALK = 0.05;
	constexpr Vec2 READY_LABEL_POSITION{0, -26}; // below the figure's feet
	// A member who left has walked out, but the figure still exists under the slot's tag. It has
	// to go before a new one gets the same tag.
	if(RoleGraph *oldFigure = findFigure(slot))
		oldFigure->remove();
	const auto *member = room.getMember(slot);
	Node &stage = layout.node("nodeRoles");
	const Node *place = stage.findChild(slot);
	// The slot may be empty, or the layout may have fewer places than the team has slots.
	if(!member || !place)
		return;

	const int resId = the<RoleTpltCfg>().getByCareerGender(member->career, member->gender).res_id;
	const auto figure = createFigure(resId, {.wing = member->wing_id, .weapon = member->shining_weapon});
	auto &readyLabel = figure->addNew<Label>(text("multiCopy.state_ready"), TextStyle{.size = 18, .outline = 2});
	readyLabel.tag = READY_LABEL_TAG;
	readyLabel.setPosition(READY_LABEL_POSITION);
	figure->setPosition(layout.node("nodeStartPoint").position());
	// With the depth of its place mark, a figure overlaps its neighbours in the order laid out for
	// the places.
	stage.add(figure, place->depth(), FIRST_FIGURE_TAG + slot);

	// The action captures a plain reference. A shared pointer in an action that the figure itself
	// runs could keep the figure alive.
	const auto walkToPlace = [&figure = *figure, position = place->position()] { figure.walkTo(position); };
	figure->run(sequence(wait(SECONDS_UNTIL_WALK), call(walkToPlace)));
	// Has to come after the figure is added, because showReadyState() finds it by its tag.
	showReadyState(slot, slot > 1 && member->ready); // The leader, in slot 1, is never marked as ready.
}

void RoomStage::walkMemberOut(int slot)
{
	RoleGraph *figure = findFigure(slot);
	if(!figure)
		return;
	layout.node(getSlotNodeName("nodePlayer", slot)).setVisible(false);
	showReadyState(slot, false); // The text would be mirrored when the figure turns round.
	figure->walkTo(layout.node("nodeStartPoint").position());
}

void RoomStage::showReadyState(int slot, bool isReady)
{
	// Slots without a figure are skipped. A figure found here has the label, because
	// addMemberFigure() creates it before it assigns the tag.
	if(RoleGraph *figure = findFigure(slot))
		figure->findChild(READY_LABEL_TAG)->setVisible(isReady);
}

void RoomStage::hideNamePlates()
{
	// Stops at the first number without a plate, so the plates must be numbered without gaps.
	for(int slot = 1; Node *plate = layout.find(getSlotNodeName("nodePlayer", slot)); slot++)
		plate->setVisible(false);
}

void RoomStage::showNamePlates()
{
	// Plates of slots that have become empty are not touched by the loop below, so hide them
	// first.
	hideNamePlates();
	for(int slot = 1; slot <= room.countSlots(); slot++) {
		const auto *member = room.getMember(slot);
		Node *plate = layout.find(getSlotNodeName("nodePlayer", slot));
		if(member && plate) // The server may send more members than the layout has places.
			showNamePlate(slot, *member, *plate);
	}
}

void RoomStage::showNamePlate(int slot, const DATA_TEAM_MEMBER &member, Node &plate)
{
	constexpr float POWER_SCALE = 0.5f;
	layout.node<Label>(getSlotNodeName("ttfLeaderName", slot)).setText(member.name);
	layout.node<Label>(getSlotNodeName("ttfLeaderLevel", slot)).setText(text("multiCopy.level_tip", member.lv));

	Node &powerNode = layout.node(getSlotNodeName("nodePower", slot));
	// The plate is filled again after later walks, and the old digits would otherwise stay under
	// the new ones.
	powerNode.removeChildren();
	const auto digits = createCentredDigitImages("common_zhandouli", member.power);
	digits->setScale(POWER_SCALE);
	powerNode.add(digits);
	plate.setVisible(true);
}
