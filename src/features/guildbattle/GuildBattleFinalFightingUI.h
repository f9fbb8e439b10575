#pragma once
#include "engine/Signal.h"
#include "hud/FighterPanel.h"
#include "hud/Hud.h"
#include "net/ObjId.h"
#include <map>
#include <set>

class GuildFinalFight;
class Obj;
class ScoreRope;
struct DATA_GUILD_BATTLE_PLAYER;
struct TeamMember;

// Over a fight for a city: the player and the strongest of his enemies in the corners, with the others below them, and
// between them what both camps and he have won.
class GuildBattleFinalFightingUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::guildBattleFinal;
	GuildBattleFinalFightingUI();

	void introduce(const GuildFinalFight &fight); // who fights in it
	void battleEventListener(const BattleEvent &event) override;
	void updateView(double dt) override;

private:
	struct Corner {
		FighterPanel panel;
		Node *fallen; // a mark that stays
	};
	void putIntoCorner(const DATA_GUILD_BATTLE_PLAYER &who, const char *side, bool mirrored);
	void lineUp(const char *place, const char *row, std::vector<TeamMember> who);
	void showScores();
	void hit(const Obj &who);

	std::map<ObjId, Corner> corners;
	std::set<ObjId> small; // who else has a panel
	std::unique_ptr<Corner> other; // somebody of neither camp, when nobody defends the city
	ScoreRope *rope = nullptr;
	int shownTime = -1;
	Subscription scores;
};
