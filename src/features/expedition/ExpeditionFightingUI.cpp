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
	for(int slot = 1; slot <= std::ssize(slots); slot++)
		addSkillButton(slot);
	node("nodeTime").addNew<BoutClock>();
	node("btnNonAuto").setVisible(false);
	the<MapView>().setGameLayerX(0);
	subscribeToDrags();
}

ExpeditionFightingUI::~ExpeditionFightingUI()
{
	if(const auto layer = field.lock())
		layer->removeTouchListener(*touches);
}

void ExpeditionFightingUI::addSkillButton(int slot)
{
	const std::string number = std::to_string(slot);
	const auto *fighter = fight ? fight->getFighter(slot) : nullptr;
	node("nodeSkill" + number).setVisible(fighter);
	if(!fighter)
		return;
	node<Label>("ttfName" + number).setText(fighter->name);
	for(const char *name : {"sprSkillBg", "ttfName"}) { // scaled and moved together with the button
		const float scale = the<GameMgr>().getTouchScale();
		Node &beside = node(name + number);
		beside.setPosition(beside.position() * scale);
		beside.setScale(scale);
	}
	Slot &its = slots[slot - 1];
	its.button = std::make_unique<CDButton>(node("btnSkill" + number), its.poster, EventType::eAssistSpecialSkill);
	its.button->setCustomSprite(the<Frames>().findOrLoad(getHeadAndHalf(ObjType::eMonster, fighter->monster_id).head));
	its.presses = its.poster.addListener([this, slot](const JsEvent &told) {
		AssistNPC *general = told.type == EventType::eAssistSpecialSkill ? fight->findGeneral(slot) : nullptr;
		if(general)
			general->specialSkillBtnEventHandler(told.value);
	});
}

// Handles the event that a general has received the special skill. From now on, the skill's button shows the cooldown.
void ExpeditionFightingUI::battleEventListener(const BattleEvent &event)
{
	auto *general = dynamic_cast<AssistNPC *>(event.obj);
	const int slot = event.value;
	if(event.type != EventType::eAssistSpecialSkillUpdate || !general || slot < 1 || slot > std::ssize(slots))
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
	for(int slot = 1; fight && slot <= std::ssize(slots); slot++)
		if(AssistNPC *general = fight->findGeneral(slot))
			general->specialSkillAI = enabled;
}

// ---------------------------------------------------------------- the battlefield

void ExpeditionFightingUI::subscribeToDrags()
{
	Node *layer = the<Game>().getGameLayer();
	if(!layer)
		return;
	constexpr float BEGINS = 10; // distance at which a touch becomes a drag
	field = layer->weak_from_this();
	touches = &layer->addTouchListener({.began =
											[this](const Touch &) {
												dragged = 0;
												return true;
											},
										.moved =
											[this](const Touch &touch) {
												if(std::abs(dragged) <= BEGINS)
													dragged += touch.movement().x;
												if(std::abs(dragged) > BEGINS)
													moveView(touch.movement().x);
											},
										.ended = [](const Touch &) {}});
}

void ExpeditionFightingUI::moveView(float distance)
{
	constexpr float SEEN = 0.9f; // the part of the map's width that can be seen
	const float left = the<Theatre>().visibleSize().width - SEEN * the<MapLayer>().getTileMapSize().width;
	the<MapView>().setGameLayerX(std::min(0.f, std::max(left, the<Game>().getGameLayer()->position().x + distance)));
}
