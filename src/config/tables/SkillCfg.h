#pragma once
#include "config/Table.h"

// A value of a skill effect: a number, or a list such as "120,40" whose items count from 1.
struct SkillValue {
	double number = 0; // the first item of a list
	std::vector<std::string> list;

	double at(size_t place, double otherwise = 0) const;
	std::string text() const; // the number, or the first item as it is written
};

// The letters that say whom an effect may reach (SkillTargetFilterType).
class TargetFilters {
public:
	bool has(char letter) const { return letters >> (letter - 'A') & 1; }
	void add(char letter) { letters |= 1u << (letter - 'A'); }
	bool operator==(const TargetFilters &) const = default;

private:
	unsigned letters = 0;
};

struct SkillEffectRow {
	std::string id;
	int moveLevelId = 0;
	double time = 0; // seconds from the start of the move to the first firing
	int repeatTimes = 0; // further firings
	double interval = 0; // between them
	int actType = 0; // SkillEffectType
	SkillValue actValue1, actValue2;
	double rangeLeft = 0, rangeTop = 0, rangeRight = 0, rangeBottom = 0; // relative to the user, who faces right
	TargetFilters targetFilters;
	int order = 0;
};

struct SkillMoveLevelRow {
	int id = 0, moveId = 0, level = 0;
	int animationId = 0; // played as "hit" and this number
	double time = 0; // speed of the animation, 0 for 1
	double oaTime = 0; // seconds without attacks when nothing follows the move
	double omTime = 0; // and without walking
	double prepareTime = 0; // from then on hits no longer break the move
	double givenOCTime = 0; // seconds that a target flinches; below 0 it does not
	bool moveLaunch = false; // the user can be steered meanwhile
	int consumeMP = 0;
	int skill_id = 0, skill_lv = 0; // of the skill to which the move belongs
};

struct SkillMoveRow {
	int id = 0, skillId = 0, step = 0;
	std::string name;
	std::map<int, const SkillMoveLevelRow *> levels;
};

struct SkillLevelRow {
	int skillId = 0, level = 0;
	int learnLevel = 0, learnCoin = 0, learnEnergy = 0; // learnEnergy is paid in RewardType eExperience
	double cd = 0;
	std::string desc;
};

struct SkillRow {
	int id = 0;
	std::string name, desc;
	int icon = 0;
	int career = 0; // 0 for all and for monsters
	bool oneKeyLaunch = false; // each move starts the next by itself
	int AIPrio = 0; // 0: never chosen by an AI
	int refloatLimit = 0; // how often it may throw up the same floating target again; 0 without limit
	std::map<int, SkillLevelRow> levels;
	std::map<int, const SkillMoveRow *> moves; // by step
};

// The change is attrValue and attrRate percent of the reference attribute, for `duration` seconds.
struct SkillBuffRow {
	int id = 0;
	std::string desc;
	std::string buffTargetStr, buffTargetAttrStr; // "t" the targets or "s" the user, and which attribute changes
	std::string buffRefStr, buffRefAttrStr; // whose attribute it depends on
	double attrRate = 0, attrValue = 0, duration = 0;
	int affectType = 0; // 0 at once, 1 spread over the duration
	int effectResId = 0;
	std::string icon;
};

class SkillCfg : public Table<SkillRow> {
public:
	SkillCfg();
	~SkillCfg() override;

	void load() override;
	void loadRest() override;

	const SkillLevelRow *getSkillLevel(int skillId, int level) const;
	int getMaxSkillLevel(int skillId) const;
	const SkillMoveLevelRow *getSkillMoveLevel(int skillId, int level, int step) const;
	const SkillMoveLevelRow *getSkillMoveLevelById(int id) const { return findRow(m_allMovesLevel, id); }
	const SkillMoveRow *getMove(int id) const { return findRow(m_allMoves, id); }

	// Where a move level belongs; 0 for what is missing.
	struct Place {
		int skillId = 0, level = 0, step = 0;
	};
	Place skillMoveLevelInfoToIdLevelIndex(const SkillMoveLevelRow *row) const;
	Place moveLevelIdToSkillId(int id) const { return skillMoveLevelInfoToIdLevelIndex(getSkillMoveLevelById(id)); }

	int getNormalAttackId(int career) const; // the career itself when it has none
	int getSkillRefloatLimit(int skillId) const;
	const SkillBuffRow *getSkillBuff(int id) const { return findRow(m_skillBuff, id); }

	// A move level's effects by their order. There are thousands and a run needs few, so they are read when asked for.
	const std::vector<SkillEffectRow> &getEffects(const SkillMoveLevelRow &moveLevel);

private:
	void loadLevels();
	void loadMoves();
	void loadEffectStubs();

	std::map<int, SkillMoveRow> m_allMoves;
	std::map<int, SkillMoveLevelRow> m_allMovesLevel;
	std::map<int, int> m_skillInit; // career to normal attack
	std::map<int, SkillBuffRow> m_skillBuff;

	ConfParser m_skillEffectIniData;
	std::map<int, std::vector<std::string>> unread; // the effects' sections by move level
	std::map<int, std::vector<SkillEffectRow>> effects;
};
