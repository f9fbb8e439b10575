#pragma once
#include "config/Table.h"

// A value of a skill effect: a number, or a list such as "120,40" whose items count from 1.
struct SkillValue {
	double number = 0; // the first item of a list
	std::vector<std::string> list;

	double at(size_t place, double otherwise = 0) const;
	std::string text() const; // the number, or the first item as it is written
};

// The letters that tell which targets an effect can reach (SkillTargetFilterType).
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
	double time = 0; // seconds from the start of the move until the effect first acts
	int repeatTimes = 0; // number of repetitions
	double interval = 0; // seconds between the repetitions
	int actType = 0; // SkillEffectType
	SkillValue actValue1, actValue2;
	// Relative to the user, if the user faces right.
	double rangeLeft = 0, rangeTop = 0, rangeRight = 0, rangeBottom = 0;
	TargetFilters targetFilters;
	int order = 0;
};

struct SkillMoveLevelRow {
	int id = 0, moveId = 0, level = 0;
	int animationId = 0; // number N of the animation "hitN"
	double time = 0; // speed of the animation; 0 means normal speed
	double oaTime = 0; // seconds without attacks after the move, unless another move follows
	double omTime = 0; // the same for walking
	double prepareTime = 0; // seconds after which hits no longer interrupt the move
	double givenOCTime = 0; // seconds that the target flinches; below 0 for not at all
	bool moveLaunch = false; // the player can steer the hero during the move
	int consumeMP = 0;
	int skill_id = 0, skill_lv = 0; // id and level of the skill that the move belongs to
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
	int career = 0; // 0 for all careers and for monsters
	bool oneKeyLaunch = false; // each move starts the next one automatically
	int AIPrio = 0; // 0: never chosen by an AI
	int refloatLimit = 0; // how often the skill may throw up the same floating target again; 0 for no limit
	std::map<int, SkillLevelRow> levels;
	std::map<int, const SkillMoveRow *> moves; // by step
};

// Changes an attribute for `duration` seconds, by `attrValue` plus `attrRate` percent of a reference attribute.
struct SkillBuffRow {
	int id = 0;
	std::string desc;
	std::string buffTargetStr, buffTargetAttrStr; // whose attribute changes, "t" targets or "s" user; which one
	std::string buffRefStr, buffRefAttrStr; // the reference attribute, in the same way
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

	// The skill, level and step that a move level belongs to. Unknown values are 0.
	struct Place {
		int skillId = 0, level = 0, step = 0;
	};
	Place skillMoveLevelInfoToIdLevelIndex(const SkillMoveLevelRow *row) const;
	Place moveLevelIdToSkillId(int id) const { return skillMoveLevelInfoToIdLevelIndex(getSkillMoveLevelById(id)); }

	int getNormalAttackId(int career) const; // returns `career` itself if it has none
	int getSkillRefloatLimit(int skillId) const;
	const SkillBuffRow *getSkillBuff(int id) const { return findRow(m_skillBuff, id); }

	// The effects of a move level, sorted by `order`. They are read when first needed, since there are thousands and a
	// run needs only few.
	const std::vector<SkillEffectRow> &getEffects(const SkillMoveLevelRow &moveLevel);

private:
	void loadLevels();
	void loadMoves();
	void loadEffectStubs();

	std::map<int, SkillMoveRow> m_allMoves;
	std::map<int, SkillMoveLevelRow> m_allMovesLevel;
	std::map<int, int> m_skillInit; // normal attack by career
	std::map<int, SkillBuffRow> m_skillBuff;

	ConfParser m_skillEffectIniData;
	std::map<int, std::vector<std::string>> unread; // sections of the effects that are still to be read, by move level
	std::map<int, std::vector<SkillEffectRow>> effects;
};
