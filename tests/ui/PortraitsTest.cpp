/*
 * Walks through the tables of NPCs, monsters and skills and all pairs of career and gender, and
 * looks up the image of each in the resource folder.
 */
#include "ui/Portraits.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/NpcCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/SkillCfg.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include "features/role/RoleController.h"

TEST(Portraits, EveryCharacterAndSkillHasAnImage)
{
	Runtime run;
	the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
	the<RoleTpltCfg>().load();
	the<MonsterCfg>().load();
	the<NpcCfg>().load();
	the<SkillCfg>().load();

	// Collects every gap before the single comparison below, so that one run lists all missing
	// images.
	std::string missing;
	const auto checkFile = [&](const std::string &file) {
		// An empty name means that the character has no such image, which is allowed. Only a named
		// file must exist.
		if(!file.empty() && the<Files>().findPath(file).empty())
			missing += file + "\n";
	};

	for(int career = 1; career <= 3; career++)
		for(int gender = 1; gender <= 2; gender++) {
			checkFile(getRolePortraitFiles(career, gender).half);
			EXPECT_TRUE(createRoleHeadSprite(career, gender)) << career << gender;
		}
	for(auto &[id, row] : the<NpcCfg>().all()) {
		checkFile(getHeadAndHalf(ObjType::eNPC, id).head);
		checkFile(getHeadAndHalf(ObjType::eNPC, id).half);
	}
	for(auto &[id, row] : the<MonsterCfg>().all()) {
		checkFile(getHeadAndHalf(ObjType::eMonster, id).head);
		checkFile(getHeadAndHalf(ObjType::eMonster, id).half);
	}
	// Skills whose icon is 0 are skipped; the others need both variants of the icon.
	for(auto &[id, skill] : the<SkillCfg>().all())
		if(skill.icon && !(getSkillIconSF(id) && getSkillIconSF(id, true)))
			missing += "icon of skill " + std::to_string(id) + "\n";
	EXPECT_EQ(missing, "");

	// Career 0 is included on purpose: the main role needs a picture even then, unlike
	// createRoleHeadSprite(0, 0) below.
	for(int career = 0; career <= 3; career++) {
		the<RoleController>().getRoleInfo().career = career;
		EXPECT_TRUE(createMainRoleHalf()) << career;
	}
	EXPECT_TRUE(getSkillIcon(SpecialButtonId::eDropWeapon));
	EXPECT_FALSE(getSkillIcon(1));
	EXPECT_FALSE(createRoleHeadSprite(0, 0));
	EXPECT_EQ(getHeadAndHalf(ObjType::eMonster, 1).head, "");
}
