/*
 * Turns careers, NPC and monster ids and skill ids into portrait paths or sprites. Table rows or
 * fixed names give the name of a file or frame, the<Frames>() supplies the frame, and createSprite
 * wraps it in a node. A failed lookup is passed along as an empty path or a null pointer, so it is
 * enough to test the end result.
 */
#include "ui/Portraits.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/NpcCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include "features/role/RoleController.h"

namespace {
constexpr Vec2 FAN_FIGURE_OFFSET{-25, -25};

// An empty name stays empty instead of becoming the bare folder, so that a missing portrait can be
// recognised by empty(), as createRoleHeadSprite does.
HeadAndHalf portraitFiles(const std::string &head, const std::string &half)
{
	const std::string folder = "images/headandhalf/";
	return {head.empty() ? head : folder + head, half.empty() ? half : folder + half};
}

std::shared_ptr<Sprite> createSprite(const FramePtr &frame)
{
	// Passing null on allows the result of a frame lookup to be handed in unchecked.
	if(!frame)
		return nullptr;
	auto sprite = std::make_shared<Sprite>();
	sprite->setFrame(frame);
	return sprite;
}

FramePtr findFrame(const std::string &name)
{
	FramePtr frame = the<Frames>().find(name);
	if(!frame)
		cclog("can not get sprite frame by name:%s", name);
	return frame;
}

const char *getMainRoleHalfFrame(int career)
{
	switch(career) {
	case Career::eSword: return "113/jifengnv.png";
	case Career::eFefan: return "113/yushen.png";
	default: return "113/baj.png";
	}
}
}

HeadAndHalf getRolePortraitFiles(int career, int gender)
{
	// A row with id 0 counts as no match. It is logged, but the paths are still built from its
	// fields.
	const RoleTpltRow &row = the<RoleTpltCfg>().getByCareerGender(career, gender);
	if(!row.id)
		ccwarn("incorrect career %d, sex %d", career, gender);
	return portraitFiles(row.headimg, row.halfimg);
}

HeadAndHalf getHeadAndHalf(ObjType::Value kind, int id)
{
	if(kind == ObjType::eNPC) {
		const NpcRow *npc = the<NpcCfg>().get(id);
		return npc ? portraitFiles(npc->npc_head, npc->npc_img) : HeadAndHalf();
	}
	if(kind == ObjType::eMonster) {
		const MonsterRow *monster = the<MonsterCfg>().get(id);
		return monster ? portraitFiles(monster->headImg, monster->monster_img) : HeadAndHalf();
	}
	// Any other kind gives two empty paths, the same result as an NPC or monster id without a row.
	cclog("unknow obj type %d", int(kind));
	return {};
}

std::shared_ptr<Sprite> createRoleHeadSprite(int career, int gender)
{
	const std::string head = getRolePortraitFiles(career, gender).head;
	return head.empty() ? nullptr : createSprite(the<Frames>().loadPicture(head));
}

std::shared_ptr<Sprite> createMainRoleHalf()
{
	const int career = the<RoleController>().get_career();
	// The sheet is added first because the next line looks up a frame by name.
	the<Frames>().addSheet("armature/1130");
	const auto half = createSprite(findFrame(getMainRoleHalfFrame(career)));
	// The figure of this career is moved 25 units left and down, while the others keep their
	// default position.
	if(half && career == Career::eFefan)
		half->setPosition(FAN_FIGURE_OFFSET);
	return half;
}

std::shared_ptr<Sprite> getCareerIcon(int career)
{
	switch(career) {
	case Career::eSpear: return createSprite(findFrame("common_bazhunxiaotubiao.png"));
	case Career::eSword: return createSprite(findFrame("common_jiyingxiaotubiao.png"));
	case Career::eFefan: return createSprite(findFrame("common_yushenxiaotubiao.png"));
	default: ccwarn("unknown career %d", career); return nullptr;
	}
}

FramePtr getSkillIconSF(int skillId, bool small)
{
	the<Frames>().addSheet("images/skillIcons/skillIcons"); // has no effect if the sheet is loaded already

	std::string icon;
	// The special ids are compared before the table is asked, so they need no row there.
	if(skillId == SpecialButtonId::eDefault)
		icon = "default_icon";
	else if(skillId == SpecialButtonId::eDropWeapon)
		icon = "drop_weapon_icon";
	else if(const SkillRow *skill = the<SkillCfg>().get(skillId))
		icon = std::to_string(skill->icon);
	else
		return nullptr;
	// A skill whose icon is 12 gives "skillIcon/12.png", or "skillIcon/12s.png" if `small` is set.
	return findFrame("skillIcon/" + icon + (small ? "s.png" : ".png"));
}

std::shared_ptr<Sprite> getSkillIcon(int skillId, bool small)
{
	return createSprite(getSkillIconSF(skillId, small));
}
