#include "features/guildbattle/GuildBattleMatchingUI.h"
#include "app/GameMgr.h"
#include "battle/show/RoleGraph.h"
#include "core/Enums.h"
#include "engine/Action.h"
#include "features/guildbattle/GuildBattleController.h"
#include "scene/Dress.h"
#include "scene/Game.h"

void GuildBattleMatchingUI::initUI()
{
	clock = CountDown("common_zhandouli", nodes<Sprite>({"spr_count_down_1", "spr_count_down_2"}));
	startCountdown();
	node("nodeRole").add(createHeroFigure());
	onButton("onCancelMatching", [this] {
		the<GuildBattleController>().cancel_matching();
		if(the<Game>().getSceneType() == SceneType::stGuildBattleFinal)
			the<GameMgr>().returnToMainScene();
		hideDlg();
	});
}

// Counts from 30 to 0 in seconds, again and again.
void GuildBattleMatchingUI::startCountdown()
{
	constexpr int SECONDS = 30;
	clock.start(SECONDS);
	node("nodeRole").run(sequence(wait(SECONDS + 1), call([this] { startCountdown(); })));
}

// Cancelling has no effect if opponents were found, because the search is over then.
void GuildBattleMatchingUI::destroy(bool)
{
	the<GuildBattleController>().cancel_matching();
}
