#include "hud/BattleButtons.h"
#include "battle/show/SceneEffect.h"
#include "core/Log.h"
#include "features/skill/SkillController.h"
#include "hud/Hud.h"
#include "scene/Game.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "ui/Portraits.h"

namespace {
constexpr int BUTTON_BLOCK = 4000, FIRST_BUTTON = 1000; // tags in the layout

constexpr EventType::Value SKILL_SLOTS[] = {EventType::eAtkSkill1, EventType::eAtkSkill2, EventType::eAtkSkill3,
											EventType::eAtkSkill4, EventType::eAtkSkill5};

// The skill in this slot of the current hero. Empty if there is none.
std::optional<SlotSkill> getHeroSkill(int slot)
{
	const MainRole *hero = the<Game>().getMainRole(); // null between two scenes
	return hero ? hero->getSkillInfoFromSlot(slot) : std::nullopt;
}

// The special skill of the hero's first general with such a skill. Empty if there is none.
std::optional<SlotSkill> getGeneralSkill()
{
	const MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return {};
	for(auto &follower : hero->followers->getFollowers()) {
		const auto *general = dynamic_cast<const AssistNPC *>(follower.get());
		if(general && general->getSpecialSkillInfo())
			return general->getSpecialSkillInfo();
	}
	return {};
}

void setIcon(AttackButton &button, int skillId)
{
	const FramePtr icon = getSkillIconSF(skillId);
	if(icon)
		return button.setCustomSprite(icon);
	button.restoreDefaultIcon();
	ccwarn("no icon spr found for skill:%s", skillId ? std::to_string(skillId) : "nil");
}

// Hides the button if there is no skill.
void showSkill(AttackButton &button, const std::optional<SlotSkill> &skill)
{
	button.node->setVisible(skill.has_value());
	if(skill)
		setIcon(button, skill->id);
}
}

BattleButtons::BattleButtons(Hud &hud, JsEventIntf &joystick)
	: block(hud.blockWithTag(BUTTON_BLOCK)), joystick(joystick)
{
	using enum EventType::Value;
	buttons[eDropWeapon] = std::make_unique<AttackButton>(block.requireChild(FIRST_BUTTON), joystick, eDropWeapon);
	buttons[eAttack] = std::make_unique<AttackButton>(block.requireChild(FIRST_BUTTON + eAttack), joystick, eAttack);
	for(auto event : {eAtkSkill1, eAtkSkill2, eAtkSkill3, eAtkSkill4, eAtkSkill5, eAssistSpecialSkill})
		buttons[event] = std::make_unique<CDButton>(block.requireChild(FIRST_BUTTON + event), joystick, event);
	usualAssistPosition = button(eAssistSpecialSkill).node->position();
	setIcon(button(eDropWeapon), SpecialButtonId::eDropWeapon);

	createWeaponDisplay(hud.node("nodeButtonCenter"));
	showHeldWeapon();
	addGlowToSacredWeapon();
	updateAssistSkillButton();
}

// ---------------------------------------------------------------- the weapon that the hero has picked up

// Creates the weapon's picture, and beside it the number of its uses.
void BattleButtons::createWeaponDisplay(Node &place)
{
	constexpr float USES_X = 22;
	constexpr TextStyle USES_STYLE{.size = 16, .outline = 2};
	weaponPicture = &place.addNew<Sprite>();
	weaponUses = &place.addNew<Label>("", USES_STYLE);
	weaponUses->setAnchor({0, 0.5f});
	weaponUses->setX(USES_X);
}

// For a new HUD. The hero may have picked up a weapon in the previous map.
void BattleButtons::showHeldWeapon()
{
	const MainRole *hero = the<Game>().getMainRole();
	HeldWeapon weapon;
	if(hero && !hero->isBodyChanged())
		weapon = the<SkillController>().query_change_weapon(hero->getInstID());

	const bool isHeld = weapon.durability > 0;
	showWeapon(isHeld, hero ? hero->getNormalAttackId() : 0);
	if(isHeld)
		showWeaponUses(weapon.durability);
}

void BattleButtons::changeWeapon(int uses, int attackSkillId)
{
	const bool isHeld = uses > 0;
	const bool isOtherWeapon = attackSkillId != 0;
	if(isOtherWeapon)
		showWeapon(isHeld, attackSkillId);
	if(isHeld)
		showWeaponUses(uses);
}

void BattleButtons::showWeaponUses(int uses)
{
	weaponUses->setText("x " + std::to_string(uses));
}

void BattleButtons::showWeapon(bool isHeld, int attackSkillId)
{
	constexpr bool SMALL_ICON = true;
	updateSkillButtons(); // a weapon replaces the hero's skills
	setIcon(button(EventType::eAttack), attackSkillId);

	button(EventType::eDropWeapon).node->setVisible(isHeld);
	weaponUses->setVisible(isHeld);
	weaponPicture->setVisible(isHeld);
	if(isHeld)
		weaponPicture->setFrame(getSkillIconSF(attackSkillId, SMALL_ICON));
	updateAssistSkillButtonPos();
}

// ---------------------------------------------------------------- skills

void BattleButtons::updateSkillButtons()
{
	for(int slot : SKILL_SLOTS)
		updateSkillButton(slot);
}

void BattleButtons::updateSkillButton(int slot)
{
	showSkill(button(slot), getHeroSkill(slot));
}

// The button for sacred weapons glows, because each of them can only be used once.
void BattleButtons::addGlowToSacredWeapon()
{
	constexpr int GLOW_EFFECT = 123;
	constexpr double GLOW_DEPTH = 0.5;
	const auto skill = getHeroSkill(EventTypeSacredWeapon);
	const bool isSacredWeapon = skill && skill->num; // the body of a monster has another skill in this slot
	if(!isSacredWeapon)
		return;
	const auto glow = SceneEffect::create(GLOW_EFFECT, {.removes = false});
	button(EventTypeSacredWeapon).node->add(glow, GLOW_DEPTH, CDButton::READY_GLOW);
}

void BattleButtons::updateAssistSkillButton()
{
	showSkill(button(EventType::eAssistSpecialSkill), getGeneralSkill());
	updateAssistSkillButtonPos();
}

// Moves the button closer to the thumb if there is room.
void BattleButtons::updateAssistSkillButtonPos()
{
	using enum EventType::Value;
	const auto isVisible = [this](int event) { return button(event).node->visible(); };
	Vec2 position = usualAssistPosition;
	if(!isVisible(eAtkSkill4)) {
		const bool isNearestPlaceTaken = isVisible(eAtkSkill1) || isVisible(eDropWeapon);
		position = button(isNearestPlaceTaken ? eAtkSkill4 : eAtkSkill1).node->position();
	}
	button(eAssistSpecialSkill).node->setPosition(position);
}

// The hero's new body has cooldowns of its own.
void BattleButtons::showCooldownsOf(const MainRole &hero)
{
	for(int slot : SKILL_SLOTS) {
		const auto feedback = EventType::Value(EventType::eAtkFeedbackBase + slot);
		joystick.post({.type = feedback, .value = 0}); // ends the cooldown of the previous body
		joystick.post({.type = feedback, .value = hero.coolDownLeft(slot)});
	}
}

// ---------------------------------------------------------------- visibility and input

void BattleButtons::setAttackBtnsVisible(bool on)
{
	isSwitchedOn = on;
	updateVisibility();
}

void BattleButtons::setQuickTimeEventRunning(bool on)
{
	isQuickTimeEventRunning = on;
	updateVisibility();
}

void BattleButtons::updateVisibility()
{
	block.setVisible(isSwitchedOn && !isQuickTimeEventRunning);
}

void BattleButtons::setSkillBtnsVisible(bool on)
{
	for(int slot : SKILL_SLOTS)
		if(slot != EventTypeSacredWeapon)
			button(slot).node->setVisible(on);
}

void BattleButtons::updateGamepadState(const std::set<std::string> &pressed)
{
	const std::set<std::string> none;
	for(auto &[event, button] : buttons) {
		const bool isForTouchOnly = event == EventType::eDropWeapon || event == EventType::eAssistSpecialSkill;
		button->updateGamepadState(isForTouchOnly ? none : pressed);
	}
}

void BattleButtons::reportHeldAttackAgain()
{
	button(EventType::eAttack).reportHeldInputAgain();
}
