#include "features/skill/SkillStage.h"
#include "config/tables/RoleTpltCfg.h"
#include "config/tables/SkillCfg.h"
#include "features/role/RoleController.h"
#include "scene/Dress.h"
#include "scene/ObjMgr.h"
#include "scene/actors/Role.h"

namespace {
constexpr Vec2 HOME{-60, 0};
constexpr float DEEP = 10, AWAY = 20;
constexpr double PAUSE = 0.4; // seconds, before he steps back to his place
}

SkillStage::SkillStage(float halfWidth)
{
	auto &people = make<Node>();
	show = std::make_unique<BattleShow>(people, make<Node>());
	scene.show = show.get();
	scene.areas.current = Rect{-halfWidth, -DEEP, 2 * halfWidth, 2 * DEEP};
	const auto &role = the<RoleController>();
	const RoleTpltRow &look = the<RoleTpltCfg>().getByCareerGender(role.get_career(), role.get_gender());
	hero = std::dynamic_pointer_cast<Role>(the<ObjMgr>().create(ObjType::eRole, look.res_id));
	hero->mCareer = role.get_career();
	hero->mGender = role.get_gender();
	hero->standLook = "fightIdle";
	hero->setPosition(HOME);
	scene.objJoinScene(hero);
	hero->stand({}, true);
	dress();
	everyFrame([this](double dt) { step(dt); });
}

SkillStage::~SkillStage()
{
	scene.clear();
}

void SkillStage::dress()
{
	Dress worn = wornByHero();
	worn.title = worn.jadeStones = 0;
	::dress(*hero, worn);
}

void SkillStage::perform(int skillId, int level)
{
	const SkillMoveLevelRow *move = the<SkillCfg>().getSkillMoveLevel(skillId, level, 1);
	if(!move)
		return;
	hero->clearState();
	hero->setPosition(HOME);
	hero->turnRight();
	hero->demoSkillMove(*move);
}

// Skills carry him along; he walks back.
void SkillStage::step(double dt)
{
	scene.step(dt);
	const bool rests = !hero->currentAct() && !hero->goesOn();
	restedFor = rests ? restedFor + dt : 0;
	if(restedFor < PAUSE)
		return;
	if((hero->position() - HOME).length() > AWAY)
		hero->walkTo(HOME);
	else
		hero->turnRight();
}
