#pragma once
#include "features/skill/SlotSkill.h"
#include "hud/CDButton.h"
#include <map>

class Hud;
class MainRole;

// The buttons of a battle: attack, the hero's skills, dropping the weapon that the hero has picked up, and the special
// skill of the general who fights beside the hero.
class BattleButtons {
public:
	BattleButtons(Hud &hud, JsEventIntf &joystick); // the hero gets the input through the joystick

	void setAttackBtnsVisible(bool on); // all buttons
	void setSkillBtnsVisible(bool on); // only slots 1 to 4
	// Hides all buttons while a quick-time event shows other buttons in their place.
	void setQuickTimeEventRunning(bool on);

	void updateSkillButtons();
	void updateSkillButton(int slot);
	void updateAssistSkillButton();
	void changeWeapon(int uses, int attackSkillId); // the skill is 0 if only the number of uses has changed

	void updateGamepadState(const std::set<std::string> &pressed); // called each frame
	void reportHeldAttackAgain(); // for the hero's new body
	void showCooldownsOf(const MainRole &hero); // instead of those of the previous body

private:
	AttackButton &button(int inputEvent) const { return *buttons.at(inputEvent); }
	void createWeaponDisplay(Node &place);
	void showHeldWeapon();
	void showWeapon(bool isHeld, int attackSkillId);
	void showWeaponUses(int uses);
	void addGlowToSacredWeapon();
	void updateAssistSkillButtonPos();
	void updateVisibility();

	Node &block;
	JsEventIntf &joystick;
	std::map<int, std::unique_ptr<AttackButton>> buttons; // by the event that the button reports
	Vec2 usualAssistPosition;
	Sprite *weaponPicture = nullptr;
	Label *weaponUses = nullptr;
	bool isSwitchedOn = true, isQuickTimeEventRunning = false;
};
