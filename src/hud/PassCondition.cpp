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
constexpr int CONDITION = 1, PROGRESS = 2; // tags of the layout's parts
constexpr Size FACE{40, 40};
constexpr float UNDER_WORDS = -44;
constexpr const char *ESCORT = "1"; // the `npcType` of an NPC whom the hero escorts, in the map

std::shared_ptr<const TileMap> mapOf(const DungeonRow &dungeon)
{
	return the<TileMaps>().load("map/" + std::to_string(dungeon.scene_res_id) + ".tmx");
}

// All objects of this group in the maps of the barrier.
std::vector<TileMap::Object> placedIn(int barrier, const std::string &group)
{
	std::vector<TileMap::Object> all;
	for(const DungeonRow *dungeon : the<DungeonCfg>().getAllDungeonsInBarrier(barrier))
		if(const auto map = mapOf(*dungeon))
			if(const TileMap::Group *found = map->findGroup(group))
				all.insert(all.end(), found->objects.begin(), found->objects.end());
	return all;
}
}

PassCondition::PassCondition() : form(Layout::load("ui/tongguantiaojian"))
{
	add(form->root());
	form->root()->requireChild(PROGRESS).setVisible(false);
}

std::shared_ptr<PassCondition> PassCondition::create(const BarrierRow &barrier)
{
	using namespace BarrierPassCondition;
	const auto made = std::make_shared<PassCondition>();
	const auto fill = [&] {
		switch(barrier.pass_condition) {
		case eResist: return made->showResistCondition(barrier);
		case eRescue: return made->showRescueCondition(barrier);
		case eStrike: return made->showTimeCondition(barrier.time_limit, TimerType::eDungeon);
		case eEscort: return made->showEscortCondition(barrier);
		case eKill: return made->showKillCondition(barrier);
		case eEliminate: return made->showEliminateCondition(barrier);
		default: return false;
		}
	};
	return fill() ? made : nullptr;
}

std::shared_ptr<PassCondition> PassCondition::createTimeLimit(double seconds, TimerType::Value timer)
{
	const auto made = std::make_shared<PassCondition>();
	return made->showTimeCondition(seconds, timer) ? made : nullptr;
}

std::shared_ptr<PassCondition> PassCondition::create(const std::string &icon, std::function<std::string()> getText)
{
	const auto made = std::make_shared<PassCondition>();
	made->everyFrame(
		[it = made.get(), icon, getText = std::move(getText)](double) { it->showCondition(icon, getText()); });
	return made;
}

std::shared_ptr<Node> PassCondition::createBanner(const std::string &words)
{
	constexpr float MARGIN = 10;
	const auto strip = std::make_shared<Node>();
	strip->passOpacityToChildren(true);
	const auto label = std::make_shared<Label>(words, TextStyle{.size = 18, .outline = 2});
	strip->addNew<Panel>("common_heiditiao.png", Size{label->size().width + 4 * MARGIN, label->size().height + MARGIN});
	strip->add(label);
	strip->run(sequence(wait(STAYS), fadeOut(FADES), removeSelf()));
	return strip;
}

void PassCondition::showCondition(const std::string &icon, const std::string &words)
{
	form->node<Sprite>("sprConditionType").setFrame("zhandojiemian_" + icon + ".png");
	form->node<Label>("ttfConditionDesc").setText(words);
}

// ---------------------------------------------------------------- conditions

bool PassCondition::showResistCondition(const BarrierRow &barrier)
{
	int waves = 0;
	for(auto &monster : placedIn(barrier.id, "monster"))
		waves = std::max<int>(waves, monster.numberProperty("inWave"));
	everyFrame([this, waves](double) {
		const int now = the<MapLayer>().get_cur_monster_wave();
		showCondition("diyu", text("barrier.pass_condition_resist", std::to_string(now) + "/" + std::to_string(waves)));
	});
	return true;
}

bool PassCondition::showRescueCondition(const BarrierRow &barrier)
{
	for(auto &monster : placedIn(barrier.id, "monster"))
		captives += monster.numberProperty("initState") == int(MonsterInitState::eAttackingNPC);
	showRescuedCount();
	return true;
}

void PassCondition::onCaptiveRescued()
{
	if(rescued >= captives)
		return;
	rescued++;
	showRescuedCount();
}

void PassCondition::showRescuedCount()
{
	showCondition("yingjiu",
				  text("barrier.pass_condition_rescue", std::to_string(rescued) + "/" + std::to_string(captives)));
}

bool PassCondition::showTimeCondition(double seconds, TimerType::Value timer)
{
	if(seconds <= 0)
		return false;
	showCondition("tuxi", format_time(seconds));
	everyFrame([this, timer](double) {
		if(const TimerUI *left = the<HudTimers>().getTimerUIByType(timer))
			showCondition("tuxi", format_time_millsec(std::max(left->getCurTime(), 0.0)));
	});
	return true;
}

bool PassCondition::showKillCondition(const BarrierRow &barrier)
{
	const DungeonRow *last = the<DungeonCfg>().getLastDungeonsInBarrier(barrier.id);
	const auto map = last ? mapOf(*last) : nullptr;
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
	showCondition("jiandi", text("barrier.pass_condition_eliminate"));
	form->node("sprConditionDesc").setVisible(false); // the icon beside the text is enough
	form->root()->requireChild(PROGRESS).setY(UNDER_WORDS);
	return road = true;
}

// Shows how far the hero's hindmost follower has come, over all maps of the barrier.
bool PassCondition::showEscortCondition(const BarrierRow &barrier)
{
	int who = 0;
	for(auto &npc : placedIn(barrier.id, "npc"))
		if(npc.property("npcType") == ESCORT)
			who = std::atoi(npc.name.c_str());
	if(!who) {
		ccwarn("can't find escape npc for barrier %d", barrier.id);
		return false;
	}
	std::map<int, float> behind; // total width of the previous maps, by `barrier_order`
	float total = 0;
	for(const DungeonRow *dungeon : the<DungeonCfg>().getAllDungeonsInBarrier(barrier.id)) {
		behind[dungeon->barrier_order] = total;
		const auto map = mapOf(*dungeon);
		total += map ? map->size().width : 0;
	}
	form->node<Sprite>("sprConditionDesc").setFrame("zhandojiemian_husong.png");
	form->root()->requireChild(CONDITION).setVisible(false);
	showProgressBar(getHeadAndHalf(ObjType::eMonster, who).head);
	everyFrame([this, behind, total](double) {
		const auto before = behind.find(the<DungeonController>().getCurBarrierOrder());
		float last = total;
		if(const MainRole *hero = the<Game>().getMainRole(); hero && before != behind.end())
			for(auto &follower : hero->followers->getFollowers())
				last = std::min(last, before->second + follower->position().x);
		setProgress(total > 0 ? 100 * last / total : 0);
	});
	return true;
}

void PassCondition::showProgressBar(const std::string &portrait)
{
	form->root()->requireChild(PROGRESS).setVisible(true);
	Node &place = form->node("nodeProgress"), &face = form->node("nodeHead");
	place.removeChildren();
	face.removeChildren();
	bar = &place.addNew<Gauge>("zhandojiemian_jindutiao.png");
	bar->setAnchor({0, 0.5f});
	if(!portrait.empty())
		face.addNew<Sprite>(portrait).stretchTo(FACE);
}

void PassCondition::setProgress(float percent)
{
	if(!bar)
		return;
	bar->setPercent(percent);
	for(Node *head : form->node("nodeHead").children())
		head->setX(bar->size().width * percent / 100);
}
