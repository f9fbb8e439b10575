/*
 * Loads skills with their levels, moves, effects and buffs, and links them so that a skill leads
 * to its moves and a move to its levels. The links are pointers into m_allMoves and
 * m_allMovesLevel, so they hold only as long as those maps keep their rows. Effects take a second
 * path: loading only notes which sections belong to which move level, and getEffects parses them
 * on the first request and keeps the result. Rows that refer to an unknown parent are reported and
 * left unlinked.
 */
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include <algorithm>
#include <charconv>

namespace {
constexpr const char *EFFECTS_FILE = "ini/skillEffect.ini";

bool readNumber(const std::string &text, double &number)
{
	const char *end = text.data() + text.size();
	const auto result = std::from_chars(text.data(), end, number);
	// The whole text must be a number: "120" passes, but "120,40" stops at the comma and is left
	// to the list parser.
	return result.ec == std::errc() && result.ptr == end;
}

SkillValue readValue(const std::string &text, const std::string &id)
{
	SkillValue value;
	// Empty text gives 0. For a plain number the list stays empty, so at(1) returns its default
	// and callers must use `number`.
	if(text.empty() || readNumber(text, value.number))
		return value;
	value.list = parseWords(text);
	if(value.list.empty())
		ccerr("Invalid actValue %s for id %s", text, id);
	// Overwrites what readNumber may have left behind. "120,40" gives 120; a first item that isn't
	// a number gives 0.
	value.number = value.at(1);
	return value;
}

TargetFilters readFilters(const std::string &text)
{
	TargetFilters filters;
	// Other words are skipped. The range check also keeps the shift in TargetFilters::add between
	// 0 and 6.
	for(const std::string &word : parseWords(text))
		if(word.size() == 1 && word[0] >= 'A' && word[0] <= 'G')
			filters.add(word[0]);
	return filters;
}

struct SkillInitRow {
	int career = 0, normalSkill = 0;
};

// Just enough of an effect to assign its section to a move level, so that indexing needn't parse
// the other fields.
struct SkillEffectStub {
	int moveLevelId = 0;
};
}

double SkillValue::at(size_t position, double defaultValue) const
{
	// With the list "120,40", position 2 gives 40, while positions 0 and 3 give the default.
	if(position < 1 || position > list.size())
		return defaultValue;
	double item = 0;
	const bool isNumber = readNumber(list[position - 1], item);
	return isNumber ? item : defaultValue;
}

std::string SkillValue::text() const
{
	return list.empty() ? numberToText(number) : list[0];
}

template <class Fields> void fields(Fields &key, SkillRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("icon", row.icon);
	key("career", row.career);
	key("oneKeyLaunch", row.oneKeyLaunch);
	key("desc", row.desc);
	key("AIPrio", row.AIPrio);
	key("refloatLimit", row.refloatLimit);
}

template <class Fields> void fields(Fields &key, SkillLevelRow &row)
{
	key("skillId", row.skillId);
	key("level", row.level);
	key("learnLevel", row.learnLevel);
	key("learnCoin", row.learnCoin);
	key("learnEnergy", row.learnEnergy);
	key("cd", row.cd);
	key("desc", row.desc);
}

template <class Fields> void fields(Fields &key, SkillMoveRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("skillId", row.skillId);
	key("step", row.step);
}

template <class Fields> void fields(Fields &key, SkillMoveLevelRow &row)
{
	key.rowId(row.id);
	key("moveId", row.moveId);
	key("level", row.level);
	key("actionIndex", row.animationId);
	key("time", row.time);
	key("oaTime", row.oaTime);
	key("omTime", row.omTime);
	key("prepareTime", row.prepareTime);
	key("givenOCTime", row.givenOCTime);
	key("moveLaunch", row.moveLaunch);
	key("consumeMP", row.consumeMP);
}

template <class Fields> void fields(Fields &key, SkillEffectRow &row)
{
	// Holds a reference to the row, because row.id is only set by rowId below. The id must be read
	// before the actValue keys, or an error message would lack it.
	const auto value = [&](const std::string &text) { return readValue(text, row.id); };
	key.rowId(row.id);
	key("moveLevelId", row.moveLevelId);
	key("time", row.time);
	key("repeatTimes", row.repeatTimes);
	key("interval", row.interval);
	key("actType", row.actType);
	key("actValue1", row.actValue1, value);
	key("actValue2", row.actValue2, value);
	key("rangeLeft", row.rangeLeft);
	key("rangeTop", row.rangeTop);
	key("rangeRight", row.rangeRight);
	key("rangeBottom", row.rangeBottom);
	key("targetFilters", row.targetFilters, readFilters);
	key("order", row.order);
}

template <class Fields> void fields(Fields &key, SkillEffectStub &effect)
{
	key("moveLevelId", effect.moveLevelId);
}

template <class Fields> void fields(Fields &key, SkillInitRow &row)
{
	key.rowId(row.career);
	key("normalSkill", row.normalSkill);
}

template <class Fields> void fields(Fields &key, SkillBuffRow &row)
{
	key.rowId(row.id);
	key("desc", row.desc);
	key("attrOut", row.buffTargetAttrStr);
	key("attrIn", row.buffRefAttrStr);
	key("attrRate", row.attrRate);
	key("attrValue", row.attrValue);
	key("duration", row.duration);
	key("affectType", row.affectType);
	key("effectResId", row.effectResId);
	key("icon", row.icon);
}

// Parses the name of an attribute: "tAttack" is the attack of the targets, "sHp" are the hit points of the user.
void splitAttributeNames(SkillBuffRow &row)
{
	// Without a prefix, which includes empty text, the change refers to the target attribute
	// itself. The copy must come before the prefix is cut off below: "tAttack" becomes "t" and
	// "Attack".
	if(!row.buffRefAttrStr.starts_with('t') && !row.buffRefAttrStr.starts_with('s'))
		row.buffRefAttrStr = row.buffTargetAttrStr;
	row.buffTargetStr = row.buffTargetAttrStr.substr(0, 1);
	row.buffTargetAttrStr.erase(0, 1);
	row.buffRefStr = row.buffRefAttrStr.substr(0, 1);
	row.buffRefAttrStr.erase(0, 1);
}

SkillCfg::SkillCfg() = default;
SkillCfg::~SkillCfg() = default;

void SkillCfg::load()
{
	// The order matters: levels and moves look up their skill in `rows`, and the effect index
	// looks up move levels that loadMoves has read.
	readMainFile("ini/skill.ini");
	loadLevels();
	loadMoves();
	indexEffectSections();
	m_skillInit.clear();
	readRows<SkillInitRow>("ini/skillInit.ini",
						   [&](auto &, SkillInitRow row) { m_skillInit[row.career] = row.normalSkill; });
	m_skillBuff = readMap<SkillBuffRow>("ini/skillBuff.ini");
	// Must run exactly once per freshly read row, since a second pass would cut off another
	// letter.
	for(auto &[id, row] : m_skillBuff)
		splitAttributeNames(row);
}

void SkillCfg::loadLazyData()
{
	// Fills the cache for every move level, so later getEffects calls find nothing left to parse.
	for(auto &[id, moveLevel] : m_allMovesLevel)
		getEffects(moveLevel);
}

void SkillCfg::loadLevels()
{
	readRows<SkillLevelRow>("ini/skillLevel.ini", [&](auto &, SkillLevelRow row) {
		const auto skill = rows.find(row.skillId);
		// The row is stored inside its skill. A further row with the same level replaces the
		// earlier one.
		if(skill != rows.end())
			skill->second.levels.insert_or_assign(row.level, std::move(row));
		else
			ccwarn("invalid skillId in skillLevel:%d", row.skillId);
	});
}

void SkillCfg::loadMoves()
{
	m_allMoves = readMap<SkillMoveRow>("ini/skillMoves.ini");
	for(auto &[id, move] : m_allMoves) {
		const auto skill = rows.find(move.skillId);
		// The address stays valid because a std::map doesn't move its elements. If two moves share
		// a skill and step, the one with the higher id wins.
		if(skill != rows.end())
			skill->second.moves[move.step] = &move;
		else
			ccwarn("invalid skillId in skillMoves:%d", move.skillId);
	}

	m_allMovesLevel = readMap<SkillMoveLevelRow>("ini/skillMovesLevel.ini");
	for(auto &[id, row] : m_allMovesLevel) {
		const auto move = m_allMoves.find(row.moveId);
		// The row stays in the map and can still be found by id, but no move leads to it and its
		// skill_id remains 0.
		if(move == m_allMoves.end()) {
			ccwarn("invalid moveId in skillMovesLevel:%d", row.moveId);
			continue;
		}
		row.skill_id = move->second.skillId;
		row.skill_lv = row.level;
		move->second.levels[row.level] = &row;
	}
}

void SkillCfg::indexEffectSections()
{
	// The parsed file is kept as a member because getEffects reads its sections later. Clearing
	// both maps prevents a reload from mixing in old effects, but it also ends the life of lists
	// that getEffects returned before.
	m_skillEffectIniData = ConfParser::load(EFFECTS_FILE);
	unreadEffectSections.clear();
	effects.clear();
	const auto addSection = [&](const std::string &section, SkillEffectStub effect) {
		if(m_allMovesLevel.contains(effect.moveLevelId))
			unreadEffectSections[effect.moveLevelId].push_back(section);
		else
			ccwarn("invalid moveLevelId in skillEffect:%d", effect.moveLevelId);
	};
	readRows<SkillEffectStub>(EFFECTS_FILE, m_skillEffectIniData, m_skillEffectIniData.getSections(), addSection);
}

const SkillLevelRow *SkillCfg::getSkillLevel(int skillId, int level) const
{
	const SkillRow *skill = get(skillId);
	return skill ? findRow(skill->levels, level) : nullptr;
}

int SkillCfg::getMaxSkillLevel(int skillId) const
{
	const SkillRow *skill = get(skillId);
	// A level after a missing one doesn't count.
	return skill ? countKeysUntilGap(skill->levels) : 0;
}

const SkillMoveLevelRow *SkillCfg::getSkillMoveLevel(int skillId, int level, int step) const
{
	const SkillRow *skill = get(skillId);
	if(!skill || !skill->moves.contains(step))
		return nullptr;
	const SkillMoveRow &move = *skill->moves.at(step);
	// at() throws for a missing key, so the level must lie within the unbroken run that
	// countKeysUntilGap finds.
	if(level < 1 || level > countKeysUntilGap(move.levels))
		return nullptr;
	return move.levels.at(level);
}

SkillCfg::Place SkillCfg::skillMoveLevelInfoToIdLevelIndex(const SkillMoveLevelRow *row) const
{
	if(!row)
		return {};
	const SkillMoveRow *move = getMove(row->moveId);
	// The level comes from the row itself, so it is set even if the move is unknown and skill and
	// step are 0.
	return {move ? move->skillId : 0, row->level, move ? move->step : 0};
}

int SkillCfg::getNormalAttackId(int career) const
{
	const auto it = m_skillInit.find(career);
	return it == m_skillInit.end() ? career : it->second;
}

int SkillCfg::getSkillRefloatLimit(int skillId) const
{
	const SkillRow *skill = get(skillId);
	return skill ? skill->refloatLimit : 0;
}

const std::vector<SkillEffectRow> &SkillCfg::getEffects(const SkillMoveLevelRow &moveLevel)
{
	// Creates an empty list for a move level without effects, so there is always something to
	// refer to. The reference survives later insertions into the map.
	auto &list = effects[moveLevel.id];
	const auto unreadSections = unreadEffectSections.find(moveLevel.id);
	if(unreadSections == unreadEffectSections.end())
		return list;

	readRows<SkillEffectRow>(EFFECTS_FILE, m_skillEffectIniData, unreadSections->second,
							 [&](auto &, SkillEffectRow row) { list.push_back(std::move(row)); });
	// Marks the sections as read; otherwise the next call would append the same effects again. It
	// has to follow readRows, which still uses the section list.
	unreadEffectSections.erase(unreadSections);
	// Stable, so effects with equal `order` keep the sequence in which they were read.
	std::stable_sort(list.begin(), list.end(), [](auto &a, auto &b) { return a.order < b.order; });
	return list;
}
