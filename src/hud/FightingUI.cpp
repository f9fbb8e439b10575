/*
 * Connects the battle with the parts of its HUD. Battle events enter through battleEventListener,
 * which hands them to the hero's status, the enemies' bars, the combo counter or the buttons,
 * while updateView drives what has to be checked over time. Taps and the gamepad lead to the same
 * methods for auto battle and exit, so the conditions in these hold for both. Whether auto battle
 * is on is decided by the hero's brain; the mark only displays it.
 */
#include "hud/FightingUI.h"
#include "battle/BattleEvent.h"
#include "battle/show/HitsShow.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "features/chat/ChatUI.h"
#include "features/dungeon/DungeonController.h"
#include "features/login/LoginEvents.h"
#include "features/role/RoleEvents.h"
#include "hud/HudTimers.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "scene/BattleOutcome.h"
#include "scene/Game.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/RoleBrain.h"
#include "ui/AlertManager.h"
#include <utility>

namespace {
// Tags in the layout.
constexpr int JOYSTICK_BLOCK = 3000, JOYSTICK_PLACE = 3100;
constexpr int COMBO_PLACE = 3; // in the enemies' block

constexpr int COMBO_DIGITS = 101, COMBO_WORD = 121; // resource ids of the pictures for a combo

// The hero's projectiles count as well as his own body. Null stands for a loss of life without an
// attacker.
bool isAttackByHero(const Obj *attacker)
{
	if(!attacker)
		return false;
	const bool isHerosProjectile = attacker->side.ownerType == ObjType::eMainRole;
	return attacker->getType() == ObjType::eMainRole || isHerosProjectile;
}
}

FightingUI::FightingUI()
	: Hud("ui/zhandojiemian",
		  {{"onMenuItemAutoBattleClick", [this](int, Node &) { toggleAutoBattle(); }},
		   {"onMenuItemExitClick", [this](int, Node &) { onExitTapped(); }},
		   {"onMenuItemHideOtherClick", [this](int, Node &) { panels.setOtherPlayersHidden(true); }},
		   {"onMenuItemShowOtherClick", [this](int, Node &) { panels.setOtherPlayersHidden(false); }},
		   {"onMenuItemChatClicked",
			[](int, Node &) {
				the<SoundManager>().playEffect("sound/ui/click.wav");
				// The buttons get the joystick by reference, so the class must declare the
				// joystick before them: members are initialised in the order of their declaration.
				ChatUI::showDlg();
			}}}),
	  joystick(blockWithTag(JOYSTICK_BLOCK).requireChild(JOYSTICK_PLACE).addNew<Joystick>()),
	  hits(blockWithTag(ENEMY_BLOCK).requireChild(COMBO_PLACE).addNew<HitsShow>(COMBO_DIGITS, COMBO_WORD)),
	  panels(*this, the<Game>().getSceneType()), heroStatus(*this), enemies(*this), buttons(*this, joystick),
	  barrierCondition(node("nodeTopCenter")),
	  clock("common_num_yellow_", {&node<Sprite>("time_count_down_1"), &node<Sprite>("time_count_down_2"),
								   &node<Sprite>("time_count_down_3"), &node<Sprite>("time_count_down_4")})
{
	updateMainRoleHeadImg();
	the<SceneFeatures>().getCurrentFeature().addHudPanels(*this);
	if(the<DungeonController>().isFirstCreateRoleDungeon(the<Game>().getSceneID()))
		setSkillBtnsVisible(false); // hidden until the tutorial has taught the first skill
	barrierCondition.check_and_show_pass_barrier_condition();

	disconnectEvents = the<Event>().Register(ON_SOCKET_DISCONNECTED, [] { the<HudTimers>().pauseAllTimers(); });
	sceneEvents = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) { enemies.hideAndForgetEnemy(); });
	attributeEvents = the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] {
		if(the<DungeonController>().isLastCreateRoleDungeon(the<Game>().getSceneID()))
			heroStatus.showHeroLevel();
	});

	// The hero's AI may already be running when this HUD is created, so the mark starts from its
	// present state.
	const MainRole *hero = the<Game>().getMainRole(); // null between two scenes
	showAutofightMark(hero && hero->isAIActive());
}

// ---------------------------------------------------------------- the fight

void FightingUI::battleEventListener(const BattleEvent &event)
{
	switch(event.type) {
	case EventType::eBattleHit: return onFighterHit(event);
	case EventType::eMainRoleDeath: return heroStatus.hideBuffs();
	case EventType::eRoleBuffUpdate: return heroStatus.showBuffs(*event.obj);
	case EventType::eParkourScore: return hits.inc();
	case EventType::eRoleForceUpdate:
		if(event.obj == the<Game>().getMainRole())
			heroStatus.updateHeroForce();
		return;
	// The meaning of the value depends on the event type: here it is the number of uses, for a
	// sacred weapon it is the slot.
	case EventType::eChangeWeapon: return buttons.changeWeapon(event.value, event.skill);
	case EventType::eSacredWeaponUpdate: return buttons.updateSkillButton(event.value);
	case EventType::eAssistSpecialSkillUpdate: return buttons.updateAssistSkillButton();
	case EventType::eMainRoleAIStatus: // for objects that stop the hero's AI; none does so at present
		return showAutofightMark(false);
	default:;
	}
}

void FightingUI::onFighterHit(const BattleEvent &event)
{
	constexpr bool ANIMATED = true;
	const Obj &target = *event.obj;
	// The hero is checked first because he is a Role too, and would otherwise be treated as
	// another player.
	if(target.getType() == ObjType::eMainRole) {
		hits.inc_beHit();
		heroStatus.updateMainRoleInfo(ANIMATED);
	} else if(const auto *otherPlayer = dynamic_cast<const Role *>(&target)) {
		const bool isInCampWar = the<Game>().getSceneType() == SceneType::stCampWar;
		if(event.attacker && isInCampWar)
			enemies.onRoleHit(*otherPlayer);
	} else if(target.getType() == ObjType::eMonster) {
		// The combo counts only the hero's hits, but the life bar follows every hit on a monster,
		// whoever caused it.
		if(isAttackByHero(event.attacker))
			hits.inc();
		enemies.onMonsterLifeChanged(target, event.attacker != nullptr);
	}
}

void FightingUI::updateView(double dt)
{
	hits.updateView(dt);
	barrierCondition.updateView();
	// Checked in each frame, because this also notices when the shown enemy has left the scene. It
	// returns early while the icons are up to date.
	enemies.updateBuffs();
}

void FightingUI::onHeroBodyChanged(bool changesPortrait)
{
	heroStatus.updateMainRoleInfo();
	buttons.reportHeldAttackAgain();
	if(!changesPortrait)
		return;

	updateMainRoleHeadImg();
	// A change of portrait requires that there is a current hero.
	MainRole &hero = *the<Game>().getMainRole();
	// The buttons are updated before the cooldowns are shown, since a cooldown gauge copies the
	// icon that its button has at that moment.
	hero.updateButtons();
	buttons.showCooldownsOf(hero);
}

void FightingUI::setInLoopMap(bool on)
{
	setAttackBtnsVisible(!on);
	// Hiding this menu also turns off the gamepad's start button, which checks whether the menu is
	// visible.
	node("menuAutoBattle").setVisible(!on);
	barrierCondition.setInLoopMap(on);
}

void FightingUI::hideRightTop()
{
	// This block also contains the combo counter, which disappears together with the enemies'
	// bars.
	blockWithTag(ENEMY_BLOCK).setVisible(false);
}

void FightingUI::startCountDown(const std::string &caption, double seconds)
{
	// With 0 or fewer seconds the countdown is hidden, though the caption and the clock are still
	// set.
	node("CountDownNode").setVisible(seconds > 0);
	node<Label>("ttfCountDownTimeInfo").setText(caption);
	clock.start(seconds);
}

void FightingUI::stopCountDown()
{
	// The countdown's node keeps its visibility; only the digits go back to zero.
	clock.stop();
	clock.update_display(0);
}

// ---------------------------------------------------------------- auto battle and exit

void FightingUI::updateGamepad(const std::set<std::string> &pressed)
{
	// Both get the state before the check for dialogs, so that they also see the empty set while a
	// dialog has the input.
	joystick.updateGamepadState(pressed);
	buttons.updateGamepadState(pressed);

	// Stored before the early return below. Otherwise a key held while a dialog opens would still
	// be in the old state when the dialog closes, and would count as released then.
	const auto oldPressed = std::exchange(mLastGamepadState, pressed);
	const auto isReleased = [&](const char *key) { return oldPressed.contains(key) && !pressed.contains(key); };
	if(!hudsReceiveGamepadInput())
		return; // a dialog gets the input now; `pressed` is empty even if the player still holds a key
	if(isReleased("buttonStart") && visible() && node("menuAutoBattle").visible())
		toggleAutoBattle();
	if(isReleased("buttonBack") && node("btnExit").visible())
		onExitTapped();
}

void FightingUI::setAutofightMarkVisible(bool on)
{
	// Does nothing if no fighting HUD is shown.
	if(FightingUI *hud = the<Huds>().get<FightingUI>())
		hud->showAutofightMark(on);
}

void FightingUI::showAutofightMark(bool on)
{
	node("sprAutofight").setVisible(on);
	node("btnCancelAutoBattle").setVisible(on);
	node("btnAutoBattle").setVisible(!on);
}

void FightingUI::toggleAutoBattle()
{
	MainRole *const hero = the<Game>().getMainRole();
	if(mDisableAutoButton || !hero || hero->attr.hp <= 0)
		return;

	// Asks the brain and not the mark, since the AI can also be started or stopped elsewhere.
	const bool turnsOn = !hero->brain->isActive();
	if(turnsOn) {
		hero->brain->start();
	} else {
		hero->brain->stop();
		hero->interruptAndStand();
	}
	showAutofightMark(turnsOn);
}

void FightingUI::onExitTapped()
{
	// A feature that asks its own question returns true, and the general question below is
	// skipped.
	const bool isAskedByFeature = the<SceneFeatures>().getCurrentFeature().askWhetherToLeave();
	if(isAskedByFeature)
		return;
	const auto leave = [] { the<BattleOutcome>().returnToTown(); };
	leaveQuestion =
		showAlert(AlertOKCancel{.content = text("dungeon.exit_confirm"), .inFights = true, .okCallback = leave});
}

void FightingUI::setDisableButtons(bool on)
{
	// Blocks taps and the gamepad alike, since both go through toggleAutoBattle. The exit stays
	// usable.
	mDisableAutoButton = on;
	if(on)
		closeLeaveQuestion(); // a player who confirmed it after the victory would get no rewards
}

void FightingUI::closeLeaveQuestion()
{
	// The HUD doesn't own the question, so lock gives null if none was asked or it is already
	// destroyed. One that still exists may have left the stage.
	const auto question = leaveQuestion.lock();
	if(question && question->isOnStage())
		hideAlert(question);
}

void FightingUI::onRemoved()
{
	// A question left open could still be confirmed after the HUD is gone, and would call
	// returnToTown from whatever follows.
	closeLeaveQuestion();
	Hud::onRemoved();
}
