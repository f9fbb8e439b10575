#include "features/team3v3/Team3v3FightingUI.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Obj.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/role/RoleController.h"
#include "features/team3v3/FlagFight.h"
#include "features/team3v3/Team3v3Controller.h"
#include "hud/Huds.h"
#include "hud/MiniMap.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/Monster.h"
#include "scene/map/MapLayer.h"
#include "ui/Portraits.h"

namespace {
constexpr FighterPanel::Look LOOK{"zhandojiemian_hongtiao.png", "zhandojiemian_lantiao.png"};
constexpr const char *CAREERS[] = {"dqz_bazhun.png", "dqz_jiying.png", "dqz_yushen.png"};
constexpr const char *RED_DOT = "dqz_hongdian.png", *BLUE_DOT = "dqz_landian.png";
// The map's pictures of the guarded objects, from left to right.
constexpr const char *GUARDED[] = {"dqz_hongqi.png",	   "dqz_hongdiaoxiang.png", "dqz_hongdiaoxiang.png",
								   "dqz_landiaoxiang.png", "dqz_landiaoxiang.png",	"dqz_lanqi.png"};

enum Part { HEAD = 1, FALLEN, NAME, LIFE };
}

Team3v3FightingUI::Team3v3FightingUI()
	: Hud("ui/team_3v3_fighting_ui"), hero(*this, "Main", false, LOOK), enemy(*this, "Enemy", true, LOOK),
	  reviveCountdown("common_num_yellow_",
					  {&node<Sprite>("recover_count_down_1"), &node<Sprite>("recover_count_down_2"),
					   &node<Sprite>("recover_count_down_3"), &node<Sprite>("recover_count_down_4")})
{
	for(const char *panel : {"nodeTeammate1", "nodeTeammate2", "nodeDefender1", "nodeDefender2"})
		node(panel).setVisible(false);
	moveExitButtonBelowTeam();
	statisticsSubscription = the<Event>().Register(ON_3V3_STATISTICS_CHANGED, [this] { showStatistics(); });
	reviveSubscription = the<Event>().Register(ON_REVIVE, [this](const Obj &who) { onRevived(who); });
	const auto *fight = the<SceneFeatures>().getCurrentBout<FlagFight>();
	if(!fight)
		return;
	createMiniMap();
	const bool red = fight->match.self_camp == CampType::RED;
	heroId = the<RoleController>().getRoleID();
	enemyId = fight->match.defender_team_info.leader_id;
	showTeam(fight->match.self_team_info, heroId, hero, {"nodeTeammate", red ? RED_DOT : BLUE_DOT});
	showTeam(fight->match.defender_team_info, enemyId, enemy, {"nodeDefender", red ? BLUE_DOT : RED_DOT});
	for(const Obj *obj : the<Scene>().getObjs()) // The fight may already be running when the player enters.
		if(obj->attr.hpLim > 0)
			showLife(*obj);
	showStatistics();
}

// Moves the exit button of the usual HUD, which would be covered by the panels of this one.
void Team3v3FightingUI::moveExitButtonBelowTeam()
{
	constexpr float BELOW_COMPANIONS = -238;
	if(const Hud *below = the<Huds>().at(HudKind::fighting))
		if(Node *exit = below->find("btnExit"))
			exit->setY(BELOW_COMPANIONS);
}

// ---------------------------------------------------------------- the two teams

void Team3v3FightingUI::createMiniMap()
{
	Node &place = node("nodeMiniMap");
	auto guarded = the<Scene>().getAreaMonsters();
	std::ranges::sort(guarded, {}, [](const Monster *it) { return it->position().x; });
	Size field = the<MapLayer>().getTileMapSize();
	if(!guarded.empty()) // This height puts the guarded objects on the middle line of the small map.
		field.height = 2 * guarded.front()->position().y;
	map = &place.addNew<MiniMap>(std::make_shared<Panel>("dqz_diban.png", place.size()), field);
	for(size_t i = 0; i < std::min(guarded.size(), std::size(GUARDED)); i++)
		map->addLegendWithSpecificLocation(std::make_shared<Sprite>(GUARDED[i]), guarded[i]->getInstID(),
										   MiniMap::CENTER_Y);
}

void Team3v3FightingUI::showTeam(const DATA_TEAM_INFO_DETAIL &team, ObjId mainPlayerId, FighterPanel &mainPanel,
								 const Side &side)
{
	int companion = 0;
	for(auto &who : team.team_members) {
		if(!who.player_id)
			continue;
		map->addLegend(std::make_shared<Sprite>(side.dot), who.player_id);
		if(who.player_id == mainPlayerId) {
			const auto &attr = who.battle_attr;
			mainPanel.showIdentity(who.name, who.lv, createRoleHeadSprite(who.career, who.gender));
			mainPanel.showLife(attr.hp, attr.hpLim, false);
			mainPanel.showForce(attr.force, attr.forceLim);
		} else if(Node *place = find(side.companions + std::to_string(++companion)))
			showTeamMate(*place, who);
	}
}

void Team3v3FightingUI::showTeamMate(Node &panel, const DATA_TEAM_MEMBER &teamMate)
{
	if(teamMate.career >= 1 && teamMate.career <= std::ssize(CAREERS))
		panel.requireChild<Sprite>(HEAD).setFrame(CAREERS[teamMate.career - 1]);
	panel.requireChild<Label>(NAME).setText(teamMate.name);
	companions[teamMate.player_id] = {&panel.requireChild<Gauge>(LIFE), &panel.requireChild(FALLEN)};
	panel.setVisible(true);
}

FighterPanel *Team3v3FightingUI::findMainPanel(ObjId fighterId)
{
	return !fighterId ? nullptr : fighterId == heroId ? &hero : fighterId == enemyId ? &enemy : nullptr;
}

// ---------------------------------------------------------------- life, force and statistics

void Team3v3FightingUI::battleEventListener(const BattleEvent &event)
{
	if(event.type == EventType::eBattleHit)
		return showLife(*event.obj);
	if(event.type != EventType::eRoleForceUpdate) {
		if(Hud *below = the<Huds>().at(HudKind::fighting))
			below->battleEventListener(event);
	} else if(FighterPanel *panel = findMainPanel(event.obj->getInstID()))
		panel->showForce(event.obj->attr.force, event.obj->attr.forceLim);
}

void Team3v3FightingUI::showLife(const Obj &fighter)
{
	const bool fallen = fighter.attr.hp <= 0;
	if(FighterPanel *panel = findMainPanel(fighter.getInstID())) {
		panel->showLife(fighter.attr.hp, fighter.attr.hpLim, true);
		node(panel == &hero ? "sprMainBeKilled" : "sprEnemyBeKilled").setVisible(fallen);
	} else if(const auto it = companions.find(fighter.getInstID()); it != companions.end()) {
		it->second.life->setPercent(toPercent(std::max(0.0, fighter.attr.hp), fighter.attr.hpLim));
		it->second.fallen->setVisible(fallen);
	}
}

void Team3v3FightingUI::onRevived(const Obj &fighter)
{
	showLife(fighter);
	if(fighter.getInstID() == heroId)
		stopRecoverTimer();
}

void Team3v3FightingUI::showStatistics()
{
	const SCMD24159 &told = the<Team3v3Controller>().getOwnStatistics();
	node<Label>("labelKill").setText(std::to_string(told.total_kill));
	node<Label>("labelAssist").setText(std::to_string(told.total_assist));
	node<Label>("labelBeKilled").setText(std::to_string(told.total_bekilled));
}

// ---------------------------------------------------------------- countdown to the hero's revival

void Team3v3FightingUI::startRecoverTimer(double seconds)
{
	countdownSeconds = seconds;
	node("recoverBlackLayer").setVisible(true);
	node("nodeRecover").setVisible(true);
	reviveCountdown.start(seconds);
}

void Team3v3FightingUI::stopRecoverTimer()
{
	node("recoverBlackLayer").setVisible(false);
	node("nodeRecover").setVisible(false);
	reviveCountdown.stop();
}

void Team3v3FightingUI::updateView(double)
{
	if(node("nodeRecover").visible())
		node<Gauge>("gaugeRecover").setPercent(toPercent(reviveCountdown.get_remain_time(), countdownSeconds));
}
