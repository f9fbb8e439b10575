#pragma once
#include "core/Enums.h"
#include "core/TimeLeft.h"
#include "net/messages/pt_40.h"
#include "scene/Bout.h"

class Obj;

// Who meets whom, and as what the player stands there: as in the match before when he is in neither camp's list.
struct GuildMatch {
	SCMD40208 told;
	TimeLeft left;
	CampType::Value camp = CampType::DEFENDER;
	std::optional<DATA_BATTLE_ATTR> strength; // his; none before the first match: then he fights with his own
	bool fightsAlone = false; // the hero did in the match before, and goes on so

	void arrange(const SCMD40208 &next);
};

// One small fight of a city's final, between some who defend it and some who attack.
class GuildFinalFight : public Bout {
public:
	using Players = std::vector<DATA_GUILD_BATTLE_PLAYER>;
	explicit GuildFinalFight(GuildMatch match);

	void preload(ObjMgr &preloads) override;
	void strengthen(MainRole &hero) override;
	void entered() override;

	void endsIn(const TimeLeft &left) { showTime(left.seconds(), Count::down); }
	bool defends() const { return match.camp == CampType::DEFENDER; } // the player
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
