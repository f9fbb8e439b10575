#include "ui/Portraits.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/NpcCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include "features/role/RoleController.h"

namespace {
constexpr Vec2 FAN_PLACE{-25, -25};

HeadAndHalf files(const std::string &head, const std::string &half)
{
	const std::string folder = "images/headandhalf/";
	return {head.empty() ? head : folder + head, half.empty() ? half : folder + half};
}

std::shared_ptr<Sprite> spriteOf(const FramePtr &frame)
{
	if(!frame)
		return nullptr;
	auto sprite = std::make_shared<Sprite>();
	sprite->setFrame(frame);
	return sprite;
}

FramePtr frameNamed(const std::string &name)
{
	FramePtr frame = the<Frames>().find(name);
	if(!frame)
		cclog("can not get sprite frame by name:%s", name);
	return frame;
}
}

HeadAndHalf getRoleHeadAndHalf(int career, int gender)
{
	const RoleTpltRow &row = the<RoleTpltCfg>().getByCareerGender(career, gender);
	if(!row.id)
		ccwarn("incorrect career %d, sex %d", career, gender);
	return files(row.headimg, row.halfimg);
}

HeadAndHalf getHeadAndHalf(ObjType::Value kind, int id)
{
	if(kind == ObjType::eNPC) {
		const NpcRow *npc = the<NpcCfg>().get(id);
		return npc ? files(npc->npc_head, npc->npc_img) : HeadAndHalf();
	}
	if(kind == ObjType::eMonster) {
		const MonsterRow *monster = the<MonsterCfg>().get(id);
		return monster ? files(monster->headImg, monster->monster_img) : HeadAndHalf();
	}
	cclog("unknow obj type %d", int(kind));
	return {};
}

std::shared_ptr<Sprite> createRoleHeadSprite(int career, int gender)
{
	const std::string head = getRoleHeadAndHalf(career, gender).head;
	return head.empty() ? nullptr : spriteOf(the<Frames>().loadPicture(head));
}

std::shared_ptr<Sprite> createMainRoleHalf()
{
	const int career = the<RoleController>().get_career();
	the<Frames>().addSheet("armature/1130");
	const auto half = spriteOf(frameNamed(career == Career::eSword	 ? "113/jifengnv.png"
										  : career == Career::eFefan ? "113/yushen.png"
																	 : "113/baj.png"));
	if(half && career == Career::eFefan)
		half->setPosition(FAN_PLACE);
	return half;
}

std::shared_ptr<Sprite> getCareerIcon(int career)
{
	switch(career) {
	case Career::eSpear: return spriteOf(frameNamed("common_bazhunxiaotubiao.png"));
	case Career::eSword: return spriteOf(frameNamed("common_jiyingxiaotubiao.png"));
	case Career::eFefan: return spriteOf(frameNamed("common_yushenxiaotubiao.png"));
	default: ccwarn("unknown career %d", career); return nullptr;
	}
}

FramePtr getSkillIconSF(int skillId, bool small)
{
	the<Frames>().addSheet("images/skillIcons/skillIcons");
	std::string icon = skillId == SpecialButtonId::eDefault ? "default_icon" : "drop_weapon_icon";
	if(skillId != SpecialButtonId::eDefault && skillId != SpecialButtonId::eDropWeapon) {
		const SkillRow *skill = the<SkillCfg>().get(skillId);
		if(!skill)
			return nullptr;
		icon = std::to_string(skill->icon);
	}
	return frameNamed("skillIcon/" + icon + (small ? "s.png" : ".png"));
}

std::shared_ptr<Sprite> getSkillIcon(int skillId, bool small)
{
	return spriteOf(getSkillIconSF(skillId, small));
}
