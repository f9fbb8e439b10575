/*
 * Fills the result dialog from the record that it was given, so it doesn't depend on the demon
 * still being in the controller's list. One button has two roles: it shares the demon where that
 * is possible, and otherwise just closes the dialog.
 */
#include "features/demon/DemonResultUI.h"
#include "config/tables/DemonCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/MultiLang.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/demon/DemonLook.h"
#include "features/role/RoleController.h"
#include "ui/widgets/Palette.h"

void DemonResultUI::initUI()
{
	const bool isSlain = result.demon_hp <= 0;
	showDemonPicture(node("nodeDemon"), result.demon_base_id, isSlain);
	const DemonRow *row = the<DemonCfg>().get(result.demon_base_id);
	// If either row is missing, the name keeps the text of the layout.
	if(const MonsterRow *monster = row ? the<MonsterCfg>().get(row->monster_id) : nullptr)
		writeInQualityColor(node<Label>("ttfName"), monster->name, row->color);

	const int life = lifePercent(result.demon_hp, result.demon_hpLim);
	node<Label>("ttfHpPercentage").setText(std::to_string(life) + "%");
	node<Gauge>("gaugeHp").setPercent(life);
	node<Label>("ttfHarm").setText(std::to_string(result.harm));
	node<Label>("ttfContribution").setText(std::to_string(result.contribution));

	const bool isOwn = result.owner_id == the<RoleController>().getRoleID();
	// The player must own the demon, it must be alive, and it mustn't be shared yet.
	const bool canShare = isOwn && !isSlain && !result.is_shared;
	node<Label>("ttfBtnDesc").setText(text(canShare ? "demon.share_to_friend" : "demon.close_dlg"));
	// canShare is captured by value, since the handler runs after initUI() has returned.
	onButton("menuItemShareDemon", [=, this] {
		if(canShare)
			the<DemonController>().share_demon(result.demon_id);
		hideDlg();
	});
	onButton("menuItemCloseDlg", [this] { hideDlg(); });
}
