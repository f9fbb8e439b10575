/*
 * Stores what the player holds on the joystick and buttons and turns it into walking, attacks and
 * pickups, while changes of the hero are reported to the scene and the HUD. Joystick events mostly
 * just write `jsInput` and `atkInput`; `step` reads them once the base class has advanced the
 * acts, first the buttons and then the direction. A button that can't act yet therefore stays
 * stored and is tried again in a later step. Without a joystick, `step` attaches the one of the
 * current HUD by itself.
 */
#include "scene/actors/MainRole.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Acts.h"
#include "battle/show/BattleShow.h"
#include "battle/show/Direction.h"
#include "battle/show/SkillEffect.h"
#include "config/tables/ChangeWeaponCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include "engine/Errors.h"
#include "features/role/RoleController.h"
#include "features/skill/SkillController.h"
#include "features/story/StoryMgr.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/Mount.h"
#include "scene/brains/RoleBrain.h"
#include "scene/map/MapView.h"
#include "ui/Portraits.h"
#include <utility>

namespace {
using enum ObjOrientation::Value;

// The movement for each direction of the joystick, relative to the hero's speed. Up and down, the hero is half as fast.
constexpr struct {
	ObjOrientation::Value direction;
	Vec2 velocity;
} WALKS[] = {
	{eRight, {1, 0}},	   {eLeft, {-1, 0}},		 {eUp, {0, 0.5f}},		{eDown, {0, -0.5f}},
	{eRightUp, {1, 0.5f}}, {eRightDown, {1, -0.5f}}, {eLeftUp, {-1, 0.5f}}, {eLeftDown, {-1, -0.5f}},
};

Vec2 getWalkVelocity(ObjOrientation::Value direction)
{
	for(auto &walk : WALKS)
		if(walk.direction == direction)
			return walk.velocity;
	// A direction that isn't in the table, such as eOrientNone, gives the default velocity.
	return {};
}
}

MainRole::MainRole(int resId) : Role(resId, ObjType::eMainRole)
{
	// Only detaches the old joystick. Since `mJs` is null afterwards, the next `step` fetches the
	// one that the HUD has by then.
	joystickChanges = the<Event>().Register(ON_JOYSTICK_CHANGE, [this](Joystick *) { unlistenJoystick(); });
}

void MainRole::calcPlayerProp()
{
	// In a monster's body the attributes come from the monster table, and the collected launcher
	// stays as it is.
	if(mMonTplt)
		return initWithBaseMon(*mMonTplt);
	const auto &record = the<RoleController>().getRoleInfo();
	Role::calcPlayerProp(record);
	mCollectedSkillLauncher = {}; // may be left over from the last fight
}

void MainRole::sendBattleEvent(EventType::Value type, double value, int skill)
{
	if(scene())
		scene()->events({.type = type, .obj = this, .value = value, .skill = skill});
}

// ---------------------------------------------------------------- joystick and buttons

void MainRole::listenJoystick(JsEventIntf &joystick)
{
	unlistenJoystick();
	mJs = &joystick;
	mJsListner = joystick.addListener([this](const JsEvent &event) { onJoystickEvent(event); });
}

void MainRole::unlistenJoystick()
{
	mJs = nullptr;
	mJsListner.cancel();
	// The old joystick can no longer report its release, so without this the hero would keep
	// walking. `atkInput` isn't touched here; `clearAtkInput` does that.
	jsInput = eOrientNone;
}

void MainRole::onJoystickEvent(const JsEvent &event)
{
	switch(event.type) {
	case EventType::eJoystick:
		jsInput = calcuJoyDir(event.stick);
		// The keys count only while the stick gives no direction.
		if(jsInput == eOrientNone)
			jsInput = calcuJoyDir(event.keys);
		return;
	case EventType::eAttack:
	case EventType::eAtkSkill1:
	case EventType::eAtkSkill2:
	case EventType::eAtkSkill3:
	case EventType::eAtkSkill4:
	case EventType::eAtkSkill5:
	case EventType::eDropWeapon: atkInput[event.type] = event.value; return;
	case EventType::eAssistSpecialSkill:
		// Only the first follower with a special skill gets the event. It is passed on at once
		// instead of being stored, so it doesn't wait until the hero is free.
		for(auto &follower : followers->getFollowers()) {
			auto *general = dynamic_cast<AssistNPC *>(follower.get());
			if(general && general->getSpecialSkillInfo())
				return general->specialSkillBtnEventHandler(event.value);
		}
		return;
	default:; // ignores events that are meant for the buttons, such as cooldowns
	}
}

void MainRole::clearAtkInput()
{
	atkInput.clear();
	cancelNextSkillStep();
}

// The button that was pressed last among those that are still held.
int MainRole::readAtkInput() const
{
	int lastSlot = EventType::eAtkNoInput;
	if(isPlayingVictoryPose())
		return lastSlot;
	double lastTime = 0;
	// If eAttack was pressed at 10.0 and eAtkSkill1 at 12.5, the skill wins. Once its entry is 0
	// again, the attack that is still held is returned. Entries of 0 never win, because the
	// comparison is strict.
	for(auto [slot, time] : atkInput)
		if(time > lastTime) {
			lastTime = time;
			lastSlot = slot;
		}
	return lastSlot;
}

void MainRole::step(double dt)
{
	Joystick *joystick = mJs ? nullptr : the<Huds>().getJoystick();
	if(joystick) {
		listenJoystick(*joystick);
		// Has to follow `listenJoystick`, which clears `jsInput` and adds the listener that
		// receives the repeated events.
		joystick->reportHeldInputAgain();
	}

	Role::step(dt);
	// `checkPickUpItem` below uses the scene without a check, so the step must end here if there
	// is none.
	if(!scene())
		return;

	if(std::exchange(buffs.isDisplayOutdated, false))
		sendBattleEvent(EventType::eRoleBuffUpdate);
	DropItem *item = checkPickUpItem();
	if(item && item->isAutoCollectable())
		collectPendingPickItem(*item);

	// Evaluated anew at each use, because a button action can change the state between the two
	// checks.
	const auto isFree = [&] { return getState() == ObjState::eIDLE || getState() == ObjState::eWALK; };
	if(isFree() && !attackLock.isRunning())
		performButtonAction(readAtkInput());
	// The direction is also read during a skill. Any change of state since the last frame makes
	// `readJsInput` act again, even if the stick hasn't moved.
	if(isFree() || getState() == ObjState::eSKILL)
		readJsInput(getState() != mStateLastFrame);
	mStateLastFrame = getState();
}

void MainRole::performButtonAction(int slot)
{
	if(slot == EventType::eAtkNoInput)
		return;
	if(slot == EventType::eDropWeapon) {
		// One press drops one weapon, however long the button is held. The entry of eAttack isn't
		// cleared, so holding that button repeats the attack.
		atkInput[slot] = 0;
		dropWeapon();
	} else if(slot != EventType::eAttack)
		useSkill(slot);
	else if(checkPickUpItem())
		collect();
	else if(const auto *move = checkAttackSkill())
		attackWith(*move);
}

// Attacks in the direction of the joystick. The hero turns first, since the server and other players are told the
// direction of the attack.
bool MainRole::attackWith(const SkillMoveLevelRow &move)
{
	if(jsInput != eOrientNone)
		setOrient(jsInput);
	return launchSkillMove(move);
}

// Uses the skill of a button. If that isn't possible yet, the skill is tried again as long as the button is held.
void MainRole::useSkill(int slot)
{
	const auto info = getSkillInfoFromSlot(slot);
	if(!info)
		return cclog("warning: no skill configured for slot %d", slot);
	// A slot with no skill id or with a `num` of 0 gets no level, and the press has no effect.
	const bool hasSkill = info->id && info->num != 0;
	const SkillLevelRow *level = hasSkill ? the<SkillCfg>().getSkillLevel(info->id, info->level) : nullptr;
	if(!level)
		return;
	const SkillMoveLevelRow *move = checkAttackSkill(info->id, info->level);
	if(!move || !attackWith(*move))
		return;

	// Reached only after a launch. Clearing the entry keeps a held button from launching the skill
	// again, and the cooldown starts only now.
	atkInput[slot] = 0;
	onSkillUsed(slot, level->cd);
}

void MainRole::readJsInput(bool stateChanged)
{
	const bool canMove = !isPlayingVictoryPose() && !moveLock.isRunning();
	// A locked hero is treated as if the stick were released. `jsOutput` then becomes eOrientNone,
	// so a direction that is still held counts as new when the lock ends.
	const auto direction = canMove ? jsInput : eOrientNone;
	// If a skill ends while the stick is still held to the right, the direction equals `jsOutput`.
	// Only `stateChanged` makes the hero walk again in that case.
	if(!stateChanged && direction == jsOutput)
		return;

	// Comes before the check of `mIgnoreJs`, so the stick ends automatic walking even when it may
	// not move the hero itself.
	if(direction != eOrientNone)
		path.cancelAutoFindPath();
	// `jsOutput` keeps its old value here, so a held direction takes effect as soon as the
	// joystick is no longer ignored.
	if(mIgnoreJs)
		return;

	if(direction != eOrientNone)
		walk(direction);
	else if(jsOutput != eOrientNone && !mayWalkWithoutJoystick())
		stand();
	jsOutput = direction;
}

bool MainRole::mayWalkWithoutJoystick() const
{
	// Releasing the stick must not stop a walk that something else controls. The victory pose is
	// listed because it forces the direction to eOrientNone, and `stand` would then interrupt the
	// pose.
	return path.isFindingPath() || isAIActive() || the<StoryMgr>().isPlayingStory() || isPlayingVictoryPose();
}

void MainRole::walk(ObjOrientation::Value direction)
{
	// With a speed of 200, eRightUp gives (200, 100), or (200, 0) if the hero walks only sideways.
	Vec2 velocity = getWalkVelocity(direction) * getCurSpeed();
	if(walksOnlySideways)
		velocity.y = 0;
	startWalk({.velocity = velocity});
}

void MainRole::updateSkillCD(int slot, double seconds)
{
	if(slot == EventTypeSacredWeapon)
		sendBattleEvent(EventType::eSacredWeaponUpdate, slot);
	showCoolDown(slot, seconds);
	Role::updateSkillCD(slot, seconds);
}

void MainRole::showCoolDown(int slot, double seconds)
{
	// The event type is the slot number added to a common base, which gives each slot its own
	// feedback event. Without a joystick, nothing is shown.
	if(mJs)
		mJs->post({.type = EventType::Value(EventType::eAtkFeedbackBase + slot), .value = seconds});
}

void MainRole::updateForceDisplay()
{
	Role::updateForceDisplay();
	if(mJs)
		mJs->post({.type = EventType::eRoleForceUpdate, .obj = this});
}

void MainRole::updateButtons()
{
	const auto &skills = the<SkillController>();
	// In the body of a monster, the hero uses no weapon.
	const HeldWeapon held = mMonTplt ? HeldWeapon() : skills.query_change_weapon(getInstID());
	updateChangeWeaponDurability(held.durability, held.cwId);
}

void MainRole::updateChangeWeaponDurability(int durability, int weapon)
{
	// Stays 0 if the weapon isn't in the table, or if there is no weapon but the durability isn't
	// 0. In the second case the idle movement is kept, too.
	int attackSkillId = 0;
	if(weapon) {
		const ChangeWeaponRow *row = the<ChangeWeaponCfg>().get(weapon);
		attackSkillId = row ? row->skillId : 0;
		// Weapon 7 gives "fightIdle7", which also names the weapon's display below.
		ownIdleMovement = "fightIdle" + std::to_string(weapon);
	} else if(durability == 0) {
		attackSkillId = getNormalAttackId();
		ownIdleMovement.clear();
	}
	if(Armature *body = getArmature())
		body->replaceFirstDisplay("weapon", ownIdleMovement); // the hero also runs with a weapon that he has picked up
	sendBattleEvent(EventType::eChangeWeapon, durability, attackSkillId);
}

// ---------------------------------------------------------------- events

void MainRole::onActCompleted(const Act &act)
{
	constexpr double COMBO_SECONDS = 0.2; // after a skill; within this time, the next attack continues the combo
	// A skill that ends at 50.0 on the app's clock keeps the combo open until 50.2. Other acts
	// leave the limit alone.
	if(act.state == ObjState::eSKILL)
		combo.until = the<GameClock>().timeSinceAppStart() + COMBO_SECONDS;
	Role::onActCompleted(act);
	the<Event>().Trigger(ACTION_COMPLETE, act.state);
}

void MainRole::death()
{
	Role::death();
	// The followers are shared between the hero's bodies, so this stops them whichever body dies.
	followers->stopAI();
	sendBattleEvent(EventType::eMainRoleDeath);
}

void MainRole::onLeaveScene()
{
	Role::onLeaveScene();
	unlistenJoystick();
	setAnimationVisible(true); // a revival or blinking may have hidden the body
	// While the hero rides, the mount's body is the one that is made opaque again.
	Armature *body = riding.mount() ? riding.mount()->getArmature() : getArmature();
	if(body)
		body->setOpacity(255);
	for(Node *child : children())
		if(dynamic_cast<SkillEffect *>(child)) // effects of the last attack would be visible in the next scene
			child->remove();
}

void MainRole::takeBlow(const Blow &blow)
{
	cclog("hp %d hurt %d", attr.hp, blow.damage);
	if(!the<MapView>().isInParkour())
		return Role::takeBlow(blow);

	// In the runner mode, hits cost power instead of life.
	if(!the<MapView>().isParkourRunning())
		return;
	// From here on, the hit counts. The blink and the loss of power don't depend on a mount; only
	// the hurt animation needs one, and a state that allows it.
	setOpacityBlink();
	if(battleShow())
		battleShow()->showDamageNumber(*this, blow);
	if(riding.mount() && canChangeToState(ObjState::eHITTED))
		forceAct(std::make_shared<PlayOnce>(ObjState::eHITTED, riding.addMountSuffix("hurt")));
	// The loss is sent as a negative change: a blow of 30 sends -30.
	sendBattleEvent(EventType::eParkourPower, -blow.damage);
}

std::string MainRole::getPortraitFile() const
{
	if(mMonTplt)
		return getHeadAndHalf(ObjType::eMonster, mMonTplt->id).head;
	return getRolePortraitFiles(mCareer, mGender).head;
}

void MainRole::setVisible(bool isVisible)
{
	// Only logs who hid the hero; the change is still carried out below.
	if(!isVisible)
		ccerr("mainrole set invisible: " + exceptionStackTrace());
	Role::setVisible(isVisible);
}
