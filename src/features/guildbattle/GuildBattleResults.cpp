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
	constexpr int GO_ON = 204;
	showHeroInRays(screen.node("nodeEffect"), screen.node("nodeRoleHalf"));
	screen.node("nodeContinueEffect").add(SceneEffect::create(GO_ON, {.removes = false}));
}

std::string durationText(int seconds)
{
	constexpr int STILL_FIGHTS = -1;
	return seconds == STILL_FIGHTS ? text("guildbattle.quality_fighting_in_progress") : format_time1(seconds);
}

void showRank(ListItem &cell, const Rank &guild)
{
	Layout &row = cell.load("ui/guildbattle_qualify_item");
	showRankedGuild(row, guild.rank, guild.guild_id, guild.guild_name);
	row.node<Label>("ttfHurt").setText(std::to_string(guild.total_hurt));
	row.node<Label>("ttfDuration").setText(durationText(guild.duration));
}

void swapPositions(Node &one, Node &other)
{
	const Vec2 place = one.position(), hold = one.anchor();
	one.setPosition(other.position());
	one.setAnchor(other.anchor());
	other.setPosition(place);
	other.setAnchor(hold);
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
	const auto own = std::ranges::find(result.rank_list, the<RoleController>().get_guild_id(), &Rank::guild_id);
	if(own != result.rank_list.end()) {
		node<Label>("ttfTotalHurt").setText(std::to_string(own->total_hurt));
		node<Label>("ttfDuration").setText(durationText(own->duration));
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
	const bool won = matchResult.result == 1;
	const auto write = [this](const char *label, int number) { node<Label>(label).setText(std::to_string(number)); };
	node<Sprite>("sprWinState").setFrame(won ? "jjc_shengli.png" : "jjc_shibai.png");
	for(const char *streak : {"ttfWinStreakLabel", "ttfWinStreak"})
		node(streak).setVisible(won);
	write("ttfWinStreak", matchResult.win_streak);
	write("ttfScore", matchResult.score);
	write("ttfTotalScore", matchResult.total_score);
	write("ttfAttackerTotalScore", matchResult.attacker_total_score);
	write("ttfDefenderTotalScore", matchResult.defender_total_score);
	node("nodeRole").add(createHeroFigure());
	constexpr Size ROPE{720, 26};
	const auto *fight = the<SceneFeatures>().getCurrentBout<GuildFinalFight>();
	const bool defends = fight && fight->isPlayerDefending();
	int left = matchResult.attacker_total_score, right = matchResult.defender_total_score;
	if(defends) { // the player's camp is on the left, as in the fight
		std::swap(left, right);
		swapPositions(node("ttfAttackers"), node("ttfDefenders"));
		swapPositions(node("ttfAttackerTotalScore"), node("ttfDefenderTotalScore"));
	}
	node("nodeRope").addNew<ScoreRope>(ROPE, !defends).showScores(left, right);
	onButton("onReturnToMainScene", [this] { askToLeave(); });
	onButton("onContinue", [] { the<GuildBattleController>().enter_game(); });
}

void GuildBattleFinalSingleResultUI::askToLeave()
{
	const auto go = whileAlive(*this, [this] {
		returnsToTown = true;
		hideDlg(true);
	});
	if(matchResult.win_streak <= 0)
		return go();
	showAlert(AlertOKCancel{.content = text("guildbattle.final.confirm_leave_dungeon_reset_winstreak"),
							.inFights = true,
							.okCallback = go});
}

void GuildBattleFinalSingleResultUI::hideCompletely()
{
	if(returnsToTown)
		the<GuildBattleController>().exit_final_match_scene();
}

void GuildBattleFinalResultUI::initUI()
{
	showHero(*this);
	constexpr float BEATEN = 0.86f;
	node<Label>("ttfDefenderScore").setText(std::to_string(finalScores.defender_total_score));
	node<Label>("ttfAttackerScore").setText(std::to_string(finalScores.attacker_total_score));
	node(finalScores.attacker_total_score > finalScores.defender_total_score ? "nodeDefenders" : "nodeAttackers")
		.setScale(BEATEN);
	on("onLeaveDungeon", [this] {
		if(the<Game>().getSceneType() == SceneType::stGuildBattleFinal)
			the<GameMgr>().returnToMainScene();
		else
			hideDlg();
	});
}
