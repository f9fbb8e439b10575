/*
 * Applies timed changes to a fighter's values and takes them back when they end. `add` lists a
 * buff and applies its whole amount unless it is gradual; `step` pays out gradual buffs about once
 * a second, removes expired ones, and ends them all when the fighter has no life left. Changes of
 * values go through `changeAttribute`, which keeps them from falling below 0. A life change can
 * lead back into this class and empty the list, so buffs are copied out of the list before they
 * are reverted.
 */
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
// Values of `affectType`: the whole change at once, or spread over the duration.
constexpr int AFFECTS_AT_ONCE = 0, AFFECTS_GRADUALLY = 1;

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

// Null means that the name is not a value in the table. Other results point into the static table,
// so they stay valid and can serve as keys of `shortfalls`.
const Buffs::Field *findField(std::string_view name)
{
	for(auto &field : FIELDS)
		if(field.name == name)
			return &field;
	return nullptr;
}
}

bool Buffs::Buff::isGradual() const
{
	return row->affectType == AFFECTS_GRADUALLY;
}

void Buffs::add(ObjId source, const SkillBuffRow &buff, const Obj &referenceFighter)
{
	if(buff.duration <= 0)
		return;

	const auto isSame = [&](const Buff &it) { return it.source == source && it.row == &buff; };
	const auto old = std::find_if(list.begin(), list.end(), isSame);
	if(old != list.end()) {
		const Buff oldBuff = *old;
		list.erase(old);
		// Must happen before the reference value is read below. Otherwise a buff that refers to
		// the value it changes would build on its own earlier effect.
		revertBuff(oldBuff);
	}

	const Field *referenceField = findField(buff.buffRefAttrStr);
	double relativeAmount = 0;
	if(referenceField)
		relativeAmount = std::ceil(buff.attrRate / 100 * referenceFighter.attr.*referenceField->value);

	// A stun works through these two locks, which keep their own deadlines. Its list entry changes
	// no value.
	if(buff.buffTargetAttrStr == "Stun") {
		fighter.moveLock.ensureSecondsLeft(buff.duration);
		fighter.attackLock.ensureSecondsLeft(buff.duration);
	}
	if(buff.affectType != AFFECTS_AT_ONCE && buff.affectType != AFFECTS_GRADUALLY)
		return ccwarn("wrong buff affect type:%d, id:%d", buff.affectType, buff.id);

	Buff newBuff{source, &buff, findField(buff.buffTargetAttrStr), buff.attrValue + relativeAmount};
	newBuff.deadline.ensureSecondsLeft(buff.duration);
	// A gradual buff starts with an applied total of 0, so the call at the end of this method
	// changes nothing for it.
	if(!newBuff.isGradual())
		newBuff.appliedTotal = newBuff.total;
	list.push_back(newBuff);
	isDisplayOutdated = true;
	if(fighter.battleShow() && buff.effectResId > 0) {
		const float effectHeight = fighter.getResourceHeight() - 10;
		fighter.attachedData<Marks>().playEffect(fighter, buff.effectResId, {.height = effectHeight});
	}
	changeAttribute(newBuff.field, newBuff.appliedTotal);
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
		// Force above the limit is kept but can't grow: with 120 and a limit of 100, +10 leaves
		// 120 and -30 gives 90.
		value = std::max(0.0, std::min(value + amount, std::max(value, fighter.attr.forceLim)));
		return;
	}

	// Example: 30 with a change of -50 gives -20, stored as value 0 and shortfall 20. Reverting
	// adds 50: 0 - 20 + 50 = 30.
	const double newValue = value - shortfalls[field] + amount;
	value = std::max(0.0, newValue);
	shortfalls[field] = std::max(0.0, -newValue);
}

// Gradual buffs are never reverted. A dead fighter gets no life back.
void Buffs::revertBuff(const Buff &buff)
{
	isDisplayOutdated = true;
	const bool wouldGiveLifeToDead = fighter.attr.hp <= 0 && buff.field && buff.field->value == &BattleAttr::hp;
	if(!buff.isGradual() && !wouldGiveLifeToDead)
		changeAttribute(buff.field, -buff.appliedTotal);
}

void Buffs::applyGradualBuff(Buff &buff)
{
	const double remainingAmount = buff.total - buff.appliedTotal;
	const double dueAmount = buff.total / buff.row->duration * passed;
	// Compares magnitudes so that it works for losses, too. The last portion is cut to what
	// remains, so the sum never exceeds the total.
	const double amount = std::abs(dueAmount) < std::abs(remainingAmount) ? dueAmount : remainingAmount;
	// Recorded first, because `buff` may no longer exist after a life change.
	buff.appliedTotal += amount;
	changeAttribute(buff.field, amount);
}

void Buffs::step(double dt)
{
	if(list.empty())
		return;
	if(fighter.attr.hp <= 0)
		return endAll();

	constexpr double GRADUAL_BUFF_PERIOD = 1; // seconds between two changes by a gradual buff
	if(passed > GRADUAL_BUFF_PERIOD) {
		applyGradualBuffs();
		passed = 0;
	} else
		passed += dt;

	removeExpiredBuffs();
	// Life was above 0 at the start of this step, so a buff has used it up.
	if(fighter.attr.hp <= 0)
		onKilledByBuff();
}

// Listeners of a life change may end all buffs, so the list is checked each time.
void Buffs::applyGradualBuffs()
{
	for(size_t i = 0; i < list.size() && fighter.attr.hp > 0; i++)
		if(list[i].isGradual())
			applyGradualBuff(list[i]);
}

void Buffs::removeExpiredBuffs()
{
	for(size_t i = 0; i < list.size() && fighter.attr.hp > 0;) {
		if(list[i].deadline.isRunning()) {
			i++;
			continue;
		}
		const Buff expiredBuff = list[i];
		// The next buff moves to index `i`, so the index isn't advanced.
		list.erase(list.begin() + i);
		revertBuff(expiredBuff);

		const int effectId = expiredBuff.row->effectResId;
		const auto showsSameEffect = [&](const Buff &it) { return it.row->effectResId == effectId; };
		if(std::ranges::none_of(list, showsSameEffect))
			fighter.attachedData<Marks>().hideEffect(effectId);
	}
}

void Buffs::onKilledByBuff()
{
	endAll();
	if(BattleShow *const show = fighter.battleShow())
		show->playHurtSound(fighter);
	fighter.flinch({}, {}, 0); // makes the fighter fall, since no life is left
}

void Buffs::endAll()
{
	// The member is emptied first, so a nested call finds no buffs to revert a second time.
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
