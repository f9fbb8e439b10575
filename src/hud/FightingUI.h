#pragma once
#include "hud/BarrierCondition.h"
#include "hud/BattleButtons.h"
#include "hud/EnemyBars.h"
#include "hud/HeroStatus.h"
#include "hud/Hud.h"
#include "hud/ScenePanels.h"
#include "ui/widgets/CountDown.h"

class Alert;
class HitsShow;

// The HUD of a battle: both fighters' status, the joystick and the battle buttons.
class FightingUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::fighting;
	FightingUI();

	Joystick *getJoystick() override { return &joystick; }
	void battleEventListener(const BattleEvent &event) override;
	void updateView(double dt) override;
	void updateGamepad(const std::set<std::string> &pressed) override;
	void setInLoopMap(bool on) override;
	void setDisableButtons(bool on) override;
	void onHeroBodyChanged(bool changesPortrait) override;

	// For the buttons, see BattleButtons.
	void setAttackBtnsVisible(bool on) { buttons.setAttackBtnsVisible(on); }
	void setSkillBtnsVisible(bool on) { buttons.setSkillBtnsVisible(on); }
	void setQuickTimeEventRunning(bool on) { buttons.setQuickTimeEventRunning(on); }
	void updateSkillButtons() { buttons.updateSkillButtons(); }

	// For the current HUD, if there is one. Code that switches automatic fighting on or off has to call this, too: the
	// mark doesn't follow the hero's AI, since that also pauses during stories and between rounds.
	static void setAutofightMarkVisible(bool on);
	void hideRightTop(); // hides the enemies' bars
	// Shows a countdown with a caption at the top of the screen: 距开战 02:45. It is hidden if `seconds` is 0.
	void startCountDown(const std::string &caption, double seconds);
	void stopCountDown(); // stops and shows 00:00
	// The combo counter. It also counts the hits and seconds in the current area; DungeonController reads and resets
	// them when the area is cleared.
	HitsShow &getHitsShow() const { return hits; }

protected:
	void onRemoved() override;

private:
	void onFighterHit(const BattleEvent &event);
	void showAutofightMark(bool on);
	void toggleAutoBattle();
	void onExitTapped();
	void closeLeaveQuestion();

	Joystick &joystick;
	HitsShow &hits;
	ScenePanels panels;
	HeroStatus heroStatus;
	EnemyBars enemies;
	BattleButtons buttons;
	BarrierCondition barrierCondition;
	CountDown clock;

	std::weak_ptr<Alert> leaveQuestion;
	bool mDisableAutoButton = false; // the button for auto battle does nothing
	std::set<std::string> mLastGamepadState;
	Subscription disconnectEvents, attributeEvents, sceneEvents;
};
