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
constexpr int RIGHT_TOP = 2000; // tag of the block in the layout's upper right corner
constexpr Size ROPE{276, 14};

const GuildFinalFight *fight()
{
	return the<SceneFeatures>().getCurrentBout<GuildFinalFight>();
}
}

GuildBattleFinalFightingUI::GuildBattleFinalFightingUI() : Hud("ui/guildbattle_final_fighting_ui")
{
	if(!fight())
		return;
	showFighters(*fight());
	for(const Obj *obj : the<Scene>().getObjs()) // if the player joins late, other fighters may have lost life already
		if(corners.contains(obj->getInstID()) && obj->attr.hpLim > 0)
			updateLife(*obj);
	scoreSubscription = the<Event>().Register(ON_GUILD_BATTLE_FINAL_SCORE_CHANGED, [this] { showScores(); });
	showScores();
	updateView(0);
}

// Shows the player and the strongest enemy in the upper corners, and all other fighters in small panels.
void GuildBattleFinalFightingUI::showFighters(const GuildFinalFight &fight)
{
	const bool defends = fight.isPlayerDefending();
	node("nodeDefender").setVisible(defends);
	node("nodeAttacker").setVisible(!defends);
	node<Label>("ttfSelfCamp").setText(text(defends ? "guildbattle.defenders" : "guildbattle.attackers"));
	node<Label>("ttfPeerCamp").setText(text(defends ? "guildbattle.attackers" : "guildbattle.defenders"));
	rope = &node("nodeRope").addNew<ScoreRope>(ROPE, !defends);
	std::vector<TeamMember> mates, foes;
	for(auto &it : fight.getAllies())
		if(it.player_id == the<RoleController>().getRoleID())
			showMainFighter(it, "MainRole", false);
		else if(it.player_id)
			mates.push_back({it.player_id, it.career, it.name});
	auto enemies = fight.getEnemies();
	std::ranges::stable_sort(enemies, std::greater(), [](auto &it) { return it.battle_attr.power; });
	for(auto &it : enemies)
		if(it.player_id && &it == &enemies.front())
			showMainFighter(it, "MainEnemy", true);
		else if(it.player_id)
			foes.push_back({it.player_id, it.career, it.name});
	showOtherFighters("nodeTeammates", "ui/guildbattle_mate", mates);
	showOtherFighters("nodeFoes", "ui/guildbattle_foe", foes);
	blockWithTag(RIGHT_TOP).setVisible(!enemies.empty());
	node("nodeMainEnemy").setVisible(!enemies.empty());
	node("nodeEnemy").setVisible(enemies.empty());
	if(enemies.empty())
		lastHitOpponent =
			std::make_unique<Corner>(Corner{FighterPanel(*this, "Enemy", true), &node("sprEnemyBeKilled")});
}

void GuildBattleFinalFightingUI::showMainFighter(const DATA_GUILD_BATTLE_PLAYER &fighter, const char *nodeSuffix,
												 bool mirrored)
{
	Corner corner{FighterPanel(*this, nodeSuffix, mirrored), &node(std::string("spr") + nodeSuffix + "BeKilled")};
	const auto &attr = fighter.battle_attr;
	corner.panel.showIdentity(fighter.name, fighter.lv, createRoleHeadSprite(fighter.career, fighter.gender));
	corner.panel.showLife(attr.hp, attr.hpLim, false);
	corner.panel.showForce(attr.force, attr.forceLim);
	corners.emplace(fighter.player_id, corner);
}

void GuildBattleFinalFightingUI::showOtherFighters(const char *nodeName, const char *rowLayout,
												   std::vector<TeamMember> fighters)
{
	constexpr size_t PLACES = 4;
	constexpr float BELOW = -54;
	fighters.resize(std::min(fighters.size(), PLACES));
	for(auto &it : fighters)
		smallPanelFighters.insert(it.id);
	node(nodeName).addNew<TeamBars>(fighters, rowLayout, Vec2{0, BELOW}, true);
}

void GuildBattleFinalFightingUI::showScores()
{
	if(!fight())
		return;
	const auto &now = the<GuildBattleController>().getScores();
	const bool defends = fight()->isPlayerDefending();
	const int own = defends ? now.defenders : now.attackers, others = defends ? now.attackers : now.defenders;
	const auto write = [this](const char *label, int score) { node<Label>(label).setText(std::to_string(score)); };
	write("ttfSelfScore", now.score);
	write("ttfSelfTotalScore", now.total_score);
	write("ttfWinStreak", now.win_streak);
	write("ttfSelfCampTotalScore", own);
	write("ttfPeerCampTotalScore", others);
	rope->showScores(own, others);
}

void GuildBattleFinalFightingUI::updateView(double)
{
	if(!fight() || fight()->getDisplayedSeconds() == shownTime)
		return;
	shownTime = fight()->getDisplayedSeconds();
	node<Label>("ttfRemainTime").setText(format_time1(shownTime));
}

// Handles changes of life and force. All other events go to the HUD below.
void GuildBattleFinalFightingUI::battleEventListener(const BattleEvent &event)
{
	if(event.type == EventType::eBattleHit)
		return updateLife(*event.obj);
	if(event.type != EventType::eRoleForceUpdate) {
		Hud *below = the<Huds>().at(HudKind::fighting);
		return below ? below->battleEventListener(event) : void();
	}
	const auto corner = corners.find(event.obj->getInstID());
	if(corner != corners.end())
		corner->second.panel.showForce(event.obj->attr.force, event.obj->attr.forceLim);
}

void GuildBattleFinalFightingUI::updateLife(const Obj &fighter)
{
	const double hp = fighter.attr.hp, limit = fighter.attr.hpLim;
	if(const auto corner = corners.find(fighter.getInstID()); corner != corners.end()) {
		corner->second.panel.showLife(hp, limit, false);
		if(hp <= 0)
			corner->second.fallen->setVisible(true);
		return;
	}
	if(smallPanelFighters.contains(fighter.getInstID()))
		return;
	blockWithTag(RIGHT_TOP).setVisible(true);
	if(!lastHitOpponent)
		return;
	const std::string head = getHeadAndHalf(fighter.getType(), fighter.mTpltID).head;
	lastHitOpponent->panel.showIdentity(fighter.getName(), fighter.mLvl,
										head.empty() ? nullptr : std::make_shared<Sprite>(head));
	lastHitOpponent->panel.showLife(hp, limit, true);
	lastHitOpponent->fallen->setVisible(hp <= 0);
}
