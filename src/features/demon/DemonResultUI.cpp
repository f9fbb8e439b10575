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
	const bool slain = result.demon_hp <= 0, shares = !slain && !result.is_shared;
	const bool mine = result.owner_id == the<RoleController>().getRoleID();
	const int life = lifePercent(result.demon_hp, result.demon_hpLim);
	showDemonPicture(node("nodeDemon"), result.demon_base_id, slain);
	const DemonRow *row = the<DemonCfg>().get(result.demon_base_id);
	if(const MonsterRow *monster = row ? the<MonsterCfg>().get(row->monster_id) : nullptr)
		writeInQualityColor(node<Label>("ttfName"), monster->name, row->color);
	node<Label>("ttfHpPercentage").setText(std::to_string(life) + "%");
	node<Gauge>("gaugeHp").setPercent(life);
	node<Label>("ttfHarm").setText(std::to_string(result.harm));
	node<Label>("ttfContribution").setText(std::to_string(result.contribution));
	node<Label>("ttfBtnDesc").setText(text(shares && mine ? "demon.share_to_friend" : "demon.close_dlg"));
	onButton("menuItemShareDemon", [=, this] {
		if(shares && mine)
			the<DemonController>().share_demon(result.demon_id);
		hideDlg();
	});
	onButton("menuItemCloseDlg", [this] { hideDlg(); });
}
