#include "WindowPictureTest.h"
#include "core/Enums.h"
#include "features/GrownTest.h"
#include "features/guild/GuildController.h"
#include "features/guild/UnionAppointo.h"
#include "features/guild/UnionTechDialogs.h"
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "features/redpacket/GuildRedPacketSendUI.h"
#include "features/redpacket/RedPacketController.h"
#include "gameserver/Guilds.h"
#include "ui/Functions.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
class GuildPictureTest : public Grown<WindowPictureTest> {
protected:
	GuildPictureTest() : Grown(42, 5000000) {}
	static GuildController &guild() { return the<GuildController>(); }
	void showScreen(const std::string &screen)
	{
		the<UIMgr>().closeAllDlg();
		tick(0.5);
		the<Screens>().show(screen);
		tick(1.5);
	}
	void picture(const std::string &name) { WindowPictureTest::savePictureWithWidth("guild_" + name); }
	// A dialog in front of the current screen.
	template <class Shown, class... Args> void pictureDialog(const std::string &name, Args &&...args)
	{
		Shown::showDlg(std::forward<Args>(args)...);
		tick(0.8);
		picture(name);
		Shown::closeDlg();
		tick(0.5);
	}
	Guild &foundGuild()
	{
		guild().create_guild("长明盟");
		tick(1);
		Guild &serverGuild = *Guild::of(player());
		serverGuild.level = 3;
		serverGuild.wealth = 98200;
		serverGuild.battleWelfare = {{.type = RewardType::eCoin, .num = 8000},
									 {.type = RewardType::eGuildDonate, .num = 50}};
		serverGuild.bulletin = "今夜戌时，城门口集合，同去灯影城。迟到的罚酒三杯。";
		tick(28); // meanwhile some players apply to join
		guild().query_basic_info();
		tick(0.2);
		return serverGuild;
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, GuildPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST_P(GuildPictureTest, GuildListAndMemberScreens)
{
	showScreen("UnionListUI");
	tapRow("nodeList", 2);
	picture("list");
	tap("btnCreate");
	tick(1);
	picture("create");
	Guild &its = foundGuild();
	showScreen("UnionUI");
	picture("home");
	tap("btnTab2");
	the<Functions>().registerCallbacks(FunctionIDS::GuildBattle, {.hasLiveEvent = [] { return true; }});
	player().push(GuildApplicationCount{5});
	tick(0.5);
	picture("gives");
	showScreen("UnionApplyList");
	tapRow("nodeList", 1);
	tapRow("nodeList", 2);
	picture("applications");
	tap("btnSelectAll");
	tap("btnAgree");
	tick(1);
	for(size_t i = 1; i < its.members.size(); i++)
		its.members[i].position = i + 1;
	showScreen("UnionUI");
	tap("btnTab3");
	tapRow("nodeUnionMemBg", 3);
	tick(0.5);
	picture("members");
	pictureDialog<UnionAppointo>("appoint", guild().getPlayerUnionInfo().member_list.at(2));
	for(const char *screen : {"UnionSettingUI", "UnionMailUI", "UnionCallSetting"}) {
		showScreen(screen);
		picture(screen);
	}
}

TEST_P(GuildPictureTest, DonationWorshipAndManuals)
{
	foundGuild();
	showScreen("UnionDonateUI");
	tap("btnAddCoin");
	tap("btnAddCoin");
	picture("donation");
	tap("btnDonate");
	showScreen("UnionGfUI");
	picture("worship");
	tap(findList("nodeList").get_item(3)->layout().node("btnMoby"));
	showScreen("UnionTechUI");
	tap(findList("nodeList").get_item(1)->layout().node("btnGet"));
	tick(2);
	picture("technology");
	tap("btnAdd");
	tick(0.8);
	picture("technology_upgrade");
	UnionTechUpgradeUI::closeDlg();
	pictureDialog<UnionTechAbout>("technology_rules");
	pictureDialog<UnionTechDescUI>("technology_words", GuildTech{*the<GuildCfg>().getSkill(1, 3), 3, {}});
	showScreen("UnionWelfareUI");
	picture("welfare");
}

TEST_P(GuildPictureTest, RedPackets)
{
	foundGuild();
	guild().set_union(1);
	tick(20);
	showScreen("GuildRedPacketUI");
	the<RedPacketController>().send_red_packet(300, 10);
	the<RedPacketController>().send_red_packet(66, 6);
	tick(12);
	picture("packets");
	pictureDialog<GuildRedPacketSendUI>("packet_send");
	pictureDialog<GuildRedPacketAboutUI>("packet_rules");
	showScreen("GuildRedPacketListUI");
	picture("packet_list");
	tap("btnGrab");
	tick(0.8);
	picture("packet_won");
	GuildRedPacketResultUI::closeDlg();
	tick(0.5);
	tap("Tab2");
	tick(0.3);
	picture("packet_taken");
	tap("btnDetail");
	tick(0.8);
	picture("packet_shares");
}

TEST_P(GuildPictureTest, MemberListWithOneAndWithHundredMembers)
{
	Guild &its = foundGuild();
	its.applications.clear();
	for(const int members : {1, 100}) {
		GuildMembers told;
		for(int i = 0; i < members; i++)
			told.guild_members.push_back({.id = i ? ObjId(i) : player().id,
										  .name = i ? "夜航船上人" : player().role.ga.name,
										  .lv = int16_t(100 - i % 60),
										  .position = uint8_t(std::min(6, 1 + i / 3)),
										  .total_donate = 10000000 / (i + 1),
										  .power = 12345678 / (i + 1),
										  .last_login_time = i % 4 * 40000});
		server().answer<RequestGuildMembers>([=](Player &, const RequestGuildMembers &) { return told; });
		showScreen("UnionUI");
		tap("btnTab3");
		tick(0.5);
		picture("members_" + std::to_string(members));
	}
	EXPECT_EQ(findList("nodeUnionMemBg").get_total_cell(), 100);
}
