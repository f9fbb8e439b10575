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
constexpr int RIGHT_TOP = 2000; // tag of a block in the layout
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
	introduce(*fight());
	for(const Obj *obj : the<Scene>().getObjs()) // if the player joins late, other fighters may have lost life already
		if(corners.contains(obj->getInstID()) && obj->attr.hpLim > 0)
			hit(*obj);
	scores = the<Event>().Register(ON_GUILD_BATTLE_FINAL_SCORE_CHANGED, [this] { showScores(); });
	showScores();
	updateView(0);
}

// The strongest enemy gets the upper corner.
void GuildBattleFinalFightingUI::introduce(const GuildFinalFight &fight)
{
	const bool defends = fight.defends();
	node("nodeDefender").setVisible(defends);
	node("nodeAttacker").setVisible(!defends);
	node<Label>("ttfSelfCamp").setText(text(defends ? "guildbattle.defenders" : "guildbattle.attackers"));
	node<Label>("ttfPeerCamp").setText(text(defends ? "guildbattle.attackers" : "guildbattle.defenders"));
	rope = &node("nodeRope").addNew<ScoreRope>(ROPE, !defends);
	std::vector<TeamMember> mates, foes;
	for(auto &it : fight.allies())
		if(it.player_id == the<RoleController>().getRoleID())
			putIntoCorner(it, "MainRole", false);
		else if(it.player_id)
			mates.push_back({it.player_id, it.career, it.name});
	auto enemies = fight.enemies();
	std::ranges::stable_sort(enemies, std::greater(), [](auto &it) { return it.battle_attr.power; });
	for(auto &it : enemies)
		if(it.player_id && &it == &enemies.front())
			putIntoCorner(it, "MainEnemy", true);
		else if(it.player_id)
			foes.push_back({it.player_id, it.career, it.name});
	lineUp("nodeTeammates", "ui/guildbattle_mate", mates);
	lineUp("nodeFoes", "ui/guildbattle_foe", foes);
	block(RIGHT_TOP).setVisible(!enemies.empty());
	node("nodeMainEnemy").setVisible(!enemies.empty());
	node("nodeEnemy").setVisible(enemies.empty());
	if(enemies.empty())
		other = std::make_unique<Corner>(Corner{FighterPanel(*this, "Enemy", true), &node("sprEnemyBeKilled")});
}

void GuildBattleFinalFightingUI::putIntoCorner(const DATA_GUILD_BATTLE_PLAYER &who, const char *side, bool mirrored)
{
	Corner corner{FighterPanel(*this, side, mirrored), &node(std::string("spr") + side + "BeKilled")};
	const auto &attr = who.battle_attr;
	corner.panel.showIdentity(who.name, who.lv, createRoleHeadSprite(who.career, who.gender));
	corner.panel.showLife(attr.hp, attr.hpLim, false);
	corner.panel.showForce(attr.force, attr.forceLim);
	corners.emplace(who.player_id, corner);
}

void GuildBattleFinalFightingUI::lineUp(const char *place, const char *row, std::vector<TeamMember> who)
{
	constexpr size_t PLACES = 4;
	constexpr float BELOW = -54;
	who.resize(std::min(who.size(), PLACES));
	for(auto &it : who)
		small.insert(it.id);
	node(place).addNew<TeamBars>(who, row, Vec2{0, BELOW}, true);
}

void GuildBattleFinalFightingUI::showScores()
{
	if(!fight())
		return;
	const auto &now = the<GuildBattleController>().getScores();
	const bool defends = fight()->defends();
	const int own = defends ? now.defenders : now.attackers, others = defends ? now.attackers : now.defenders;
	const auto write = [this](const char *label, int score) { node<Label>(label).setText(std::to_string(score)); };
	write("ttfSelfScore", now.score);
	write("ttfSelfTotalScore", now.total_score);
	write("ttfWinStreak", now.win_streak);
	write("ttfSelfCampTotalScore", own);
	write("ttfPeerCampTotalScore", others);
	rope->show(own, others);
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
		return hit(*event.obj);
	if(event.type != EventType::eRoleForceUpdate) {
		Hud *below = the<Huds>().at(HudKind::fighting);
		return below ? below->battleEventListener(event) : void();
	}
	const auto corner = corners.find(event.obj->getInstID());
	if(corner != corners.end())
		corner->second.panel.showForce(event.obj->attr.force, event.obj->attr.forceLim);
}

void GuildBattleFinalFightingUI::hit(const Obj &who)
{
	const double hp = who.attr.hp, limit = who.attr.hpLim;
	if(const auto corner = corners.find(who.getInstID()); corner != corners.end()) {
		corner->second.panel.showLife(hp, limit, false);
		if(hp <= 0)
			corner->second.fallen->setVisible(true);
		return;
	}
	if(small.contains(who.getInstID()))
		return;
	block(RIGHT_TOP).setVisible(true);
	if(!other)
		return;
	const std::string head = getHeadAndHalf(who.getType(), who.mTpltID).head;
	other->panel.showIdentity(who.getName(), who.mLvl, head.empty() ? nullptr : std::make_shared<Sprite>(head));
	other->panel.showLife(hp, limit, true);
	other->fallen->setVisible(hp <= 0);
}
