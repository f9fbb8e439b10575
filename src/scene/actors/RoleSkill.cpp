// Role: skills, and weapons that it has picked up.
#include "battle/BattleAuthority.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "core/Log.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/skill/SkillController.h"
#include "scene/Scene.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/Role.h"

namespace {
constexpr int COMBO_STEPS = 4;
}

std::optional<SlotSkill> Role::getSkillInfoFromSlot(int slot) const
{
	if(mMonTplt) {
		const auto &monsterSkills = mMonTplt->skillUnsort;
		// The first button gives index 0. A slot below eAttack wraps to a huge unsigned number, so
		// the range check rejects it too.
		const size_t index = slot - EventType::eAttack;
		if(index >= monsterSkills.size())
			return {};
		return SlotSkill{monsterSkills[index].id};
	}

	const auto &skills = the<SkillController>();
	if(slot == EventType::eAttack)
		return SlotSkill{skills.get_normal_attack_id(getInstID(), mCareer)};
	if(slot == EventTypeSacredWeapon) {
		if(mCurSacredWeaponTbl.empty())
			return {};
		SlotSkill nextWeapon = mCurSacredWeaponTbl.back();
		// The button gets the number of weapons left, while the skill is that of the last entry,
		// the one that onSkillUsed() removes.
		nextWeapon.num = mCurSacredWeaponTbl.size();
		return nextWeapon;
	}

	const SkillInfo *skill = skills.get_skill_info_by_ui_slot(getInstID(), slot);
	return skill ? std::optional(SlotSkill{skill->id, skill->level, {}}) : std::nullopt;
}

int Role::getNormalAttackId() const
{
	return getSkillInfoFromSlot(EventType::eAttack).value_or(SlotSkill()).id;
}

void Role::updateSkillCD(int slot, double seconds)
{
	// Stores the end time rather than a countdown, so nothing has to be updated per frame. A new
	// call replaces the old end, even with an earlier one.
	mSkillSlotCDEndTime[slot] = Deadline::now() + seconds;
}

// Each sacred weapon can only be used once, by the player or by automatic battle.
void Role::onSkillUsed(int slot, double coolDown)
{
	if(slot == EventTypeSacredWeapon && !mCurSacredWeaponTbl.empty())
		mCurSacredWeaponTbl.pop_back();
	updateSkillCD(slot, coolDown);
}

double Role::coolDownLeft(int slot) const
{
	const auto it = mSkillSlotCDEndTime.find(slot);
	// A slot that was never used has no entry and counts as ready. A cooldown that has passed
	// gives 0, not a negative number.
	return it == mSkillSlotCDEndTime.end() ? 0 : std::max(0.0, it->second - Deadline::now());
}

const SkillMoveLevelRow *Role::checkAttackSkill(int skillId, int level)
{
	cclog("checkAttackSkill skill Id %d, level %d returns", skillId, level);
	if(!skillId)
		skillId = getNormalAttackId();
	const bool isOtherSkill = skillId != combo.skill;
	// In time, step 2 is followed by step 3. After step 4, or when `until` has passed, the count
	// restarts and the next step is 1.
	if(isOtherSkill || combo.until < Deadline::now() || combo.step >= COMBO_STEPS)
		combo.step = 0;
	// Only onSkillMoveLaunched() enters the new skill here. Until it is launched, further calls
	// still count it as another skill and return its first step.
	if(isOtherSkill)
		combo.skill = 0;
	combo.step++;

	const SkillMoveLevelRow *move = the<SkillCfg>().getSkillMoveLevel(skillId, level, combo.step);
	if(!move) {
		cclog("no skill configure");
		combo.step = 0;
		return nullptr;
	}
	if(attr.force < move->consumeMP) {
		cclog("force %d < consumeMP %d", attr.force, move->consumeMP);
		return nullptr;
	}
	return move;
}

// Chooses the nearest enemy. Invulnerable enemies are only chosen if there are no others.
ObjId Role::chooseLeapTarget() const
{
	auto enemies = scene() ? scene()->enemiesOf(*this) : std::vector<Obj *>();
	const auto isVulnerable = [](Obj *enemy) { return !enemy->invulnerable.isRunning(); };
	// Moves the invulnerable enemies to the end and returns that part of the list. With 2 of 5
	// invulnerable, 3 remain after the erase; if all are invulnerable, the list stays complete.
	const auto invulnerableEnemies = std::ranges::stable_partition(enemies, isVulnerable);
	if(invulnerableEnemies.size() < enemies.size())
		enemies.erase(invulnerableEnemies.begin(), invulnerableEnemies.end());
	const Obj *nearest = getNearestObj(enemies);
	return nearest ? nearest->getInstID() : ObjId();
}

void Role::onSkillMoveLaunched()
{
	const SkillMoveLevelRow &row = skillMove->row;
	auto &skills = the<SkillController>();
	combo.skill = row.skill_id;
	// checkForceUpdate() reads this to regenerate force faster during normal attacks.
	usesNormalAttack = row.skill_id == skills.get_normal_attack_id(getInstID(), mCareer);

	// In shared battles, other clients don't know the AI's target, so all of them choose it by the same rule.
	if(skillMove->leapsToTarget && (!skillMove->aiTarget || authority().isBattleShared()))
		skillMove->aiTarget = chooseLeapTarget();

	// Attacks in a monster's body don't wear out the weapon, and neither do other skills.
	const bool usesPickedUpWeapon =
		!mMonTplt && usesNormalAttack && skills.query_change_weapon(getInstID()).durability > 0;
	if(usesPickedUpWeapon)
		updateChangeWeaponDurability(skills.use_change_weapon(getInstID()), 0);

	// Force isn't checked again here, so the result is limited: 30 points minus a cost of 50
	// leaves 0.
	attr.force = std::max(attr.force - row.consumeMP, 0.0);
	if(row.consumeMP > 0)
		updateForceDisplay();
}

// For the normal attack, the player has to press the button for each step.
bool Role::mayAutoContinueSkill() const
{
	// The AI has no button to press, so its normal attack may continue as well.
	return isAIActive() || skillMove->row.skill_id != getNormalAttackId();
}

std::set<int> Role::getSkillTargetEffectsResIdTbl() const
{
	std::set<int> resIds;
	auto &table = the<SkillCfg>();
	for(int slot = EventType::eAttack; slot <= EventType::eAtkSkill5; slot++) {
		const auto skill = getSkillInfoFromSlot(slot);
		for(int step = 1; skill && skill->id && step <= COMBO_STEPS; step++) {
			const auto *move = table.getSkillMoveLevel(skill->id, skill->level, step);
			// Goes on with the next step, so a gap in the table doesn't hide later steps.
			if(!move)
				continue;
			for(auto &effect : table.getEffects(*move)) {
				if(effect.actType != SkillEffectType::aTargetEffect)
					continue;
				const int resId = effect.actValue1.at(2);
				// An effect without a resource of its own uses the role's attack light. A negative
				// id becomes 0, which is erased at the end.
				const int defaultResId = std::max(mRes.mAttackLightID, 0);
				resIds.insert(resId ? resId : defaultResId);
			}
		}
	}
	resIds.erase(0);
	return resIds;
}

// ---------------------------------------------------------------- weapons

void Role::initSacredWeapon()
{
	cclog("Role:initSacredWeapon called");
	// In reverse order, the first weapon is at the back, where it is read and removed first.
	mCurSacredWeaponTbl = the<SacredWeaponController>().get_sacred_weapon_skills_reverse_order();
	// Ends a cooldown that is still running for this slot.
	updateSkillCD(EventTypeSacredWeapon, 0);
}

void Role::changeWeapon(int weapon, int durability)
{
	// Replaces the held weapon first and returns the old one, which is needed below for the
	// dropped item.
	const auto change = the<SkillController>().change_weapon(getInstID(), weapon, durability);
	// Weapon 0 passes this check, because dropWeapon() uses it to empty the hand.
	if(weapon && !change.durability)
		return; // unknown weapon
	if(!mMonTplt)
		updateChangeWeaponDurability(change.durability, weapon);

	const HeldWeapon &oldWeapon = change.previousWeapon;
	if(!oldWeapon.cwId || !scene())
		return;
	// The item keeps the durability of the old weapon, so a weapon dropped with 3 uses left lies
	// there with 3.
	const auto item = DropItem::create({{RewardType::eChangeWeapon, 1, oldWeapon.cwId}, oldWeapon.durability});
	item->setPosition(position());
	scene()->objJoinScene(item);
}
