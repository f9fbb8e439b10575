#pragma once
#include "net/messages/pt_24.h"
#include "scene/Bout.h"

class MainRole;
class Obj;

// Two camps of three, and what they guard: two lamps of stone, then the flag. The server decides everything; here it
// shows who belongs to whom, what can be struck now, and how the fallen come back.
class FlagFight : public Bout {
public:
	explicit FlagFight(SCMD24155 match);

	const SCMD24155 match; // both teams

	void showCampObjs(const SCMD24158 &told);

	void preload(ObjMgr &preloads) override;
	void strengthen(MainRole &hero) override;
	void entered() override;
	bool askToLeave() override;

private:
	void giveUp() override;
	void roleAdded(Obj &role) const;
	void lifeChanged(Obj &who);
	void heroFell(const MainRole &hero);
	void showRecovery() const;
	void revived(Obj &who);
	void heroBack(MainRole &hero);

	int deadTimes = 0; // the hero's
	bool fallen = false, foughtByHimself = false; // when he fell
};
