#include "hud/FightingUI.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Obj.h"
#include "battle/show/HPBarMove.h"
#include "battle/show/HitsShow.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Gauge.h"
#include "features/chat/ChatUI.h"
#include "features/dungeon/DungeonController.h"
#include "features/login/LoginEvents.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/skill/SkillController.h"
#include "hud/HudTimers.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "hud/PassCondition.h"
#include "scene/BattleCourse.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/brains/RoleBrain.h"
#include "scene/map/MapView.h"
#include "ui/AlertManager.h"
#include "ui/Formats.h"
#include "ui/Portraits.h"
#include <utility>

namespace {
constexpr int ROLE = 1000, ENEMY = 2000, STICK = 3000, BUTTONS = 4000;
constexpr int ROLE_NAME = 10, ROLE_LEVEL = 12, ROLE_HP = 21, ROLE_FORCE = 22, STICK_PLACE = 3100, BUTTON = 1000,
			  COMBO = 3;
constexpr int COMBO_DIGITS = 101, COMBO_WORD = 121; // resource ids of the pictures for a combo
constexpr int GLOW_TAG = 5, GLOW_EFFECT = 123; // the glow of a skill that can only be used a limited number of times
constexpr double GLOW_DEPTH = 0.5;
constexpr float WEAPON_GAP = 22; // from the middle of the weapon's picture to the number of uses
constexpr TextStyle USES{.size = 16, .outline = 2};
constexpr float BELOW = -44; // position of the banner below the condition that it explains

// Null between two scenes.
MainRole *hero()
{
	return the<Game>().getMainRole();
}

int tagOf(int event)
{
	return event == EventType::eDropWeapon ? BUTTON : BUTTON + event;
}

void setIcon(AttackButton &button, int skill)
{
	const FramePtr icon = getSkillIconSF(skill);
	if(icon)
		return button.setCustomSprite(icon);
	button.restoreDefaultIcon();
	ccwarn("no icon spr found for skill:%s", skill ? std::to_string(skill) : "nil");
}

// The life of a ghost's body never changes, so the HUD shows the values of the hero's own body.
const BattleAttr &shownOf(MainRole &hero)
{
	return (hero.mTpltID == GHOST_MON_ID ? hero.getOriginalBody() : hero).attr;
}

std::string roundedUp(double now, double limit)
{
	return std::to_string(int64_t(std::ceil(now))) + "/" + std::to_string(int64_t(std::ceil(limit)));
}

float percent(double now, double limit)
{
	return limit > 0 ? 100 * now / limit : 0;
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
				ChatUI::showDlg();
			}}}),
	  panels(*this, the<Game>().getSceneType()),
	  heroBuffs({find("roleBuffIconsMarker1"), find("roleBuffIconsMarker2")}, 1),
	  enemyBuffs({find("monBuffIconsMarker1"), find("monBuffIconsMarker2")}, -1), enemies(blockWithTag(ENEMY)),
	  clock("common_num_yellow_", {&node<Sprite>("time_count_down_1"), &node<Sprite>("time_count_down_2"),
								   &node<Sprite>("time_count_down_3"), &node<Sprite>("time_count_down_4")})
{
	mJoystick = &blockWithTag(STICK).requireChild(STICK_PLACE).addNew<Joystick>();
	mHitsShow = &blockWithTag(ENEMY).requireChild(COMBO).addNew<HitsShow>(COMBO_DIGITS, COMBO_WORD);
	createHeroStatus();
	createButtons();
	const int64_t scene = the<Game>().getSceneID();
	the<SceneFeatures>().getCurrentFeature().addHudPanels(*this);
	if(the<DungeonController>().isFirstCreateRoleDungeon(scene))
		setSkillBtnsVisible(false); // hidden until the tutorial has taught the first skill
	check_and_show_pass_barrier_condition();
	disconnectEvents = the<Event>().Register(ON_SOCKET_DISCONNECTED, [] { the<HudTimers>().pauseAllTimers(); });
	sceneEvents = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) { hideEnemyStatus(); });
	attributeEvents = the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] {
		if(the<DungeonController>().isLastCreateRoleDungeon(the<Game>().getSceneID()))
			showHeroLevel();
	});
	rescueEvents = the<Event>().Register(INBATTLENPC_BE_RESCUED, [this] {
		if(condition)
			condition->onCaptiveRescued();
	});
	showAutofightMark(hero() && hero()->isAIActive());
}

void FightingUI::createHeroStatus()
{
	Node &block = this->blockWithTag(ROLE);
	mRoleHpProgress = &block.requireChild(ROLE_HP).addNew<HPBarMove>("zhandojiemian_hongtiao.png");
	mRoleHpProgress->setBarAnchor({0, 0.5f});
	mRoleForceProgress = &block.requireChild(ROLE_FORCE).addNew<Gauge>("zhandojiemian_lantiao.png");
	mRoleForceProgress->setAnchor({0, 0.5f});
	const auto &role = the<RoleController>();
	auto &name = block.requireChild<Label>(ROLE_NAME);
	name.setText(role.get_name());
	block.requireChild(ROLE_LEVEL).setX(name.position().x + name.size().width + LEVEL_GAP);
	showHeroLevel();
	updateMainRoleInfo(false);
	updateMainRoleHeadImg();
}

void FightingUI::showHeroLevel()
{
	blockWithTag(ROLE).requireChild<Label>(ROLE_LEVEL).setText(levelText(the<RoleController>().get_lv()));
}

void FightingUI::check_and_show_pass_barrier_condition()
{
	const BarrierRow *barrier = the<BarrierCfg>().get(the<DungeonController>().getCurBarrier());
	if(!barrier)
		return;
	condition = PassCondition::create(*barrier);
	if(condition) {
		node("nodeTopCenter").removeChildren();
		node("nodeTopCenter").add(condition);
	}
	if(!barrier->pass_condition_desc.empty())
		showBanner(barrier->pass_condition_desc, condition != nullptr);
}

void FightingUI::showBanner(const std::string &message, bool withShine)
{
	constexpr int SHINE = 40; // effect id
	const auto strip = PassCondition::createBanner(message);
	strip->setY(BELOW);
	banner = strip;
	node("nodeTopCenter").add(strip);
	if(!withShine)
		return;
	const auto shine = SceneEffect::create(SHINE, {.removes = false});
	shine->run(sequence(wait(PassCondition::STAYS + PassCondition::FADES), removeSelf()));
	condition->add(shine);
}

void FightingUI::updateMainRoleInfo(bool animated)
{
	if(!hero())
		return;
	const BattleAttr &attr = shownOf(*hero());
	mRoleHpProgress->setPercentage(percent(attr.hp, attr.hpLim), animated);
	node<Label>("ttfRoleHpVal").setText(roundedUp(attr.hp, attr.hpLim));
	updateHeroForce();
}

// Force recovers all the time, so it is updated without the life bar. Updating that as often would interrupt its
// animation after a hit.
void FightingUI::updateHeroForce()
{
	const BattleAttr &attr = shownOf(*hero());
	mRoleForceProgress->setPercent(percent(attr.force, attr.forceLim));
	node<Label>("ttfRoleForceVal").setText(roundedUp(attr.force, attr.forceLim));
}

// ---------------------------------------------------------------- buttons

void FightingUI::createButtons()
{
	using enum EventType::Value;
	Node &block = this->blockWithTag(BUTTONS);
	for(auto event : {eAttack, eDropWeapon})
		buttons[event] = std::make_unique<AttackButton>(block.requireChild(tagOf(event)), *mJoystick, event);
	for(auto event : {eAtkSkill1, eAtkSkill2, eAtkSkill3, eAtkSkill4, eAtkSkill5, eAssistSpecialSkill})
		buttons[event] = std::make_unique<CDButton>(block.requireChild(tagOf(event)), *mJoystick, event);
	mAssistSkillNodePos = button(eAssistSpecialSkill).node->position();
	setIcon(button(eAttack), hero() ? hero()->getNormalAttackId() : 0);
	setIcon(button(eDropWeapon), SpecialButtonId::eDropWeapon);
	button(eDropWeapon).node->setVisible(false);
	mSprChangeWeapon = &node("nodeButtonCenter").addNew<Sprite>();
	mTtfChangeWeaponDurability = &node("nodeButtonCenter").addNew<Label>("", USES);
	mTtfChangeWeaponDurability->setAnchor({0, 0.5f});
	mTtfChangeWeaponDurability->setX(WEAPON_GAP);
	const bool armed = hero() && !hero()->isBodyChanged(); // the hero may have picked up a weapon in the previous map
	const HeldWeapon held = armed ? the<SkillController>().query_change_weapon(hero()->getInstID()) : HeldWeapon();
	changeWeapon(held.durability, hero() ? hero()->getNormalAttackId() : 0);
	updateSkillButtons();
	for(int slot = eAtkSkill1; slot <= eAtkSkill5; slot++) {
		const auto skill = hero() ? hero()->getSkillInfoFromSlot(slot) : std::nullopt;
		if(!skill || !skill->num)
			continue;
		if(*skill->num > 0)
			button(slot).node->add(SceneEffect::create(GLOW_EFFECT, {.removes = false}), GLOW_DEPTH, GLOW_TAG);
		else {
			setIcon(button(slot), skill->id);
			button(slot).setButtonGray(true);
		}
	}
	updateAssistSkillButton();
}

void FightingUI::refresh(AttackButton &button, const std::optional<SlotSkill> &skill)
{
	button.node->setVisible(skill.has_value());
	if(!skill)
		return;
	Node *glow = button.node->findChild(GLOW_TAG);
	if(skill->num.value_or(1) > 0)
		return setIcon(button, skill->id);
	button.setButtonGray(true);
	if(glow)
		glow->remove();
}

void FightingUI::updateSkillButtons()
{
	for(int slot = EventType::eAtkSkill1; slot <= EventType::eAtkSkill5; slot++)
		refresh(button(slot), hero() ? hero()->getSkillInfoFromSlot(slot) : std::nullopt);
}

void FightingUI::changeWeapon(int uses, int attackSkillId)
{
	if(attackSkillId) {
		updateSkillButtons();
		setIcon(button(EventType::eAttack), attackSkillId);
		button(EventType::eDropWeapon).node->setVisible(uses > 0);
		mTtfChangeWeaponDurability->setVisible(uses > 0);
		mSprChangeWeapon->setVisible(uses > 0);
		if(uses > 0)
			mSprChangeWeapon->setFrame(getSkillIconSF(attackSkillId, true));
		updateAssistSkillButtonPos();
	}
	if(uses > 0)
		mTtfChangeWeaponDurability->setText("x " + std::to_string(uses));
}

void FightingUI::updateAssistSkillButton()
{
	std::optional<SlotSkill> skill;
	if(hero())
		for(auto &it : hero()->followers->getFollowers())
			if(const auto *general = dynamic_cast<AssistNPC *>(it.get()); !skill && general)
				skill = general->getSpecialSkillInfo();
	refresh(button(EventType::eAssistSpecialSkill), skill);
	updateAssistSkillButtonPos();
}

// Moves the button closer to the thumb if there is room.
void FightingUI::updateAssistSkillButtonPos()
{
	const auto node = [&](int event) -> Node & { return *button(event).node; };
	const bool room = !node(EventType::eAtkSkill4).visible();
	const bool others = node(EventType::eAtkSkill1).visible() || node(EventType::eDropWeapon).visible();
	const Vec2 nearer = node(others ? EventType::eAtkSkill4 : EventType::eAtkSkill1).position();
	node(EventType::eAssistSpecialSkill).setPosition(room ? nearer : mAssistSkillNodePos);
}

void FightingUI::setAttackBtnsVisible(bool on)
{
	attackBtnsOn = on;
	blockWithTag(BUTTONS).setVisible(on && !attackBtnsReplaced);
}

void FightingUI::setQuickTimeEventRunning(bool on)
{
	attackBtnsReplaced = on;
	setAttackBtnsVisible(attackBtnsOn);
}

void FightingUI::setSkillBtnsVisible(bool on)
{
	for(int slot = EventType::eAtkSkill1; slot <= EventType::eAtkSkill4; slot++)
		button(slot).node->setVisible(on);
}

void FightingUI::hideRightTop()
{
	blockWithTag(ENEMY).setVisible(false);
}

void FightingUI::startCountDown(const std::string &caption, double seconds)
{
	node("CountDownNode").setVisible(seconds > 0);
	node<Label>("ttfCountDownTimeInfo").setText(caption);
	clock.start(seconds);
}

void FightingUI::stopCountDown()
{
	clock.stop();
	clock.update_display(0);
}

void FightingUI::setInLoopMap(bool on)
{
	setAttackBtnsVisible(!on);
	node("menuAutoBattle").setVisible(!on);
	showsLoopProgress = on && condition && condition->showsLoopMapProgress() && the<MapView>().isFiniteLoopMap();
	if(!showsLoopProgress)
		return;
	condition->showProgressBar(hero() ? hero()->getPortraitFile() : "");
	if(const auto words = banner.lock())
		words->setY(2 * BELOW); // makes room for the progress bar
}

void FightingUI::updateGamepad(const std::set<std::string> &pressed)
{
	mJoystick->updateGamepadState(pressed);
	const std::set<std::string> none;
	for(auto &[event, button] : buttons) {
		const bool byFinger = event == EventType::eDropWeapon || event == EventType::eAssistSpecialSkill;
		button->updateGamepadState(byFinger ? none : pressed);
	}
	const auto released = [&, last = std::exchange(mLastGamepadState, pressed)](const char *key) {
		return last.contains(key) && !pressed.contains(key);
	};
	if(!hudsReceiveGamepadInput())
		return; // a dialog gets the input now; `pressed` is empty even if the player still holds a key
	if(released("buttonStart") && visible() && node("menuAutoBattle").visible())
		toggleAutoBattle();
	if(released("buttonBack") && node("btnExit").visible())
		onExitTapped();
}

// ---------------------------------------------------------------- the fight

void FightingUI::battleEventListener(const BattleEvent &event)
{
	switch(event.type) {
	case EventType::eBattleHit: return onFighterHit(event);
	case EventType::eMainRoleDeath: return heroBuffs.hide();
	case EventType::eRoleBuffUpdate: return heroBuffs.showBuffsOf(*event.obj);
	case EventType::eParkourScore: return mHitsShow->inc();
	case EventType::eRoleForceUpdate:
		if(event.obj == hero())
			updateHeroForce();
		return;
	case EventType::eChangeWeapon: return changeWeapon(event.value, event.skill);
	case EventType::eSacredWeaponUpdate: return refresh(button(event.value), hero()->getSkillInfoFromSlot(event.value));
	case EventType::eMainRoleAIStatus: return showAutofightMark(false);
	case EventType::eAssistSpecialSkillUpdate: return updateAssistSkillButton();
	default:;
	}
}

void FightingUI::onFighterHit(const BattleEvent &event)
{
	const Obj &obj = *event.obj;
	if(obj.getType() == ObjType::eMainRole) {
		mHitsShow->inc_beHit();
		return updateMainRoleInfo(true);
	}
	if(const auto *role = dynamic_cast<const Role *>(&obj)) {
		if(event.attacker && the<Game>().getSceneType() == SceneType::stCampWar)
			enemies.onRoleHit(*role);
		return;
	}
	if(obj.getType() != ObjType::eMonster)
		return;
	if(event.attacker &&
	   (event.attacker->getType() == ObjType::eMainRole || event.attacker->side.ownerType == ObjType::eMainRole))
		mHitsShow->inc();
	enemies.onMonsterLifeChanged(obj, event.attacker);
	if(obj.attr.hp <= 0 && mCurrentMonInstIDBuff == obj.getInstID())
		enemyBuffs.hide();
}

void FightingUI::hideEnemyStatus()
{
	enemies.hideAndForgetEnemy();
	enemyBuffs.hide();
	mCurrentMonInstIDBuff = {};
}

void FightingUI::updateView(double dt)
{
	mHitsShow->updateView(dt);
	if(showsLoopProgress)
		condition->setProgress(the<MapView>().getLoopMapPercent());
	Obj *enemy = the<Scene>().findObj(enemies.shownEnemyId());
	if(!enemy && enemies.shownEnemyId() && mCurrentMonInstIDBuff == enemies.shownEnemyId())
		hideEnemyStatus(); // the enemy left the scene alive, as sleds do
	if(!enemy || (!enemy->buffs.isDisplayOutdated && mCurrentMonInstIDBuff == enemies.shownEnemyId()))
		return;
	enemy->buffs.isDisplayOutdated = false;
	mCurrentMonInstIDBuff = enemies.shownEnemyId();
	enemyBuffs.showBuffsOf(*enemy);
}

void FightingUI::onHeroBodyChanged(bool changesPortrait)
{
	updateMainRoleInfo(false);
	button(EventType::eAttack).reportHeldInputAgain();
	if(!changesPortrait)
		return;
	updateMainRoleHeadImg();
	hero()->updateButtons();
	for(int slot = EventType::eAtkSkill1; slot <= EventType::eAtkSkill5; slot++)
		for(double seconds : {0.0, hero()->coolDownLeft(slot)}) // 0 ends the cooldown of the previous body
			mJoystick->post({.type = EventType::Value(EventType::eAtkFeedbackBase + slot), .value = seconds});
}

void FightingUI::setAutofightMarkVisible(bool on)
{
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
	MainRole *const role = hero();
	if(mDisableAutoButton || !role || role->attr.hp <= 0)
		return;
	const bool on = !role->brain->isActive();
	if(on)
		role->brain->start();
	else {
		role->brain->stop();
		role->interruptAndStand();
	}
	showAutofightMark(on);
}

void FightingUI::onExitTapped()
{
	if(!the<SceneFeatures>().getCurrentFeature().askWhetherToLeave())
		leaveQuestion =
			showAlert(AlertOKCancel{.content = text("dungeon.exit_confirm"), .inFights = true, .okCallback = [] {
										the<BattleCourse>().returnToTown();
									}});
}

// Also closes the question whether to leave: a player who confirmed it after the victory would get no rewards.
void FightingUI::setDisableButtons(bool on)
{
	mDisableAutoButton = on;
	if(const auto alert = leaveQuestion.lock(); on && alert && alert->isOnStage())
		hideAlert(alert);
}
