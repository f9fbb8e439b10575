#include "GameTest.h"
#include "TextsIn.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Audio.h"
#include "engine/Label.h"
#include "engine/Theatre.h"
#include "hud/Huds.h"
#include "hud/MainUI.h"
#include "hud/NoticeEvents.h"
#include "hud/TownIcon.h"
#include "net/messages/pt_13.h"
#include "ui/Functions.h"
#include "ui/Screen.h"
#include "ui/UIMgr.h"

namespace {
// Every function is open, but the player has no guild and no trial wing.
class TownEntriesTest : public GameTest {
protected:
	TownEntriesTest()
	{
		advanceToTuesdayEvening();
		enterGame();
		server().answer<RequestOneYuanGift>([](Player &, const RequestOneYuanGift &) { return OneYuanGift{}; });
		server().answer<RequestTenYuanGift>([](Player &, const RequestTenYuanGift &) { return TenYuanGift{}; });
		server().answer<RequestHalberdGameState>(
			[](Player &, const RequestHalberdGameState &) { return HalberdGameState{}; });
		std::vector<int16_t> all;
		for(int16_t function = 2001; function <= 2076; function++)
			all.push_back(function);
		for(int offer = TownOffer::SmallRecharge; offer <= TownOffer::FirstRecharge; offer++)
			if(offer != TownOffer::CampWarInvite)
				the<Functions>().registerCallbacks(offer,
												   {.timesLeft = [] { return 1; }, .isOpen = [] { return true; }});
		server().findPlayerByName("灯影")->push(FunctionsOpened{1, all});
		the<Event>().Trigger(ON_ONE_YUAN_ACTIVITY_STATUS);
		tick(0.5);
	}

	bool showsNotOpenMessage() const
	{
		return collectTexts(*the<Theatre>().stage()).find(text("common.function_not_open")) != std::string::npos;
	}

	// Taps the icon. Either its screen opens, or a message says that the function isn't open yet.
	void expectScreenOrMessage(const Node *icon, const std::string &screen)
	{
		SCOPED_TRACE(screen);
		ASSERT_TRUE(icon && icon->visibleInTree());
		tap(*icon);
		tick(0.1);
		const DialogUI *opened = the<Screens>().findScreen(screen);
		EXPECT_NE(opened != nullptr, showsNotOpenMessage());
		if(opened) {
			EXPECT_TRUE(wait([&] { return opened->isBuilt(); }, 6))
				<< "the server doesn't answer the screen's requests";
		}
	}
	void returnToTownHud()
	{
		the<UIMgr>().closeAllDlg();
		ASSERT_TRUE(wait([this] { return the<UIMgr>().getShowingDlgs().empty() && !showsNotOpenMessage(); }));
		tick(0.3); // the town's HUD slides back in
	}
	void tapEachIcon(int block, int area, std::initializer_list<std::pair<int, const char *>> entries)
	{
		for(auto &[tag, screen] : entries) {
			const Node *icon =
				the<Huds>().get<MainUI>()->blockWithTag(block).findChild(area)->findChild(1)->findChild(tag);
			expectScreenOrMessage(icon ? &static_cast<const TownIcon *>(icon)->button() : nullptr, screen);
			returnToTownHud();
		}
	}
};
}

TEST_F(TownEntriesTest, CornerIconsAndMenuIconsOpenTheirScreens)
{
	tapEachIcon(1000, 1100,
				{{Misc_reward, "WelfareUI"},
				 {Misc_Activities, "ShowActivities"},
				 {Misc_SmallRecharge, "SmallRechargeRewardUI"},
				 {Misc_LimitedTime, "LimitedTimePurchaseUI"},
				 {Misc_WishingPool, "WishingPoolUI"},
				 {Misc_ShootHalberd, "ShootHalberdUI"},
				 {Misc_mail, "MailUI"},
				 {Misc_RedPacket, "GuildRedPacketListUI"},
				 {Misc_DrawRoulette, "DrawRouletteUI"},
				 {Misc_DoubleSeven, "DoubleSevenActUI"}});
	tap("expanseBtn");
	tick(0.6);
	tapEachIcon(3000, 3300,
				{{Module_pack, "CharacterUI"},
				 {Module_weapon, "SacredWeaponUI"},
				 {Module_strengthen, "EquipUI"},
				 {Module_skill, "TalentAndSkillUI"},
				 {Module_mount, "ZuoqiUI"},
				 {Module_wing, "WingUI"},
				 {Module_general, "GeneralUI"},
				 {Module_camp, "CampUI"},
				 {Module_attform, "AttackFormUI"},
				 {Module_shining, "ShiningWeaponUI"},
				 {Module_handbook, "HandbookUI"},
				 {Module_mall, "MallUI"},
				 {Module_task, "TaskUI"},
				 {Module_union, "UnionListUI"}});
}

TEST_F(TownEntriesTest, HudButtonsAndInvitationsOpenTheirScreens)
{
	int clicks = 0;
	the<Audio>().onPlay = [&](const std::string &file) { clicks += file.ends_with("click.wav"); };
	for(auto &[button, screen] :
		std::initializer_list<std::pair<const char *, const char *>>{{"btnHead", "CharacterUI"},
																	 {"btnPower", "TargetUI"},
																	 {"btnRecharge", "RechargeUI"},
																	 {"btnMoneyExchange", "CampBankUI"},
																	 {"btnAddStrength", "BuyPsUI"},
																	 {"btnChat", "ChatUI"},
																	 {"btnFunctions", "MainUIEntry"},
																	 {"menuItemTeamDungeonInvite", "MultiCopyUI"},
																	 {"menuItemTeam3v3Invite", "Team3v3Entry"},
																	 {"menuItemAbyssInvite", "AbyssEntryUI"},
																	 {"menuItemTenYuanActivity", "TenYuanActivityUI"},
																	 {"menuItemOneYuanActivity", "OneRmbActUI"},
																	 {"menuItemFirstRecharge", "ShowActivities"}}) {
		clicks = 0;
		expectScreenOrMessage(findVisibleNode(button), screen);
		EXPECT_EQ(clicks, !std::string(button).ends_with("Invite")) << button;
		returnToTownHud();
	}
	the<Audio>().onPlay = nullptr;
}

TEST_F(TownEntriesTest, FeatureGridAndDuelMenuOpenTheirScreens)
{
	using Column = std::vector<const char *>;
	const std::pair<const char *, Column> columns[] = {
		{"nodeList_1", {"MailUI", "FriendUI", "SettingUI"}},
		{"nodeList_2",
		 {"EliteDungeonUI", "TowerUI", "MultiCopyUI", "GuardBarrierEntry", "CombatEntry", "TrialBarrierUI",
		  "ExpDungeonUI", "EatingGameUI", "WorldBossUI", "GuildBattleEntry", "ExpeditionUI", "DailyTaskUI",
		  "AbyssEntryUI", "MarsUI", "Team3v3Entry"}},
		{"nodeList_3", {"DrawUI", "DemonUI", "RankUI"}},
	};
	for(auto &[place, screens] : columns)
		for(size_t i = 0; i < screens.size(); i++) {
			the<Screens>().show("MainUIEntry");
			tick(0.6);
			expectScreenOrMessage(findList(place).get_item(i + 1)->children()[0]->children()[0], screens[i]);
			returnToTownHud();
		}
	the<Functions>().registerCallbacks(FunctionIDS::Team3v3, {.hasLiveEvent = [] { return true; }});
	int slot = 1;
	for(const char *screen : {"ArenaUI", "RingUI", "PvpEntry", "Team3v3Entry"}) {
		the<Screens>().show("CombatEntry");
		tick(0.6);
		expectScreenOrMessage(findVisibleNode("btnEnter" + std::to_string(slot++)), screen);
		returnToTownHud();
	}
}
