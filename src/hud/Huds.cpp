#include "hud/Huds.h"
#include "app/GameMgr.h"
#include "battle/BattleEvent.h"
#include "config/Registry.h"
#include "config/tables/SceneCfg.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "engine/Input.h"
#include "engine/Theatre.h"
#include "features/dungeon/DungeonController.h"
#include "features/guide/GuideManager.h"
#include "features/role/RoleController.h"
#include "features/story/StoryMgr.h"
#include "hud/HudTimers.h"
#include "hud/ObjTouch.h"
#include "scene/BattleCourse.h"
#include "scene/SceneFeature.h"
#include "scene/SceneKind.h"
#include "ui/AlertManager.h"
#include "ui/DialogPad.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"
#include <utility>

namespace {
// These HUDs belong to a single battle. The next scene removes them, even if it needs a HUD of the same kind.
constexpr HudKind HUDS_OF_ONE_BATTLE[] = {HudKind::expedition, HudKind::guildBattleFinal, HudKind::team3v3,
										  HudKind::duel};

// Whether the battle's HUD may stay when the hero goes from one scene to the next.
bool mayKeepFightingUI(int previousSceneType, int newSceneType)
{
	if(newSceneType == SceneType::stTower) // each floor begins with a new HUD
		return false;
	if(sceneKind(previousSceneType).hud) // this additional HUD has hidden parts of the battle's HUD
		return false;
	auto *bout = the<SceneFeatures>().getCurrentBout<SceneFeature>();
	const bool isNewFight = bout && !bout->continuesPreviousMap(); // adds its own panels to a new HUD
	return !isNewFight;
}
}

bool hudsReceiveGamepadInput()
{
	const auto &guides = the<GuideManager>();
	if(the<ScreenLock>().isLocked() || isAlertActive() || guides.isCurGuideForce() || guides.withIntroductionNode())
		return false;
	if(the<StoryMgr>().isPlayingStory() || the<BattleCourse>().isPendingNextDungeon())
		return false;
	return the<UIMgr>().getShowingDlgs().empty() || the<Screens>().findScreen("NpcDialog");
}

Huds::Huds() = default;
Huds::~Huds() = default;

void Huds::createHud(HudKind kind)
{
	removeHud(kind);
	const auto &make = makers[int(kind)];
	if(!make)
		return;

	const auto hud = make();
	slots[int(kind)] = hud;
	if(const auto scene = the<GameMgr>().getGameScene())
		scene->add(hud, kind == HudKind::town ? LayerOrder::eULMainUI : LayerOrder::eULFighting);
	the<Theatre>().waitForPicturesInNextFrame(); // otherwise the HUD would appear piece by piece after a story
	if(Joystick *joystick = hud->getJoystick())
		setSteeringJoystick(joystick);
}

void Huds::createHudIfMissing(HudKind kind)
{
	if(!at(kind))
		createHud(kind);
}

void Huds::removeHud(HudKind kind)
{
	const auto hud = std::move(slots[int(kind)]);
	if(!hud)
		return;
	if(steering && hud->getJoystick() == steering)
		setSteeringJoystick(nullptr);
	hud->remove();
}

void Huds::removeHudsOfLastBattle()
{
	for(const HudKind kind : HUDS_OF_ONE_BATTLE)
		removeHud(kind);
}

void Huds::setSteeringJoystick(Joystick *joystick)
{
	steering = joystick;
	the<Event>().Trigger(ON_JOYSTICK_CHANGE, joystick);
}

void Huds::nullMode()
{
	townTouches.cancel();
	for(int kind = 0; kind < int(HudKind::count); kind++)
		removeHud(HudKind(kind));
}

void Huds::townMode()
{
	sceneType = SceneType::stTown;
	removeHud(HudKind::fighting);
	removeHud(HudKind::parkour);
	removeHudsOfLastBattle();
	createHudIfMissing(HudKind::town);

	townTouches = the<Event>().Register(ON_OBJ_TOUCH, [](const Obj &obj, Vec2) { onTownObjTapped(obj); });
	for(auto type : {TimerType::eTower, TimerType::eDungeon, TimerType::eAreaPassTime, TimerType::eMonWave})
		the<HudTimers>().clearTimer(type);
}

void Huds::battleMode(int64_t sceneId, TimeLimit limit)
{
	const int previousSceneType = sceneType;
	const SceneRow *scene = the<SceneCfg>().get(sceneId);
	sceneType = scene ? scene->sceneType : 0;

	townTouches.cancel();
	removeHud(HudKind::town);
	removeHudsOfLastBattle();

	const auto ownHud = sceneKind(sceneType).hud;
	const bool replacesFightingUI = ownHud == HudKind::parkour || ownHud == HudKind::expedition;
	if(replacesFightingUI) {
		removeHud(HudKind::fighting);
		return createHudIfMissing(*ownHud);
	}

	removeHud(HudKind::parkour);
	if(!mayKeepFightingUI(previousSceneType, sceneType))
		removeHud(HudKind::fighting);

	// The next map of a barrier keeps the HUD, and the timer from the first map runs on.
	const bool continuesBattle = at(HudKind::fighting) != nullptr;
	if(!continuesBattle) {
		createTimeLimitTimer(std::move(limit));
		createHud(HudKind::fighting);
	}

	adaptFightingUIToScene(sceneId);
	if(ownHud)
		createHud(*ownHud);
	adjustTimerRelatedPosition();
}

void Huds::createTimeLimitTimer(TimeLimit limit)
{
	if(limit.seconds <= 0)
		return;
	const auto type = sceneType == SceneType::stTower ? TimerType::eTower : TimerType::eDungeon;
	the<HudTimers>().createTimer(type, limit.seconds, std::move(limit.onTimeout));
}

void Huds::adaptFightingUIToScene(int64_t sceneId)
{
	constexpr int AUTO_BATTLE_LEVEL = 5;
	Hud *hud = at(HudKind::fighting);
	if(!hud)
		return;
	const auto setVisible = [](Node *node, bool visible) {
		if(node)
			node->setVisible(visible);
	};

	const double autoBattleLevel = the<Registry>().get("auto_battle_open_lv", AUTO_BATTLE_LEVEL);
	setVisible(hud->find("btnExit"), !the<DungeonController>().isCreateRoleDungeon(sceneId));
	setVisible(hud->find("menuAutoBattle"), the<RoleController>().get_lv() >= autoBattleLevel);
	hud->setDisableButtons(false);

	const bool hasOwnHud = sceneKind(sceneType).hud.has_value(); // it shows both fighters itself
	if(hasOwnHud)
		for(int block : {HERO_BLOCK, ENEMY_BLOCK})
			setVisible(hud->findBlock(block), false);
}

void Huds::lisUI(const BattleEvent &event)
{
	const HudKind kind = sceneKind(sceneType).hud.value_or(HudKind::fighting);
	if(const auto hud = slots[int(kind)])
		hud->battleEventListener(event);
}

void Huds::updateView(double dt)
{
	const Monitored here("Huds::updateView");
	the<HudTimers>().updateView(dt);

	// Either the HUDs get the gamepad's input, or the dialogs.
	const std::set<std::string> none;
	const auto &pressed = the<Input>().pressedButtons();
	const bool controlsHuds = hudsReceiveGamepadInput();
	the<DialogPad>().update(dt, controlsHuds ? none : pressed);

	const auto currentHuds = slots; // a copy, since a button may end the battle
	for(auto &hud : currentHuds)
		if(hud) {
			hud->updateView(dt);
			hud->updateGamepad(controlsHuds ? pressed : none);
		}
}

void Huds::setFightingUIVisible(bool on)
{
	if(Hud *hud = at(HudKind::fighting))
		hud->setVisible(on);
}

void Huds::setInLoopMap(bool on)
{
	for(auto kind : {HudKind::fighting, HudKind::parkour})
		if(Hud *hud = at(kind))
			hud->setInLoopMap(on);
}

void Huds::setDisableButtons(bool on)
{
	if(Hud *hud = at(HudKind::fighting))
		hud->setDisableButtons(on);
}

Hud *Huds::findHudWithPortrait() const
{
	Hud *town = at(HudKind::town);
	return town ? town : at(HudKind::fighting);
}

void Huds::mainRoleChangeBody(std::optional<double> seconds, bool startsTimer, std::function<void()> onOver)
{
	showNewBody();

	constexpr auto type = TimerType::eChangeBody;
	auto &timers = the<HudTimers>();
	timers.clearTimer(type);
	if(!seconds)
		return;
	timers.createSelfRemovingTimer(type, *seconds, std::move(onOver));
	adjustTimerRelatedPosition();
	if(startsTimer)
		timers.startTimer(type);
}

void Huds::showNewBody()
{
	Hud *hud = findHudWithPortrait();
	if(!hud)
		return;
	if(Joystick *joystick = hud->getJoystick())
		setSteeringJoystick(joystick);
	else
		ccwarn("UIMgr.mainRoleChangeBody: no js found"); // log filters may rely on this text, so it keeps its old name
	const bool changesPortrait = !sceneKind(sceneType).ghosts;
	hud->onHeroBodyChanged(changesPortrait);
}

void Huds::adjustTimerRelatedPosition()
{
	constexpr Vec2 TIMER_OFFSET{120, -120}; // from the block with the hero's portrait
	TimerUI *timer = the<HudTimers>().getTimerUIByType(TimerType::eChangeBody);
	const Hud *hud = findHudWithPortrait();
	if(!hud || !timer)
		return;
	const Node *block = hud->findBlock(HERO_BLOCK); // the town's HUD also has the portrait in this block
	timer->setPosition(block ? block->position() + TIMER_OFFSET : Vec2{});
}
