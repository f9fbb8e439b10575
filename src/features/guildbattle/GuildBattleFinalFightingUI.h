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

// The HUD of a match in the final. The player and the strongest enemy have the upper corners, with the other fighters
// below them and all scores between them.
class GuildBattleFinalFightingUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::guildBattleFinal;
	GuildBattleFinalFightingUI();

	void showFighters(const GuildFinalFight &fight);
	void battleEventListener(const BattleEvent &event) override;
	void updateView(double dt) override;

private:
	struct Corner {
		FighterPanel panel;
		Node *fallen; // visible once this fighter is defeated
	};
	void showCamps(bool isPlayerDefending);
	void showAllies(const std::vector<DATA_GUILD_BATTLE_PLAYER> &allies);
	void showEnemies(std::vector<DATA_GUILD_BATTLE_PLAYER> enemies);
	void showMainFighter(const DATA_GUILD_BATTLE_PLAYER &fighter, Corner corner);
	void showOtherFighters(const char *nodeName, const char *rowLayout, std::vector<TeamMember> fighters);
	void showScores();
	void updateForce(const Obj &fighter);
	void updateLife(const Obj &fighter);
	void showLastHitOpponent(const Obj &opponent);

	std::map<ObjId, Corner> corners;
	std::set<ObjId> smallPanelFighters;
	// Shows the opponent who was hit last. Only used if the match lists no enemies.
	std::unique_ptr<Corner> lastHitOpponent;
	ScoreRope *rope = nullptr;
	int shownTime = -1;
	Subscription scoreSubscription;
};
