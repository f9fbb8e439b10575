#pragma once
#include "features/duel/Duel.h"
#include "net/messages/pt_23.h"

// A fight in the arena. Both fighters ride in from opposite ends, dismount in the middle and fight automatically. The
// player only watches, and can't leave before one of them is defeated.
class ArenaDuel : public CopyDuel {
public:
	explicit ArenaDuel(const ArenaOpponentChallenged &accepted);

	const int opponentRank;
	bool showsLifeInNumbers() const override { return false; }
	bool askWhetherToLeave() override { return true; }
	void preloadFighters(ObjMgr &preloads) override;
	void onHeroEntered() override;

protected:
	void prepareFight(Call onReady) override;
	void startFight() override;
	void sendResult(bool won) override;

private:
	bool leaveIfAlone();
	void mountFighters();
	void rideWhenMountsLoaded();
	void rideToMiddle();
	void dismountFighters();
	Call afterTwoCalls(Call onDone); // the returned callback calls `onDone` when it is called a second time

	const int key, mountId;
	Call onDismounted;
};
