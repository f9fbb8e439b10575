#include "config/tables/GuildCfg.h"
#include "core/MultiLang.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

// Technologies ("skills") of the guild. The chief upgrades them for all members. A member studies them to get their
// bonus for some time.

void GuildController::query_guild_skill()
{
	the<GameSocket>().send(RequestGuildTechnologies{});
}
void GuildController::upgrade_skill(int skillId)
{
	the<GameSocket>().sendUnlessRepeated(UpgradeGuildTechnology{skillId});
}
void GuildController::study_skill(int skillId)
{
	the<GameSocket>().sendUnlessRepeated(LearnGuildTechnology{skillId});
}

void GuildController::subscribeToSkills()
{
	auto &socket = the<GameSocket>();

	// The guild's technologies, and those that the player has studied
	socket.on<GuildTechnologies>([this](const GuildTechnologies &reply) {
		guild_data.guild_skills = reply.guild_skills;
		guild_data.player_skills = reply.player_skills;
	});

	// A technology was upgraded for all members
	socket.on<GuildTechnologyUpgraded>([this](const GuildTechnologyUpgraded &reply) {
		if(!reportResult(reply))
			return;
		for(auto &skill : guild_data.guild_skills)
			if(skill.skill_id == reply.skill_id) {
				skill.skill_lv = reply.skill_lv;
				guild_data.wealth = reply.wealth;
			}
		the<Event>().Trigger(ON_GUILD_CHANGED);
		showMsg(text("union.upgrade_tech_suc"));
	});

	socket.on<GuildTechnologyLearned>([this](const GuildTechnologyLearned &reply) {
		if(reportResult(reply))
			onTechStudied(reply);
	});
}

// Studying a technology again extends its time, but keeps its old level. After its time has expired, the player gets it
// at the guild's current level.
void GuildController::onTechStudied(const GuildTechnologyLearned &reply)
{
	auto &skills = guild_data.player_skills;
	std::erase_if(skills,
				  [&](auto &skill) { return skill.skill_id == reply.skill_id && skill.skill_remain_time <= 0; });
	const auto studiedSkill = std::ranges::find(skills, reply.skill_id, &DATA_GUILD_MEMBER_SKILL_ITEM::skill_id);
	if(studiedSkill == skills.end())
		skills.push_back({reply.skill_id, reply.skill_lv, reply.skill_remain_time});
	else
		studiedSkill->skill_remain_time = reply.skill_remain_time;
	guild_data.current_donate = reply.donate;

	const auto *row = the<GuildCfg>().getSkill(reply.skill_id, reply.skill_lv);
	showMsg(row ? row->skill_desc : text("union.study_tech_suc"));
}

// An expired technology still counts until the server sends a new list. Its remaining time isn't always up to date.
int GuildController::getCurTechPerByType(int type) const
{
	int percent = 0;
	for(auto &skill : guild_data.player_skills) {
		if(skill.skill_id != type)
			continue;
		if(const auto *row = the<GuildCfg>().getSkill(skill.skill_id, skill.skill_lv))
			percent = row->buff_param;
	}
	return percent;
}

void GuildController::reduceStudyTimeLeft(int seconds)
{
	for(auto &skill : guild_data.player_skills)
		skill.skill_remain_time = std::max(0, skill.skill_remain_time - seconds);
}
