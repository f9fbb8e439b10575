#include "core/Enums.h"
#include "features/GrownTest.h"
#include "features/guild/GuildController.h"
#include "features/guild/UnionAppointo.h"
#include "features/guild/UnionTechDialogs.h"
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "features/redpacket/GuildRedPacketSendUI.h"
#include "features/redpacket/RedPacketController.h"
#include "gameserver/Guilds.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
class GuildPictureTest : public Grown<GamePictureTest> {
protected:
	GuildPictureTest() : Grown(42) {}
	static GuildController &guild() { return the<GuildController>(); }
	void show(const std::string &screen, const std::string &as)
	{
		the<UIMgr>().closeAllDlg();
		tick(0.5);
		the<Screens>().show(screen);
		tick(1.5);
		picture(as);
	}
};
}

TEST_F(GuildPictureTest, Home)
{
	show("UnionListUI", "guild_list");
	tap("btnCreate");
	tick(1);
	picture("guild_create");
	guild().create_guild("长明盟");
	tick(1);
	guild().modify_bulletin("今夜戌时，城门口集合，同去灯影城。迟到的罚酒三杯。");
	const auto own = Guild::of(player());
	own->level = 3;
	own->wealth = 98200;
	tick(28); // somebody asks to join
	show("UnionUI", "guild");
	tap("btnTab2");
	tick(0.5);
	picture("guild_gives");
	show("UnionApplyList", "guild_applications");
	tapRow("nodeList", 1);
	tap("btnSelectAll");
	picture("guild_applications");
	for(auto &asking : guild().getPlayerUnionInfo().apply_list)
		guild().approve_join_guild(asking.apply_id);
	tick(1);
	show("UnionUI", "guild");
	tap("btnTab3");
	tapRow("nodeUnionMemBg", 2);
	tick(0.5);
	picture("guild_members");
	UnionAppointo::showDlg(guild().getPlayerUnionInfo().member_list.at(1));
	tick(0.8);
	picture("guild_appoint");
	UnionAppointo::closeDlg();
	show("UnionMailUI", "guild_mail");
	show("UnionDonateUI", "guild_donation");
	show("UnionTechUI", "guild_technology");
	tap("btnAdd");
	tick(0.8);
	picture("guild_technology_upgrade");
	UnionTechUpgradeUI::closeDlg();
	UnionTechAbout::showDlg();
	tick(0.8);
	picture("guild_technology_rules");
	show("UnionSettingUI", "guild_setting");
	show("UnionGfUI", "guild_worship");
	show("UnionWelfareUI", "guild_welfare");
	show("UnionCallSetting", "guild_call");
	show("GuildRedPacketUI", "packets");
	the<RedPacketController>().send_red_packet(300, 10);
	tick(12);
	show("GuildRedPacketListUI", "packets_list");
	tap("btnGrab");
	tick(0.8);
	picture("packet_won");
	GuildRedPacketResultUI::closeDlg();
	tick(0.5);
	tap("Tab3");
	tick(0.3);
	picture("packets_own");
	tap("btnDetail");
	tick(0.8);
	picture("packet_shares");
	GuildRedPacketDetailUI::closeDlg();
	GuildRedPacketAboutUI::showDlg();
	tick(0.8);
	picture("packet_rules");
	GuildRedPacketAboutUI::closeDlg();
	GuildRedPacketSendUI::showDlg();
	tick(0.8);
	picture("packet_send");
}
