#pragma once
#include "core/Enums.h"
#include "core/TimeLeft.h"
#include "net/messages/pt_40.h"
#include "scene/Bout.h"

class Obj;

// The players of a match, and the camp of the player at this device. If neither camp's list contains this player, the
// camp of the previous match is kept.
struct GuildMatch {
	SCMD40208 told;
	TimeLeft left;
	CampType::Value camp = CampType::DEFENDER;
	// The hero's attributes in the match. Before the first match they are unset, and the usual attributes apply.
	std::optional<DATA_BATTLE_ATTR> strength;
	bool fightsAlone = false; // auto-fight was on in the last match, so it stays on

	void arrange(const SCMD40208 &next);
};

// One match in the final: a few defenders of the city against a few attackers.
class GuildFinalFight : public Bout {
public:
	using Players = std::vector<DATA_GUILD_BATTLE_PLAYER>;
	explicit GuildFinalFight(GuildMatch match);

	void preload(ObjMgr &preloads) override;
	void adjustHeroValues(MainRole &hero) override;
	void onHeroEntered() override;

	void endsIn(const TimeLeft &left) { setDisplayedTime(left.seconds(), Count::down); }
	bool defends() const { return match.camp == CampType::DEFENDER; } // whether the player defends the city
	const Players &allies() const { return camps(defends()); }
	const Players &enemies() const { return camps(!defends()); }

private:
	const Players &camps(bool defenders) const
	{
		return defenders ? match.told.defender_player_list : match.told.attacker_player_list;
	}
	void joined(Obj &role) const;

	const GuildMatch match;
};
