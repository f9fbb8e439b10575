/*
 * Sends server messages at awkward moments and checks that they don't disturb the player. The
 * first test sends one table of answers three times: in town, where each must open or lock
 * something, while a fight is being entered, and during the fight, where none may. The second
 * refreshes three screens while a finger rests on a button.
 */
#include "TextsIn.h"
#include "engine/Input.h"
#include "engine/Touch.h"
#include "features/GrownTest.h"
#include "features/activity/ActivityRecords.h"
#include "features/arena/ArenaController.h"
#include "features/arena/ArenaUI.h"
#include "gameserver/Town.h"
#include "net/messages/pt_11.h"
#include "net/messages/pt_15.h"
#include "net/messages/pt_16.h"
#include "net/messages/pt_40.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "ui/AlertManager.h"
#include "ui/Screen.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {
constexpr ObjId FIGHT{41000201};

struct Answer {
	const char *occasion;
	std::function<void(Player &)> send;
	const char *messageInFight = ""; // the message that appears during a fight, if any
};

template <ServerMessage M> std::function<void(Player &)> sending(const M &message)
{
	// Captures a copy of the message, since the argument is a temporary that is gone when the
	// function is called, and the function is called three times.
	return [message](Player &player) { player.push(message); };
}

class LateAnswersTest : public Grown<GameTest> {
protected:
	bool isScreenOpenOrLocked()
	{
		return isAlertActive() || the<ScreenLock>().isLocked() || !the<UIMgr>().getShowingDlgs().empty();
	}
};
}

TEST_F(LateAnswersTest, TownRepliesOpenNothingDuringAFight)
{
	const Answer answers[] = {
		{"founding a guild", sending(GuildCreated{.guild_id = ObjId(1)})},
		{"setting out to hunt", sending(HuntStarted{.ground_id = 1})},
		{"the rewards of a hunt", sending(HuntReported{.ret = 1})},
		{"taking a red packet", sending(RedPacketShareClaimed{.money = 731}), "731"},
		{"waking a sacred weapon", sending(ItemUsed{.base_goods_id = 89010001}), "使用成功"},
		{"composing all jade", sending(JadeComposingPrice{.need_money = 5})},
		{"taking the rewards of a lamp", sending(LampGiftClaimed{.rewards = {{RewardType::eCoin, 4217}}}), "4217"},
		{"inviting somebody to spar", sending(DuelOpponentInvited{.invitee_name = "阿九"})},
		{"being invited", sending(DuelInvitationReceived{"阿九", ObjId(9)})},
		{"an invitation that is refused", sending(InviteeAnsweredDuelInvitation{.invitee_name = "阿九"})},
		{"feeding a mount without fodder", sending(MountTrained{.ret = 1})},
	};

	// Proves that each answer does have an effect in town. Without this, an answer that never
	// opens anything would pass the checks of the fight.
	for(const Answer &answer : answers) {
		answer.send(player());
		EXPECT_TRUE(wait([this] { return isScreenOpenOrLocked(); }, 1)) << answer.occasion;
		tick(1);
		the<UIMgr>().closeAllDlg();
		hideAlert();
		tick(1);
		// A screen left over here would be taken for the effect of the next answer.
		ASSERT_FALSE(isScreenOpenOrLocked()) << answer.occasion;
	}

	the<ArenaController>().setReturnUI("MailUI"); // opens when the arena closes
	ArenaUI::showDlg();
	ASSERT_TRUE(wait([] { return ArenaUI::getBuiltInstance(); }));
	enterScene(player(), FIGHT);

	// The answers are sent before the wait for the scene, so they can arrive while it is still
	// changing.
	for(const Answer &answer : answers)
		answer.send(player());
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted() && !the<Game>().isTown(); }));
	EXPECT_TRUE(the<UIMgr>().getShowingDlgs().empty());
	EXPECT_FALSE(isAlertActive());
	ASSERT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); })); // the sign for the start is over

	for(const Answer &answer : answers) {
		answer.send(player());
		tick(0.2);
		EXPECT_FALSE(isScreenOpenOrLocked()) << answer.occasion;
		EXPECT_NE(collectTexts(*the<Theatre>().stage()).find(answer.messageInFight), std::string::npos)
			<< answer.occasion;
	}
}

// A screen is refreshed when another screen requests the same data or the bag changes. For example, the arena may
// redraw an opponent while the player presses him.
TEST_F(LateAnswersTest, RefreshingAScreenDoesNotInterruptATouch)
{
	const struct {
		const char *screen;
		// A refresh may replace nodes, so the button is looked up anew for each check instead of
		// being kept.
		std::function<Node *()> findButton;
	} cases[] = {
		{"ArenaUI", [this] { return &findList("nodeDefenders").get_selected_item()->layout().node("btnChallenge"); }},
		{"WeaponUI", [this] { return findVisibleNode("nodeGoods"); }},
		{"ZuoqiUI", [this] { return findVisibleNode("nodeFodder"); }},
	};
	for(auto &[screen, findButton] : cases) {
		the<Screens>().show(screen);
		ASSERT_TRUE(wait([] { return !the<UIMgr>().getShowingDlgs().empty(); })) << screen;
		tick(1);

		const Node *icon = findButton();
		while(icon->size().width == 0) // an empty place, whose child is the icon
			icon = icon->children().at(0);
		the<Input>().touchBegan(1, icon->localToWorld({icon->size().width / 2, icon->size().height / 2}));
		tick();
		// The button must hold the touch before the refresh. Otherwise the same check afterwards
		// would say nothing about an interruption.
		ASSERT_TRUE(the<TouchDispatcher>().findTouchOn(*findButton())) << screen;

		the<Screens>().findScreen(screen)->onPullData();
		putIntoBag(player(), 82010101, 1);
		tick(0.3);
		EXPECT_TRUE(the<TouchDispatcher>().findTouchOn(*findButton())) << screen;

		// Ends the touch so that the next screen can use the id 1 again. It ends at the origin and
		// not on the button.
		the<Input>().touchEnded(1, {});
		the<UIMgr>().closeAllDlg();
		tick(1);
	}
}
