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

	std::function<void()> hall(const char *tab)
	{
		return [this, tab] {
			UnionUI::showDlg();
			tick(0.5);
			if(seen(tab))
				tap(tab);
		};
	}
	static std::function<void()> named(const char *screen)
	{
		return [screen] { the<Screens>().show(screen); };
	}
	void pressEverything()
	{
		const Opened screens[] = {
			{"information", hall("btnTab1")},
			{"benefits", hall("btnTab2")},
			{"members", hall("btnTab3")},
			{"list", named("UnionListUI")},
			{"new guild", [] { UnionCreateUI::showDlg(); }},
			{"applications", named("UnionApplyList")},
			{"rules for joining", named("UnionSettingUI")},
			{"letter", named("UnionMailUI")},
			{"donation", named("UnionDonateUI")},
			{"altar", named("UnionGfUI")},
			{"manuals", named("UnionTechUI")},
			{"store", named("UnionWelfareUI")},
			{"call", named("UnionCallSetting")},
			{"appointment", [] { UnionAppointo::showDlg(DATA_GUILD_MEMBER{.id = ObjId(7), .position = 4}); }},
			{"red packets", named("GuildRedPacketUI")},
			{"list of red packets", named("GuildRedPacketListUI")},
			{"new red packet", [] { GuildRedPacketSendUI::showDlg(); }}};
		for(auto &screen : screens) {
			if(screen.name == std::string("information") && !the<RoleController>().get_guild_id())
				continue;
			pressAll(screen);
			breakLine(screen);
		}
	}
};
}

TEST_F(GuildButtonsTest, NoButtonLocksPlayerInAnyPost)
{
	constexpr ObjId OPEN_GUILD{5011};
	guilds(server()); // creates the guilds
	the<GuildController>().apply_join_guild(OPEN_GUILD);
	tick(0.3);
	for(const int post : {2, 4, 6}) {
		SCOPED_TRACE(post);
		Guild::of(player())->findMember(player().id)->position = post;
		pressEverything();
		ASSERT_TRUE(Guild::of(player()));
	}
	the<GuildController>().quit_guild();
	tick(0.3);
	the<GuildController>().create_guild("长明盟");
	tick(1);
	ASSERT_TRUE(Guild::of(player()));
	pressEverything();
	EXPECT_GT(pressed, 300);
	EXPECT_EQ(the<RoleController>().get_gold(), player().role.ga.gold);
	EXPECT_EQ(the<RoleController>().get_coin(), player().role.ga.coin);
	EXPECT_EQ(the<GuildController>().guild_data.guild_id, player().role.ga.guild_id);
}
