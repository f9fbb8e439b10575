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
	count();
	node("nodeRole").add(heroFigure());
	onButton("onCancelMatching", [this] {
		the<GuildBattleController>().cancel_matching();
		if(the<Game>().getSceneType() == SceneType::stGuildBattleFinal)
			the<GameMgr>().returnToMainScene();
		hideDlg();
	});
}

// From 30 to 0, each for a second, and again.
void GuildBattleMatchingUI::count()
{
	constexpr int FROM = 30;
	clock.start(FROM);
	node("nodeRole").run(sequence(wait(FROM + 1), call([this] { count(); })));
}

// On the way into the fight nobody is looked for any more.
void GuildBattleMatchingUI::destroy(bool)
{
	the<GuildBattleController>().cancel_matching();
}
