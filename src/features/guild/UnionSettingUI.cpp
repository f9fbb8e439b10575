/*
 * Lets the user choose one of three rules for joining and sends its number on confirmation.
 */
#include "features/guild/UnionSettingUI.h"
#include "features/guild/Choice.h"
#include "features/guild/GuildController.h"

void UnionSettingUI::initUI()
{
	// The position is the value that is sent: `onRefuseAll` sends 2, so the order must not change.
	constexpr const char *HANDLERS[] = {"onNeed", "onDontNeed", "onRefuseAll"}; // by type
	for(int type = 0; type < std::ssize(HANDLERS); type++)
		onButton(HANDLERS[type], [this, type] { selectApplyType(type); });
	onButton("onConfirm", [this] {
		the<GuildController>().set_union(applyType);
		closeDlg();
	});
	selectApplyType(applyType);
}

void UnionSettingUI::selectApplyType(int type)
{
	applyType = type;
	for(int i = 0; i < 3; i++) {
		const bool isSelected = i == type;
		// Types count from 0, but nodes and pictures from 1: type 2 lights up
		// `guild_door3_on.png`.
		const std::string number = std::to_string(i + 1);
		setRadioButtonSelected(node<Sprite>("sprChoice" + number), isSelected);
		node<Sprite>("sprDoor" + number).setFrame("guild_door" + number + (isSelected ? "_on.png" : ".png"));
	}
}
