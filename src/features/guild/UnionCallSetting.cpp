#include "features/guild/UnionCallSetting.h"
#include "features/guild/Choice.h"
#include "features/guild/GuildController.h"

void UnionCallSetting::initUI()
{
	onButton("onTag1", [this] { choose(1); });
	onButton("onTag2", [this] { choose(2); });
	onButton("onConfirm", [this] {
		the<GuildController>().union_call_setting(option);
		closeDlg();
	});
	choose(the<GuildController>().getPlayerUnionInfo().guild_boss_option == 1 ? 1 : 2);
}

void UnionCallSetting::choose(int which)
{
	option = which;
	for(const int i : {1, 2}) {
		showChoice(node<Sprite>("sprChoice" + std::to_string(i)), i == which);
		node("sprLight" + std::to_string(i)).setVisible(i == which);
	}
}
