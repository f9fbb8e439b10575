/*
 * Taps each way into a feature that the town offers and checks that the expected screen opens and
 * finishes building. The fixture first sets the time, enters the game, answers the requests of
 * some screens and opens functions and offers, so that the entries exist when a test begins. The
 * tests are tables of entries and screens. Each row goes through expectScreen and then
 * returnToTownHud, because a dialog left open would be in the way of the next tap.
 */
#include "GameTest.h"
#include "core/Enums.h"
#include "engine/Audio.h"
#include "engine/Label.h"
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
		// Empty replies are enough, because expectScreen only waits until a dialog is built and
		// doesn't look at its content.
		server().answer<RequestOneYuanGift>([](Player &, const RequestOneYuanGift &) { return OneYuanGift{}; });
		server().answer<RequestTenYuanGift>([](Player &, const RequestTenYuanGift &) { return TenYuanGift{}; });
		server().answer<RequestHalberdGameState>(
			[](Player &, const RequestHalberdGameState &) { return HalberdGameState{}; });

		// Both bounds are included, so the message carries 76 ids.
		std::vector<int16_t> functions;
		for(int16_t function = 2001; function <= 2076; function++)
			functions.push_back(function);

		// One attempt left and an open state are reported for the whole range of offers, with both
		// ends included. CampWarInvite gets no callbacks here.
		const auto always = [] { return true; };
		for(int offer = TownOffer::SmallRecharge; offer <= TownOffer::FirstRecharge; offer++)
			if(offer != TownOffer::CampWarInvite)
				the<Functions>().registerCallbacks(offer, {.timesLeft = [] { return 1; }, .isOpen = always});

		server().findPlayerByName("灯影")->push(FunctionsOpened{1, functions});
		the<Event>().Trigger(ON_ONE_YUAN_ACTIVITY_STATUS);
		tick(0.5);
	}

	// Taps the icon, which must open the screen.
	void expectScreen(const Node *icon, const std::string &screen)
	{
		// The callers loop over tables, so a failure needs the screen's name to show which row it
		// belongs to.
		SCOPED_TRACE(screen);
		// A missing icon arrives as null and fails here. ASSERT leaves only this function, so the
		// caller's loop continues with the next row.
		ASSERT_TRUE(icon && icon->visibleInTree());
		tap(*icon);
		tick(0.1);
		// The dialog must exist 0.1 seconds after the tap, but it gets up to 6 seconds to be
		// built, since it may wait for replies.
		const DialogUI *dialog = the<Screens>().findScreen(screen);
		ASSERT_TRUE(dialog);
		EXPECT_TRUE(wait([&] { return dialog->isBuilt(); }, 6)) << "the server doesn't answer the screen's requests";
	}
	void returnToTownHud()
	{
		the<UIMgr>().closeAllDlg();
		ASSERT_TRUE(wait([] { return the<UIMgr>().getShowingDlgs().empty(); }));
		tick(0.3); // the town's HUD slides back in
	}
	struct Entry {
		const char *button, *screen;
	};
	// Unlike an Entry, which is found by the name of its node, this one is found by its tag within
	// a group.
	struct IconEntry {
		int tag;
		const char *screen;
	};
	// The tags are those of the block in the HUD and of the group of icons in it.
	void tapEachIcon(int blockTag, int groupTag, std::initializer_list<IconEntry> entries)
	{
		for(const IconEntry &entry : entries) {
			// Looked up again for each entry, so that no reference has to outlive the screens
			// opened in between.
			const Node &group = *the<Huds>().get<MainUI>()->blockWithTag(blockTag).findChild(groupTag)->findChild(1);
			// The tap goes to the button inside the icon. An absent icon is passed on as null, so
			// that expectScreen reports it.
			const auto *icon = static_cast<const TownIcon *>(group.findChild(entry.tag));
			expectScreen(icon ? &icon->button() : nullptr, entry.screen);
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

	// The icons in the ring can't be seen while it is folded. Unfolding it once is enough, since
	// it stays unfolded when dialogs close.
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
	const Entry entries[] = {{"btnHead", "CharacterUI"},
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
							 {"menuItemFirstRecharge", "ShowActivities"}};
	int clickSounds = 0;
	// Counts only files whose name ends in click.wav, so other sounds of an opening screen don't
	// matter.
	the<Audio>().onPlay = [&](const std::string &file) {
		if(file.ends_with("click.wav"))
			clickSounds++;
	};
	for(const Entry &entry : entries) {
		clickSounds = 0;
		expectScreen(findVisibleNode(entry.button), entry.screen);
		// The end of the name decides: menuItemAbyssInvite must open without a click,
		// menuItemOneYuanActivity with exactly one.
		const bool isInvitation = std::string(entry.button).ends_with("Invite");
		EXPECT_EQ(clickSounds, isInvitation ? 0 : 1) << entry.button;
		returnToTownHud();
	}
	// The callback refers to the local counter, so it must be gone before this function returns.
	the<Audio>().onPlay = nullptr;
}

TEST_F(TownEntriesTest, FeatureGridAndDuelMenuOpenTheirScreens)
{
	const struct {
		const char *listParent;
		std::vector<const char *> screens;
	} columns[] = {
		{"nodeList_1", {"MailUI", "FriendUI", "SettingUI"}},
		{"nodeList_2",
		 {"EliteDungeonUI", "TowerUI", "MultiCopyUI", "GuardBarrierEntry", "CombatEntry", "TrialBarrierUI",
		  "ExpDungeonUI", "EatingGameUI", "WorldBossUI", "GuildBattleEntry", "ExpeditionUI", "DailyTaskUI",
		  "AbyssEntryUI", "MarsUI", "Team3v3Entry"}},
		{"nodeList_3", {"DrawUI", "DemonUI", "RankUI"}},
	};
	for(auto &column : columns)
		for(size_t i = 0; i < column.screens.size(); i++) {
			// The grid is opened anew for each cell, because returnToTownHud has closed it with
			// the other dialogs.
			the<Screens>().show("MainUIEntry");
			tick(0.6);
			// Cells are counted from 1 and screens from 0, so MailUI, at index 0, belongs to cell
			// 1 of nodeList_1.
			const ListItem &entry = *findList(column.listParent).get_item(i + 1);
			expectScreen(entry.children()[0]->children()[0], column.screens[i]);
			returnToTownHud();
		}

	// The last of the duels below leads to Team3v3Entry, so its function reports a live event from
	// here on.
	the<Functions>().registerCallbacks(FunctionIDS::Team3v3, {.hasLiveEvent = [] { return true; }});

	const Entry duels[] = {
		{"btnEnter1", "ArenaUI"}, {"btnEnter2", "RingUI"}, {"btnEnter3", "PvpEntry"}, {"btnEnter4", "Team3v3Entry"}};
	for(const Entry &duel : duels) {
		the<Screens>().show("CombatEntry");
		tick(0.6);
		expectScreen(findVisibleNode(duel.button), duel.screen);
		returnToTownHud();
	}
}
