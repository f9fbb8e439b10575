#include "battle/skill/Summons.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Obj.h"
#include "battle/show/BattleShow.h"
#include "config/Registry.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include "core/Random.h"
#include "core/Texts.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "scene/map/MapLayer.h"

namespace {
constexpr int APPEARS = 302; // id of the effect that is shown where a fighter appears or vanishes
constexpr float BEFORE_SCREEN = 450;
constexpr Speech LINE{.showTime = 4};
// Value of the skill effect for a general who appears beside the summoner. With any other value, the general walks in
// from outside the screen.
constexpr int BESIDE = 0;

// A place beside the summoner, but within the area of the fight.
Vec2 placeBesideSummoner(const Obj &user, double dx, double dy)
{
	Vec2 at = user.position() + Vec2{float(user.isFaceLeft() ? -dx : dx), float(dy)};
	if(const auto area = user.actArea ? user.actArea : user.scene()->areas.current)
		at.y = std::clamp(at.y, area->y, area->top());
	return at;
}

// Says one of the lines that belong to the key, with the general's name inserted.
void greet(AssistNPC &general, const std::string &key)
{
	const auto lines = split(the<Registry>().get("inBattleDialog." + key, std::string()), "#");
	if(lines.empty())
		return;
	std::string line = lines[the<ShowRandom>().fromOneTo(lines.size()) - 1];
	if(const size_t place = line.find("%s"); place != line.npos)
		line.replace(place, 2, general.row.name);
	general.say(line, LINE);
}

void join(const Obj &user, const std::shared_ptr<Obj> &made, Vec2 at)
{
	made->setPosition(at);
	made->actArea = user.actArea ? user.actArea : user.scene()->areas.current;
	made->subArea = user.subArea; // so that obstacles stop the new fighter, too
	made->followOrient(user);
	user.scene()->objJoinScene(made);
	if(made->brain)
		made->brain->start();
}
}

void summonGeneral(const DueSkillEffect &due)
{
	const SkillValue &who = due.effect.actValue1, &where = due.effect.actValue2;
	const auto general = std::dynamic_pointer_cast<AssistNPC>(the<ObjMgr>().create(ObjType::eAssistNPC, who.number));
	if(!general)
		return;
	cclog("summon AssistNPC:%d", int(who.number));
	general->side.caller = due.user.getInstID();
	const bool walksIn = where.number != BESIDE;
	const Scene &scene = *due.user.scene();
	join(due.user, general,
		 walksIn ? Vec2{scene.visibleRect.x - BEFORE_SCREEN, due.user.position().y}
				 : placeBesideSummoner(due.user, where.at(2), where.at(3)));
	if(MainRole *hero = scene.hero(); hero && who.at(3) == 1)
		hero->followers->addFollower(*general);
	if(walksIn)
		general->entrance.walkToMainRole();
	if(who.at(2) > 0)
		general->setDuration(who.at(2));
	if(where.list.size() >= 4)
		greet(*general, where.list[3]);
}

void summonMonster(const DueSkillEffect &due)
{
	if(!due.user.authority().isBattleDecidedHere()) // the server summons monsters
		return;
	const int id = due.effect.actValue1.number;
	const auto monster = the<ObjMgr>().create(ObjType::eMonster, id);
	if(!monster)
		return;
	cclog("summon monster:%d", id);
	join(due.user, monster, placeBesideSummoner(due.user, due.effect.actValue2.number, due.effect.actValue2.at(2)));
	the<MapLayer>().incMonsterCountInCurArea();
	if(BattleShow *show = due.user.battleShow())
		show->playEffect(APPEARS, 1, *monster);
	due.user.authority().onSummoned(*monster, due.user);
}
