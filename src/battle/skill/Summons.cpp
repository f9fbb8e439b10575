/*
 * Puts a general or a monster into the summoner's scene when a skill effect falls due. Both
 * functions create the fighter from the id in the effect's first value, give up silently if that
 * yields nothing suitable, and leave placing and starting it to `addFighter`. A general may also
 * follow the hero, have a time limit and say a greeting. A monster is created only where the
 * battle is decided; it is then counted for its area and reported to the authority.
 */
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
// A place beside the summoner, but within the area of the fight.
Vec2 getPlaceBesideSummoner(const Obj &summoner, double forward, double up)
{
	// With `forward` 100, the place is at x - 100 for a summoner who faces left, and at x + 100
	// otherwise.
	Vec2 place = summoner.position() + Vec2{float(summoner.isFaceLeft() ? -forward : forward), float(up)};
	// The summoner's own area takes precedence over the scene's current one. Only y is clamped; x
	// may lie outside the area.
	if(const auto area = summoner.actArea ? summoner.actArea : summoner.scene()->areas.current)
		place.y = std::clamp(place.y, area->y, area->top());
	return place;
}

// Says one of the lines that belong to the key, with the general's name inserted.
void greet(AssistNPC &general, const std::string &key)
{
	const auto lines = split(the<Registry>().get("inBattleDialog." + key, std::string()), "#");
	if(lines.empty())
		return;
	std::string line = lines[the<ShowRandom>().fromOneTo(lines.size()) - 1];
	const size_t placeholder = line.find("%s");
	// Only the first placeholder is replaced. A line without one is said as it is.
	if(placeholder != line.npos)
		line.replace(placeholder, 2, general.row.name);
	general.say(line, {.showTime = 4});
}

// The brain starts last, so that it finds the fighter's place, areas, facing and scene already
// set.
void addFighter(const Obj &summoner, const std::shared_ptr<Obj> &fighter, Vec2 position)
{
	fighter->setPosition(position);
	fighter->actArea = summoner.actArea ? summoner.actArea : summoner.scene()->areas.current;
	fighter->subArea = summoner.subArea; // so that obstacles stop the new fighter, too
	fighter->followOrient(summoner);
	summoner.scene()->objJoinScene(fighter);
	if(fighter->brain)
		fighter->brain->start();
}
}

void summonGeneral(const DueSkillEffect &due)
{
	// The first value holds the id, then the duration at 2 and the follow flag at 3. The second
	// holds the way of appearing, the offsets at 2 and 3, and the key of the greeting in
	// `list[3]`.
	const SkillValue &generalValue = due.effect.actValue1, &placeValue = due.effect.actValue2;
	const int monsterId = generalValue.number;
	const auto general = std::dynamic_pointer_cast<AssistNPC>(the<ObjMgr>().create(ObjType::eAssistNPC, monsterId));
	if(!general)
		return;
	cclog("summon AssistNPC:%d", monsterId);
	// Has to precede `addFighter`, which already starts the general's brain.
	general->side.caller = due.user.getInstID();

	// If the visible area begins at x = 1000, a general who doesn't appear beside the summoner
	// starts at 550 and walks in from there.
	constexpr float DISTANCE_FROM_SCREEN = 450;
	const Scene &scene = *due.user.scene();
	const bool appearsBesideSummoner = placeValue.number == 0;
	if(appearsBesideSummoner)
		addFighter(due.user, general, getPlaceBesideSummoner(due.user, placeValue.at(2), placeValue.at(3)));
	else
		addFighter(due.user, general, {scene.visibleRect.x - DISTANCE_FROM_SCREEN, due.user.position().y});

	MainRole *hero = scene.hero();
	const bool followsHero = generalValue.at(3) == 1;
	if(hero && followsHero)
		hero->followers->addFollower(*general);
	if(!appearsBesideSummoner)
		general->entrance.walkToMainRole();

	const double seconds = generalValue.at(2);
	if(seconds > 0)
		general->setDuration(seconds);
	const bool hasGreeting = placeValue.list.size() >= 4;
	if(hasGreeting)
		greet(*general, placeValue.list[3]);
}

void summonMonster(const DueSkillEffect &due)
{
	if(!due.user.authority().isBattleDecidedHere()) // the server summons monsters
		return;

	constexpr int APPEARANCE_EFFECT_ID = 302;
	const int monsterId = due.effect.actValue1.number;
	const auto monster = the<ObjMgr>().create(ObjType::eMonster, monsterId);
	if(!monster)
		return;
	cclog("summon monster:%d", monsterId);
	const SkillValue &offset = due.effect.actValue2;
	// Here the forward offset is the value's own number and the upward one is at 2, one place
	// earlier than for a general.
	addFighter(due.user, monster, getPlaceBesideSummoner(due.user, offset.number, offset.at(2)));
	// Reached only if the monster was created, so a failed summon doesn't change the count.
	the<MapLayer>().waves.incMonsterCountInCurArea();
	if(BattleShow *show = due.user.battleShow())
		show->playEffect(APPEARANCE_EFFECT_ID, 1, *monster);
	due.user.authority().onSummoned(*monster, due.user);
}
