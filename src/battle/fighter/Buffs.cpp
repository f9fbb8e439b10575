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
constexpr double GRADUAL_BUFF_PERIOD = 1; // seconds between two changes by a gradual buff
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

const Buffs::Field *findField(std::string_view name)
{
	const auto it = std::find_if(std::begin(FIELDS), std::end(FIELDS), [&](auto &it) { return it.name == name; });
	return it == std::end(FIELDS) ? nullptr : it;
}
}

bool Buffs::Buff::isGradual() const
{
	return row->affectType == 1;
}

void Buffs::add(ObjId source, const SkillBuffRow &buff, const Obj &referenceFighter)
{
	if(buff.duration <= 0)
		return;
	const auto same = [&](const Buff &it) { return it.source == source && it.row == &buff; };
	if(const auto old = std::find_if(list.begin(), list.end(), same); old != list.end()) {
		const Buff last = *old;
		list.erase(old);
		revertBuff(last);
	}
	const Field *measure = findField(buff.buffRefAttrStr);
	const double share = measure ? std::ceil(buff.attrRate / 100 * referenceFighter.attr.*measure->value) : 0;
	if(buff.buffTargetAttrStr == "Stun") {
		fighter.moveLock.ensureSecondsLeft(buff.duration);
		fighter.attackLock.ensureSecondsLeft(buff.duration);
	}
	if(buff.affectType != 0 && buff.affectType != 1)
		return ccwarn("wrong buff affect type:%d, id:%d", buff.affectType, buff.id);
	Buff next{source, &buff, findField(buff.buffTargetAttrStr), buff.attrValue + share};
	next.deadline.ensureSecondsLeft(buff.duration);
	if(!next.isGradual())
		next.appliedTotal = next.total;
	list.push_back(next);
	isDisplayOutdated = true;
	if(fighter.battleShow() && buff.effectResId > 0)
		fighter.attachedData<Marks>().playEffect(fighter, buff.effectResId,
												 {.height = fighter.getResourceHeight() - 10});
	changeAttribute(next.field, next.appliedTotal);
}

void Buffs::changeAttribute(const Field *field, double amount)
{
	if(!field || amount == 0)
		return;
	cclog("Obj:takeBuffValue %s, %d", std::string(field->name), amount);
	if(field->value == &BattleAttr::hp) {
		fighter.changeHp(amount);
		return fighter.updateHpDisplay(); // also lets the referee notice a death by poison
	}
	double &value = fighter.attr.*field->value;
	// Unlike other values, force is spent during the buff, so `shortfalls` can't be used for it.
	if(field->value == &BattleAttr::force) {
		value = std::max(0.0, std::min(value + amount, std::max(value, fighter.attr.forceLim)));
		return;
	}
	const double to = value - std::exchange(shortfalls[field], 0) + amount;
	value = std::max(0.0, to);
	shortfalls[field] = std::max(0.0, -to);
}

// Gradual buffs are never reverted. A dead fighter gets no life back.
void Buffs::revertBuff(const Buff &buff)
{
	isDisplayOutdated = true;
	if(!buff.isGradual() && !(fighter.attr.hp <= 0 && buff.field && buff.field->value == &BattleAttr::hp))
		changeAttribute(buff.field, -buff.appliedTotal);
}

void Buffs::applyGradualBuff(Buff &buff)
{
	const double left = buff.total - buff.appliedTotal, share = buff.total / buff.row->duration * passed;
	const double now = std::abs(share) < std::abs(left) ? share : left;
	buff.appliedTotal += now;
	changeAttribute(buff.field, now);
}

void Buffs::step(double dt)
{
	if(list.empty())
		return;
	if(fighter.attr.hp <= 0)
		return endAll();
	const bool due = passed > GRADUAL_BUFF_PERIOD;
	// Listeners of a life change may end all buffs, so the list is checked each time.
	for(size_t i = 0; due && i < list.size() && fighter.attr.hp > 0; i++)
		if(list[i].isGradual())
			applyGradualBuff(list[i]);
	passed = due ? 0 : passed + dt;
	for(size_t i = 0; i < list.size() && fighter.attr.hp > 0;) {
		if(list[i].deadline.isRunning()) {
			i++;
			continue;
		}
		const Buff done = list[i];
		list.erase(list.begin() + i);
		revertBuff(done);
		const int shown = done.row->effectResId; // another active buff may show the same effect
		if(std::ranges::none_of(list, [&](auto &it) { return it.row->effectResId == shown; }))
			fighter.attachedData<Marks>().hideEffect(shown);
	}
	if(fighter.attr.hp > 0)
		return;
	endAll();
	if(BattleShow *const shown = fighter.battleShow())
		shown->playHurtSound(fighter);
	fighter.flinch({}, {}, 0); // makes the fighter fall, since no life is left
}

void Buffs::endAll()
{
	for(auto &buff : std::exchange(list, {})) {
		revertBuff(buff);
		fighter.attachedData<Marks>().hideEffect(buff.row->effectResId);
	}
}

std::vector<const SkillBuffRow *> Buffs::activeBuffs() const
{
	std::vector<const SkillBuffRow *> rows;
	for(auto &buff : list)
		rows.push_back(buff.row);
	return rows;
}
