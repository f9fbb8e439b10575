#pragma once
#include "config/Table.h"

// A value of a skill effect: a number, or a list such as "120,40".
struct SkillValue {
	double number = 0; // the first item of a list
	std::vector<std::string> list;

	double at(size_t position, double defaultValue = 0) const; // positions count from 1
	std::string text() const; // the number, or the first item as the file contains it
};

// A set of letters that tells which targets an effect can reach (SkillTargetFilterType).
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
	double time = 0; // seconds from the start of the move to the first time the effect acts
	int repeatTimes = 0; // how often the effect acts again
	double interval = 0; // seconds between the repetitions
	int actType = 0; // a SkillEffectType
	SkillValue actValue1, actValue2;
	// Area of the effect relative to the attacker, who faces right.
	double rangeLeft = 0, rangeTop = 0, rangeRight = 0, rangeBottom = 0;
	TargetFilters targetFilters;
	int order = 0;
};

struct SkillMoveLevelRow {
	int id = 0, moveId = 0, level = 0;
	int animationId = 0; // number N of the animation "hitN"
	double time = 0; // speed of the animation; 0 means normal speed
	// Seconds after the move in which the fighter can't attack, unless the next move of the skill follows.
	double oaTime = 0;
	double omTime = 0; // the same as oaTime, but for walking
	double prepareTime = 0; // seconds after which the move can't be interrupted by hits any more
	double givenOCTime = 0; // seconds that a target flinches after a hit; below 0 if it doesn't flinch
	bool moveLaunch = false; // the player can steer the hero during the move
	int consumeMP = 0;
	int skill_id = 0, skill_lv = 0; // the skill to which the move belongs, and its level
};

struct SkillMoveRow {
	int id = 0, skillId = 0, step = 0;
	std::string name;
	std::map<int, const SkillMoveLevelRow *> levels;
};

struct SkillLevelRow {
	int skillId = 0, level = 0;
	// `learnEnergy` is paid in experience for skills (RewardType eExperience).
	int learnLevel = 0, learnCoin = 0, learnEnergy = 0;
	double cd = 0;
	std::string desc;
};

struct SkillRow {
	int id = 0;
	std::string name, desc;
	int icon = 0;
	int career = 0; // 0 for all careers and monsters
	bool oneKeyLaunch = false; // each move of the skill starts the next one automatically
	int AIPrio = 0; // priority for fighters controlled by the AI; 0 if they never use the skill
	// How often the skill can throw the same target up again while it is in the air; 0 for no limit.
	int refloatLimit = 0;
	std::map<int, SkillLevelRow> levels;
	std::map<int, const SkillMoveRow *> moves; // by step
};

// Changes an attribute for `duration` seconds: adds `attrValue`, and `attrRate` percent of a reference attribute.
struct SkillBuffRow {
	int id = 0;
	std::string desc;
	// The fighter whose attribute changes ("t" for the targets, "s" for the skill's user), and the attribute's name.
	std::string buffTargetStr, buffTargetAttrStr;
	std::string buffRefStr, buffRefAttrStr; // the reference attribute, described in the same way
	double attrRate = 0, attrValue = 0, duration = 0;
	int affectType = 0; // 0: the whole change at once, 1: spread over the duration
	int effectResId = 0;
	std::string icon;
};

class SkillCfg : public Table<SkillRow> {
public:
	SkillCfg();
	~SkillCfg() override;

	void load() override;
	void loadLazyData() override;

	const SkillLevelRow *getSkillLevel(int skillId, int level) const;
	int getMaxSkillLevel(int skillId) const;
	const SkillMoveLevelRow *getSkillMoveLevel(int skillId, int level, int step) const;
	const SkillMoveLevelRow *getSkillMoveLevelById(int id) const { return findRow(m_allMovesLevel, id); }
	const SkillMoveRow *getMove(int id) const { return findRow(m_allMoves, id); }

	// The skill, level and step to which a move level belongs. Unknown values are 0.
	struct Place {
		int skillId = 0, level = 0, step = 0;
	};
	Place skillMoveLevelInfoToIdLevelIndex(const SkillMoveLevelRow *row) const;
	Place moveLevelIdToSkillId(int id) const { return skillMoveLevelInfoToIdLevelIndex(getSkillMoveLevelById(id)); }

	int getNormalAttackId(int career) const; // returns the career's own number if it has no normal attack
	int getSkillRefloatLimit(int skillId) const;
	const SkillBuffRow *getSkillBuff(int id) const { return findRow(m_skillBuff, id); }

	// The effects of a move level, sorted by `order`. They are only read when needed: there are thousands, and a battle
	// uses few of them.
	const std::vector<SkillEffectRow> &getEffects(const SkillMoveLevelRow &moveLevel);

private:
	void loadLevels();
	void loadMoves();
	void indexEffectSections();

	std::map<int, SkillMoveRow> m_allMoves;
	std::map<int, SkillMoveLevelRow> m_allMovesLevel;
	std::map<int, int> m_skillInit; // normal attack by career
	std::map<int, SkillBuffRow> m_skillBuff;

	ConfParser m_skillEffectIniData;
	// Names of the sections with effects that aren't read yet, by move level.
	std::map<int, std::vector<std::string>> unreadEffectSections;
	std::map<int, std::vector<SkillEffectRow>> effects;
};
