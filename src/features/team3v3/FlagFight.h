#pragma once
#include "net/messages/pt_24.h"
#include "scene/Bout.h"

class MainRole;
class Obj;

// A fight between two camps of three players. Each camp guards two stone lamps and then its flag. The server decides
// everything; this class shows who belongs to which camp, what can be attacked now, and how defeated players come back.
class FlagFight : public Bout {
public:
	explicit FlagFight(SCMD24155 match);

	const SCMD24155 match; // both teams

	void showCampObjs(const SCMD24158 &told);

	void preload(ObjMgr &preloads) override;
	void adjustHeroValues(MainRole &hero) override;
	void onHeroEntered() override;
	bool askToLeave() override;

private:
	void giveUp() override;
	void roleAdded(Obj &role) const;
	void lifeChanged(Obj &who);
	void heroFell(const MainRole &hero);
	void showRecovery() const;
	void revived(Obj &who);
	void heroBack(MainRole &hero);

	int deadTimes = 0;
	// `foughtByHimself`: the hero was fighting automatically when defeated
	bool fallen = false, foughtByHimself = false;
};
