/*
 * Offers two exclusive options and sends the chosen one on confirmation. The option's value is
 * also the suffix of its nodes' names, so the enum and the layout must agree.
 */
#include "features/guild/UnionCallSetting.h"
#include "features/guild/Choice.h"
#include "features/guild/GuildController.h"

void UnionCallSetting::initUI()
{
	onButton("onTag1", [this] { selectOption(CHIEF_ONLY); });
	onButton("onTag2", [this] { selectOption(CHIEF_AND_DEPUTIES); });
	onButton("onConfirm", [this] {
		the<GuildController>().union_call_setting(option);
		closeDlg();
	});
	const int currentOption = the<GuildController>().getPlayerUnionInfo().guild_boss_option;
	// Every value other than 1, even 0, selects the second option.
	selectOption(currentOption == CHIEF_ONLY ? CHIEF_ONLY : CHIEF_AND_DEPUTIES);
}

void UnionCallSetting::selectOption(Option newOption)
{
	option = newOption;
	for(const Option i : {CHIEF_ONLY, CHIEF_AND_DEPUTIES}) {
		setRadioButtonSelected(node<Sprite>("sprChoice" + std::to_string(i)), i == newOption);
		node("sprLight" + std::to_string(i)).setVisible(i == newOption);
	}
}
