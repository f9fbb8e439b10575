/*
 * Provides the controls during the fight: leaving, automatic skills, a skill button for each
 * general and dragging the map. Each slot has a poster that works in both directions. It carries
 * the press of the button to the general, and the general's cooldown back to the button. The
 * generals are looked up in the shared fight whenever they are needed, because they can be
 * defeated at any time. Without a fight there are no skill buttons, and the exit leads straight to
 * the main scene.
 */
#include "features/expedition/ExpeditionFightingUI.h"
#include "app/GameMgr.h"
#include "battle/BattleEvent.h"
#include "engine/Theatre.h"
#include "features/expedition/ExpeditionFight.h"
#include "hud/BoutClock.h"
#include "scene/Game.h"
#include "scene/actors/AssistNPC.h"
#include "scene/map/MapLayer.h"
#include "scene/map/MapView.h"
#include "ui/Portraits.h"

ExpeditionFightingUI::ExpeditionFightingUI()
	: Hud("ui/qunxiongzhulu_fighting_ui",
		  {{"menuItemExit",
			[this](int, Node &) {
				if(fight)
					fight->askWhetherToLeave();
				else
					the<GameMgr>().returnToMainScene();
			}},
		   {"onMenuItemAutoClick", [this](int, Node &) { setAutomaticSkills(true); }},
		   {"onMenuItemNonAutoClick", [this](int, Node &) { setAutomaticSkills(false); }}}),
	  fight(the<SceneFeatures>().getSharedBout<ExpeditionFight>())
{
	// Slots count from 1, as in ExpeditionFight, while the array starts at 0.
	for(int slot = 1; slot <= std::ssize(slots); slot++)
		addSkillButton(slot);
	node("nodeTime").addNew<BoutClock>();
	// The generals' skills start in manual mode, so only the button for switching to automatic is
	// offered.
	node("btnNonAuto").setVisible(false);
	the<MapView>().setGameLayerX(0);
	subscribeToDrags();
}

ExpeditionFightingUI::~ExpeditionFightingUI()
{
	// The listener's callbacks use this object, so it must be removed if the layer still exists. A
	// layer that is found here also has a listener, because subscribeToDrags sets both together.
	if(const auto layer = battlefield.lock())
		layer->removeTouchListener(*dragListener);
}

void ExpeditionFightingUI::addSkillButton(int slot)
{
	const std::string number = std::to_string(slot);
	const auto *fighter = fight ? fight->getFighter(slot) : nullptr;
	node("nodeSkill" + number).setVisible(fighter);
	if(!fighter)
		return;

	node<Label>("ttfName" + number).setText(fighter->name);
	const float scale = the<GameMgr>().getTouchScale();
	for(const char *name : {"sprSkillBg", "ttfName"}) { // scaled and moved together with the button
		Node &part = node(name + number);
		// The position is scaled too, so the parts keep their arrangement around the button. At a
		// scale of 1.5, a part at (20, -30) moves to (30, -45).
		part.setPosition(part.position() * scale);
		part.setScale(scale);
	}

	Slot &skill = slots[slot - 1];
	skill.button = std::make_unique<CDButton>(node("btnSkill" + number), skill.poster, EventType::eAssistSpecialSkill);
	skill.button->setCustomSprite(
		the<Frames>().findOrLoad(getHeadAndHalf(ObjType::eMonster, fighter->monster_id).head));
	skill.presses = skill.poster.addListener([this, slot](const JsEvent &event) {
		// The cooldown events for the button pass through the same poster and must not count as
		// presses.
		if(event.type != EventType::eAssistSpecialSkill)
			return;
		if(AssistNPC *general = fight->findGeneral(slot))
			general->specialSkillBtnEventHandler(event.value);
	});
}

// Handles the event that a general has received the special skill. From now on, the skill's button shows the cooldown.
void ExpeditionFightingUI::battleEventListener(const BattleEvent &event)
{
	auto *general = dynamic_cast<AssistNPC *>(event.obj);
	if(event.type != EventType::eAssistSpecialSkillUpdate || !general)
		return;
	const int slot = event.value; // as ExpeditionFight has passed it to setSpecialSkillInfo
	// The value becomes an index into slots below, so it must be in range.
	if(slot < 1 || slot > std::ssize(slots))
		return;

	general->onSpecialSkillCD = whileAlive(*this, [this, slot](double seconds) {
		slots[slot - 1].poster.post({.type = EventType::eAssistSpecialSkillFB, .value = seconds});
	});
}

// These buttons have no gamepad keys. The call is still needed, because it also makes them report touches.
void ExpeditionFightingUI::updateGamepad(const std::set<std::string> &)
{
	for(auto &slot : slots)
		if(slot.button)
			slot.button->updateGamepadState({});
}

void ExpeditionFightingUI::hideTimer()
{
	node("nodeTimer").setVisible(false);
}

void ExpeditionFightingUI::setAutomaticSkills(bool enabled)
{
	node("btnAuto").setVisible(!enabled);
	node("btnNonAuto").setVisible(enabled);
	if(!fight)
		return;
	// Reaches only the generals who are in the scene now; findGeneral returns null for empty slots
	// and defeated generals.
	for(int slot = 1; slot <= std::ssize(slots); slot++)
		if(AssistNPC *general = fight->findGeneral(slot))
			general->specialSkillAI = enabled;
}

// ---------------------------------------------------------------- the battlefield

void ExpeditionFightingUI::subscribeToDrags()
{
	constexpr float MIN_DRAG = 10; // distance at which a touch becomes a drag
	Node *layer = the<Game>().getGameLayer();
	if(!layer)
		return;

	const auto onBegan = [this](const Touch &) {
		draggedDistance = 0;
		return true;
	};
	const auto onMoved = [this](const Touch &touch) {
		// The sum stops growing once it exceeds the limit, so dragging back doesn't end the drag.
		// Of two movements by 6, the first only counts, and the second brings the sum to 12 and
		// moves the view by 6.
		if(std::abs(draggedDistance) <= MIN_DRAG)
			draggedDistance += touch.movement().x;
		if(std::abs(draggedDistance) > MIN_DRAG)
			moveView(touch.movement().x);
	};
	battlefield = layer->weak_from_this();
	dragListener = &layer->addTouchListener({.began = onBegan, .moved = onMoved, .ended = [](const Touch &) {}});
}

void ExpeditionFightingUI::moveView(float distance)
{
	constexpr float VISIBLE_SHARE = 0.9f; // the part of the map's width that can be seen
	const float minX = the<Theatre>().visibleSize().width - VISIBLE_SHARE * the<MapLayer>().getTileMapSize().width;
	const float newX = the<Game>().getGameLayer()->position().x + distance;
	// Keeps the layer between minX and 0. On a screen 1000 wide, a map of 2000 gives minX = 1000 -
	// 1800 = -800. For a narrow map minX is positive, and the outer min then holds the layer at 0.
	the<MapView>().setGameLayerX(std::min(0.f, std::max(minX, newX)));
}
