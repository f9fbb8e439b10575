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
// Tags of the layout's other blocks, and of the nodes in all blocks.
constexpr int JOYSTICK = 3000, BUTTONS = 4000;
constexpr int HERO_NAME = 10, HERO_LEVEL = 12, HERO_LIFE = 21, HERO_FORCE = 22;
constexpr int COMBO = 3, JOYSTICK_PLACE = 3100, FIRST_BUTTON = 1000;

constexpr int COMBO_DIGITS = 101, COMBO_WORD = 121; // resource ids of the pictures for a combo
constexpr bool ANIMATED = true; // for updating the hero's life bar
constexpr float BANNER_Y = -44; // below the condition that it explains

// Null between two scenes.
MainRole *hero()
{
	return the<Game>().getMainRole();
}

// The skill in this slot of the current hero. Empty if there is none.
std::optional<SlotSkill> getHeroSkill(int slot)
{
	return hero() ? hero()->getSkillInfoFromSlot(slot) : std::nullopt;
}

int getButtonTag(int event)
{
	return event == EventType::eDropWeapon ? FIRST_BUTTON : FIRST_BUTTON + event;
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
const BattleAttr &getShownAttributes(MainRole &hero)
{
	const bool isGhost = hero.mTpltID == GHOST_MON_ID;
	return isGhost ? hero.getOriginalBody().attr : hero.attr;
}

std::string formatRoundedUp(double value, double limit)
{
	return std::to_string(int64_t(std::ceil(value))) + "/" + std::to_string(int64_t(std::ceil(limit)));
}

float getPercent(double value, double limit)
{
	return limit > 0 ? 100 * value / limit : 0;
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
	  enemyBuffs({find("monBuffIconsMarker1"), find("monBuffIconsMarker2")}, -1), enemies(blockWithTag(ENEMY_BLOCK)),
	  clock("common_num_yellow_", {&node<Sprite>("time_count_down_1"), &node<Sprite>("time_count_down_2"),
								   &node<Sprite>("time_count_down_3"), &node<Sprite>("time_count_down_4")})
{
	mJoystick = &blockWithTag(JOYSTICK).requireChild(JOYSTICK_PLACE).addNew<Joystick>();
	mHitsShow = &blockWithTag(ENEMY_BLOCK).requireChild(COMBO).addNew<HitsShow>(COMBO_DIGITS, COMBO_WORD);
	createHeroStatus();
	createButtons();

	const int64_t sceneId = the<Game>().getSceneID();
	the<SceneFeatures>().getCurrentFeature().addHudPanels(*this);
	if(the<DungeonController>().isFirstCreateRoleDungeon(sceneId))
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
	Node &block = blockWithTag(HERO_BLOCK);
	mRoleHpProgress = &block.requireChild(HERO_LIFE).addNew<HPBarMove>("zhandojiemian_hongtiao.png");
	mRoleHpProgress->setBarAnchor({0, 0.5f});
	mRoleForceProgress = &block.requireChild(HERO_FORCE).addNew<Gauge>("zhandojiemian_lantiao.png");
	mRoleForceProgress->setAnchor({0, 0.5f});

	auto &name = block.requireChild<Label>(HERO_NAME);
	name.setText(the<RoleController>().get_name());
	block.requireChild(HERO_LEVEL).setX(name.position().x + name.size().width + LEVEL_GAP);
	showHeroLevel();

	updateMainRoleInfo(!ANIMATED);
	updateMainRoleHeadImg();
}

void FightingUI::showHeroLevel()
{
	const int level = the<RoleController>().get_lv();
	blockWithTag(HERO_BLOCK).requireChild<Label>(HERO_LEVEL).setText(levelText(level));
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
		showBanner(barrier->pass_condition_desc);
}

// Explains the condition. Its display, if there is one, shines meanwhile.
void FightingUI::showBanner(const std::string &message)
{
	constexpr int SHINE_EFFECT = 40;
	const auto newBanner = PassCondition::createBanner(message);
	newBanner->setY(BANNER_Y);
	banner = newBanner;
	node("nodeTopCenter").add(newBanner);
	if(!condition)
		return;

	const auto shine = SceneEffect::create(SHINE_EFFECT, {.removes = false});
	shine->run(sequence(wait(PassCondition::STAYS + PassCondition::FADES), removeSelf()));
	condition->add(shine);
}

void FightingUI::updateMainRoleInfo(bool animated)
{
	if(!hero())
		return;
	const BattleAttr &attr = getShownAttributes(*hero());
	mRoleHpProgress->setPercentage(getPercent(attr.hp, attr.hpLim), animated);
	node<Label>("ttfRoleHpVal").setText(formatRoundedUp(attr.hp, attr.hpLim));
	updateHeroForce();
}

// Force recovers all the time, so it is updated without the life bar. Updating that as often would interrupt its
// animation after a hit.
void FightingUI::updateHeroForce()
{
	const BattleAttr &attr = getShownAttributes(*hero());
	mRoleForceProgress->setPercent(getPercent(attr.force, attr.forceLim));
	node<Label>("ttfRoleForceVal").setText(formatRoundedUp(attr.force, attr.forceLim));
}

// ---------------------------------------------------------------- buttons

void FightingUI::createButtons()
{
	using enum EventType::Value;
	Node &block = blockWithTag(BUTTONS);
	for(auto event : {eAttack, eDropWeapon})
		buttons[event] = std::make_unique<AttackButton>(block.requireChild(getButtonTag(event)), *mJoystick, event);
	for(auto event : {eAtkSkill1, eAtkSkill2, eAtkSkill3, eAtkSkill4, eAtkSkill5, eAssistSpecialSkill})
		buttons[event] = std::make_unique<CDButton>(block.requireChild(getButtonTag(event)), *mJoystick, event);
	mAssistSkillNodePos = button(eAssistSpecialSkill).node->position();

	setIcon(button(eAttack), hero() ? hero()->getNormalAttackId() : 0);
	setIcon(button(eDropWeapon), SpecialButtonId::eDropWeapon);
	button(eDropWeapon).node->setVisible(false);

	createWeaponDisplay();
	updateSkillButtons();
	markLimitedSkills();
	updateAssistSkillButton();
}

// Creates the picture of the weapon that the hero has picked up, and the number of its uses.
void FightingUI::createWeaponDisplay()
{
	constexpr float USES_X = 22; // beside the picture
	constexpr TextStyle USES_STYLE{.size = 16, .outline = 2};
	mSprChangeWeapon = &node("nodeButtonCenter").addNew<Sprite>();
	mTtfChangeWeaponDurability = &node("nodeButtonCenter").addNew<Label>("", USES_STYLE);
	mTtfChangeWeaponDurability->setAnchor({0, 0.5f});
	mTtfChangeWeaponDurability->setX(USES_X);

	// The hero may have picked up a weapon in the previous map.
	const bool mayHoldWeapon = hero() && !hero()->isBodyChanged();
	HeldWeapon weapon;
	if(mayHoldWeapon)
		weapon = the<SkillController>().query_change_weapon(hero()->getInstID());
	changeWeapon(weapon.durability, hero() ? hero()->getNormalAttackId() : 0);
}

// Skills that can only be used a limited number of times glow. Those that are used up are grey.
void FightingUI::markLimitedSkills()
{
	constexpr int GLOW_EFFECT = 123;
	constexpr double GLOW_DEPTH = 0.5;
	for(int slot = EventType::eAtkSkill1; slot <= EventType::eAtkSkill5; slot++) {
		const auto skill = getHeroSkill(slot);
		if(!skill || !skill->num)
			continue;
		if(*skill->num > 0) {
			const auto glow = SceneEffect::create(GLOW_EFFECT, {.removes = false});
			button(slot).node->add(glow, GLOW_DEPTH, CDButton::READY_GLOW);
		} else {
			setIcon(button(slot), skill->id);
			button(slot).setButtonGray(true);
		}
	}
}

void FightingUI::updateButton(AttackButton &button, const std::optional<SlotSkill> &skill)
{
	button.node->setVisible(skill.has_value());
	if(!skill)
		return;
	const bool isUsedUp = skill->num && *skill->num <= 0; // most skills have no limit
	if(!isUsedUp)
		return setIcon(button, skill->id);

	button.setButtonGray(true);
	if(Node *glow = button.node->findChild(CDButton::READY_GLOW))
		glow->remove();
}

void FightingUI::updateSkillButtons()
{
	for(int slot = EventType::eAtkSkill1; slot <= EventType::eAtkSkill5; slot++)
		updateButton(button(slot), getHeroSkill(slot));
}

void FightingUI::changeWeapon(int uses, int attackSkillId)
{
	constexpr bool SMALL_ICON = true;
	const bool hasWeapon = uses > 0;
	const bool isSameWeapon = attackSkillId == 0; // only the number of uses has changed
	if(!isSameWeapon) {
		updateSkillButtons();
		setIcon(button(EventType::eAttack), attackSkillId);
		button(EventType::eDropWeapon).node->setVisible(hasWeapon);
		mTtfChangeWeaponDurability->setVisible(hasWeapon);
		mSprChangeWeapon->setVisible(hasWeapon);
		if(hasWeapon)
			mSprChangeWeapon->setFrame(getSkillIconSF(attackSkillId, SMALL_ICON));
		updateAssistSkillButtonPos();
	}
	if(hasWeapon)
		mTtfChangeWeaponDurability->setText("x " + std::to_string(uses));
}

// Shows the special skill of the hero's first general with such a skill.
void FightingUI::updateAssistSkillButton()
{
	std::optional<SlotSkill> skill;
	if(hero())
		for(auto &follower : hero()->followers->getFollowers()) {
			const auto *general = dynamic_cast<AssistNPC *>(follower.get());
			if(general && !skill)
				skill = general->getSpecialSkillInfo();
		}
	updateButton(button(EventType::eAssistSpecialSkill), skill);
	updateAssistSkillButtonPos();
}

// Moves the button closer to the thumb if there is room.
void FightingUI::updateAssistSkillButtonPos()
{
	using enum EventType::Value;
	const auto isVisible = [&](int event) { return button(event).node->visible(); };
	Vec2 position = mAssistSkillNodePos;
	if(!isVisible(eAtkSkill4)) {
		const bool isNearestPlaceTaken = isVisible(eAtkSkill1) || isVisible(eDropWeapon);
		position = button(isNearestPlaceTaken ? eAtkSkill4 : eAtkSkill1).node->position();
	}
	button(eAssistSpecialSkill).node->setPosition(position);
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
	blockWithTag(ENEMY_BLOCK).setVisible(false);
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
	if(const auto currentBanner = banner.lock())
		currentBanner->setY(2 * BANNER_Y); // makes room for the progress bar
}

void FightingUI::updateGamepad(const std::set<std::string> &pressed)
{
	mJoystick->updateGamepadState(pressed);
	const std::set<std::string> none;
	for(auto &[event, button] : buttons) {
		const bool isForTouchOnly = event == EventType::eDropWeapon || event == EventType::eAssistSpecialSkill;
		button->updateGamepadState(isForTouchOnly ? none : pressed);
	}

	const auto oldPressed = std::exchange(mLastGamepadState, pressed);
	const auto isReleased = [&](const char *key) { return oldPressed.contains(key) && !pressed.contains(key); };
	if(!hudsReceiveGamepadInput())
		return; // a dialog gets the input now; `pressed` is empty even if the player still holds a key
	if(isReleased("buttonStart") && visible() && node("menuAutoBattle").visible())
		toggleAutoBattle();
	if(isReleased("buttonBack") && node("btnExit").visible())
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
	case EventType::eSacredWeaponUpdate:
		return updateButton(button(event.value), hero()->getSkillInfoFromSlot(event.value));
	case EventType::eMainRoleAIStatus: return showAutofightMark(false);
	case EventType::eAssistSpecialSkillUpdate: return updateAssistSkillButton();
	default:;
	}
}

void FightingUI::onFighterHit(const BattleEvent &event)
{
	const Obj &target = *event.obj;
	if(target.getType() == ObjType::eMainRole) {
		mHitsShow->inc_beHit();
		return updateMainRoleInfo(ANIMATED);
	}
	if(const auto *role = dynamic_cast<const Role *>(&target)) {
		if(event.attacker && the<Game>().getSceneType() == SceneType::stCampWar)
			enemies.onRoleHit(*role);
		return;
	}
	if(target.getType() != ObjType::eMonster)
		return;

	const Obj *attacker = event.attacker;
	const bool isHitOfHero = attacker && (attacker->getType() == ObjType::eMainRole ||
										  attacker->side.ownerType == ObjType::eMainRole); // such as a bullet
	if(isHitOfHero)
		mHitsShow->inc();
	enemies.onMonsterLifeChanged(target, event.attacker != nullptr);
	if(target.attr.hp <= 0 && mCurrentMonInstIDBuff == target.getInstID())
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

	const ObjId enemyId = enemies.shownEnemyId();
	Obj *enemy = the<Scene>().findObj(enemyId);
	const bool areBuffsShown = mCurrentMonInstIDBuff == enemyId;
	if(!enemy) {
		if(enemyId && areBuffsShown)
			hideEnemyStatus(); // the enemy left the scene alive, as sleds do
		return;
	}
	if(areBuffsShown && !enemy->buffs.isDisplayOutdated)
		return;
	enemy->buffs.isDisplayOutdated = false;
	mCurrentMonInstIDBuff = enemyId;
	enemyBuffs.showBuffsOf(*enemy);
}

void FightingUI::onHeroBodyChanged(bool changesPortrait)
{
	updateMainRoleInfo(!ANIMATED);
	button(EventType::eAttack).reportHeldInputAgain();
	if(!changesPortrait)
		return;

	updateMainRoleHeadImg();
	hero()->updateButtons();
	for(int slot = EventType::eAtkSkill1; slot <= EventType::eAtkSkill5; slot++) {
		const auto feedback = EventType::Value(EventType::eAtkFeedbackBase + slot);
		const double secondsLeft = hero()->coolDownLeft(slot);
		mJoystick->post({.type = feedback, .value = 0}); // ends the cooldown of the previous body
		mJoystick->post({.type = feedback, .value = secondsLeft});
	}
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

	const bool turnsOn = !role->brain->isActive();
	if(turnsOn) {
		role->brain->start();
	} else {
		role->brain->stop();
		role->interruptAndStand();
	}
	showAutofightMark(turnsOn);
}

void FightingUI::onExitTapped()
{
	const bool isAskedByFeature = the<SceneFeatures>().getCurrentFeature().askWhetherToLeave();
	if(isAskedByFeature)
		return;
	const auto leave = [] { the<BattleCourse>().returnToTown(); };
	leaveQuestion =
		showAlert(AlertOKCancel{.content = text("dungeon.exit_confirm"), .inFights = true, .okCallback = leave});
}

// Also closes the question whether to leave: a player who confirmed it after the victory would get no rewards.
void FightingUI::setDisableButtons(bool on)
{
	mDisableAutoButton = on;
	const auto question = leaveQuestion.lock();
	if(on && question && question->isOnStage())
		hideAlert(question);
}
