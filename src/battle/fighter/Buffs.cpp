#include "battle/fighter/Buffs.h"
#include "battle/fighter/Act.h"
#include "battle/fighter/Obj.h"
#include "battle/show/BattleShow.h"
#include "battle/show/Marks.h"
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include <utility>

struct Buffs::Field {
	std::string_view name;
	double BattleAttr::*value;
};

namespace {
constexpr double POURS_EVERY = 1; // seconds between two changes by a gradual buff
constexpr Buffs::Field FIELDS[] = {
	{"Accuracy", &BattleAttr::accuracy},
	{"Ap", &BattleAttr::ap},
	{"Attack", &BattleAttr::total_attack},
	{"Blessing", &BattleAttr::blessing},
	{"Block", &BattleAttr::block},
	{"Crit", &BattleAttr::crit},
	{"Cursing", &BattleAttr::cursing},
	{"Defence", &BattleAttr::total_defence},
	{"Dodge", &BattleAttr::dodge},
	{"Force", &BattleAttr::force},
	{"ForceLim", &BattleAttr::forceLim},
	{"Hit", &BattleAttr::hit},
	{"Hp", &BattleAttr::hp},
	{"HpLim", &BattleAttr::hpLim},
	{"Tenacity", &BattleAttr::tenacity},
};

const Buffs::Field *fieldOf(std::string_view name)
{
	const auto it = std::find_if(std::begin(FIELDS), std::end(FIELDS), [&](auto &it) { return it.name == name; });
	return it == std::end(FIELDS) ? nullptr : it;
}
}

bool Buffs::Buff::pours() const
{
	return row->affectType == 1;
}

void Buffs::take(ObjId source, const SkillBuffRow &buff, const Obj &reference)
{
	if(buff.duration <= 0)
		return;
	const auto same = [&](const Buff &it) { return it.source == source && it.row == &buff; };
	if(const auto old = std::find_if(list.begin(), list.end(), same); old != list.end()) {
		const Buff last = *old;
		list.erase(old);
		over(last);
	}
	const Field *measure = fieldOf(buff.buffRefAttrStr);
	const double share = measure ? std::ceil(buff.attrRate / 100 * reference.attr.*measure->value) : 0;
	if(buff.buffTargetAttrStr == "Stun") {
		on.moveLock.extend(buff.duration);
		on.attackLock.extend(buff.duration);
	}
	if(buff.affectType != 0 && buff.affectType != 1)
		return ccwarn("wrong buff affect type:%d, id:%d", buff.affectType, buff.id);
	Buff next{source, &buff, fieldOf(buff.buffTargetAttrStr), buff.attrValue + share};
	next.runs.extend(buff.duration);
	if(!next.pours())
		next.given = next.total;
	list.push_back(next);
	changed = true;
	if(on.show() && buff.effectResId > 0)
		on.attachedData<Marks>().play(on, buff.effectResId, {.height = on.getResourceHeight() - 10});
	change(next.field, next.given);
}

void Buffs::change(const Field *field, double by)
{
	if(!field || by == 0)
		return;
	cclog("Obj:takeBuffValue %s, %d", std::string(field->name), by);
	if(field->value == &BattleAttr::hp) {
		on.changeHp(by);
		return on.updateHpDisplay(); // also lets the referee notice a death by poison
	}
	double &value = on.attr.*field->value;
	// Unlike other values, force is spent during the buff. So a result below 0 isn't remembered.
	if(field->value == &BattleAttr::force) {
		value = std::max(0.0, std::min(value + by, std::max(value, on.attr.forceLim)));
		return;
	}
	const double to = value - std::exchange(below[field], 0) + by;
	value = std::max(0.0, to);
	below[field] = std::max(0.0, -to);
}

// Reverts a buff that was applied at once. A dead fighter gets no life back.
void Buffs::over(const Buff &buff)
{
	changed = true;
	if(!buff.pours() && !(on.attr.hp <= 0 && buff.field && buff.field->value == &BattleAttr::hp))
		change(buff.field, -buff.given);
}

void Buffs::pour(Buff &buff)
{
	const double left = buff.total - buff.given, share = buff.total / buff.row->duration * passed;
	const double now = std::abs(share) < std::abs(left) ? share : left;
	buff.given += now;
	change(buff.field, now);
}

void Buffs::step(double dt)
{
	if(list.empty())
		return;
	if(on.attr.hp <= 0)
		return end();
	const bool due = passed > POURS_EVERY;
	// Listeners of a life change may end all buffs, so the list is checked each time.
	for(size_t i = 0; due && i < list.size() && on.attr.hp > 0; i++)
		if(list[i].pours())
			pour(list[i]);
	passed = due ? 0 : passed + dt;
	for(size_t i = 0; i < list.size() && on.attr.hp > 0;) {
		if(list[i].runs.running()) {
			i++;
			continue;
		}
		const Buff done = list[i];
		list.erase(list.begin() + i);
		over(done);
		const int shown = done.row->effectResId; // another active buff may show the same effect
		if(std::ranges::none_of(list, [&](auto &it) { return it.row->effectResId == shown; }))
			on.attachedData<Marks>().hide(shown);
	}
	if(on.attr.hp > 0)
		return;
	end();
	if(BattleShow *const shown = on.show())
		shown->cry(on);
	on.flinch({}, {}, 0); // makes the fighter fall, since no life is left
}

void Buffs::end()
{
	for(auto &buff : std::exchange(list, {})) {
		over(buff);
		on.attachedData<Marks>().hide(buff.row->effectResId);
	}
}

std::vector<const SkillBuffRow *> Buffs::active() const
{
	std::vector<const SkillBuffRow *> rows;
	for(auto &buff : list)
		rows.push_back(buff.row);
	return rows;
}
