/*
 * Shows the ranked mounts in a list three to a row and lets the player change to one of them.
 * initUI only prepares the list and its handlers; refresh supplies the rows, and runs again at
 * ON_16000 so that renderMount can show the new state.
 */
#include "features/mount/ZuoqiXingxiang.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/MountCfg.h"
#include "core/Format.h"
#include "engine/Controls.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEvents.h"
#include "features/mount/MountRules.h"
#include "ui/NodeTools.h"
#include "ui/widgets/PageList.h"

void ZuoqiXingxiang::initUI()
{
	mounts = &List<const MountRow *>::createIn(node("nodeList"), {.repeat_x = 3, .page_gap = 2, .align_page = true});
	autoDisablePageButtons(*mounts, node<MenuItem>("btnPrevPage"), node<MenuItem>("btnNextPage"));
	mounts->renderItemHandler = [this](ListItem &cell, const MountRow *mount) { renderMount(cell, *mount); };
	on("onPrevPage", [this] { turnPage(*mounts, -1); });
	on("onNextPage", [this] { turnPage(*mounts, 1); });
	keepSubscription(the<Event>().Register(ON_16000, [this] { refresh(); }));
}

void ZuoqiXingxiang::refresh()
{
	auto list = listMounts();
	// listMounts also returns mounts without a rank, which have no place in this gallery.
	std::erase_if(list, [](const MountRow *mount) { return !isRankedMount(*mount); });
	mounts->set_data(std::move(list));
}

void ZuoqiXingxiang::renderMount(ListItem &cell, const MountRow &mount)
{
	const auto &mountController = the<MountController>();
	const bool isCurrent = mountController.getMountInfo().cur_mount == mount.id;
	const bool isOwned = mountController.ownsMount(mount.id);
	Layout &form = cell.load("ui/mount/xingxiangItem");
	onClick(form, "onRide", [id = mount.id] { the<MountController>().change_mount(id); });
	form.node<Label>("ttfName").setText(mount.name);
	form.node<Sprite>("sprLevel").setFrame(fillPlaceholders("zuoqi_%djie.png", {mount.level}));

	// Exactly one of the three marks is visible, and being current takes precedence over being
	// owned. The current mount therefore never looks locked, and its button stays enabled even if
	// ownsMount returns false.
	form.node("imgLocked").setVisible(!isOwned && !isCurrent);
	form.node("ttfOwned").setVisible(isOwned && !isCurrent);
	form.node("ttfCurrent").setVisible(isCurrent);
	form.node<MenuItem>("btnRide").setEnabled(isOwned || isCurrent);

	const auto figure = RoleGraph::create(mount.res_id);
	figure->setScale(0.7f);
	form.node("nodeModel").add(figure);
}
