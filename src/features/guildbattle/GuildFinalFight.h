#pragma once
#include "core/Enums.h"
#include "core/TimeLeft.h"
#include "net/messages/pt_40.h"
#include "scene/Bout.h"

class Obj;

// One small fight of a city's final, between some who defend it and some who attack.
class GuildFinalFight : public Bout {
public:
	using Players = std::vector<DATA_GUILD_BATTLE_PLAYER>;
	GuildFinalFight(SCMD40208 told, const TimeLeft &left);

	void preload(ObjMgr &preloads) override;
	void strengthen(MainRole &hero) override;
	void entered() override;
	bool askToLeave() override;

	bool defends() const { return camp == CampType::DEFENDER; } // the player
	const Players &allies() const { return defends() ? told.defender_player_list : told.attacker_player_list; }
	const Players &enemies() const { return defends() ? told.attacker_player_list : told.defender_player_list; }

private:
	void joined(Obj &role) const;

	const SCMD40208 told;
	const TimeLeft left;
	CampType::Value camp = CampType::DEFENDER;
};

const DATA_GUILD_BATTLE_PLAYER *findPlayer(const GuildFinalFight::Players &among, ObjId id); // null for none
