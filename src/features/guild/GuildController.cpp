#include "features/guild/GuildController.h"
#include "config/tables/GuildCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "features/guild/GuildEvents.h"
#include "features/guild/GuildPosts.h"
#include "features/guild/UnionApplyList.h"
#include "features/guild/UnionAppointo.h"
#include "features/guild/UnionCallSetting.h"
#include "features/guild/UnionCreateUI.h"
#include "features/guild/UnionDonateUI.h"
#include "features/guild/UnionGfUI.h"
#include "features/guild/UnionListUI.h"
#include "features/guild/UnionMailUI.h"
#include "features/guild/UnionSettingUI.h"
#include "features/guild/UnionTechUI.h"
#include "features/guild/UnionUI.h"
#include "features/guild/UnionWelfareUI.h"
#include "features/redpacket/RedPacketController.h"
#include "features/role/RoleController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/RewardText.h"
#include "ui/Screens.h"

namespace {
constexpr int MOST_APPLICATIONS = 10; // on one page of the list
constexpr int RETIRED_CHIEF = 5; // his post once he has handed over

template <ClientMessage M> void send(const M &message)
{
	the<GameSocket>().send(message);
}

template <class... Shown> void enterScreens()
{
	(the<Screens>().enter<Shown>(), ...);
}

void tellChange(const EventName<> &what)
{
	the<Event>().Trigger(what);
}

bool isSelf(ObjId member)
{
	if(member != the<RoleController>().getRoleID())
		return false;
	showFailMsg(text("union.cannot_do_to_self"));
	return true;
}
}

void GuildController::start()
{
	enterScreens<UnionUI, UnionListUI, UnionApplyList, UnionMailUI, UnionDonateUI, UnionGfUI, UnionTechUI,
				 UnionWelfareUI, UnionCallSetting, UnionSettingUI>();
	the<Functions>().enter(FunctionIDS::Union, {.marks = [this] {
							   constexpr int CALLED = 2;
							   return guild_data.boss_info.game_status == CALLED || apply_num > 0 || welfare_flag ||
									  the<RedPacketController>().get_available_redpacket_num() > 0;
						   }});
	hearOfGuilds();
	hearOfMembers();
	hearOfGifts();
	hearOfSkills();
	hearOfShop();
}

// ---------------------------------------------------------------- founding and joining

void GuildController::create_guild(const std::string &name)
{
	send(CCMD40001{name});
}
void GuildController::cancel_apply_join_guild(ObjId guild)
{
	send(CCMD40003{guild});
}
void GuildController::search_union(const std::string &name)
{
	send(CCMD40029{name});
}
void GuildController::query_guild_list(int page)
{
	send(CCMD40030{int16_t(page)});
}

void GuildController::apply_join_guild(ObjId guild)
{
	const auto applied = std::ranges::count(union_list, APPLIED, [](auto &entry) { return entry.second.apply_state; });
	if(applied >= MOST_APPLICATIONS)
		return showMsg(text("union.apply_max_num"));
	send(CCMD40002{guild});
}

void GuildController::hearOfGuilds()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD40001>([this](const SCMD40001 &reply) {
		if(!reportResult(reply))
			return;
		guild_data.guild_id = reply.guild_id;
		UnionCreateUI::closeDlg();
		UnionListUI::closeDlg();
		UnionUI::showDlg();
	});
	socket.on<SCMD40002>([this](const SCMD40002 &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("union.apply_success", reply.guild_name));
		setApplyState(reply.guild_id, APPLIED);
	});
	socket.on<SCMD40003>([this](const SCMD40003 &reply) {
		if(reportResult(reply))
			setApplyState(reply.guild_id, MAY_APPLY);
	});
	socket.on<SCMD40029>([](const SCMD40029 &reply) {
		if(UnionListUI *screen = UnionListUI::standing())
			screen->onSearchUnion(reply.guild_infos);
	});
	socket.on<SCMD40030>([this](const SCMD40030 &reply) {
		cur_page = reply.page;
		total_page = reply.total_page;
		union_list.clear();
		for(auto &guild : reply.guild_infos)
			union_list[guild.rank] = guild;
	});
}

void GuildController::setApplyState(ObjId guild, uint8_t state)
{
	for(auto &[rank, entry] : union_list)
		if(entry.guild_id == guild)
			entry.apply_state = state;
	if(UnionListUI *screen = UnionListUI::standing())
		screen->refreshOnApplyStateChange(guild, state);
}

// ---------------------------------------------------------------- members

void GuildController::query_basic_info()
{
	send(CCMD40031{});
}
void GuildController::query_members()
{
	send(CCMD40032{});
}
void GuildController::query_apply_join_list()
{
	send(CCMD40034{});
}
void GuildController::query_apply_num()
{
	send(CCMD40019{});
}
void GuildController::approve_join_guild(ObjId application)
{
	send(CCMD40004{application});
}
void GuildController::reject_join_guild(ObjId application)
{
	send(CCMD40005{application});
}
void GuildController::set_union(int applyType)
{
	send(CCMD40040{uint8_t(applyType)});
}
void GuildController::impeach_chief()
{
	send(CCMD40015{});
}
void GuildController::quit_guild()
{
	send(CCMD40007{});
}
void GuildController::dismiss_guild()
{
	send(CCMD40008{});
}
void GuildController::send_union_mail(const std::string &title, const std::string &content)
{
	send(CCMD40021{title, content});
}

void GuildController::kickout_guild(ObjId member)
{
	if(!isSelf(member))
		send(CCMD40006{member});
}

void GuildController::set_position(ObjId member, int position)
{
	if(!isSelf(member))
		send(CCMD40009{member, uint8_t(position)});
}

void GuildController::transfer_chief(ObjId member)
{
	if(!isSelf(member))
		send(CCMD40010{member});
}

void GuildController::modify_bulletin(const std::string &content)
{
	pending_bulletin = content;
	send(CCMD40011{content});
}

void GuildController::hearOfMembers()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD40031>([this](const SCMD40031 &reply) {
		if(reply.ret == 0)
			static_cast<SCMD40031 &>(guild_data) = reply;
		else
			the<Screens>().refusePullCmd(reply.command.number);
	});
	socket.on<SCMD40032>([this](const SCMD40032 &reply) { guild_data.member_list = reply.guild_members; });
	socket.on<SCMD40034>([this](const SCMD40034 &reply) { guild_data.apply_list = reply.guild_apply_items; });
	socket.on<SCMD40019>([this](const SCMD40019 &reply) {
		apply_num = reply.num;
		tellChange(ON_CHECK_NOTICE_UPDATE);
	});
	socket.on<SCMD40004>([this](const SCMD40004 &reply) {
		if(!reportResult(reply))
			return;
		applicationDone(reply.apply_id);
		query_members();
	});
	socket.on<SCMD40005>([this](const SCMD40005 &reply) {
		if(reportResult(reply))
			applicationDone(reply.apply_id);
	});
	socket.on<SCMD40006>([this](const SCMD40006 &reply) {
		if(!reportResult(reply))
			return;
		const auto *gone = member(reply.member_id);
		showMsg((gone ? gone->name : "") + text("union.union_kick_suc"));
		std::erase_if(guild_data.member_list, [&](auto &its) { return its.id == reply.member_id; });
		tellChange(ON_GUILD_MEMBERS_CHANGED);
	});
	socket.on<SCMD40007>([this](const SCMD40007 &reply) {
		if(reportResult(reply))
			leave("union.exit_union_suc");
	});
	socket.on<SCMD40008>([this](const SCMD40008 &reply) {
		if(reportResult(reply))
			leave("union.dismiss_union_suc");
	});
	socket.on<SCMD40009>([this](const SCMD40009 &reply) {
		if(!reportResult(reply))
			return;
		if(auto *appointed = member(reply.member_id))
			appointed->position = reply.position;
		UnionAppointo::closeDlg();
		tellChange(ON_GUILD_MEMBERS_CHANGED);
		showMsg(text("union.appoint_suc"));
	});
	socket.on<SCMD40010>([this](const SCMD40010 &reply) {
		if(!reportResult(reply))
			return;
		if(auto *self = member(the<RoleController>().getRoleID()))
			self->position = RETIRED_CHIEF;
		if(auto *chief = member(reply.member_id)) {
			chief->position = GUILD_POSITION::CHIEF;
			guild_data.chief_name = chief->name;
		}
		tellChange(ON_GUILD_MEMBERS_CHANGED);
		showMsg(text("union.appoint_to_mem") + guild_data.chief_name);
	});
	socket.on<SCMD40011>([this](const SCMD40011 &reply) {
		if(!reportResult(reply))
			return;
		guild_data.inner_bulletin = pending_bulletin;
		tellChange(ON_GUILD_CHANGED);
		showMsg(text("union.notice_modify_suc"));
	});
	socket.on<SCMD40015>([](const SCMD40015 &reply) {
		if(reportResult(reply))
			showMsg(text("union.impeach_suc"));
	});
	socket.on<SCMD40021>([](const SCMD40021 &reply) {
		if(reportResult(reply))
			showMsg(text("union.send_mail_suc"));
	});
	socket.on<SCMD40040>([](const SCMD40040 &reply) {
		if(reportResult(reply))
			showMsg(text("union.union_setting"));
	});
}

void GuildController::applicationDone(ObjId application)
{
	std::erase_if(guild_data.apply_list, [&](auto &its) { return its.apply_id == application; });
	tellChange(ON_GUILD_CHANGED);
	tellChange(ON_CHECK_NOTICE_UPDATE);
}

// The record keeps what it knew until another guild's takes its place.
void GuildController::leave(const char *farewell)
{
	the<RoleController>().out_guild();
	UnionUI::closeDlg();
	showMsg(text(farewell));
}

DATA_GUILD_MEMBER *GuildController::member(ObjId id)
{
	const auto it = std::ranges::find(guild_data.member_list, id, &DATA_GUILD_MEMBER::id);
	return it == guild_data.member_list.end() ? nullptr : &*it;
}

const DATA_GUILD_MEMBER *GuildController::getPlayerCur() const
{
	return const_cast<GuildController *>(this)->member(the<RoleController>().getRoleID());
}

int GuildController::ownPost() const
{
	const auto *self = getPlayerCur();
	return self ? self->position : 0;
}

bool GuildController::isNamedChief() const
{
	return guild_data.chief_name == the<RoleController>().get_name();
}

bool GuildController::checkCanTanhe() const
{
	constexpr int WEEK = 7 * ONE_DAY_SECONDS;
	const auto &all = guild_data.member_list;
	const auto chief = std::ranges::find(all, GUILD_POSITION::CHIEF, &DATA_GUILD_MEMBER::position);
	return chief != all.end() && chief->last_login_time > WEEK;
}

int GuildController::getPlayerDonateRank() const
{
	const auto &all = guild_data.member_list;
	const auto *self = getPlayerCur();
	if(!self)
		return all.size();
	return 1 + std::ranges::count_if(all, [&](auto &its) { return its.total_donate > self->total_donate; });
}

// ---------------------------------------------------------------- what is given and got

void GuildController::donate_coin(int coin)
{
	send(CCMD40012{coin});
}
void GuildController::donate_gold(int gold)
{
	send(CCMD40013{gold});
}
void GuildController::take_welfare()
{
	send(CCMD40016{});
}
void GuildController::upgrade_guild()
{
	send(CCMD40014{});
}

void GuildController::union_gongfeng(int worshipType)
{
	worship_type = worshipType;
	send(CCMD40038{uint8_t(worshipType)});
}

void GuildController::hearOfGifts()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD40012>([this](const SCMD40012 &reply) {
		if(!reportResult(reply))
			return;
		guild_data.remain_donate_coin = reply.coin;
		donated(reply.add_wealth);
	});
	socket.on<SCMD40013>([this](const SCMD40013 &reply) {
		if(reply.ret != 0)
			return showMsg(text("guild.scmd40013_ret_" + std::to_string(reply.ret)));
		guild_data.remain_donate_gold = reply.gold;
		donated(reply.add_wealth);
	});
	socket.on<SCMD40014>([this](const SCMD40014 &reply) {
		if(!reportResult(reply))
			return;
		guild_data.wealth = reply.wealth;
		guild_data.guild_lv++;
		tellChange(ON_GUILD_CHANGED);
		showMsg(text("union.union_level_suc"));
	});
	socket.on<SCMD40016>([this](const SCMD40016 &reply) {
		if(!reportResult(reply))
			return;
		showRewardMsg(reply.reward_items);
		guild_data.current_donate = reply.current_donate;
		guild_data.today_reward_take = 1;
		if(auto *self = member(the<RoleController>().getRoleID()))
			self->current_donate = reply.current_donate;
	});
	socket.on<SCMD40038>([this](const SCMD40038 &reply) {
		if(reportResult(reply))
			worshipped();
	});
	socket.on<SCMD40041>([this](const SCMD40041 &told) {
		welfare_flag = told.flag > 0;
		tellChange(ON_CHECK_NOTICE_UPDATE);
	});
	socket.on<SCMD40100>([this](const SCMD40100 &told) {
		guild_data.boss_info = told;
		tellChange(ON_CHECK_NOTICE_UPDATE);
	});
	socket.on<SCMD40106>([this](const SCMD40106 &reply) {
		if(!reportResult(reply))
			return;
		guild_data.guild_boss_option = boss_option;
		showMsg(text("union.call_seting_suc"));
	});
}

// The guild gains as much as he does.
void GuildController::donated(int wealth)
{
	guild_data.wealth += wealth;
	const auto add = [wealth](auto &record) {
		record.total_donate += wealth;
		record.current_donate += wealth;
		record.daily_donate += wealth;
	};
	add(guild_data);
	if(auto *self = member(the<RoleController>().getRoleID()))
		add(*self);
	tellChange(ON_GUILD_CHANGED);
	UnionDonateUI::closeDlg();
	showMsg(text("union.donate_suc_tip", wealth, wealth));
}

void GuildController::worshipped()
{
	const auto *row = findRow(the<GuildCfg>().getWorship(), worship_type);
	if(!row)
		return;
	guild_data.wealth += row->add_guild_wealth;
	guild_data.current_donate += row->player_donate;
	guild_data.remain_worship_times--;
	const auto rewards = rewardsStrToRewardItems(row->player_rewards);
	showMsg(text("union.gongfeng_get_tip", row->player_donate, row->add_guild_wealth,
				 rewards.empty() ? 0 : rewards.front().num));
}

void GuildController::union_call_setting(int option)
{
	boss_option = option;
	send(CCMD40106{uint8_t(option)});
}

// ---------------------------------------------------------------- technologies

void GuildController::query_guild_skill()
{
	send(CCMD40033{});
}
void GuildController::upgrade_skill(int skill)
{
	send(CCMD40017{skill});
}
void GuildController::study_skill(int skill)
{
	send(CCMD40018{skill});
}

void GuildController::hearOfSkills()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD40033>([this](const SCMD40033 &reply) {
		guild_data.guild_skills = reply.guild_skills;
		guild_data.player_skills = reply.player_skills;
	});
	socket.on<SCMD40017>([this](const SCMD40017 &reply) {
		if(!reportResult(reply))
			return;
		for(auto &skill : guild_data.guild_skills)
			if(skill.skill_id == reply.skill_id) {
				skill.skill_lv = reply.skill_lv;
				guild_data.wealth = reply.wealth;
			}
		showMsg(text("union.upgrade_tech_suc"));
	});
	socket.on<SCMD40018>([this](const SCMD40018 &reply) {
		if(reportResult(reply))
			studied(reply);
	});
}

// One that he still knows lasts longer, at the level that he learnt it; one that has run out is learnt anew.
void GuildController::studied(const SCMD40018 &reply)
{
	auto &known = guild_data.player_skills;
	std::erase_if(known, [&](auto &its) { return its.skill_id == reply.skill_id && its.skill_remain_time <= 0; });
	const auto it = std::ranges::find(known, reply.skill_id, &DATA_GUILD_MEMBER_SKILL_ITEM::skill_id);
	if(it == known.end())
		known.push_back({reply.skill_id, reply.skill_lv, reply.skill_remain_time});
	else
		it->skill_remain_time = reply.skill_remain_time;
	guild_data.current_donate = reply.donate;
	const auto *row = the<GuildCfg>().getSkill(reply.skill_id, reply.skill_lv);
	showMsg(row ? row->skill_desc : text("union.study_tech_suc"));
}

int GuildController::getCurTechPerByType(int type) const
{
	int percent = 0;
	for(auto &skill : guild_data.player_skills)
		if(skill.skill_id == type)
			if(const auto *row = the<GuildCfg>().getSkill(skill.skill_id, skill.skill_lv))
				percent = row->buff_param;
	return percent;
}

void GuildController::passStudyTime(int seconds)
{
	for(auto &skill : guild_data.player_skills)
		skill.skill_remain_time = std::max(0, skill.skill_remain_time - seconds);
}

// ---------------------------------------------------------------- the guild's shop

void GuildController::request_union_shop()
{
	send(CCMD13247{});
}

void GuildController::buy_union_mall_good(int shopId, int units)
{
	send(CCMD13248{shopId, units});
}

void GuildController::hearOfShop()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD13247>([this](const SCMD13247 &reply) {
		for(auto &item : reply.shop_goods_info)
			union_mall[item.id] = item;
	});
	socket.on<SCMD13248>([this](const SCMD13248 &reply) {
		if(!reportResult(reply))
			return;
		guild_data.current_donate = reply.current_donate;
		showMsg(text("mall.buy_mall_goods_suc"));
	});
}
