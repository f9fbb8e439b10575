#include "features/guild/UnionCallSetting.h"
#include "features/guild/Choice.h"
#include "features/guild/GuildController.h"

void UnionCallSetting::initUI()
{
	onButton("onTag1", [this] { selectCallOption(1); });
	onButton("onTag2", [this] { selectCallOption(2); });
	onButton("onConfirm", [this] {
		the<GuildController>().union_call_setting(option);
		closeDlg();
	});
	selectCallOption(the<GuildController>().getPlayerUnionInfo().guild_boss_option == 1 ? 1 : 2);
}

void UnionCallSetting::selectCallOption(int newOption)
{
	option = newOption;
	for(const int i : {1, 2}) {
		setRadioButtonSelected(node<Sprite>("sprChoice" + std::to_string(i)), i == newOption);
		node("sprLight" + std::to_string(i)).setVisible(i == newOption);
	}
}
