#pragma once
#include "features/duel/Duel.h"
#include "net/messages/pt_23.h"

// A fight in the arena. Both ride in from the ends of the lists, get off in the middle and fight by themselves; the
// player only watches, and there is no way out before one has fallen.
class ArenaDuel : public CopyDuel {
public:
	explicit ArenaDuel(const SCMD23001 &accepted);

	const int rank; // the opponent's
	bool showsLife() const override { return false; }
	bool askToLeave() override { return true; }
	void preload(ObjMgr &preloads) override;
	void entered() override;

protected:
	void comeIn(Call then) override;
	void fight() override;
	void report(bool won) override;

private:
	bool leaveIfAlone();
	void mount();
	void awaitMounts();
	void ride();
	void getOff();
	Call whenBoth(Call then); // calls it the second time

	const int key, mountId;
	Call ready; // they stand before each other
};
