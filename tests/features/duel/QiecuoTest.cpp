/*
 * Lets two clients invite each other to friendly duels and checks when a duel starts, when it ends
 * and when an invitation must not appear or must stay open. Most tests begin with
 * inviteAndSwitchClient, which sends the invitation from one client and leaves the invited one
 * current. From then on tickAlternately runs both clients, while tick runs only the current one,
 * and some tests use this to hold the other client back. Checks of windows and of the hero concern
 * the current client, so a test switches before it looks at the other side.
 */
#include "Shown.h"
#include "core/MultiLang.h"
#include "features/chat/TwoClients.h"
#include "features/duel/Duel.h"
#include "features/friend/PlayerCard.h"
#include "features/mail/MailUI.h"
#include "features/qiecuo/QiecuoController.h"
#include "features/qiecuo/QiecuoUI.h"
#include "features/tips/TipWays.h"
#include "features/wing/TriedWingUI.h"
#include "gameserver/Battle.h"
#include "gameserver/Town.h"
#include "net/GameSocket.h"
#include "net/messages/pt_11.h"
#include "net/messages/pt_13.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"

namespace {
const Shown waits([] { QiecuoUI::showDlg("阿九"); });
const Shown asked([] { QiecuoInviteeUI::showDlg("阿九", ObjId(7)); });
const Shown sparringOver([] { QiecuoResultUI::showDlg(true); });

// Friendly duels of two clients.
class QiecuoTest : public TwoClientsTest {
protected:
	ObjId playerId(const std::string &name) { return server().findPlayerByName(name)->id; }
	// Has to be called while the client of 阿九 is current, and returns with that of 灯影 current.
	// Tests that prepare something on the invited side must therefore switch back before the call.
	void inviteAndSwitchClient()
	{
		the<QiecuoController>().requestQiecuo(playerId("灯影"));
		tickAlternately(0.5);
		EXPECT_TRUE(QiecuoUI::getBuiltInstance());
		switchClient();
	}
	Duel *duel() { return the<SceneFeatures>().getCurrentBout<Duel>(); }
};
}

TEST_F(QiecuoTest, TwoPlayersFightUntilOneFalls)
{
	inviteAndSwitchClient();
	ASSERT_TRUE(QiecuoInviteeUI::getBuiltInstance());

	tick(0.5); // until the dialog accepts taps
	tap(QiecuoInviteeUI::getBuiltInstance()->node("btnAccept"));
	tickAlternately(9);
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(duel() && duel()->opponent());
		MainRole &hero = *the<Game>().getMainRole();
		// Each client sees its hero and the opponent turned toward each other.
		EXPECT_NE(hero.isFaceLeft(), duel()->opponent()->isFaceLeft());
		EXPECT_LT(duel()->getDisplayedSeconds(), 180);
		hero.AIStart();
		switchClient();
	}

	const auto isResultShown = [&] { return QiecuoResultUI::getBuiltInstance() != nullptr; };
	// Waits at most 300 * 0.5 = 150 seconds for the result on the current client. The extra 3
	// seconds let the other one catch up.
	for(int i = 0; i < 300 && !isResultShown(); i++)
		tickAlternately(0.5);
	tickAlternately(3);
	int winners = 0;
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(isResultShown());
		if(the<Game>().getMainRole()->attr.hp > 0)
			winners++;
		tap(QiecuoResultUI::getBuiltInstance()->node("btnExit"));
		switchClient();
	}
	EXPECT_EQ(winners, 1);

	tickAlternately(3);
	for(int i = 0; i < 2; i++) {
		EXPECT_TRUE(the<Game>().isTown());
		EXPECT_FALSE(duel());
		// This holds for the loser too: he fell in the duel but must be alive again in town.
		EXPECT_GT(the<Game>().getMainRole()->attr.hp, 0);
		switchClient();
	}
}

TEST_F(QiecuoTest, OpponentSeesTheResultWhenAPlayerLeaves)
{
	inviteAndSwitchClient();
	// Accepts through the controller without a tap in the dialog, so no wait for the dialog is
	// needed.
	the<QiecuoController>().response_qiecuo(true, playerId("阿九"));
	tickAlternately(6);
	// The invited player leaves. He goes straight back to town without a result, while the player
	// who stayed gets to see one.
	duel()->leave();
	tickAlternately(4);
	EXPECT_TRUE(the<Game>().isTown());
	EXPECT_FALSE(QiecuoResultUI::getBuiltInstance());
	switchClient();
	EXPECT_TRUE(QiecuoResultUI::getBuiltInstance());
}

TEST_F(QiecuoTest, NoDuelIfTheInvitedPlayerDisconnects)
{
	inviteAndSwitchClient();
	server().findPlayerByName("灯影")->line->disconnect();
	switchClient();
	tick(5);
	EXPECT_FALSE(duel());
	EXPECT_TRUE(the<Game>().isTown());
}

TEST_F(QiecuoTest, NoDuelIfTheInvitingPlayerDisconnects)
{
	inviteAndSwitchClient();
	ASSERT_TRUE(QiecuoInviteeUI::getBuiltInstance());
	// The invitation is still on the screen when its sender disappears. Accepting it now must
	// leave the invited player in town, since nobody is there to fight.
	server().findPlayerByName("阿九")->line->disconnect();
	tick(0.5);
	the<QiecuoController>().response_qiecuo(true, playerId("阿九"));
	tick(5);
	EXPECT_FALSE(duel());
	EXPECT_TRUE(the<Game>().isTown());
}

TEST_F(QiecuoTest, DuelInvitationClosesIfTheInvitingPlayerDisconnects)
{
	inviteAndSwitchClient();
	server().findPlayerByName("阿九")->line->disconnect();
	// The dialog need not vanish at once, but it must be gone after 16 seconds.
	tick(16);
	EXPECT_FALSE(QiecuoInviteeUI::getBuiltInstance());
}

TEST_F(QiecuoTest, PlayerCannotBeHitWhileLoading)
{
	inviteAndSwitchClient();
	the<QiecuoController>().response_qiecuo(true, playerId("阿九"));
	tick(5); // Only this client runs, so the other one is still loading.
	ASSERT_TRUE(duel() && duel()->opponent());
	the<Game>().getMainRole()->AIStart();
	Battle &battle = *Battle::of(*server().findPlayerByName("灯影"));
	// No time passes between AIStart and this reading, so the value is the life before the first
	// possible hit. The hero then attacks for 8 seconds without an effect.
	const int64_t life = battle.currentLife(playerId("阿九"));
	tick(8);
	EXPECT_EQ(battle.currentLife(playerId("阿九")), life);
}

// The NPC's dialog would close the invitation.
TEST_F(QiecuoTest, DuelInvitationStaysOpenWhenTheHeroReachesAnNpc)
{
	switchClient();
	const MainRole &hero = *the<Game>().getMainRole();
	Obj *distantNpc = nullptr;
	// Keeps the first NPC that is more than 300 away, so that the hero is still walking when the
	// invitation arrives.
	for(Obj *npc : the<Scene>().findObjsByType(ObjType::eNPC))
		if(!distantNpc && std::abs(npc->position().x - hero.position().x) > 300)
			distantNpc = npc;
	ASSERT_TRUE(distantNpc);

	the<Game>().getMainRole()->path.autoFindPath({.npcid = distantNpc->getInstID()});
	// inviteAndSwitchClient starts from the inviting client, so this goes back to it while the
	// other hero is on his way.
	switchClient();
	inviteAndSwitchClient();
	tickAlternately(5); // until the hero has arrived
	EXPECT_TRUE(QiecuoInviteeUI::getBuiltInstance());
}

TEST_F(QiecuoTest, DuelInvitationStaysOpenWhenAnotherScreenOpens)
{
	switchClient();
	MailUI::showDlg();
	// Pushes the invitation directly from the server, so the inviting client doesn't have to run.
	server().findPlayerByName("灯影")->push(DuelInvitationReceived{"阿九", playerId("阿九")});
	tick(1);
	EXPECT_TRUE(MailUI::getBuiltInstance());
	EXPECT_TRUE(QiecuoInviteeUI::getBuiltInstance());
}

TEST_F(QiecuoTest, DuelInvitationIsDroppedOnReconnect)
{
	switchClient();
	MailUI::showDlg();
	server().findPlayerByName("灯影")->push(DuelInvitationReceived{"阿九", playerId("阿九")});
	// The line drops right after the push, with no tick in between. An invitation from before the
	// break must not turn up once the client is back in town.
	server().findPlayerByName("灯影")->line->disconnect();
	tick(0.5);
	the<GameSocket>().connect();
	tick(4);
	EXPECT_TRUE(the<SceneEntry>().isInTown());
	EXPECT_FALSE(QiecuoInviteeUI::getInstance());
}

TEST_F(QiecuoTest, PendingUnlockEffectDoesNotDelayADuelInvitation)
{
	switchClient();
	TriedWingUI::showDlg();
	tick(0.5);
	// The unlock effect waits until the player closes the dialog.
	server().findPlayerByName("灯影")->push(FunctionsOpened{2, {FunctionIDS::Union}});
	tick(0.5);
	server().findPlayerByName("灯影")->push(DuelInvitationReceived{"阿九", playerId("阿九")});
	tick(1);
	EXPECT_TRUE(QiecuoInviteeUI::getBuiltInstance());
}

TEST_F(QiecuoTest, PlayerInADungeonCannotInviteOthersToADuel)
{
	enterScene(*server().findPlayerByName("阿九"), FIRST_DUNGEON);
	tickAlternately(1);
	// The card is filled only with the id of the player to invite. This takes the way of the
	// player card instead of calling the controller.
	PlayerCard friendly;
	friendly.player_id = playerId("灯影");
	inviteToDuel(friendly);
	tickAlternately(0.5);
	switchClient();
	EXPECT_FALSE(QiecuoInviteeUI::getBuiltInstance());
}

TEST_F(QiecuoTest, PlayerInADungeonIsNotInvitedToADuel)
{
	enterScene(*server().findPlayerByName("灯影"), FIRST_DUNGEON);
	tickAlternately(1);
	the<QiecuoController>().requestQiecuo(playerId("灯影"));
	tickAlternately(0.5);
	// Neither side may see a window: the inviting player must not wait for an answer that can't
	// come.
	EXPECT_FALSE(QiecuoUI::getBuiltInstance());
	switchClient();
	EXPECT_FALSE(QiecuoInviteeUI::getBuiltInstance());
}
