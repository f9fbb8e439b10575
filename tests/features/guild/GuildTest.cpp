#include "AlertHand.h"
#include "Shown.h"
#include "core/Enums.h"
#include "engine/EditBox.h"
#include "features/GrownTest.h"
#include "features/chat/TwoClients.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildPosts.h"
#include "features/guild/UnionAppointo.h"
#include "features/guild/UnionCreateUI.h"
#include "features/guild/UnionListUI.h"
#include "features/guild/UnionTechDialogs.h"
#include "features/guild/UnionUI.h"
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "features/redpacket/GuildRedPacketListUI.h"
#include "features/redpacket/GuildRedPacketSendUI.h"
#include "features/redpacket/RedPacketController.h"
#include "features/role/RoleController.h"
#include "gameserver/Guilds.h"
#include "gameserver/Mail.h"

namespace {
const Shown techs([] { UnionTechUI::showDlg(); });
const Shown packets([] { GuildRedPacketListUI::showDlg(); });
const Shown create([] { UnionCreateUI::showDlg(); });
const Shown appoint([] { UnionAppointo::showDlg(DATA_GUILD_MEMBER{.name = "阿九", .position = 3}); });
const Shown raise([] { UnionTechUpgradeUI::showDlg(GuildTech{}); });
const Shown describe([] { UnionTechDescUI::showDlg(GuildTech{}); });
const Shown explain([] { UnionTechAbout::showDlg(); });
const Shown send([] { GuildRedPacketSendUI::showDlg(); });
const Shown rules([] { GuildRedPacketAboutUI::showDlg(); });
const Shown shares([] { GuildRedPacketDetailUI::showDlg(ObjId(1)); });
const Shown won([] { GuildRedPacketResultUI::showDlg(28); });
// Shown first, so that the others have a guild: one that takes everybody.
const Shown home([] {
	constexpr ObjId OPEN_GUILD{5011};
	the<GuildController>().apply_join_guild(OPEN_GUILD);
	UnionUI::showDlg();
});

GuildController &guild()
{
	return the<GuildController>();
}
const GuildRecord &record()
{
	return guild().getPlayerUnionInfo();
}

class GuildTest : public Grown<GameTest> {
protected:
	void know()
	{
		guild().query_basic_info();
		guild().query_members();
		guild().query_guild_skill();
		tick(0.2);
	}
	std::shared_ptr<Guild> found()
	{
		guild().create_guild("长明盟");
		tick(1);
		know();
		return Guild::of(player());
	}
};
}

TEST_F(GuildTest, WhoFoundsAGuildLeadsIt)
{
	found();
	EXPECT_TRUE(the<RoleController>().get_guild_id());
	EXPECT_EQ(record().guild_name, "长明盟");
	EXPECT_EQ(guild().ownPost(), GUILD_POSITION::CHIEF);
	EXPECT_TRUE(guild().isNamedChief());
	EXPECT_EQ(record().guild_skills.size(), 4u);
	EXPECT_TRUE(UnionUI::standing());
}
