#pragma once
#include "core/Enums.h"
#include "core/TimeLeft.h"
#include "net/messages/pt_40.h"
#include "scene/Bout.h"

class Obj;

// The players of a match, and the camp of the player at this device. If neither camp's list contains this player, the
// camp of the previous match is kept.
struct GuildMatch {
	GuildBattleMatchFound playerLists;
	TimeLeft timeLeft;
	CampType::Value ownCamp = CampType::DEFENDER;
	// The hero's attributes in the match. Before the first match they are unset, and the usual attributes apply.
	std::optional<DATA_BATTLE_ATTR> heroAttributes;
	bool usesAutoFight = false; // auto-fight was on in the last match, so it stays on

	void initFrom(const GuildBattleMatchFound &message);
};

// One match in the final: a few defenders of the city against a few attackers.
class GuildFinalFight : public Bout {
public:
	using Players = std::vector<DATA_GUILD_BATTLE_PLAYER>;
	explicit GuildFinalFight(GuildMatch match);

	void preloadFighters(ObjMgr &preloads) override;
	void adjustHeroAttributes(MainRole &hero) override;
	void onHeroEntered() override;

	void showTimeLeft(const TimeLeft &timeLeft) { setDisplayedTime(timeLeft.seconds(), Count::down); }
	bool isPlayerDefending() const { return match.ownCamp == CampType::DEFENDER; }
	const Players &getAllies() const { return isPlayerDefending() ? getDefenders() : getAttackers(); }
	const Players &getEnemies() const { return isPlayerDefending() ? getAttackers() : getDefenders(); }

private:
	const Players &getDefenders() const { return match.playerLists.defender_player_list; }
	const Players &getAttackers() const { return match.playerLists.attacker_player_list; }
	void onRoleAdded(Obj &role) const;
	void onFightStarted(bool usesAutoFight) const;

	const GuildMatch match;
};
