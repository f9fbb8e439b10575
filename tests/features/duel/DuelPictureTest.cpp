/*
 * Saves pictures of a ring fight and of a friendly duel before the fight, during it and at its
 * result. The hero's AI is started in both tests, so each fight reaches its end without input, and
 * the short ticks let a screen settle before its picture is taken.
 */
#include "features/GrownTest.h"
#include "features/duel/Duel.h"
#include "features/qiecuo/QiecuoController.h"
#include "features/qiecuo/QiecuoUI.h"
#include "features/ring/RingResultUI.h"
#include "features/ring/RingUI.h"
#include "gameserver/Company.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"

namespace {
class DuelPictureTest : public Grown<GamePictureTest> {
protected:
	DuelPictureTest() : Grown(42) {}
	bool waitForFight()
	{
		return wait([] {
			// A duel can exist before its opponent does, so each pointer is checked before the
			// next step.
			const Duel *duel = the<SceneFeatures>().getCurrentBout<Duel>();
			return duel && duel->opponent() && duel->opponent()->isAIActive();
		});
	}
};
}

TEST_F(DuelPictureTest, RingFight)
{
	RingUI::showDlg();
	tick(2);
	savePicture("ring");

	tap(RingUI::getBuiltInstance()->node("btnChallenge"));
	ASSERT_TRUE(waitForFight());
	the<Game>().getMainRole()->AIStart();
	tick(4);
	savePicture("ring_hud");

	ASSERT_TRUE(wait([] { return RingResultUI::getBuiltInstance(); }, 300));
	tick(1);
	savePicture("ring_result");
}

TEST_F(DuelPictureTest, FriendlyDuel)
{
	the<QiecuoController>().requestQiecuo(bots(server())[0]->id);
	tick(1);
	savePicture("sparring_invitation");

	ASSERT_TRUE(wait([] { return the<SceneFeatures>().getCurrentBout<Duel>(); }));
	tick(9);
	the<Game>().getMainRole()->AIStart();
	tick(4);
	savePicture("sparring_hud");

	ASSERT_TRUE(wait([] { return QiecuoResultUI::getBuiltInstance(); }, 300));
	tick(1);
	savePicture("sparring_result");
}
