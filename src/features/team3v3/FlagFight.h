#pragma once
#include "net/messages/pt_24.h"
#include "scene/Bout.h"

class MainRole;
class Obj;

// A fight between two camps of three players. Each camp guards two stone lamps and then its flag. The server decides
// everything; this class shows who belongs to which camp, what can be attacked now, and how defeated players come back.
class FlagFight : public Bout {
public:
	explicit FlagFight(FlagBattleMatched newMatch);

	const FlagBattleMatched match; // both teams

	void updateGuardedObjects(const FlagBattleTargets &message);

	void preloadFighters(ObjMgr &preloads) override;
	void adjustHeroAttributes(MainRole &hero) override;
	void onHeroEntered() override;
	bool askWhetherToLeave() override;

private:
	void giveUp() override;
	void onRoleAdded(Obj &role) const;
	void onLifeChanged(Obj &fighter);
	void onHeroDefeated(const MainRole &hero);
	void showReviveCountdown() const;
	void onRevived(Obj &fighter);
	void onHeroRevived(MainRole &hero);

	int deadTimes = 0; // how often the hero was defeated
	bool isHeroDefeated = false;
	bool wasAutoFighting = false; // whether the hero was fighting automatically when defeated
};
