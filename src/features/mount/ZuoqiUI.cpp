/*
 * Draws the mount list, the selected mount and the training panel from MountController's record,
 * and hands the player's taps back to that controller. initUI builds the list, buttons and
 * subscriptions, and ends by clicking a row, so that the list's click handler runs selectMount.
 * From then on, events lead to refresh, which reads the record again and calls selectMount for the
 * same mount. The screen itself remembers just two things: `selected`, the chosen row, and
 * `shownMount`, which keeps the figure from being rebuilt at each refresh.
 */
#include "features/mount/ZuoqiUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/MountCfg.h"
#include "core/Enums.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "features/mount/GoldTrainMountUI.h"
#include "features/mount/MountActiveUI.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEquipRules.h"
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
#include "ui/TipsManager.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"

namespace {
constexpr int ROWS_PER_PAGE = 3;
constexpr float GROUND_SCALE = 0.55f;
constexpr float EFFECT_ABOVE_CENTRE = 60; // so that the effect doesn't cover messages

MountController &mountController()
{
	return the<MountController>();
}

// Returns a pointer into the controller's record, so use it at once and don't keep it. Null means
// that the mount isn't among the lent ones. A result that isn't null may still have expired, which
// is why renderLentState also checks remain_time.
const DATA_TIMING_MOUNT_ITEM *findLentMount(const MountRow &mount)
{
	auto &lentMounts = mountController().getMountInfo().timing_mounts;
	const auto it = std::ranges::find(lentMounts, mount.id, &DATA_TIMING_MOUNT_ITEM::id);
	return it == lentMounts.end() ? nullptr : &*it;
}

// Returns only the attributes that the training panel shows.
std::vector<AttrChange> listTrainingGains()
{
	using namespace BattleAttribute;
	const auto &current = mountController().getMountInfo().battle_attr;
	const auto &next = mountController().getMountInfo().next_train_lv_battle_attr;
	return {{hp, current.hp, next.hp},
			{total_attack, current.total_attack, next.total_attack},
			{total_defence, current.total_defence, next.total_defence},
			{ap, current.ap, next.ap}};
}

std::vector<AttrChange> listGains(const MountRow &mount)
{
	std::vector<AttrChange> gains;
	// Gives only the type and the value. The third member, which listTrainingGains fills with the
	// value after the next training level, keeps its default.
	for(auto &[type, value] : mount.ba_values)
		gains.push_back({type, value});
	return gains;
}
}

void ZuoqiUI::initUI()
{
	hideTownWhileOpen();
	mounts = &List<const MountRow *>::createIn(
		node("nodeList"), {.repeat_y = ROWS_PER_PAGE, .direction = DIRECTION_VERTICAL, .extra_height = 30});
	// Both handlers must be set before selectRow at the end of initUI: the click there is what
	// sets `selected` for the first time.
	mounts->renderItemHandler = [this](ListItem &cell, const MountRow *mount) { renderMount(cell, *mount); };
	mounts->clickItemHandler = [this](const MountRow *mount, ListTap) { selectMount(*mount); };

	setUpButtons();
	showBalance(node<Label>("ttfGold"), node("sprGold"), CurrencyType::eGold);
	showBalance(node<Label>("ttfCoin"), node("sprCoin"), CurrencyType::eCoin);

	keepSubscription(the<Event>().Register(ON_MOUNT_TRAIN_SUCCESS, [this](auto &) {
		// The fodder is used up, so a late second tap would only open the hint where to get more.
		ignoreImpatientTap(node("btnTrain"));
	}));
	// Triggered after training, and when the bag has changed.
	keepSubscription(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] { refresh(); }));
	// The button shows whether the bag of mount equipment is full.
	keepSubscription(the<Event>().Register(ON_PACK_UPDATE, [this] { refreshEquipButton(); }));
	keepSubscription(the<Event>().Register(ON_16000, [this] { refresh(); }));

	// At first, select the last mount that the player owns permanently.
	const auto mountRows = listMounts();
	mounts->set_data(mountRows);
	// Rows count from 1 but i from 0, hence i + 1. The loop doesn't stop at a match, so the last
	// one wins: matches at i = 0, 1 and 3 select row 4. Without a match, row 1 stays selected.
	int firstSelection = 1;
	for(int i = 0; i < std::ssize(mountRows); i++)
		if(mountController().ownsMount(mountRows[i]->id) && !isLentMount(*mountRows[i]))
			firstSelection = i + 1;
	selectRow(firstSelection);
}

void ZuoqiUI::setUpButtons()
{
	// Riding is a toggle: the second half of a double tap could take the hero off the mount he has
	// just got on, so only accepted taps get through.
	onButton("onRide", [this, taps = DoubleTapFilter()] {
		if(taps.acceptTap())
			rideOrActivate();
	});
	onButton("onTrain", [] { mountController().train(true); });
	onButton("onGoldTrain", [] { GoldTrainMountUI::showDlg(); });
	onButton("onUpgrade", [] { mountController().upgrade(); });
	onButton("onGear", [this] { openMountEquip(); });

	// One handler serves all three source buttons and tells them apart by tag. A tag other than 1
	// or 2 leads to the hint for mount stones.
	on("onSource", [](int tag) {
		enum { GOLD = 1, COIN = 2, FODDER = 3 };
		the<SoundManager>().playButtonClickEffect();
		if(tag == GOLD)
			the<Screens>().show("RechargeUI");
		else
			showLackOfResCfgAlert(tag == COIN ? LackOfResType::eCoin : LackOfResType::eMountStone);
	});

	// The details show only while the button is held: each stage other than `down` hides them
	// again.
	node<PushButton>("btnDetail").onTouchStage = [this](PushButton::TouchStage stage) {
		const bool isPressed = stage == PushButton::TouchStage::down;
		if(isPressed)
			the<SoundManager>().playButtonClickEffect();
		node("nodeDetail").setVisible(isPressed);
	};
}

void ZuoqiUI::refresh()
{
	redraw(*dialog(), [this] {
		mounts->refresh(); // another mount may be available now
		// Null until initUI has clicked a row. Passing the same mount again updates its texts and
		// leaves open details open.
		if(selected)
			selectMount(*selected);
		refreshTraining();
		refreshEquipButton();
	});
}

void ZuoqiUI::selectRow(int position)
{
	// Rounds up to the page that holds the row: with 3 rows per page, position 3 gives 5 / 3 = 1
	// and position 4 gives 6 / 3 = 2. The page is set first, so that the clicked row is in view.
	const int page = (position + ROWS_PER_PAGE - 1) / ROWS_PER_PAGE;
	mounts->set_page(page);
	mounts->click_item(position);
}

// ---------------------------------------------------------------- the list

void ZuoqiUI::renderMount(ListItem &cell, const MountRow &mount)
{
	constexpr int LOCKED_OPACITY = 130;
	const bool isOwned = mountController().ownsMount(mount.id);
	Layout &form = cell.load("ui/mount/mountListItem");
	form.node<Label>("ttfName").setText(mount.name);
	const auto icon = createGood(mount.goods_id, {76, 76});
	icon->setOpacity(isOwned ? 255 : LOCKED_OPACITY);
	form.node("nodeIcon").add(icon);
	form.node("imgLocked").setVisible(!isOwned);
	form.node("nodeRides").setVisible(mountController().isRidingMount(mount.id));

	// Clear every state first, because the two methods below each set only some of them:
	// renderRankState never touches ttfExpired, and renderLentState never touches ttfOwned.
	for(const char *state : {"ttfOwned", "ttfExpired", "ttfCanActivate"})
		form.node(state).setVisible(false);
	form.node<Label>("ttfState").setText("");
	if(isLentMount(mount))
		renderLentState(form, mount);
	else
		renderRankState(form, mount);
}

// Shows one of three states: owned, ready to activate, or locked. Only a locked mount gets past
// the early return, to a text with the training level it needs.
void ZuoqiUI::renderRankState(Layout &form, const MountRow &mount)
{
	const bool isOwned = mountController().ownsMount(mount.id);
	const bool canActivate = !isOwned && canActivateMount(mount);
	form.node("ttfOwned").setVisible(isOwned);
	form.node("ttfCanActivate").setVisible(canActivate);
	form.node("imgNotice").setVisible(canActivate);
	if(isOwned || canActivate)
		return;

	// The limit stands in the upgrade row of the mount below, not of this one: if the mount below
	// has level 3, the row for level 3 supplies it. Without a mount below or a row, the text stays
	// empty.
	const MountRow *mountBelow = findMountOfRankBelow(mount);
	const MountUpgradeRow *rule = mountBelow ? the<MountCfg>().getUpgradeInfoByLevel(mountBelow->level) : nullptr;
	if(rule)
		form.node<Label>("ttfState").setText(text("mount.active_level", rule->train_lv_limit));
}

void ZuoqiUI::renderLentState(Layout &form, const MountRow &mount)
{
	const auto *lentMount = findLentMount(mount);
	const bool isUsable = lentMount && lentMount->remain_time > 0;
	// An entry whose time has run out still counts as lent, so such a mount is shown as expired
	// and isn't offered for activation.
	const bool canActivate = !lentMount && canActivateMount(mount);
	form.node("imgNotice").setVisible(canActivate);
	form.node("ttfCanActivate").setVisible(canActivate);
	form.node("ttfExpired").setVisible(!canActivate && !isUsable);
	if(isUsable) {
		// With 90000 seconds left, the text gets 1 day and 1 hour. Minutes are dropped, so during
		// the last hour both numbers are 0.
		const auto timeLeft = seconds_to_DHMS(lentMount->remain_time);
		form.node<Label>("ttfState").setText(text("mount.mount_time", timeLeft.days, timeLeft.hours));
	}
}

// ---------------------------------------------------------------- the selected mount

void ZuoqiUI::selectMount(const MountRow &mount)
{
	// Must be worked out before `selected` changes. It is false when refresh passes the current
	// mount, so an event that arrives while the player holds the detail button doesn't close the
	// details.
	const bool isOtherMount = selected != &mount;
	selected = &mount;
	node<Label>("ttfName").setText(mount.name);
	showCombatPower(node("nodePower"), count_ba_attr_list_power(mount.ba_values));

	// These cases mirror the branches of rideOrActivate, so change both together, or the button
	// will promise something other than it does.
	const char *rideTextKey = "mount.get_on";
	if(!mountController().ownsMount(mount.id))
		rideTextKey = "talent.activate";
	else if(mountController().isRidingMount(mount.id))
		rideTextKey = "mount.get_off";
	node<Label>("ttfRide").setText(text(rideTextKey));

	showMountSkills(*this, mount.skill_list);
	showAttributeChanges(node("nodeDetailList"), listGains(mount), {.width = 190, .lineHeight = 36});
	if(isOtherMount)
		node("nodeDetail").setVisible(false);
	refreshMountFigure(mount.id);
}

// Rebuilds the figure only if the mount or the presence of the rider has changed. hasRider asks
// whether the hero rides at all, not whether he rides this mount: while he rides one, he is also
// shown on each other mount that the player selects.
void ZuoqiUI::refreshMountFigure(int mountId)
{
	const bool hasRider = mountController().isRiding();
	const std::pair newMount(mountId, hasRider);
	if(newMount == shownMount)
		return;
	shownMount = newMount;

	Node &place = node("nodeModel");
	place.removeChildren();
	if(hasRider)
		addGroundLight(place, GROUND_SCALE);
	place.addNew<MountFigure>(mountId, hasRider);
}

void ZuoqiUI::rideOrActivate()
{
	if(!selected)
		return;

	auto &controller = mountController();
	if(controller.ownsMount(selected->id)) {
		if(controller.isRidingMount(selected->id))
			controller.unload_mount();
		else
			controller.change_mount(selected->id);
		return;
	}

	// A lent mount needs no other mount first. A ranked one needs the mount of the rank below, if
	// there is one; otherwise the message names the missing mount and the dialog stays closed.
	const MountRow *requiredMount = isLentMount(*selected) ? nullptr : findMountOfRankBelow(*selected);
	if(requiredMount && !controller.ownsMount(requiredMount->id))
		return showFailMsg(text("mount.need_prev_mount_tip", requiredMount->name));
	MountActiveUI::showDlg(*selected);
}

void ZuoqiUI::playUpgradeAction()
{
	const auto effect = SceneEffect::create(MOUNT_SUCCESS_EFFECT, {.movement = "upgrade_success"});
	placeInMiddle(*effect, EFFECT_ABOVE_CENTRE);
	dialog()->add(effect, 1);
}

void ZuoqiUI::onRecJinjie(bool isLent)
{
	refresh();
	const auto mountRows = mounts->get_data();
	// A lent mount is expected in the last row, so the list must not be empty here. A ranked one
	// is found through cur_mount, which must already hold the new mount when this is called.
	const int newMount = isLent ? mountRows.back()->id : mountController().getMountInfo().cur_mount;
	const auto it = std::ranges::find(mountRows, newMount, &MountRow::id);
	// Turns the index into a position counted from 1: index 4 becomes row 5 on page 2. If the
	// mount isn't listed, the selection stays as it was.
	if(it != mountRows.end())
		selectRow(it - mountRows.begin() + 1);
	if(!isLent)
		MountUpgradeShow::showDlg(mountController().getMountInfo());
}

// ---------------------------------------------------------------- training and equipment

void ZuoqiUI::refreshTraining()
{
	const auto &record = mountController().getMountInfo();
	const MountTrainRow *row = the<MountCfg>().getMountTrainListByLevel(record.train_lv);
	// 0 stands for a level without a row. The bar is then full, and the division below is skipped.
	// Otherwise 30 of 120 points give 25 percent.
	const int requiredExp = row ? row->exp_limit : 0;
	node<Label>("ttfLevel").setText(fillPlaceholders("Lv.%d", {record.train_lv}));
	node<Label>("ttfExp").setText(formatTrainingExp(record.train_lv, record.train_exp));
	node<Gauge>("barExp").setPercent(requiredExp > 0 ? 100.f * record.train_exp / requiredExp : 100);
	showAttributeChanges(node("nodeGains"), listTrainingGains(), {.width = 282});

	Node &place = node("nodeFodder");
	// This runs at every refresh, so the old icon has to go first, or icons would pile up.
	place.removeChildren();
	const auto icon = createGoodIcon(MOUNT_FODDER, {.size = {56, 56}});
	place.add(icon);
	// The handler is kept by the icon itself, so it captures a plain pointer: an owning one would
	// let the icon keep itself alive.
	Button::addClickHandler(*icon, [icon = icon.get()] { the<TipsManager>().showUITips(MOUNT_FODDER, *icon); });

	const int fodderCount = the<PackController>().get_good_num_by_base_good_id(MOUNT_FODDER);
	node<Label>("ttfFodder").setText(std::to_string(fodderCount));
	setNoticeVisible(node("btnTrain"), fodderCount > 0);
	setNoticeVisible(node("btnUpgrade"), canUpgradeMount());
}

void ZuoqiUI::refreshEquipButton()
{
	const auto &role = the<RoleController>();
	const bool isUnlocked = role.is_function_open(FunctionIDS::MountEquip);
	node("nodeGear").setVisible(isUnlocked);
	const float rideButtonX = isUnlocked ? 86 : 147; // centred while the button for equipment is hidden
	node("btnRide").setX(rideButtonX);
	node("imgGearNew").setVisible(role.isNewOpenfunction(FunctionIDS::MountEquip));
	node("imgGearFull").setVisible(checkMountEquipBagIsFull());
	setNoticeVisible(node("btnGear"), checkAnyEquipCanDo());
}

void ZuoqiUI::openMountEquip()
{
	// Clears the mark in the controller too, or the next refreshEquipButton would show it again.
	the<RoleController>().removeNewOpenfunction(FunctionIDS::MountEquip);
	node("imgGearNew").setVisible(false);
	MountEquipUI::showDlg();
}
