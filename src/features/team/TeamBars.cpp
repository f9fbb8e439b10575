/*
 * Builds a life bar for each given member and keeps it up to date from battle hits. Both
 * constructors end in the same one, which creates the bars, subscribes to hits and departures, and
 * then reads the fighters already in the scene. The map from player id to bar decides which
 * fighters matter: others are ignored. The defeat mode decides whether a bar or mark can disappear
 * again.
 */
#include "features/team/TeamBars.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Obj.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_24.h"
#include "scene/Scene.h"

namespace {
constexpr Vec2 BAR_DISTANCE{80, 0};

std::vector<TeamMember> listTeamMates(const DATA_TEAM_INFO_DETAIL &team)
{
	std::vector<TeamMember> teamMates;
	// Slots without a player have an empty id, and the player's own life is not shown here.
	for(auto &member : team.team_members)
		if(member.player_id && member.player_id != the<RoleController>().getRoleID())
			teamMates.push_back({member.player_id, member.career, member.name});
	return teamMates;
}
}

TeamBars::TeamBars(const DATA_TEAM_INFO_DETAIL &team)
	: TeamBars(listTeamMates(team), "ui/teammateInfoItem", BAR_DISTANCE, Defeat::temporary)
{
}

TeamBars::TeamBars(const std::vector<TeamMember> &members, const std::string &layout, Vec2 distance, Defeat defeat)
	: isDefeatLasting(defeat == Defeat::lasting)
{
	// The number of existing bars gives the position: with a distance of 80, the bars start at 0,
	// 80 and 160.
	for(auto &member : members)
		addBar(member, layout, distance * float(bars.size()));

	hitSubscription = the<Scene>().events.connect([this](const BattleEvent &event) {
		if(event.type == EventType::eBattleHit)
			updateBar(*event.obj);
	});
	leaveSubscription = the<GameSocket>().subscribeTo<ObjectLeftScene>(
		[this](const ObjectLeftScene &message) { onFighterLeft(message.instance_id); });

	for(const Obj *obj : the<Scene>().getObjs()) // After a reconnect the fight is already running.
		updateBar(*obj);
}

void TeamBars::addBar(const TeamMember &member, const std::string &layoutName, Vec2 position)
{
	constexpr const char *CAREER_FRAMES[] = {"dqz_bazhun.png", "dqz_jiying.png", "dqz_yushen.png"};
	const auto layout = Layout::load(layoutName);
	layout->root()->setPosition(position);
	// Careers count from 1, so career 3 uses the last frame. Any other value keeps the frame from
	// the layout.
	if(member.career >= 1 && member.career <= std::ssize(CAREER_FRAMES))
		layout->node<Sprite>("sprCareer").setFrame(CAREER_FRAMES[member.career - 1]);
	layout->node<Label>("ttfName").setText(member.name);
	// The two plain pointers stay valid because the entry also holds the layout that they come
	// from.
	bars[member.id] = {layout, &layout->node<Gauge>("sprLife"), &layout->node("sprFallen")};
	add(layout->root());
}

void TeamBars::updateBar(const Obj &fighter)
{
	const auto it = bars.find(fighter.getInstID());
	// Enemies and other fighters have no bar. A limit of 0 would cause a division by zero below.
	if(it == bars.end() || fighter.attr.hpLim <= 0)
		return;
	const Bar &bar = it->second;
	bar.layout->root()->setVisible(true);
	// A hit can push the life below zero: 250 of 1000 gives 25, and -30 gives 0.
	bar.life->setPercent(100 * std::max(0.0, fighter.attr.hp) / fighter.attr.hpLim);

	const bool isDefeated = fighter.attr.hp <= 0;
	// In lasting mode a mark can appear but is not taken away here: life 0 shows it, and a later
	// life of 50 leaves it visible. In temporary mode that 50 hides it.
	const bool keepsMark = isDefeatLasting && !isDefeated;
	if(!keepsMark)
		bar.defeatedMark->setVisible(isDefeated);
}

// The bar is visible again when the member is back, for example on the next map.
void TeamBars::onFighterLeft(ObjId fighterId)
{
	const auto bar = bars.find(fighterId);
	// In lasting mode the bar stays, so that defeated members can still be seen after they have
	// gone.
	if(bar != bars.end() && !isDefeatLasting)
		bar->second.layout->root()->setVisible(false);
}
