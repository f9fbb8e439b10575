/*
 * Walks through the shipped tables from fighter to skill, move and effect, and looks for the
 * movement or sound file that each step needs. The check methods don't fail by themselves but
 * collect what is lacking in a set, which the destructor reports at the end of the test. One run
 * therefore lists the gaps together, and a gap shared by several skills appears once.
 */
#include "battle/show/Graph.h"
#include "config/ShippedTables.h"
#include "config/tables/ChangeWeaponCfg.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/SkillCfg.h"
#include "harness/SkillParade.h"
#include <set>

using enum SkillEffectType::Value;

// Checks that the movements, effects and sounds of all skills exist for every fighter that uses them.
class SkillArt : public ShippedTables {
protected:
	// Also runs after an ASSERT has left the test early, so what was found until then is still
	// reported.
	~SkillArt() override
	{
		for(auto &line : missing)
			ADD_FAILURE() << line;
	}

	void requireMovement(int resId, const std::string &movement, const std::string &forWhat)
	{
		// Creates an empty entry for a new id, so each figure is loaded only once however many
		// skills use it.
		auto &figure = figures[resId];
		if(!figure) {
			figure = std::make_shared<Graph>(resId);
			figure->loadNow();
		}
		if(!figure->checkAnimation(movement))
			missing.insert(std::to_string(resId) + " lacks " + movement + " for " + forWhat);
	}
	void requireSound(const std::string &name)
	{
		if(the<Files>().findPath("sound/skill/" + name + ".wav").empty())
			missing.insert("sound " + name);
	}

	// What players notice of an effect.
	struct Perception {
		bool isVisible = false, isAudible = false;
	};
	// The result says what the effect is meant to show or play, even if the resource is lacking. A
	// lost sound file is thus reported by its name and doesn't make the skill count as mute as
	// well.
	Perception checkEffect(const SkillEffectRow &effect, int lightResId, const std::string &forWhat)
	{
		const SkillValue &value1 = effect.actValue1, &value2 = effect.actValue2;
		switch(effect.actType) {
		case aTargetEffect:
		case aSelfEffect:
		case aEnvirEffect:
			// A positive third number names the figure that contains the effect. Otherwise it
			// belongs to the light figure of the performer.
			requireMovement(value1.at(2) > 0 ? value1.at(2) : lightResId, "effect" + value1.text(), forWhat);
			return {.isVisible = true};
		case aLaunchBullet:
			requireMovement(lightResId, "throw" + value1.text(), forWhat);
			// value2.number is the fallback if the value has no such part.
			requireMovement(lightResId, "explode" + std::to_string(int(value2.at(1, value2.number))), forWhat);
			return {.isVisible = true};
		case aStoreAsQTEBullet:
			requireMovement(lightResId, "throw" + value2.text(), forWhat);
			requireMovement(lightResId, "explode" + std::to_string(int(value2.at(2, value2.number))), forWhat);
			return {.isVisible = true};
		case aSound:
		case aMaleSound:
		case aFemaleSound: requireSound(value1.text()); return {.isAudible = true};
		case aSetHitSound: requireSound(value1.text()); return {}; // only heard if the skill hits
		default: return {};
		}
	}

	// Checks all moves of a skill. `body` is the figure that performs them.
	void checkSkill(int skill, int body)
	{
		const int light = the<ResCfg>().get(body)->mAttackLightID;
		const std::string name = "skill " + std::to_string(skill);
		// Steps count from 1, and the first one without a row ends the skill. Only level 1 is
		// checked.
		for(int step = 1; const auto *move = the<SkillCfg>().getSkillMoveLevel(skill, 1, step); step++) {
			requireMovement(body, "hit" + std::to_string(move->animationId), name);

			bool isVisible = false, isAudible = false;
			for(auto &effect : the<SkillCfg>().getEffects(*move)) {
				const Perception perception = checkEffect(effect, light, name);
				isVisible |= perception.isVisible;
				isAudible |= perception.isAudible;
			}
			// Judged per move, since one effect may be seen and another heard. The message names
			// only the skill, so several unseen moves of it become one entry.
			if(!isVisible)
				missing.insert(name + " is unseen");
			else if(!isAudible)
				missing.insert(name + " is mute");
		}
	}
	void loadTables()
	{
		loadTable<ResCfg>();
		loadTable<MonsterCfg>();
		loadTable<GeneralCfg>();
		loadTable<SkillCfg>();
	}

	std::map<int, std::shared_ptr<Graph>> figures;
	std::set<std::string> missing;
};

TEST_F(SkillArt, EveryMoveHasAVisibleEffectAndASound)
{
	loadTables();
	for(auto &performer : listSkillPerformers()) {
		const bool isRole = performer.kind == ObjType::eRole;
		// The id of a role is also the id of its figure, while other fighters get theirs from the
		// monster table.
		const int body = isRole ? performer.id : the<MonsterCfg>().get(performer.id)->res_id;
		const int light = the<ResCfg>().get(body)->mAttackLightID;
		const ResRow *projectile = the<ResCfg>().get(light);
		// The light figure has to name itself as its own light: if a body has light 9, row 9 must
		// have light 9 too. A light without a row is passed over here.
		if(projectile && projectile->mAttackLightID != light)
			missing.insert("what flies as " + std::to_string(light) + " strikes no sparks");
		for(int skill : performer.skills)
			checkSkill(skill, body);
	}
}

TEST_F(SkillArt, HeroesHoldTheWeaponsThatTheyPickUp)
{
	loadTables();
	const auto &weapons = loadTable<ChangeWeaponCfg>().all();
	// With an empty table the loops below would pass without checking anything.
	ASSERT_FALSE(weapons.empty());
	for(auto &hero : listSkillPerformers()) {
		if(hero.kind != ObjType::eRole)
			continue;

		// Animations of the hero's own skills show his own weapon, so the attack with a weapon he
		// picked up must not reuse one of them.
		std::set<int> movementsWithOwnWeapon;
		for(int skill : hero.skills)
			for(int step = 1; const auto *move = the<SkillCfg>().getSkillMoveLevel(skill, 1, step); step++)
				movementsWithOwnWeapon.insert(move->animationId);

		for(auto &[id, weapon] : weapons) {
			requireMovement(weapon.dropItemResOverride, "stand", "a weapon on the ground");
			// The number of the weapon is part of the name: weapon 3 needs "fightIdle3".
			requireMovement(hero.id, "fightIdle" + std::to_string(id), "standing");
			checkSkill(weapon.skillId, hero.id);
			const auto *attack = the<SkillCfg>().getSkillMoveLevel(weapon.skillId, 1, 1);
			// checkSkill accepts a skill without moves, so its absence has to be caught here,
			// before attack is used.
			ASSERT_TRUE(attack) << "weapon " << id;
			EXPECT_FALSE(movementsWithOwnWeapon.contains(attack->animationId))
				<< "the attack with weapon " << id << " shows the own weapon of hero " << hero.id;
		}
	}
}
