#pragma once
#include "features/skill/SlotSkill.h"
#include "hud/BuffIcons.h"
#include "hud/CDButton.h"
#include "hud/EnemyBars.h"
#include "hud/Hud.h"
#include "hud/ScenePanels.h"
#include "ui/widgets/CountDown.h"

class Alert;
class Gauge;
class HPBarMove;
class HitsShow;
class PassCondition;

// The HUD of a battle: the hero's status, the joystick and the battle buttons.
class FightingUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::fighting;
	FightingUI();

	Joystick *getJoystick() override { return mJoystick; }
	void battleEventListener(const BattleEvent &event) override;
	void updateView(double dt) override;
	void updateGamepad(const std::set<std::string> &pressed) override;
	void setInLoopMap(bool on) override;
	void setDisableButtons(bool on) override;
	void onHeroBodyChanged(bool changesPortrait) override;

	static void setAutofightMarkVisible(bool on); // for the current HUD, if there is one
	void setAttackBtnsVisible(bool on); // all battle buttons
	void setSkillBtnsVisible(bool on); // only slots 1 to 4
	// Hides the battle buttons while a quick-time event shows other buttons in their place.
	void setQuickTimeEventRunning(bool on);
	void hideRightTop(); // hides the enemies' bars
	// Shows a countdown with a caption at the top of the screen: 距开战 02:45. It is hidden if `seconds` is 0.
	void startCountDown(const std::string &caption, double seconds);
	void stopCountDown(); // stops and shows 00:00
	void updateSkillButtons();
	HitsShow &getHitsShow() const { return *mHitsShow; }
	void updateAssistSkillButton();

private:
	void createHeroStatus();
	void showHeroLevel();
	void createButtons();
	void createWeaponDisplay();
	void markLimitedSkills();
	void check_and_show_pass_barrier_condition();
	void showBanner(const std::string &message);
	void showAutofightMark(bool on);
	AttackButton &button(int inputEvent) const { return *buttons.at(inputEvent); }
	void updateButton(AttackButton &button, const std::optional<SlotSkill> &skill);
	void changeWeapon(int uses, int attackSkillId); // the skill is 0 if only the number of uses has changed
	void updateAssistSkillButtonPos();
	void updateMainRoleInfo(bool animated);
	void updateHeroForce();
	void onFighterHit(const BattleEvent &event);
	void hideEnemyStatus();
	void toggleAutoBattle();
	void onExitTapped();

	ScenePanels panels;
	BuffIcons heroBuffs, enemyBuffs;
	EnemyBars enemies;
	CountDown clock;
	ObjId mCurrentMonInstIDBuff; // the enemy whose buffs are shown beside its life bar
	HitsShow *mHitsShow = nullptr;
	Subscription rescueEvents, disconnectEvents, attributeEvents, sceneEvents;
	std::shared_ptr<PassCondition> condition; // null when the barrier has none
	std::weak_ptr<Node> banner;
	Joystick *mJoystick = nullptr;
	std::map<int, std::unique_ptr<AttackButton>> buttons; // by the event that the button reports
	Vec2 mAssistSkillNodePos;
	Label *mTtfChangeWeaponDurability = nullptr;
	Sprite *mSprChangeWeapon = nullptr;
	HPBarMove *mRoleHpProgress = nullptr;
	Gauge *mRoleForceProgress = nullptr;
	std::weak_ptr<Alert> leaveQuestion;
	bool mDisableAutoButton = false;
	bool attackBtnsOn = true, attackBtnsReplaced = false;
	bool showsLoopProgress = false; // true on a looping map of finite length
	std::set<std::string> mLastGamepadState;
};
