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
	~SkillArt() override
	{
		for(auto &it : missing)
			ADD_FAILURE() << it;
	}

	void requireMovement(int resId, const std::string &movement, const std::string &forWhat)
	{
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

	// Returns 1 for a visible effect, 2 for a sound and 0 for anything else.
	int checkEffect(const SkillEffectRow &effect, int lightResId, const std::string &forWhat)
	{
		const SkillValue &one = effect.actValue1, &two = effect.actValue2;
		const bool held = effect.actType == aStoreAsQTEBullet;
		switch(effect.actType) {
		case aTargetEffect:
		case aSelfEffect:
		case aEnvirEffect:
			requireMovement(one.at(2) > 0 ? one.at(2) : lightResId, "effect" + one.text(), forWhat);
			return 1;
		case aLaunchBullet:
		case aStoreAsQTEBullet:
			requireMovement(lightResId, "throw" + (held ? two : one).text(), forWhat);
			requireMovement(lightResId, "explode" + std::to_string(int(two.at(held ? 2 : 1, two.number))), forWhat);
			return 1;
		case aSound:
		case aMaleSound:
		case aFemaleSound: requireSound(one.text()); return 2;
		case aSetHitSound: requireSound(one.text()); return 0;
		default: return 0;
		}
	}

	// Checks all moves of a skill. `body` is the figure that performs them.
	void checkSkill(int skill, int body)
	{
		const int light = the<ResCfg>().get(body)->mAttackLightID;
		for(int step = 1; const auto *move = the<SkillCfg>().getSkillMoveLevel(skill, 1, step); step++) {
			const std::string name = "skill " + std::to_string(skill);
			requireMovement(body, "hit" + std::to_string(move->animationId), name);
			int noticed = 0;
			for(auto &effect : the<SkillCfg>().getEffects(*move))
				noticed |= checkEffect(effect, light, name);
			if(noticed != 3)
				missing.insert(name + " is " + (noticed & 1 ? "mute" : "unseen"));
		}
	}

	std::map<int, std::shared_ptr<Graph>> figures;
	std::set<std::string> missing;
};

TEST_F(SkillArt, EveryMoveHasAVisibleEffectAndASound)
{
	loadTable<ResCfg>(), loadTable<MonsterCfg>(), loadTable<GeneralCfg>(), loadTable<SkillCfg>();
	for(auto &performer : listSkillPerformers()) {
		const bool role = performer.kind == ObjType::eRole;
		const int body = role ? performer.id : the<MonsterCfg>().get(performer.id)->res_id;
		const int light = the<ResCfg>().get(body)->mAttackLightID;
		if(const ResRow *flies = the<ResCfg>().get(light); flies && flies->mAttackLightID != light)
			missing.insert("what flies as " + std::to_string(light) + " strikes no sparks");
		for(int skill : performer.skills)
			checkSkill(skill, body);
	}
}

TEST_F(SkillArt, HeroesHoldTheWeaponsThatTheyPickUp)
{
	loadTable<ResCfg>(), loadTable<MonsterCfg>(), loadTable<GeneralCfg>(), loadTable<SkillCfg>();
	const auto &weapons = loadTable<ChangeWeaponCfg>().all();
	ASSERT_FALSE(weapons.empty());
	for(auto &hero : listSkillPerformers()) {
		if(hero.kind != ObjType::eRole)
			continue;

		std::set<int> movementsWithOwnWeapon;
		for(int skill : hero.skills)
			for(int step = 1; const auto *move = the<SkillCfg>().getSkillMoveLevel(skill, 1, step); step++)
				movementsWithOwnWeapon.insert(move->animationId);

		for(auto &[id, weapon] : weapons) {
			requireMovement(weapon.dropItemResOverride, "stand", "a weapon on the ground");
			requireMovement(hero.id, "fightIdle" + std::to_string(id), "standing");
			checkSkill(weapon.skillId, hero.id);
			const auto *attack = the<SkillCfg>().getSkillMoveLevel(weapon.skillId, 1, 1);
			ASSERT_TRUE(attack) << "weapon " << id;
			EXPECT_FALSE(movementsWithOwnWeapon.contains(attack->animationId))
				<< "the attack with weapon " << id << " shows the own weapon of hero " << hero.id;
		}
	}
}
