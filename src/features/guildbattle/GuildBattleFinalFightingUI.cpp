/*
 * Draws the HUD of a match in the final and keeps it up to date. The constructor sorts the
 * fighters into corner panels and small panels, and these two sets of ids later decide where a
 * battle event is shown. Life and force come from battle events, scores from an event of
 * GuildBattleController, and the time from the current fight on each update. The fight is looked
 * up anew each time, because it can be gone while the HUD still exists. showFighters() has to run
 * before any scores are shown, since it creates the rope they are drawn on.
 */
#include "features/guildbattle/GuildBattleFinalFightingUI.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Obj.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/guildbattle/GuildBattleController.h"
#include "features/guildbattle/GuildFinalFight.h"
#include "features/guildbattle/ScoreRope.h"
#include "features/role/RoleController.h"
#include "features/team/TeamBars.h"
#include "scene/Scene.h"
#include "ui/Formats.h"
#include "ui/Portraits.h"

namespace {
constexpr int TOP_RIGHT_BLOCK = 2000; // tag of the block in the layout's upper right corner
constexpr bool MIRRORED = true; // the panels on the right
constexpr bool ANIMATED = true, AT_ONCE = false; // how a life bar changes

const GuildFinalFight *getCurrentFight() // null if the match is over
{
	return the<SceneFeatures>().getCurrentBout<GuildFinalFight>();
}
}

GuildBattleFinalFightingUI::GuildBattleFinalFightingUI() : Hud("ui/guildbattle_final_fighting_ui")
{
	// Without a fight the HUD stays empty: no rope, no corners and no subscription.
	const GuildFinalFight *fight = getCurrentFight();
	if(!fight)
		return;

	showFighters(*fight);
	for(const Obj *obj : the<Scene>().getObjs()) // if the player joins late, other fighters may have lost life already
		if(corners.contains(obj->getInstID()) && obj->attr.hpLim > 0)
			updateLife(*obj);

	// Registered only now because showScores() uses the rope, which showFighters() has just
	// created. The direct call afterwards is needed since the event reports only later changes.
	scoreSubscription = the<Event>().Register(ON_GUILD_BATTLE_FINAL_SCORE_CHANGED, [this] { showScores(); });
	showScores();
	updateView(0);
}

// Shows the player and the strongest enemy in the upper corners, and all other fighters in small panels.
void GuildBattleFinalFightingUI::showFighters(const GuildFinalFight &fight)
{
	showCamps(fight.isPlayerDefending());
	showAllies(fight.getAllies());
	showEnemies(fight.getEnemies());

	// With enemies listed, the corner belongs to the strongest of them. Without any, the block
	// stays hidden until updateLife() sees the first hit on an opponent, and the panel "Enemy"
	// then shows whoever was hit last.
	const bool hasEnemies = !fight.getEnemies().empty();
	blockWithTag(TOP_RIGHT_BLOCK).setVisible(hasEnemies);
	node("nodeMainEnemy").setVisible(hasEnemies);
	node("nodeEnemy").setVisible(!hasEnemies);
	if(!hasEnemies)
		lastHitOpponent =
			std::make_unique<Corner>(Corner{FighterPanel(*this, "Enemy", MIRRORED), &node("sprEnemyBeKilled")});
}

void GuildBattleFinalFightingUI::showCamps(bool isPlayerDefending)
{
	constexpr Size ROPE_SIZE{276, 14};
	const std::string defenders = text("guildbattle.defenders"), attackers = text("guildbattle.attackers");

	node("nodeDefender").setVisible(isPlayerDefending);
	node("nodeAttacker").setVisible(!isPlayerDefending);
	node<Label>("ttfSelfCamp").setText(isPlayerDefending ? defenders : attackers);
	node<Label>("ttfPeerCamp").setText(isPlayerDefending ? attackers : defenders);
	rope = &node("nodeRope").addNew<ScoreRope>(ROPE_SIZE, !isPlayerDefending);
}

// The players of both camps include empty places, which have no player id.
void GuildBattleFinalFightingUI::showAllies(const std::vector<DATA_GUILD_BATTLE_PLAYER> &allies)
{
	std::vector<TeamMember> teammates;
	// The player's own entry goes to the upper left corner and the rest to the small panels.
	// Entries with id 0 are skipped.
	for(auto &ally : allies)
		if(ally.player_id == the<RoleController>().getRoleID())
			showMainFighter(ally, {FighterPanel(*this, "MainRole"), &node("sprMainRoleBeKilled")});
		else if(ally.player_id)
			teammates.push_back({ally.player_id, ally.career, ally.name});
	showOtherFighters("nodeTeammates", "ui/guildbattle_mate", teammates);
}

void GuildBattleFinalFightingUI::showEnemies(std::vector<DATA_GUILD_BATTLE_PLAYER> enemies)
{
	// The list is passed by value, so sorting leaves the fight's own order alone. The sort is
	// stable: with powers 500, 900 and 900, the first of the two with 900 gets the corner.
	std::ranges::stable_sort(enemies, std::greater(), [](auto &enemy) { return enemy.battle_attr.power; });

	std::vector<TeamMember> otherEnemies;
	for(auto &enemy : enemies) {
		// Comparing addresses works because the loop takes references into the sorted vector. With
		// a copy as loop variable, nobody would be the strongest.
		const bool isStrongest = &enemy == &enemies.front();
		if(!enemy.player_id)
			continue;
		if(isStrongest)
			showMainFighter(enemy, {FighterPanel(*this, "MainEnemy", MIRRORED), &node("sprMainEnemyBeKilled")});
		else
			otherEnemies.push_back({enemy.player_id, enemy.career, enemy.name});
	}
	showOtherFighters("nodeFoes", "ui/guildbattle_foe", otherEnemies);
}

void GuildBattleFinalFightingUI::showMainFighter(const DATA_GUILD_BATTLE_PLAYER &fighter, Corner corner)
{
	const auto &attr = fighter.battle_attr;
	corner.panel.showIdentity(fighter.name, fighter.lv, createRoleHeadSprite(fighter.career, fighter.gender));
	corner.panel.showLife(attr.hp, attr.hpLim, AT_ONCE);
	corner.panel.showForce(attr.force, attr.forceLim);
	// From now on events find this panel by the fighter's id. The corner holds a plain pointer to
	// its node, which belongs to the HUD's layout.
	corners.emplace(fighter.player_id, corner);
}

void GuildBattleFinalFightingUI::showOtherFighters(const char *nodeName, const char *rowLayout,
												   std::vector<TeamMember> fighters)
{
	constexpr size_t MAX_PANELS = 4;
	constexpr Vec2 PANEL_DISTANCE{0, -54}; // each panel is below the previous one

	// The minimum makes sure that the list is only shortened: 6 fighters become 4, while 2 stay 2
	// and aren't filled up with empty members.
	fighters.resize(std::min(fighters.size(), MAX_PANELS));
	// updateLife() uses these ids to leave the fighters to TeamBars. They are entered after
	// shortening, so only fighters who really have a panel are in the set.
	for(auto &fighter : fighters)
		smallPanelFighters.insert(fighter.id);
	node(nodeName).addNew<TeamBars>(fighters, rowLayout, PANEL_DISTANCE, TeamBars::Defeat::lasting);
}

void GuildBattleFinalFightingUI::showScores()
{
	const GuildFinalFight *fight = getCurrentFight();
	if(!fight)
		return;

	const auto &scores = the<GuildBattleController>().getScores();
	const bool isDefending = fight->isPlayerDefending();
	// The server counts by defenders and attackers, the HUD by own and enemy camp. With 300 for
	// the defenders and 200 for the attackers, an attacking player sees 200 as the own score and
	// 300 as the enemy's.
	const int ownCampScore = isDefending ? scores.defenders : scores.attackers;
	const int enemyCampScore = isDefending ? scores.attackers : scores.defenders;

	const auto showNumber = [this](const char *label, int number) {
		node<Label>(label).setText(std::to_string(number));
	};
	showNumber("ttfSelfScore", scores.score);
	showNumber("ttfSelfTotalScore", scores.total_score);
	showNumber("ttfWinStreak", scores.win_streak);
	showNumber("ttfSelfCampTotalScore", ownCampScore);
	showNumber("ttfPeerCampTotalScore", enemyCampScore);
	rope->showScores(ownCampScore, enemyCampScore);
}

void GuildBattleFinalFightingUI::updateView(double)
{
	const GuildFinalFight *fight = getCurrentFight();
	// The text is set only when the displayed second changes, not on each frame. shownTime starts
	// at -1, so the first call with a time of 0 or more writes the label.
	if(!fight || fight->getDisplayedSeconds() == shownTime)
		return;
	shownTime = fight->getDisplayedSeconds();
	node<Label>("ttfRemainTime").setText(format_time1(shownTime));
}

// Handles changes of life and force. All other events go to the HUD below.
void GuildBattleFinalFightingUI::battleEventListener(const BattleEvent &event)
{
	// The order matters: hits and changes of force end here and don't reach the HUD below, which
	// gets only the remaining events and only if it exists.
	if(event.type == EventType::eBattleHit)
		updateLife(*event.obj);
	else if(event.type == EventType::eRoleForceUpdate)
		updateForce(*event.obj);
	else if(Hud *hudBelow = the<Huds>().at(HudKind::fighting))
		hudBelow->battleEventListener(event);
}

void GuildBattleFinalFightingUI::updateForce(const Obj &fighter)
{
	// Force is shown only in the corners. For all other fighters the event has no effect.
	const auto corner = corners.find(fighter.getInstID());
	if(corner != corners.end())
		corner->second.panel.showForce(fighter.attr.force, fighter.attr.forceLim);
}

void GuildBattleFinalFightingUI::updateLife(const Obj &fighter)
{
	const double life = fighter.attr.hp, maxLife = fighter.attr.hpLim;
	const auto corner = corners.find(fighter.getInstID());
	if(corner != corners.end()) {
		corner->second.panel.showLife(life, maxLife, AT_ONCE);
		// The sign of defeat is only switched on here, so a fighter in a corner keeps it for the
		// rest of the HUD's life.
		if(life <= 0)
			corner->second.fallen->setVisible(true);
		return;
	}
	if(smallPanelFighters.contains(fighter.getInstID()))
		return; // TeamBars updates the small panels

	// Whoever gets here has neither a corner nor a small panel. Such a hit reveals the upper right
	// block, which is hidden at first if the match lists no enemies.
	blockWithTag(TOP_RIGHT_BLOCK).setVisible(true);
	if(lastHitOpponent)
		showLastHitOpponent(fighter);
}

void GuildBattleFinalFightingUI::showLastHitOpponent(const Obj &opponent)
{
	std::shared_ptr<Sprite> head;
	// Not every opponent has a picture. With an empty file name, the panel gets a null head.
	const std::string headFile = getHeadAndHalf(opponent.getType(), opponent.mTpltID).head;
	if(!headFile.empty())
		head = std::make_shared<Sprite>(headFile);

	const double life = opponent.attr.hp;
	lastHitOpponent->panel.showIdentity(opponent.getName(), opponent.mLvl, head);
	lastHitOpponent->panel.showLife(life, opponent.attr.hpLim, ANIMATED);
	// Set in both directions, because this panel passes from one opponent to the next and must
	// lose the sign when a living one follows a defeated one.
	lastHitOpponent->fallen->setVisible(life <= 0);
}
