#include "features/guild/UnionCallSetting.h"
#include "features/guild/Choice.h"
#include "features/guild/GuildController.h"

void UnionCallSetting::initUI()
{
	onButton("onTag1", [this] { selectOption(1); });
	onButton("onTag2", [this] { selectOption(2); });
	onButton("onConfirm", [this] {
		the<GuildController>().union_call_setting(option);
		closeDlg();
	});
	selectOption(the<GuildController>().getPlayerUnionInfo().guild_boss_option == 1 ? 1 : 2);
}

void UnionCallSetting::selectOption(int newOption)
{
	option = newOption;
	for(const int i : {1, 2}) {
		setRadioButtonSelected(node<Sprite>("sprChoice" + std::to_string(i)), i == newOption);
		node("sprLight" + std::to_string(i)).setVisible(i == newOption);
	}
}
