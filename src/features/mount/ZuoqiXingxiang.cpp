#include "features/mount/ZuoqiXingxiang.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/MountCfg.h"
#include "core/Format.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEvents.h"
#include "features/mount/MountRules.h"
#include "ui/widgets/PageList.h"

void ZuoqiXingxiang::initUI()
{
	mounts = &List<const MountRow *>::in(node("nodeList"), {.repeat_x = 3, .page_gap = 2, .align_page = true});
	hideMarks(*mounts);
	mounts->renderItemHandler = [this](ListItem &cell, const MountRow *mount) { renderMount(cell, *mount); };
	mounts->pageChangeHandler = [this](int) { refreshPageButtons(); };
	on("onPrevPage", [this] {
		the<SoundManager>().playFlipEffect();
		mounts->prev_page();
	});
	on("onNextPage", [this] {
		the<SoundManager>().playFlipEffect();
		mounts->next_page();
	});
	keep(the<Event>().Register(ON_16000, [this] { refresh(); }));
}

void ZuoqiXingxiang::refresh()
{
	auto list = listedMounts();
	std::erase_if(list, [](const MountRow *mount) { return mount->special_flag != 0; });
	mounts->set_data(std::move(list));
	refreshPageButtons();
}

void ZuoqiXingxiang::refreshPageButtons()
{
	node<MenuItem>("btnPrevPage").setEnabled(mounts->get_cur_page() > 1);
	node<MenuItem>("btnNextPage").setEnabled(mounts->get_cur_page() < mounts->get_total_page());
}

void ZuoqiXingxiang::renderMount(ListItem &cell, const MountRow &mount)
{
	auto &stable = the<MountController>();
	const bool current = stable.getMountInfo().cur_mount == mount.id, owned = stable.owns(mount.id);
	Layout &form = cell.load("ui/mount/xingxiangItem");
	form.control("onRide", [id = mount.id](int, Node &) {
		the<SoundManager>().playButtonClickEffect();
		the<MountController>().change_mount(id);
	});
	form.node<Label>("ttfName").setText(mount.name);
	form.node<Sprite>("sprLevel").setFrame(fill("zuoqi_%djie.png", {mount.level}));
	form.node("imgLocked").setVisible(!owned && !current);
	form.node("ttfOwned").setVisible(owned && !current);
	form.node("ttfCurrent").setVisible(current);
	form.node<MenuItem>("btnRide").setEnabled(owned || current);
	const auto look = RoleGraph::create(mount.res_id);
	look->setScale(0.7f);
	form.node("nodeModel").add(look);
}
