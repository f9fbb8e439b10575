#include "features/mount/ZuoqiUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/MountCfg.h"
#include "core/Enums.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "engine/Theatre.h"
#include "features/mount/GoldTrainMountUI.h"
#include "features/mount/MountActiveUI.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEquipUI.h"
#include "features/mount/MountEvents.h"
#include "features/mount/MountFigure.h"
#include "features/mount/MountRules.h"
#include "features/mount/MountSkills.h"
#include "features/mount/MountUpgradeShow.h"
#include "features/pack/PackController.h"
#include "features/pack/PackEvents.h"
#include "features/role/RoleController.h"
#include "hud/NoticeEvents.h"
#include "scene/Dress.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/NodeTools.h"
#include "ui/Redraw.h"
#include "ui/SecondTap.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"

namespace {
constexpr int ROWS = 3; // per page
constexpr float GROUND_SCALE = 0.55f;
constexpr float ABOVE_MESSAGES = 60;

MountController &stable()
{
	return the<MountController>();
}

const DATA_TIMING_MOUNT_ITEM *findLentMount(const MountRow &mount)
{
	auto &lent = stable().getMountInfo().timing_mounts;
	const auto it = std::ranges::find(lent, mount.id, &DATA_TIMING_MOUNT_ITEM::id);
	return it == lent.end() ? nullptr : &*it;
}

// Returns only the attributes that the training panel shows.
std::vector<AttrChange> trainingGains()
{
	const auto &record = stable().getMountInfo();
	const auto &now = record.battle_attr, &next = record.next_train_lv_battle_attr;
	using namespace BattleAttribute;
	return {{hp, now.hp, next.hp},
			{total_attack, now.total_attack, next.total_attack},
			{total_defence, now.total_defence, next.total_defence},
			{ap, now.ap, next.ap}};
}

std::vector<AttrChange> listGains(const MountRow &mount)
{
	std::vector<AttrChange> gains;
	for(auto &[type, value] : mount.ba_values)
		gains.push_back({type, value});
	return gains;
}
}

void ZuoqiUI::initUI()
{
	hideTownWhileOpen();
	mounts = &List<const MountRow *>::createIn(node("nodeList"),
											   {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL, .extra_height = 30});
	mounts->renderItemHandler = [this](ListItem &cell, const MountRow *mount) { renderMount(cell, *mount); };
	mounts->clickItemHandler = [this](const MountRow *mount, ListTap) { selectMount(*mount); };
	onButton("onRide", [this, taps = SecondTap()] {
		if(!taps.isSecondTap())
			rideOrActivate();
	});
	onButton("onTrain", [] { stable().train(true); });
	onButton("onGoldTrain", [] { GoldTrainMountUI::showDlg(); });
	onButton("onUpgrade", [] { stable().upgrade(); });
	onButton("onGear", [this] { openMountEquip(); });
	on("onSource", [](int tag) {
		enum { GOLD = 1, COIN = 2, FODDER = 3 };
		the<SoundManager>().playButtonClickEffect();
		if(tag == GOLD)
			the<Screens>().show("RechargeUI");
		else
			showLackOfResCfgAlert(tag == COIN ? LackOfResType::eCoin : LackOfResType::eMountStone);
	});
	auto &detail = node<PushButton>("btnDetail");
	detail.onTouchStage = [this](PushButton::TouchStage what) {
		if(what == PushButton::TouchStage::down)
			the<SoundManager>().playButtonClickEffect();
		node("nodeDetail").setVisible(what == PushButton::TouchStage::down);
	};
	showBalance(node<Label>("ttfGold"), node("sprGold"), CurrencyType::eGold);
	showBalance(node<Label>("ttfCoin"), node("sprCoin"), CurrencyType::eCoin);
	keepSubscription(the<Event>().Register(ON_MOUNT_TRAIN_SUCCESS, [this](auto &) {
		// The fodder is used up, so a late second tap would only open the hint where to get more.
		ignoreTapAfterReply(node("btnTrain"));
	}));
	// Triggered after training, and when the bag has changed.
	keepSubscription(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] { refresh(); }));
	// The button shows whether the bag of mount equipment is full.
	keepSubscription(the<Event>().Register(ON_PACK_UPDATE, [this] { refreshEquipButton(); }));
	keepSubscription(the<Event>().Register(ON_16000, [this] { refresh(); }));

	// At first, select the last mount that the player owns permanently.
	const auto list = listMounts();
	mounts->set_data(list);
	int first = 1;
	for(int i = 0; i < std::ssize(list); i++)
		if(stable().ownsMount(list[i]->id) && !isLentMount(*list[i]))
			first = i + 1;
	selectRow(first);
}

void ZuoqiUI::refresh()
{
	redraw(*dialog(), [this] {
		mounts->refresh(); // another mount may be available now
		if(selected)
			selectMount(*selected);
		refreshTraining();
		refreshEquipButton();
	});
}

void ZuoqiUI::selectRow(int index)
{
	mounts->set_page((index + ROWS - 1) / ROWS);
	mounts->click_item(index);
}

// ---------------------------------------------------------------- the list

void ZuoqiUI::renderMount(ListItem &cell, const MountRow &mount)
{
	const bool owned = stable().ownsMount(mount.id);
	Layout &form = cell.load("ui/mount/mountListItem");
	form.node<Label>("ttfName").setText(mount.name);
	const auto icon = createGood(mount.goods_id, {76, 76});
	icon->setOpacity(owned ? 255 : 130);
	form.node("nodeIcon").add(icon);
	form.node("imgLocked").setVisible(!owned);
	form.node("nodeRides").setVisible(stable().isRidingMount(mount.id));
	for(const char *state : {"ttfOwned", "ttfExpired", "ttfCanActivate"})
		form.node(state).setVisible(false);
	auto &words = form.node<Label>("ttfState");
	words.setText("");
	if(isLentMount(mount))
		return renderLentState(form, mount);
	const bool activatable = !owned && canActivateMount(mount);
	form.node("ttfOwned").setVisible(owned);
	form.node("ttfCanActivate").setVisible(activatable);
	form.node("imgNotice").setVisible(activatable);
	const MountRow *before = findMountOfRankBelow(mount);
	const MountUpgradeRow *rule = before ? the<MountCfg>().getUpgradeInfoByLevel(before->level) : nullptr;
	if(!owned && !activatable && rule)
		words.setText(text("mount.active_level", rule->train_lv_limit));
}

void ZuoqiUI::renderLentState(Layout &form, const MountRow &mount)
{
	const auto *lent = findLentMount(mount);
	const bool activatable = !lent && canActivateMount(mount);
	form.node("imgNotice").setVisible(activatable);
	form.node("ttfCanActivate").setVisible(activatable);
	form.node("ttfExpired").setVisible(!activatable && (!lent || lent->remain_time <= 0));
	if(lent && lent->remain_time > 0) {
		const auto left = seconds_to_DHMS(lent->remain_time);
		form.node<Label>("ttfState").setText(text("mount.mount_time", left.days, left.hours));
	}
}

// ---------------------------------------------------------------- the selected mount

void ZuoqiUI::selectMount(const MountRow &mount)
{
	const bool another = std::exchange(selected, &mount) != &mount;
	const bool owned = stable().ownsMount(mount.id);
	node<Label>("ttfName").setText(mount.name);
	showCombatPower(node("nodePower"), count_ba_attr_list_power(mount.ba_values));
	node<Label>("ttfRide").setText(text(!owned							   ? "talent.activate"
										: stable().isRidingMount(mount.id) ? "mount.get_off"
																		   : "mount.get_on"));
	showMountSkills(*this, mount.skill_list);
	showAttributeChanges(node("nodeDetailList"), listGains(mount), {.width = 190, .lineHeight = 36});
	if(another)
		node("nodeDetail").setVisible(false);
	refreshMountFigure(mount.id);
}

void ZuoqiUI::refreshMountFigure(int mountId)
{
	const std::pair now(mountId, stable().getMountInfo().mount_state == 1);
	if(std::exchange(shownMount, now) == now)
		return;
	Node &place = node("nodeModel");
	place.removeChildren();
	if(now.second)
		addGroundLight(place, GROUND_SCALE);
	place.addNew<MountFigure>(now.first, now.second);
}

void ZuoqiUI::rideOrActivate()
{
	if(!selected)
		return;
	if(stable().ownsMount(selected->id)) {
		if(stable().isRidingMount(selected->id))
			stable().unload_mount();
		else
			stable().change_mount(selected->id);
		return;
	}
	const MountRow *before = isLentMount(*selected) ? nullptr : findMountOfRankBelow(*selected);
	if(before && !stable().ownsMount(before->id))
		return showFailMsg(text("mount.need_prev_mount_tip", before->name));
	MountActiveUI::showDlg(*selected);
}

void ZuoqiUI::playUpgradeAction()
{
	const auto effect = SceneEffect::create(MOUNT_SUCCESS, {.movement = "upgrade_success"});
	const Size screen = the<Theatre>().visibleSize();
	effect->setPosition(screen.width / 2, screen.height / 2 + ABOVE_MESSAGES);
	dialog()->add(effect, 1);
}

void ZuoqiUI::onRecJinjie(bool lent)
{
	refresh();
	const auto rows = mounts->get_data();
	const auto it = std::ranges::find(rows, lent ? rows.back()->id : stable().getMountInfo().cur_mount, &MountRow::id);
	if(it != rows.end())
		selectRow(it - rows.begin() + 1);
	if(!lent)
		MountUpgradeShow::showDlg(stable().getMountInfo());
}

// ---------------------------------------------------------------- training and equipment

void ZuoqiUI::refreshTraining()
{
	const auto &record = stable().getMountInfo();
	const MountTrainRow *row = the<MountCfg>().getMountTrainListByLevel(record.train_lv);
	const int limit = row ? row->exp_limit : 0;
	node<Label>("ttfLevel").setText(fillPlaceholders("Lv.%d", {record.train_lv}));
	node<Label>("ttfExp").setText(formatTrainingExp(record.train_lv, record.train_exp));
	node<Gauge>("barExp").setPercent(limit > 0 ? 100.f * record.train_exp / limit : 100);
	showAttributeChanges(node("nodeGains"), trainingGains(), {.width = 282});

	const int fodder = the<PackController>().get_good_num_by_base_good_id(MOUNT_FODDER);
	Node &place = node("nodeFodder");
	place.removeChildren();
	const auto icon = createGoodIcon(MOUNT_FODDER, {.size = {56, 56}});
	place.add(icon);
	Button::addClickHandler(*icon, [icon = icon.get()] { the<TipsManager>().showUITips(MOUNT_FODDER, *icon); });
	node<Label>("ttfFodder").setText(std::to_string(fodder));
	setNoticeVisible(node("btnTrain"), fodder > 0);
	setNoticeVisible(node("btnUpgrade"), canUpgradeMount());
}

void ZuoqiUI::refreshEquipButton()
{
	const auto &role = the<RoleController>();
	const bool open = role.is_function_open(FunctionIDS::MountEquip);
	node("nodeGear").setVisible(open);
	node("btnRide").setX(open ? 86 : 147); // centred while the button for equipment is hidden
	node("imgGearNew").setVisible(role.isNewOpenfunction(FunctionIDS::MountEquip));
	node("imgGearFull").setVisible(checkMountEquipBagIsFull());
	setNoticeVisible(node("btnGear"), checkAnyEquipCanDo());
}

void ZuoqiUI::openMountEquip()
{
	the<RoleController>().removeNewOpenfunction(FunctionIDS::MountEquip);
	node("imgGearNew").setVisible(false);
	MountEquipUI::showDlg();
}
