/*
 * Fills the screen from its own copy of the mounts' state, taking the figure, name, level and
 * skills from the table.
 */
#include "features/mount/MountUpgradeShow.h"
#include "config/tables/MountCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/mount/MountFigure.h"
#include "features/mount/MountSkills.h"
#include "ui/widgets/Growth.h"

void MountUpgradeShow::initUI()
{
	constexpr bool WITHOUT_RIDER = false;
	showCombatPower(node("nodePower"), record.power);
	const MountRow *mount = the<MountCfg>().getMountById(record.cur_mount);
	// For an unknown mount, only the combat power is shown.
	if(!mount)
		return;
	node("nodeModel").addNew<MountFigure>(mount->id, WITHOUT_RIDER);
	node<Label>("ttfMount").setText(text("mount.get_new_mount", mount->name, mount->level));
	showMountSkills(*this, mount->skill_list);
}
