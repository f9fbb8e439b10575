/*
 * Presses the buttons of the guild screens to find any that leaves the game locked, first with
 * several posts in an existing guild and then as the founder of a new one. The table in
 * testAllScreens() pairs each screen with a function that opens it, and the inherited pressAll()
 * and disconnectDuringRequests() work through it. At the end client and server must still agree on
 * gold, coins and guild.
 */
#include "features/EveryButton.h"
#include "features/GrownTest.h"
#include "features/guild/GuildController.h"
#include "features/guild/UnionAppointo.h"
#include "features/guild/UnionCreateUI.h"
#include "features/guild/UnionUI.h"
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "features/redpacket/GuildRedPacketListUI.h"
#include "features/redpacket/GuildRedPacketSendUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Guilds.h"
#include "ui/Screens.h"

namespace {
class GuildButtonsTest : public Grown<EveryButton> {
protected:
	using Grown<EveryButton>::player;

	std::function<void()> openGuildTab(const char *tab)
	{
		// The function runs after openGuildTab() has returned, so it keeps a copy of the pointer,
		// and the name must be a literal or live as long. A tab that isn't visible is skipped.
		return [this, tab] {
			UnionUI::showDlg();
			tick(0.5);
			if(findVisibleNode(tab))
				tap(tab);
		};
	}
	static std::function<void()> openScreenNamed(const char *screen)
	{
		return [screen] { the<Screens>().show(screen); };
	}
	void testAllScreens()
	{
		const TestedScreen screens[] = {
			{"information", openGuildTab("btnTab1")},
			{"benefits", openGuildTab("btnTab2")},
			{"members", openGuildTab("btnTab3")},
			{"list", openScreenNamed("UnionListUI")},
			{"new guild", [] { UnionCreateUI::showDlg(); }},
			{"applications", openScreenNamed("UnionApplyList")},
			{"rules for joining", openScreenNamed("UnionSettingUI")},
			{"letter", openScreenNamed("UnionMailUI")},
			{"donation", openScreenNamed("UnionDonateUI")},
			{"altar", openScreenNamed("UnionGfUI")},
			{"manuals", openScreenNamed("UnionTechUI")},
			{"store", openScreenNamed("UnionWelfareUI")},
			{"call", openScreenNamed("UnionCallSetting")},
			{"appointment", [] { UnionAppointo::showDlg(DATA_GUILD_MEMBER{.id = ObjId(7), .position = 4}); }},
			{"red packets", openScreenNamed("GuildRedPacketUI")},
			{"list of red packets", openScreenNamed("GuildRedPacketListUI")},
			{"new red packet", [] { GuildRedPacketSendUI::showDlg(); }}};
		for(auto &screen : screens) {
			// Comparing with a std::string compares the characters, not the addresses of two
			// literals.
			if(screen.name == std::string("information") && !the<RoleController>().get_guild_id())
				continue;
			pressAll(screen);
			disconnectDuringRequests(screen);
		}
	}
};
}

TEST_F(GuildButtonsTest, NoButtonLocksTheScreenAtAnyGuildRank)
{
	constexpr ObjId OPEN_GUILD{5011};
	guilds(server()); // creates the guilds
	the<GuildController>().apply_join_guild(OPEN_GUILD);
	tick(0.3);
	for(const int post : {2, 4, 6}) {
		SCOPED_TRACE(post);
		Guild::of(player())->findMember(player().id)->position = post;
		testAllScreens();
		// The next round looks the player up in the guild again, so the test must stop here if a
		// button has ended the membership.
		ASSERT_TRUE(Guild::of(player()));
	}

	// The player leaves the old guild before founding one, and each tick gives the server time to
	// reply.
	the<GuildController>().quit_guild();
	tick(0.3);
	the<GuildController>().create_guild("长明盟");
	tick(1);
	ASSERT_TRUE(Guild::of(player()));

	testAllScreens();
	// Without this the test would also pass if the screens had hardly any buttons to press.
	EXPECT_GT(pressCount, 300);
	EXPECT_EQ(the<RoleController>().get_gold(), player().role.ga.gold);
	EXPECT_EQ(the<RoleController>().get_coin(), player().role.ga.coin);
	EXPECT_EQ(the<GuildController>().guild_data.guild_id, player().role.ga.guild_id);
}
