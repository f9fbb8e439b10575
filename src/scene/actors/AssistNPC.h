#pragma once
#include "features/skill/SlotSkill.h"
#include "scene/actors/Monster.h"

class Gauge;
class Sprite;
struct SkillMoveLevelRow;

// A general who fights on the player's side: the player's own, a summoned one, or one placed by the map. He attacks the
// enemy that the hero has hit last. Traps belong to this class, too: a trap has no life, can't walk, and disappears
// after its first hit.
class AssistNPC : public Monster {
public:
	static std::shared_ptr<AssistNPC> create(int monId); // null if the monster table lacks this id
	explicit AssistNPC(const MonsterRow &row);

	// Makes this general leave after the given time. Other generals with a time limit leave the scene at once.
	void setDuration(double seconds);
	// Whether the general may still follow the hero: false when his time is over.
	bool checkDuration() const { return !mIsEndOfDuration || !hasTimeLimit(); }

	// The special skill, which the player starts with a button, or the AI by itself if `specialSkillAI` is set.
	void setSpecialSkillInfo(int id, int level, int slot = 0); // `id` 0 for none; `slot` is only passed on to the HUD
	const std::optional<SlotSkill> &getSpecialSkillInfo() const { return mSpecialSkillInfo; }
	void specialSkillBtnEventHandler(double pressedAt) { mSpecialSkillInput = pressedAt; } // 0: the button was released
	bool specialSkillAI = false;
	void applySpecialSkillCD(double seconds);
	double specialSkillCDLeft() const; // seconds
	double specialSkillCD() const; // the full cooldown; 0 without a special skill
	std::function<void(double seconds)> onSpecialSkillCD; // called when the cooldown begins, to show it on the button

	void setCareerIcon(const std::string &frame); // shows the icon left of the general's name
	void setName(const std::string &to, std::optional<Rgb> color = {}) override;
	void setInfoNodeVisible(bool on) { mInfoNode->setVisible(on); }

	void checkAndFindTarget() override;
	const SkillMoveLevelRow *getSpecialMove() const override;
	void onSpecialMoveLaunched() override;
	void step(double dt) override;
	void death() override;
	void removeSelf() override;

protected:
	void onSkillMoveLaunched() override;
	void hitEnemy() override;
	void onActCompleted(const Act &act) override;

private:
	bool hasTimeLimit() const { return mAssistEndTime > 0; }
	void copyCallerEnemyType();
	const SkillMoveLevelRow *getFirstMoveOfSpecialSkill() const;
	void endOfDuration();
	void showSecondsUntilLeaving();
	void placeCareerIcon();

	const bool mIsTrap;
	bool hasHitSomebody = false; // the current move has hit somebody
	// Times on the game clock, 0 for none
	double mAssistEndTime = 0, mSpecialSkillCDEndTime = 0, mSpecialSkillInput = 0;
	bool mIsEndOfDuration = false;
	int mLastSecond = 0;
	std::optional<SlotSkill> mSpecialSkillInfo;
	std::shared_ptr<Node> mInfoNode, mNodeDuration;
	Gauge *mHpBar = nullptr;
	Sprite *mCareerIcon = nullptr;
};
