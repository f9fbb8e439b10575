/*
 * Builds the panel that tells the player how to pass a barrier. The factories create the panel and
 * let one of the show...Condition methods fill it from the configuration and the maps; if that
 * method returns false, there is nothing to show and the factory returns null. Conditions that
 * change by themselves refresh the panel every frame, while rescues are counted through
 * onCaptiveRescued. The progress bar is a separate part of the layout that stays hidden until
 * showProgressBar creates it, and setProgress has no effect before that.
 */
#include "hud/PassCondition.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/DungeonCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/Format.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "engine/TileMap.h"
#include "features/dungeon/DungeonController.h"
#include "hud/HudTimers.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapLayer.h"
#include "ui/Formats.h"
#include "ui/Portraits.h"

namespace {
constexpr int CONDITION_TAG = 1, PROGRESS_TAG = 2; // of the layout's parts

std::shared_ptr<const TileMap> loadMap(const DungeonRow &dungeon)
{
	return the<TileMaps>().load("map/" + std::to_string(dungeon.scene_res_id) + ".tmx");
}

// All objects of this group in the maps of the barrier.
std::vector<TileMap::Object> findMapObjects(int barrier, const std::string &groupName)
{
	// Maps that can't be loaded or lack the group are skipped, so the result may be empty.
	std::vector<TileMap::Object> objects;
	for(const DungeonRow *dungeon : the<DungeonCfg>().getAllDungeonsInBarrier(barrier))
		if(const auto map = loadMap(*dungeon))
			if(const TileMap::Group *group = map->findGroup(groupName))
				objects.insert(objects.end(), group->objects.begin(), group->objects.end());
	return objects;
}
}

PassCondition::PassCondition() : form(Layout::load("ui/tongguantiaojian"))
{
	add(form->root());
	form->root()->requireChild(PROGRESS_TAG).setVisible(false);
}

std::shared_ptr<PassCondition> PassCondition::create(const BarrierRow &barrier)
{
	using namespace BarrierPassCondition;
	const auto condition = std::make_shared<PassCondition>();
	const auto showByKind = [&] {
		switch(barrier.pass_condition) {
		case eResist: return condition->showResistCondition(barrier);
		case eRescue: return condition->showRescueCondition(barrier);
		case eStrike: return condition->showTimeCondition(barrier.time_limit, TimerType::eDungeon);
		case eEscort: return condition->showEscortCondition(barrier);
		case eKill: return condition->showKillCondition(barrier);
		case eEliminate: return condition->showEliminateCondition(barrier);
		default: return false;
		}
	};
	const bool hasCondition = showByKind();
	// If the kind has nothing to show, the panel made above is dropped here together with its
	// callbacks.
	return hasCondition ? condition : nullptr;
}

std::shared_ptr<PassCondition> PassCondition::createTimeLimit(double seconds, TimerType::Value timer)
{
	const auto condition = std::make_shared<PassCondition>();
	const bool hasLimit = condition->showTimeCondition(seconds, timer);
	return hasLimit ? condition : nullptr;
}

std::shared_ptr<PassCondition> PassCondition::create(const std::string &icon, std::function<std::string()> getText)
{
	const auto condition = std::make_shared<PassCondition>();
	// The callback holds a plain reference, because the panel owns it. A shared pointer in it
	// would keep the panel alive forever.
	condition->everyFrame([&condition = *condition, icon, getText = std::move(getText)](double) {
		condition.showCondition(icon, getText());
	});
	return condition;
}

std::shared_ptr<Node> PassCondition::createBanner(const std::string &text)
{
	constexpr float MARGIN = 10;
	const auto banner = std::make_shared<Node>();
	// The fade below runs on this empty parent node, so the panel and the label would stay opaque
	// without this.
	banner->passOpacityToChildren(true);
	const auto label = std::make_shared<Label>(text, TextStyle{.size = 18, .outline = 2});
	// A label of 100 x 20 gets a panel of 140 x 30.
	const Size size{label->size().width + 4 * MARGIN, label->size().height + MARGIN};
	banner->addNew<Panel>("common_heiditiao.png", size);
	banner->add(label);
	// The banner removes itself after STAYS + FADES seconds, so whoever adds it needn't keep track
	// of it.
	banner->run(sequence(wait(STAYS), fadeOut(FADES), removeSelf()));
	return banner;
}

void PassCondition::showCondition(const std::string &icon, const std::string &text)
{
	// The icon is only the middle part of the file name: "diyu" becomes "zhandojiemian_diyu.png".
	form->node<Sprite>("sprConditionType").setFrame("zhandojiemian_" + icon + ".png");
	form->node<Label>("ttfConditionDesc").setText(text);
}

// ---------------------------------------------------------------- conditions

bool PassCondition::showResistCondition(const BarrierRow &barrier)
{
	// The number of waves is the highest wave of any monster in the barrier's maps. Monsters in
	// waves 1, 1, 2 and 3 give 3, so the first wave is shown as "1/3". It is computed once, since
	// loading the maps every frame would be wasteful.
	int waves = 0;
	for(auto &monster : findMapObjects(barrier.id, "monster"))
		waves = std::max<int>(waves, monster.numberProperty("inWave"));

	everyFrame([this, waves](double) {
		const int currentWave = the<MapLayer>().waves.get_cur_monster_wave();
		const std::string progress = std::to_string(currentWave) + "/" + std::to_string(waves);
		showCondition("diyu", text("barrier.pass_condition_resist", progress));
	});
	return true;
}

bool PassCondition::showRescueCondition(const BarrierRow &barrier)
{
	// Each captive is attacked by one monster.
	for(auto &monster : findMapObjects(barrier.id, "monster"))
		if(monster.numberProperty("initState") == int(MonsterInitState::eAttackingNPC))
			captives++;
	showRescuedCount();
	return true;
}

void PassCondition::onCaptiveRescued()
{
	// Further rescues are ignored, so the count stops at, for example, "3/3".
	if(rescued >= captives)
		return;
	rescued++;
	showRescuedCount();
}

void PassCondition::showRescuedCount()
{
	const std::string progress = std::to_string(rescued) + "/" + std::to_string(captives);
	showCondition("yingjiu", text("barrier.pass_condition_rescue", progress));
}

bool PassCondition::showTimeCondition(double seconds, TimerType::Value type)
{
	if(seconds <= 0)
		return false;
	// Shows the whole limit until the timer exists. The callback below leaves the text alone while
	// there is no timer, so the last time also stays when the timer is gone.
	showCondition("tuxi", format_time(seconds));
	everyFrame([this, type](double) {
		if(const TimerUI *timer = the<HudTimers>().getTimerUIByType(type))
			showCondition("tuxi", format_time_millsec(std::max(timer->getCurTime(), 0.0)));
	});
	return true;
}

bool PassCondition::showKillCondition(const BarrierRow &barrier)
{
	// Only the last map of the barrier is searched for the boss. The first area whose "oneForAll"
	// is the id of a known monster supplies the name; if there is none, the barrier gets no panel.
	const DungeonRow *last = the<DungeonCfg>().getLastDungeonsInBarrier(barrier.id);
	const auto map = last ? loadMap(*last) : nullptr;
	const TileMap::Group *areas = map ? map->findGroup("area") : nullptr;
	if(!areas)
		return false;
	for(auto &area : areas->objects)
		if(const MonsterRow *boss = the<MonsterCfg>().get(area.numberProperty("oneForAll"))) {
			showCondition("podi", text("barrier.pass_condition_kill_boss") + boss->name);
			return true;
		}
	return false;
}

bool PassCondition::showEliminateCondition(const BarrierRow &)
{
	constexpr float PROGRESS_Y = -44; // below the text
	showCondition("jiandi", text("barrier.pass_condition_eliminate"));
	form->node("sprConditionDesc").setVisible(false); // the icon beside the text is enough
	// This only moves the progress part below the text. It remains hidden until showProgressBar is
	// called.
	form->root()->requireChild(PROGRESS_TAG).setY(PROGRESS_Y);
	hasLoopMapProgress = true;
	return true;
}

// Shows how far the hero's hindmost follower has come, over all maps of the barrier.
bool PassCondition::showEscortCondition(const BarrierRow &barrier)
{
	constexpr const char *ESCORTED_NPC = "1"; // the `npcType` in the map
	int npcId = 0;
	// There is no break, so if several NPCs have this type, the last one supplies the portrait.
	for(auto &npc : findMapObjects(barrier.id, "npc"))
		if(npc.property("npcType") == ESCORTED_NPC)
			npcId = std::atoi(npc.name.c_str());
	// 0 stands for both a missing NPC and one whose name in the map doesn't begin with a number,
	// since atoi returns 0 for it.
	if(!npcId) {
		ccwarn("can't find escape npc for barrier %d", barrier.id);
		return false;
	}

	std::map<int, float> mapStarts; // total width of the previous maps, by `barrier_order`
	float totalWidth = 0;
	for(const DungeonRow *dungeon : the<DungeonCfg>().getAllDungeonsInBarrier(barrier.id)) {
		// The start is stored before the map's own width is added. Widths of 1000, 800 and 1200
		// give the starts 0, 1000 and 1800 and a total of 3000. A follower at x = 200 in the
		// second map is then at 1200, which is 40 percent. A map that can't be loaded counts as 0
		// wide.
		mapStarts[dungeon->barrier_order] = totalWidth;
		const auto map = loadMap(*dungeon);
		totalWidth += map ? map->size().width : 0;
	}

	form->node<Sprite>("sprConditionDesc").setFrame("zhandojiemian_husong.png");
	form->root()->requireChild(CONDITION_TAG).setVisible(false);
	showProgressBar(getHeadAndHalf(ObjType::eMonster, npcId).head);
	everyFrame([this, mapStarts, totalWidth](double) {
		const auto mapStart = mapStarts.find(the<DungeonController>().getCurBarrierOrder());
		const MainRole *hero = the<Game>().getMainRole();
		// Starting at the far end lets the minimum find the hindmost follower. Without a hero, a
		// follower or a known map it stays there, and the bar shows 100 percent.
		float hindmostPosition = totalWidth;
		if(hero && mapStart != mapStarts.end())
			for(auto &follower : hero->followers->getFollowers())
				hindmostPosition = std::min(hindmostPosition, mapStart->second + follower->position().x);
		// The total is 0 if no map could be loaded, and dividing by it would give no usable
		// percentage.
		setProgress(totalWidth > 0 ? 100 * hindmostPosition / totalWidth : 0);
	});
	return true;
}

void PassCondition::showProgressBar(const std::string &portraitFile)
{
	constexpr Size PORTRAIT_SIZE{40, 40};
	form->root()->requireChild(PROGRESS_TAG).setVisible(true);
	Node &barPlace = form->node("nodeProgress"), &portraitPlace = form->node("nodeHead");
	// Clearing both places lets a second call replace the bar and the portrait instead of stacking
	// them. `bar` points to a removed node from here until it is set again below.
	barPlace.removeChildren();
	portraitPlace.removeChildren();

	bar = &barPlace.addNew<Gauge>("zhandojiemian_jindutiao.png");
	// Anchored at its left end, so the bar starts at the origin of its place and setProgress can
	// measure the portrait's x from 0.
	bar->setAnchor({0, 0.5f});
	if(!portraitFile.empty())
		portraitPlace.addNew<Sprite>(portraitFile).stretchTo(PORTRAIT_SIZE);
}

void PassCondition::setProgress(float percent)
{
	if(!bar)
		return;
	bar->setPercent(percent);
	// The portrait moves along with the end of the filled part: on a bar 250 wide, 40 percent puts
	// it at x = 100. There is no portrait if the file name was empty, and then the loop does
	// nothing.
	for(Node *portrait : form->node("nodeHead").children())
		portrait->setX(bar->size().width * percent / 100);
}
