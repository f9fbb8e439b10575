/*
 * Builds the battle's HUD once from the match data of the current fight and then keeps it up to
 * date from events. The constructor creates the small map first, then fills the panels of both
 * teams and puts their dots on the map. After that, hits, revivals and departures all end in
 * showLife(), which finds the fighter's panel by id: the two main panels through findMainPanel(),
 * the others through teamMates. Battle events which this HUD doesn't show itself go on to the
 * usual HUD.
 */
#include "features/team3v3/Team3v3FightingUI.h"
#include "app/GameMgr.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Obj.h"
#include "core/MultiLang.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "features/team3v3/FlagFight.h"
#include "features/team3v3/Team3v3Controller.h"
#include "hud/Huds.h"
#include "hud/MiniMap.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/Monster.h"
#include "scene/map/MapLayer.h"
#include "ui/FloatingMsg.h"
#include "ui/Portraits.h"

namespace {
constexpr FighterPanel::Look LOOK{"zhandojiemian_hongtiao.png", "zhandojiemian_lantiao.png"};
// Indexed by career - 1, so the order must follow the career numbers 1 to 3.
constexpr const char *CAREER_PORTRAITS[] = {"dqz_bazhun.png", "dqz_jiying.png", "dqz_yushen.png"};
// The map's pictures of the guarded objects, from left to right.
constexpr const char *GUARDED_OBJECTS[] = {"dqz_hongqi.png",	   "dqz_hongdiaoxiang.png", "dqz_hongdiaoxiang.png",
										   "dqz_landiaoxiang.png", "dqz_landiaoxiang.png",	"dqz_lanqi.png"};
}

Team3v3FightingUI::Team3v3FightingUI()
	: Hud("ui/team_3v3_fighting_ui"), hero(*this, "Main", false, LOOK), enemy(*this, "Enemy", true, LOOK),
	  reviveCountdown("common_num_yellow_",
					  {&node<Sprite>("recover_count_down_1"), &node<Sprite>("recover_count_down_2"),
					   &node<Sprite>("recover_count_down_3"), &node<Sprite>("recover_count_down_4")})
{
	// These panels stay hidden until showTeamMate() fills them, so a team with fewer members
	// leaves no empty panel behind.
	for(const char *panel : {"nodeTeammate1", "nodeTeammate2", "nodeDefender1", "nodeDefender2"})
		node(panel).setVisible(false);
	moveExitButtonBelowTeam();
	statisticsSubscription = the<Event>().Register(ON_3V3_STATISTICS_CHANGED, [this] { showStatistics(); });
	reviveSubscription = the<Event>().Register(ON_REVIVE, [this](const Obj &fighter) { onRevived(fighter); });
	leaveSubscription = the<GameSocket>().subscribeTo<ObjectLeftScene>(
		[this](const ObjectLeftScene &message) { onFighterLeft(message.instance_id); });

	// Without a running fight the ids stay unset and there is no map, so nothing below may run.
	const auto *fight = the<SceneFeatures>().getCurrentBout<FlagFight>();
	if(!fight)
		return;
	// Must come before showTeam(), which adds the dots of the players to this map.
	createMiniMap();

	// The player's own team has red dots only if it fights in the red camp; otherwise the two
	// pictures are swapped.
	const char *ownDot = "dqz_hongdian.png", *enemyDot = "dqz_landian.png"; // red and blue
	if(fight->match.self_camp != CampType::RED)
		std::swap(ownDot, enemyDot);
	heroId = the<RoleController>().getRoleID();
	// The large panel on the other side belongs to the opponents' leader, while the one on this
	// side shows the player, whether leader or not.
	enemyId = fight->match.defender_team_info.leader_id;
	showTeam(fight->match.self_team_info, heroId, hero, {{"nodeTeammate1", "nodeTeammate2"}, ownDot});
	showTeam(fight->match.defender_team_info, enemyId, enemy, {{"nodeDefender1", "nodeDefender2"}, enemyDot});

	// Runs after showTeam(), because showLife() ignores ids that have no panel yet. The objects'
	// current life replaces the values from the match data.
	for(const Obj *obj : the<Scene>().getObjs()) // The fight may already be running when the player enters.
		if(obj->attr.hpLim > 0)
			showLife(*obj);
	showStatistics();
}

// Moves the exit button of the usual HUD, which would be covered by the panels of this one.
void Team3v3FightingUI::moveExitButtonBelowTeam()
{
	constexpr float Y_BELOW_TEAM = -238;
	const Hud *usualHud = the<Huds>().at(HudKind::fighting);
	Node *exitButton = usualHud ? usualHud->find("btnExit") : nullptr;
	if(exitButton)
		exitButton->setY(Y_BELOW_TEAM);
}

// ---------------------------------------------------------------- the two teams

void Team3v3FightingUI::createMiniMap()
{
	auto guardedObjects = the<Scene>().getAreaMonsters();
	// The scene's order needn't match the pictures in GUARDED_OBJECTS, which are assigned by index
	// from left to right.
	std::ranges::sort(guardedObjects, {}, [](const Monster *guarded) { return guarded->position().x; });

	Node &mapNode = node("nodeMiniMap");
	// The map fills the space between the panels of the two teams, which are scaled to the screen.
	const float hudWidth = the<Theatre>().visibleSize().width / the<GameMgr>().getScaleFactor();
	// Leaves the same margin on the right as on the left: with a HUD 1000 wide and the map at x =
	// 200, the map becomes 600 wide.
	mapNode.setSize({hudWidth - 2 * mapNode.position().x, mapNode.size().height});

	Size battlefield = the<MapLayer>().getTileMapSize();
	// If the first object stands at y = 300, the height becomes 600, and 300 is just half of it.
	if(!guardedObjects.empty()) // This height puts the guarded objects on the middle line of the small map.
		battlefield.height = 2 * guardedObjects.front()->position().y;
	map = &mapNode.addNew<MiniMap>(std::make_shared<Panel>("dqz_diban.png", mapNode.size()), battlefield);

	// Stops at the shorter of the two lists, so neither a missing nor an additional object leads
	// past the end.
	for(size_t i = 0; i < std::min(guardedObjects.size(), std::size(GUARDED_OBJECTS)); i++)
		map->addLegendWithSpecificLocation(std::make_shared<Sprite>(GUARDED_OBJECTS[i]), guardedObjects[i]->getInstID(),
										   MiniMap::CENTER_Y);
}

// Shows the main player in the panel in the corner, and the other members below it.
void Team3v3FightingUI::showTeam(const DATA_TEAM_INFO_DETAIL &team, ObjId mainPlayerId, FighterPanel &mainPanel,
								 const TeamLook &look)
{
	size_t shownTeamMates = 0;
	for(auto &member : team.team_members) {
		// A place without a player id is empty.
		if(!member.player_id)
			continue;
		// Each member gets a dot, even one for whom no panel is left.
		map->addLegend(std::make_shared<Sprite>(look.dot), member.player_id);

		if(member.player_id == mainPlayerId) {
			const auto &attr = member.battle_attr;
			mainPanel.showIdentity(member.name, member.lv, createRoleHeadSprite(member.career, member.gender));
			mainPanel.showLife(attr.hp, attr.hpLim, false);
			mainPanel.showForce(attr.force, attr.forceLim);
		} else if(shownTeamMates < std::size(look.teamMatePanels)) {
			showTeamMate(node(look.teamMatePanels[shownTeamMates]), member);
			shownTeamMates++;
		}
	}
}

void Team3v3FightingUI::showTeamMate(Node &panel, const DATA_TEAM_MEMBER &teamMate)
{
	// The numbers are the tags of the panel's children in the layout and must agree with it.
	enum ChildTag { PORTRAIT = 1, DEFEATED_MARK, NAME, LIFE };
	// A career outside the known range keeps the picture from the layout. Career 2, for example,
	// takes the picture at index 1.
	if(teamMate.career >= 1 && teamMate.career <= std::ssize(CAREER_PORTRAITS))
		panel.requireChild<Sprite>(PORTRAIT).setFrame(CAREER_PORTRAITS[teamMate.career - 1]);
	panel.requireChild<Label>(NAME).setText(teamMate.name);
	// From here on showLife() can find this player. The pointers refer to children of the panel.
	teamMates[teamMate.player_id] = {&panel.requireChild<Gauge>(LIFE), &panel.requireChild(DEFEATED_MARK)};
	panel.setVisible(true);
}

FighterPanel *Team3v3FightingUI::findMainPanel(ObjId fighterId)
{
	if(!fighterId) // `enemyId` may be empty, too
		return nullptr;
	if(fighterId == heroId)
		return &hero;
	if(fighterId == enemyId)
		return &enemy;
	return nullptr;
}

// ---------------------------------------------------------------- life, force and statistics

void Team3v3FightingUI::battleEventListener(const BattleEvent &event)
{
	// Hits and changes of force end here and are not passed to the usual HUD.
	if(event.type == EventType::eBattleHit)
		return showLife(*event.obj);

	if(event.type == EventType::eRoleForceUpdate) {
		// Only the two main panels show force, so changes for team mates are dropped.
		if(FighterPanel *panel = findMainPanel(event.obj->getInstID()))
			panel->showForce(event.obj->attr.force, event.obj->attr.forceLim);
		return;
	}

	if(Hud *usualHud = the<Huds>().at(HudKind::fighting))
		usualHud->battleEventListener(event);
}

void Team3v3FightingUI::showLife(const Obj &fighter)
{
	showLife(fighter.getInstID(), fighter.attr.hp, fighter.attr.hpLim);
}

void Team3v3FightingUI::showLife(ObjId fighterId, double life, double limit)
{
	// The marks are set both ways each time, so the same call that marks a defeated fighter also
	// removes the mark after a revival.
	const bool isDefeated = life <= 0;
	if(FighterPanel *panel = findMainPanel(fighterId)) {
		panel->showLife(life, limit, true);
		node(panel == &hero ? "sprMainBeKilled" : "sprEnemyBeKilled").setVisible(isDefeated);
		return;
	}

	const auto it = teamMates.find(fighterId);
	if(it == teamMates.end())
		return;
	const TeamMate &teamMate = it->second;
	// Life may fall below zero, but the gauge shouldn't: -20 of 100 is shown as 0.
	teamMate.life->setPercent(toPercent(std::max(0.0, life), limit));
	teamMate.defeatedMark->setVisible(isDefeated);
}

// Shows a player who has left the battle like a defeated one, who doesn't come back.
void Team3v3FightingUI::onFighterLeft(ObjId fighterId)
{
	const auto *fight = the<SceneFeatures>().getCurrentBout<FlagFight>();
	if(!fight || !the<Team3v3Controller>().isInOrEnteringFight())
		return;
	// The message carries only an id, so the name and the life limit come from the match data,
	// which still lists the player.
	for(const auto *team : {&fight->match.self_team_info, &fight->match.defender_team_info})
		for(auto &member : team->team_members)
			if(member.player_id == fighterId) {
				showLife(fighterId, 0, member.battle_attr.hpLim);
				showFailMsg(member.name + text("multiCopy.teammate_quit_fight"));
			}
}

void Team3v3FightingUI::onRevived(const Obj &fighter)
{
	showLife(fighter);
	// Other fighters' revivals must not end the hero's countdown.
	if(fighter.getInstID() == heroId)
		stopRecoverTimer();
}

void Team3v3FightingUI::showStatistics()
{
	const FlagBattleFighterScore &statistics = the<Team3v3Controller>().getOwnStatistics();
	node<Label>("labelKill").setText(std::to_string(statistics.total_kill));
	node<Label>("labelAssist").setText(std::to_string(statistics.total_assist));
	node<Label>("labelBeKilled").setText(std::to_string(statistics.total_bekilled));
}

// ---------------------------------------------------------------- countdown to the hero's revival

void Team3v3FightingUI::startRecoverTimer(double seconds)
{
	// Kept as the whole of which updateView() shows the remaining part.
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
	// The gauge empties as time passes: with 4 of 10 seconds left it stands at 40 percent.
	if(node("nodeRecover").visible())
		node<Gauge>("gaugeRecover").setPercent(toPercent(reviveCountdown.get_remain_time(), countdownSeconds));
}
