#pragma once
#include "features/skill/SlotSkill.h"
#include "scene/actors/Monster.h"

class Gauge;
class Sprite;
struct SkillMoveLevelRow;

// A general who fights on the player's side: his own, a summoned one, or one that a map places. He goes for whom the
// hero has hit last. A trap has neither life nor legs, and is gone when it has struck.
class AssistNPC : public Monster {
public:
	static std::shared_ptr<AssistNPC> create(int monId); // null for an id without a row
	explicit AssistNPC(const MonsterRow &row);

	void setDuration(double seconds); // then he goes, as does who came for a time before him
	bool checkDuration() const { return !mIsEndOfDuration || !mAssistEndTime; } // whether he may still follow the hero

	// The skill that the player fires from a button, or he himself when he may.
	void setSpecialSkillInfo(int id, int level, int slot = 0); // 0 for none
	const std::optional<SlotSkill> &getSpecialSkillInfo() const { return mSpecialSkillInfo; }
	void specialSkillBtnEventHandler(double pressedAt) { mSpecialSkillInput = pressedAt; } // 0: it is let go
	bool specialSkillAI = false;
	void applySpecialSkillCD(double seconds);
	double specialSkillCDLeft() const; // seconds
	double specialSkillCD() const; // the whole of it; 0 without such a skill
	std::function<void(double seconds)> onSpecialSkillCD; // the button shows it

	void setCareerIcon(const std::string &frame); // left of his name
	void setName(const std::string &to, std::optional<Rgb> color = {}) override;
	void setInfoNodeVisible(bool on) { mInfoNode->setVisible(on); }

	void checkAndFindTarget() override;
	const SkillMoveLevelRow *specialMove() const override;
	void launchedSpecialMove() override;
	void step(double dt) override;
	void death() override;
	void removeSelf() override;

protected:
	void launched() override;
	void hitEnemy() override;
	void did(const Act &act) override;

private:
	void takeSide();
	const SkillMoveLevelRow *firstMove() const;
	void endOfDuration();
	void showSecondsLeft();
	void placeIcon();

	const bool mIsTrap;
	bool struck = false; // somebody, with this move
	double mAssistEndTime = 0, mSpecialSkillCDEndTime = 0, mSpecialSkillInput = 0; // on the game clock
	bool mIsEndOfDuration = false;
	int mLastSecond = 0;
	std::optional<SlotSkill> mSpecialSkillInfo;
	std::shared_ptr<Node> mInfoNode, mNodeDuration;
	Gauge *mHpBar = nullptr;
	Sprite *mCareerIcon = nullptr;
};
