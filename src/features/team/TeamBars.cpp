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
constexpr Vec2 APART{80, 0};
constexpr const char *CAREERS[] = {"dqz_bazhun.png", "dqz_jiying.png", "dqz_yushen.png"};

std::vector<TeamMember> listTeamMates(const DATA_TEAM_INFO_DETAIL &team)
{
	std::vector<TeamMember> all;
	for(auto &member : team.team_members)
		if(member.player_id && member.player_id != the<RoleController>().getRoleID())
			all.push_back({member.player_id, member.career, member.name});
	return all;
}
}

TeamBars::TeamBars(const DATA_TEAM_INFO_DETAIL &team)
	: TeamBars(listTeamMates(team), "ui/teammateInfoItem", APART, false)
{
}

TeamBars::TeamBars(const std::vector<TeamMember> &members, const std::string &layout, Vec2 distance,
				   bool withoutRevival)
	: withoutRevival(withoutRevival)
{
	for(auto &member : members) {
		const auto item = Layout::load(layout);
		item->root()->setPosition(distance * float(bars.size()));
		if(member.career >= 1 && member.career <= std::ssize(CAREERS))
			item->node<Sprite>("sprCareer").setFrame(CAREERS[member.career - 1]);
		item->node<Label>("ttfName").setText(member.name);
		bars[member.id] = {item, &item->node<Gauge>("sprLife"), &item->node("sprFallen")};
		add(item->root());
	}
	hitSubscription = the<Scene>().events.connect([this](const BattleEvent &event) {
		if(event.type == EventType::eBattleHit)
			updateBar(*event.obj);
	});
	leaveSubscription = the<GameSocket>().subscribeTo<SCMD12004>([this](const SCMD12004 &who) {
		if(const auto bar = bars.find(who.instance_id); bar != bars.end() && !this->withoutRevival)
			bar->second.form->root()->setVisible(false); // until the member is back, for example on the next map
	});
	for(const Obj *obj : the<Scene>().getObjs()) // After a reconnect the fight is already running.
		updateBar(*obj);
}

void TeamBars::updateBar(const Obj &fighter)
{
	const auto bar = bars.find(fighter.getInstID());
	if(bar == bars.end() || fighter.attr.hpLim <= 0)
		return;
	bar->second.form->root()->setVisible(true);
	bar->second.life->setPercent(100 * std::max(0.0, fighter.attr.hp) / fighter.attr.hpLim);
	if(fighter.attr.hp <= 0 || !withoutRevival)
		bar->second.fallen->setVisible(fighter.attr.hp <= 0);
}
