#pragma once
#include "core/Enums.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "features/GrownTest.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildPosts.h"
#include "features/guild/UnionUI.h"
#include "features/role/RoleController.h"
#include "gameserver/Guilds.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

// For screens that only members can open: joins a guild that accepts everybody. The server handles this before the
// requests of the screen.
inline void joinOpenGuild()
{
	constexpr ObjId OPEN_GUILD{5011};
	if(!the<RoleController>().get_guild_id())
		guild().apply_join_guild(OPEN_GUILD);
}

// What a player does on the screens of the guild.
template <class Base> class GuildSteps : public Base {
protected:
	using Base::Base;

	void showScreen(const std::string &name)
	{
		constexpr double SECONDS_UNTIL_READY = 0.5; // a new screen ignores taps at first
		const auto isBuilt = [&] {
			const DialogUI *screen = the<Screens>().findScreen(name);
			return screen && screen->isBuilt();
		};
		the<Screens>().show(name);
		ASSERT_TRUE(this->wait(isBuilt)) << name;
		this->tick(SECONDS_UNTIL_READY);
	}
	void typeText(const std::string &boxName, const std::string &text)
	{
		auto *box = dynamic_cast<EditBox *>(this->findVisibleNode(boxName));
		ASSERT_TRUE(box) << boxName;
		box->focus();
		box->setText(text);
		box->loseFocus();
	}
	void tapRowOfPlayer(const std::string &listParent, const std::string &playerName)
	{
		auto &rows = this->findList(listParent);
		for(int row = 1; row <= rows.get_total_cell(); row++) {
			const ListItem *item = rows.get_item(row);
			if(item && item->layout().template node<Label>("ttfName").text() == playerName)
				return this->tapRow(listParent, row);
		}
		FAIL() << playerName << " isn't in the list";
	}
	bool isVisible(const char *nodeName) { return this->findVisibleNode(nodeName); }
	static const GuildRecord &guildRecord() { return guild().getPlayerUnionInfo(); }
};

// The chief of a new guild, which nobody else joins by himself.
class GuildTest : public GuildSteps<Grown<GameTest>> {
protected:
	static constexpr const char *GUILD_NAME = "长明盟";

	GuildTest()
	{
		guild().create_guild(GUILD_NAME);
		EXPECT_TRUE(wait([] { return UnionUI::getBuiltInstance(); }));
		the<UIMgr>().closeAllDlg();
		serverGuild().joinRule = Guild::NOBODY;
		serverGuild().applications.clear();
		guild().query_apply_num();
		tick(0.5);
	}
	Guild &serverGuild() { return *Guild::of(player()); }
	template <class Request> int countRequests() { return server().countReceived<Request>(); }
};
