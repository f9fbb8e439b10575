/*
 * Shows the results of the qualifying fight, of a single match in the final and of the whole day's
 * battle. Each screen fills its labels from the message it was opened with and uses the current
 * fight only to learn the player's camp or to leave. The ways out differ: the qualifying screen
 * leaves its fight, the match screen either asks for the next match or tells the server that the
 * player quits, and the last screen returns to town if the player isn't there yet. In the match
 * screen, the flag returnsToTown carries the player's choice from the button to the moment the
 * screen is hidden.
 */
#include "features/guildbattle/GuildBattleResults.h"
#include "app/GameMgr.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/guildbattle/GuildBattleCityUI.h"
#include "features/guildbattle/GuildBattleController.h"
#include "features/guildbattle/GuildFinalFight.h"
#include "features/guildbattle/GuildQualifyFight.h"
#include "features/guildbattle/ScoreRope.h"
#include "features/role/RoleController.h"
#include "scene/Dress.h"
#include "scene/Game.h"
#include "ui/AlertManager.h"
#include "ui/Formats.h"
#include "ui/ResultLook.h"
#include "ui/widgets/List.h"

namespace {
using Rank = DATA_GUILD_BATTLE_QUALIFY_GUILD_RANK;

// Shows the hero in front of rays, and the sign "tap to continue".
void showHero(const DialogUI &screen)
{
	constexpr int CONTINUE_EFFECT = 204;
	showHeroInRays(screen.node("nodeEffect"), screen.node("nodeRoleHalf"));
	screen.node("nodeContinueEffect").add(SceneEffect::create(CONTINUE_EFFECT, {.removes = false}));
}

std::string formatDuration(int seconds)
{
	// A duration of -1 marks a guild that hasn't finished, and a text replaces the time. Other
	// values are formatted as a time.
	constexpr int STILL_FIGHTING = -1;
	return seconds == STILL_FIGHTING ? text("guildbattle.quality_fighting_in_progress") : format_time1(seconds);
}

void showRank(ListItem &cell, const Rank &guild)
{
	Layout &row = cell.load("ui/guildbattle_qualify_item");
	showRankedGuild(row, guild.rank, guild.guild_id, guild.guild_name);
	row.node<Label>("ttfHurt").setText(std::to_string(guild.total_hurt));
	row.node<Label>("ttfDuration").setText(formatDuration(guild.duration));
}

void swapPositions(Node &a, Node &b)
{
	// The values of the first node are copied before they are overwritten. The anchor has to move
	// along with the position, because the same position with another anchor would put the text
	// elsewhere.
	const Vec2 positionOfA = a.position(), anchorOfA = a.anchor();
	a.setPosition(b.position());
	a.setAnchor(b.anchor());
	b.setPosition(positionOfA);
	b.setAnchor(anchorOfA);
}
}

void GuildBattleQualifyResultUI::initUI()
{
	showHero(*this);
	auto &ranking = List<Rank>::createIn(
		node("nodeRankList"),
		{.repeat_y = 4, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false});
	ranking.renderItemHandler = showRank;
	ranking.set_data(result.rank_list);

	// The ranking may not contain the player's guild. The two labels then keep the content of the
	// layout.
	const auto ownGuild = std::ranges::find(result.rank_list, the<RoleController>().get_guild_id(), &Rank::guild_id);
	if(ownGuild != result.rank_list.end()) {
		node<Label>("ttfTotalHurt").setText(std::to_string(ownGuild->total_hurt));
		node<Label>("ttfDuration").setText(formatDuration(ownGuild->duration));
	}

	on("onLeaveDungeon", [this] { hideDlg(true); });
}

void GuildBattleQualifyResultUI::hideCompletely()
{
	// The player may have left the fight already.
	if(auto *fight = the<SceneFeatures>().getCurrentBout<GuildQualifyFight>())
		fight->leave();
}

void GuildBattleFinalSingleResultUI::initUI()
{
	// Only a result of 1 is a victory. After anything else the win streak is hidden.
	const bool hasWon = matchResult.result == 1;
	node<Sprite>("sprWinState").setFrame(hasWon ? "jjc_shengli.png" : "jjc_shibai.png");
	for(const char *label : {"ttfWinStreakLabel", "ttfWinStreak"})
		node(label).setVisible(hasWon);

	const auto showNumber = [this](const char *label, int number) {
		node<Label>(label).setText(std::to_string(number));
	};
	showNumber("ttfWinStreak", matchResult.win_streak);
	showNumber("ttfScore", matchResult.score);
	showNumber("ttfTotalScore", matchResult.total_score);
	showNumber("ttfAttackerTotalScore", matchResult.attacker_total_score);
	showNumber("ttfDefenderTotalScore", matchResult.defender_total_score);
	node("nodeRole").add(createHeroFigure());

	showRope();
	onButton("onReturnToMainScene", [this] { askToLeave(); });
	// Asks for the next match without leaving the scene. The reply reaches
	// GuildBattleController::onEnterReply(), which finds the final still running and so opens the
	// matching screen instead of cancelling the search.
	onButton("onContinue", [] { the<GuildBattleController>().enter_game(); });
}

// The player's camp is on the left, as in the fight.
void GuildBattleFinalSingleResultUI::showRope()
{
	constexpr Size ROPE_SIZE{720, 26};
	const int attackerScore = matchResult.attacker_total_score, defenderScore = matchResult.defender_total_score;
	// If the fight is gone already, the player is treated as an attacker and the layout stays
	// unchanged.
	const auto *fight = the<SceneFeatures>().getCurrentBout<GuildFinalFight>();
	const bool isPlayerDefending = fight && fight->isPlayerDefending();
	// The layout has the attackers on the left. For a defender, names and scores change places,
	// and the rope below gets its numbers in the same order, so both must be changed together.
	if(isPlayerDefending) {
		swapPositions(node("ttfAttackers"), node("ttfDefenders"));
		swapPositions(node("ttfAttackerTotalScore"), node("ttfDefenderTotalScore"));
	}

	auto &rope = node("nodeRope").addNew<ScoreRope>(ROPE_SIZE, !isPlayerDefending);
	if(isPlayerDefending)
		rope.showScores(defenderScore, attackerScore);
	else
		rope.showScores(attackerScore, defenderScore);
}

void GuildBattleFinalSingleResultUI::askToLeave()
{
	// The alert may call this much later, when the player has answered. whileAlive ties the
	// callback to this screen, whose members it uses.
	const auto leave = whileAlive(*this, [this] {
		// Must be set before hiding, because hideCompletely() reads it to decide whether to tell
		// the server.
		returnsToTown = true;
		hideDlg(true);
	});
	// Leaving costs the win streak, so the player is asked only if there is one: with a streak of
	// 0 the screen closes at once, with 3 the question appears.
	if(matchResult.win_streak <= 0)
		return leave();

	showAlert(AlertOKCancel{.content = text("guildbattle.final.confirm_leave_dungeon_reset_winstreak"),
							.inFights = true,
							.okCallback = leave});
}

void GuildBattleFinalSingleResultUI::hideCompletely()
{
	// If the screen closes for another reason, such as the next match, nothing is sent and the
	// player stays in the final.
	if(returnsToTown)
		the<GuildBattleController>().exit_final_match_scene();
}

void GuildBattleFinalResultUI::initUI()
{
	constexpr float LOSER_SCALE = 0.86f;
	showHero(*this);
	node<Label>("ttfDefenderScore").setText(std::to_string(finalScores.defender_total_score));
	node<Label>("ttfAttackerScore").setText(std::to_string(finalScores.attacker_total_score));
	// The attackers need strictly more points. At 500 to 500 the defenders win, and the attackers'
	// side is the one drawn smaller.
	const bool haveAttackersWon = finalScores.attacker_total_score > finalScores.defender_total_score;
	node(haveAttackersWon ? "nodeDefenders" : "nodeAttackers").setScale(LOSER_SCALE);

	on("onLeaveDungeon", [this] {
		// The result can also appear in town, where there is no scene to leave and closing the
		// screen is enough.
		if(the<Game>().getSceneType() == SceneType::stGuildBattleFinal)
			the<GameMgr>().returnToMainScene();
		else
			hideDlg();
	});
}
