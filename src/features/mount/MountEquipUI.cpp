/*
 * Shows the worn pieces of mount equipment next to two tabs, one for strengthening and one for the
 * bag. After the setup, events drive the screen: an equipment update redraws the pieces and may
 * move the selection, while a change of coins or goods refreshes the amounts and the marks. The
 * selection changes only in selectPart, which stores it, moves the frame and rebuilds the details
 * of the piece. Strengthening passes a request to MountController and leaves the display as it is
 * until a refresh.
 */
#include "features/mount/MountEquipUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/StrengthenCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "features/equip/EquipController.h"
#include "features/equip/EquipEvents.h"
#include "features/equip/EquipRules.h"
#include "features/mount/MountController.h"
#include "features/mount/MountEquipRules.h"
#include "features/mount/MountFigure.h"
#include "features/mount/MountRules.h"
#include "features/pack/PackRules.h"
#include "features/pack/PackUI.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "ui/ActivityAboutUI.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/TipsManager.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
enum { TAB_STRENGTHEN = 1, TAB_BAG = 2 };
constexpr int ICE_STONE = 91330001, IRON_STONE = 91330002;
constexpr int FIRST_MOUNT = 42000803;
// The loops below run from 1 to this value and build node names from the number, so eArmor has to
// be the highest subtype.
constexpr int PARTS = MountEquipSubtype::eArmor;
constexpr int MAX_LUCK = 100;

const DATA_GOODS_BRIEF *findWornEquip(int part)
{
	return the<EquipController>().getMountEquipPartInfoByPart(part);
}

int getStrengthenStep(const DATA_GOODS_BRIEF &piece)
{
	// A piece without equipment data counts as not strengthened.
	return piece.equip_info ? piece.equip_info->strengthen_step : 0;
}

Rgb getQualityColor(int goodsId)
{
	const GoodsRow *row = the<GoodsCfg>().get(goodsId);
	// Goods that aren't in the table get the color of quality 0.
	return colorOnDarkBackground(getRGBColorByQuality(row ? row->color : 0));
}
}

void MountEquipUI::initUI()
{
	showMount();
	initBag();

	onButton("onStrengthen", [this] { strengthenSelectedPart(); });
	onButton("onAbout", [] { ActivityAboutUI::showDlg(text("about_mount_equip")); });

	keepSubscription(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { refreshMoney(); }));
	keepSubscription(the<Event>().Register(ON_EQUIP_INFO_UPDATE, [this] { refreshParts(); }));
	// The selected piece is shown again because the colors of its cost depend on the materials in
	// the bag.
	keepSubscription(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] { // the bag may have changed
		refreshMoney();
		selectPart(selectedPart);
	}));

	// The selection frame belongs to the strengthening tab alone, so each change of tab has to
	// update it.
	tabs = Tab({.items = nodes<MenuItem>({"btnStrengthenTab", "btnBagTab"}),
				.views = nodes({"nodeStrengthen", "nodeBag"}),
				.clickHandler = [this](int, int) { showSelectionFrame(); },
				.defaultTab = TAB_BAG});
}

// Shows the mount that the hero rides. If the hero rides none, shows the best mount that the player owns.
void MountEquipUI::showMount()
{
	constexpr bool WITHOUT_RIDER = false;
	int mount = the<RoleController>().get_mount_id();
	if(!mount) {
		// Starting with the first mount gives the screen a figure even if the player owns none.
		mount = FIRST_MOUNT;
		for(int ownMount : the<MountController>().unlocked_mounts()) // better mounts have higher ids
			mount = std::max(mount, ownMount);
	}
	node("nodeModel").addNew<MountFigure>(mount, WITHOUT_RIDER);
}

void MountEquipUI::initBag()
{
	auto &mounts = the<MountController>();
	const auto tapItem = [](const DATA_GOODS_BRIEF &item, const GoodsRow &goods, ListItem &cell) {
		const bool isMountEquip = goods.type == GoodType::eMountEquip;
		the<TipsManager>().showTips(isMountEquip ? TipsType::eMountEquip : TipsType::eGoodsGeneral, item, cell);
	};
	// The number of cells is passed as a function, because it is 0 until the server has sent the
	// bag and changes when cells are unlocked.
	const PackOptions options{.cells = 200,
							  .tapItem = tapItem,
							  .getUnlockCellNum = [&mounts] { return mounts.getMountEquipGoodsInfo().mount_cell_num; },
							  .unlockCell = [&mounts](int count) { mounts.unlockGrid(count); },
							  .packBag = [&mounts] { mounts.packBag(); }};
	bag = &node("nodePack").addNew<PackUI>(options);

	bag->setFilterVisible(false);
	// Replaces the pack's own choice of goods with the mounts' bag. The map is sorted by cell, so
	// the pieces come in the order of their cells.
	bag->setCustomFilter([&mounts] {
		std::vector<DATA_GOODS_BRIEF> pieces;
		for(auto &[cell, piece] : mounts.getMountEquipGoodsInfo().goods)
			pieces.push_back(piece);
		return pieces;
	});
}

void MountEquipUI::refresh()
{
	refreshParts();
	refreshMoney();
}

void MountEquipUI::destroy(bool)
{
	bag->destroy();
}

void MountEquipUI::refreshMoney()
{
	node<Label>("ttfCoin").setText(format_currency_num(the<RoleController>().get_coin()));
	node<Label>("ttfIce").setText(std::to_string(countInBag(ICE_STONE)));
	node<Label>("ttfIron").setText(std::to_string(countInBag(IRON_STONE)));
	// The marks depend on coins and materials, so they have to follow every change of these
	// amounts.
	refreshNoticeMarks();
}

// ---------------------------------------------------------------- the four pieces

void MountEquipUI::refreshParts()
{
	for(int part = 1; part <= PARTS; part++)
		renderPart(part);
	refreshNoticeMarks();

	const int newPart = findPartToSelect();
	// On the first refresh nothing is selected yet (0), so there is no earlier tap to guard
	// against.
	const bool selectsOtherPart = selectedPart && newPart != selectedPart;
	if(selectsOtherPart)
		ignoreImpatientTap(node("btnStrengthen")); // a late second tap would strengthen another piece
	// This also runs if the part stays the same, because its piece or step may have changed.
	selectPart(newPart);
}

void MountEquipUI::renderPart(int part)
{
	const DATA_GOODS_BRIEF *piece = findWornEquip(part);
	Node &place = node("nodePart" + std::to_string(part));
	// Without this, each refresh would put another icon on top of the old one.
	place.removeChildren();

	std::shared_ptr<Icon> icon;
	if(piece) {
		icon = createEquipIcon(piece->goods_id, getStrengthenStep(*piece));
	} else {
		// An empty place still gets an icon, with a plus sign, so that it can be tapped.
		icon = createEmptyIcon({.frame = GoodIconType::eRect});
		icon->addNew<Sprite>("common_zhandouli+.png").setPosition(icon->size().width / 2, icon->size().height / 2);
	}
	place.add(icon);
	// The handler keeps the part and not the piece, whose pointer could be outdated by the time of
	// the tap.
	Button::addClickHandler(*icon, [this, part] { onPartTapped(part); });

	auto &name = node<Label>("ttfPart" + std::to_string(part));
	name.setText(piece ? getGoodName(piece->goods_id) : "");
	if(piece)
		name.setColor(getQualityColor(piece->goods_id));
}

void MountEquipUI::onPartTapped(int part)
{
	const DATA_GOODS_BRIEF *piece = findWornEquip(part);
	// With the bag open, a tap on a worn piece shows its tip and leaves the selection alone. In
	// all other cases the tap selects the part, and an empty place also brings up the alert about
	// missing equipment.
	if(piece && tabs.get_cur_tab() == TAB_BAG) {
		the<TipsManager>().showTips(TipsType::eMountEquip, {*piece, TipItem::worn},
									node("nodePart" + std::to_string(part)));
		return;
	}

	selectPart(part);
	if(!piece)
		showLackOfResAlert(GoodType::eMountEquip);
}

void MountEquipUI::refreshNoticeMarks()
{
	for(int part = 1; part <= PARTS; part++)
		node("imgNotice" + std::to_string(part)).setVisible(checkEquipPartCanbeStrengthen(part));
	setNoticeVisible(node("btnStrengthenTab"), checkAnyEquipPartCanbeStrengthen());
}

// Looks first for a part that can be strengthened, then for one that has a piece. If part 2 is
// selected and only part 3 can be strengthened, the result is 3. If none can be strengthened and
// part 2 has a piece, it stays 2.
int MountEquipUI::findPartToSelect() const
{
	// Prefers the selected part if it passes the check, too.
	const auto findPart = [this](auto check) {
		if(selectedPart && check(selectedPart))
			return selectedPart;
		for(int part = 1; part <= PARTS; part++)
			if(check(part))
				return part;
		// 0 means that no part passed, which works because parts count from 1.
		return 0;
	};

	if(const int part = findPart(checkEquipPartCanbeStrengthen))
		return part;
	// The returned pointer serves as the check: null means that nothing is worn there.
	if(const int part = findPart(findWornEquip))
		return part;
	// With nothing worn at all, the selection stays, or becomes 1 if there was none.
	return std::max(1, selectedPart);
}

void MountEquipUI::showSelectionFrame()
{
	const bool isStrengthening = tabs.get_cur_tab() == TAB_STRENGTHEN;
	for(int part = 1; part <= PARTS; part++)
		node("imgChosen" + std::to_string(part)).setVisible(isStrengthening && part == selectedPart);
}

void MountEquipUI::readyToStrengthenEquipPart(int part)
{
	// The tab comes first, because selectPart draws the frame according to the current tab.
	tabs.set_cur_tab(TAB_STRENGTHEN);
	// A part out of range moves to the nearest valid one, so 0 becomes 1.
	selectPart(std::clamp(part, 1, PARTS));
}

// ---------------------------------------------------------------- strengthening

void MountEquipUI::selectPart(int part)
{
	// Has to be stored before the frame is drawn, since showSelectionFrame reads it.
	selectedPart = part;
	showSelectionFrame();

	const DATA_GOODS_BRIEF *piece = findWornEquip(part);
	node("nodePiece").setVisible(piece);
	// Clearing comes before the check for a piece, so that an empty place doesn't keep the details
	// of the previous one. It also removes the icons and costs that showPieceDetails is about to
	// add again.
	clearPieceDetails();
	if(piece)
		showPieceDetails(*piece);
}

void MountEquipUI::clearPieceDetails()
{
	for(const char *place : {"nodeIcon", "nodeGains", "nodeCost1", "nodeCost2", "nodeCost3"})
		node(place).removeChildren();
	for(const char *label : {"ttfPiece", "ttfStep", "ttfLuck", "ttfRate"})
		node<Label>(label).setText("");
	node<Gauge>("barLuck").setPercent(0);
	node("btnStrengthen").setVisible(false);
	node<Label>("ttfTop").setText("");
}

void MountEquipUI::showPieceDetails(const DATA_GOODS_BRIEF &piece)
{
	constexpr float GAP_BEFORE_STEP = 12;
	node("nodeIcon").add(createGoodIcon(piece.goods_id, {.size = {84, 84}}));
	auto &name = node<Label>("ttfPiece");
	name.setText(getGoodName(piece.goods_id));
	name.setColor(getQualityColor(piece.goods_id));

	const int step = getStrengthenStep(piece);
	auto &stepLabel = node<Label>("ttfStep");
	stepLabel.setText(fillPlaceholders("+%d", {step}));
	// The step follows the name, whose width is known only after its text has been set above.
	stepLabel.setX(name.position().x + name.size().width + GAP_BEFORE_STEP);

	// Caps the value for the gauge and the label: a luck of 130 would appear as 100/100.
	const int luck = piece.equip_info ? std::min<int>(MAX_LUCK, piece.equip_info->strengthen_lucky_value) : 0;
	node<Gauge>("barLuck").setPercent(luck);
	node<Label>("ttfLuck").setText(fillPlaceholders("%d/%d", {luck, MAX_LUCK}));

	const auto &rules = the<StrengthenCfg>();
	const bool hasNextStep = rules.getMountEquipStrengthenCfgByStep(step + 1);
	showGains(piece.goods_id, step, hasNextStep);

	// The rate comes from the row of the current step. The row of the next step only tells whether
	// there is one; without it, the button gives way to the text for the highest step.
	const MountEquipStepRow *stepRow = rules.getMountEquipStrengthenCfgByStep(step);
	node("ttfRateTitle").setVisible(hasNextStep);
	if(hasNextStep && stepRow)
		node<Label>("ttfRate").setText(numberToText(stepRow->rate) + "%");
	node("btnStrengthen").setVisible(hasNextStep);
	node<Label>("ttfTop").setText(hasNextStep ? "" : text("mount.strengthenMountEquip2"));
	showCost(piece.goods_id);
}

void MountEquipUI::showGains(int goodsId, int step, bool hasNextStep)
{
	std::vector<AttrChange> gains;
	if(const StrengthenRow *row = the<StrengthenCfg>().get_base_strengthen(goodsId))
		for(auto &[type, hundredthsPerStep] : row->attr_list) {
			// Both values are computed in the same way and differ only in the step. At the highest
			// step, `next` isn't set.
			AttrChange change{type, getStrengthenedValue(0, hundredthsPerStep, step)};
			if(hasNextStep)
				change.next = getStrengthenedValue(0, hundredthsPerStep, step + 1);
			gains.push_back(change);
		}
	showAttributeChanges(node("nodeGains"), gains, {.ground = Ground::paper, .width = 320});
}

void MountEquipUI::showCost(int goodsId)
{
	const MountEquipCostRow *cost = the<StrengthenCfg>().getMountEquipStrengthenCostCfg(goodsId);
	// The places for the cost stay empty then, since clearPieceDetails has already emptied them.
	if(!cost)
		return;

	// The label shows the required amount, not the owned one; the color tells whether the player
	// has enough.
	const auto show = [&](const char *placeName, const std::string &picture, int amount, bool hasEnough) {
		Node &place = node(placeName);
		place.addNew<Sprite>(picture).setScale(0.9f);
		auto &label = place.addNew<Label>(format_currency_num(amount), 20);
		label.setAnchor({0, 0.5f});
		label.setPosition(28, 0);
		label.setColor(colorOnLightBackground(hasEnough ? Color::GREEN : Color::RED));
	};

	constexpr const char *MATERIAL_PLACES[] = {"nodeCost1", "nodeCost2"};
	const auto &materials = cost->consume_material;
	// Stops at two materials even if the table lists more, because the third place is for the
	// coins.
	for(size_t i = 0; i < std::min(materials.size(), std::size(MATERIAL_PLACES)); i++) {
		const auto &material = materials[i];
		show(MATERIAL_PLACES[i], getCurrencySpriteFrameName(material.goods_id), material.num,
			 countInBag(material.goods_id) >= material.num);
	}
	show("nodeCost3", getCurrencySpriteFrameName(RewardType::eCoin), cost->consume_coin,
		 the<RoleController>().get_coin() >= cost->consume_coin);
}

void MountEquipUI::strengthenSelectedPart()
{
	const DATA_GOODS_BRIEF *piece = findWornEquip(selectedPart);
	// The button may belong to a part whose piece is gone, so the piece is looked up again at the
	// tap.
	if(!piece)
		return;

	// The first material that falls short, in the table's order, opens its alert, and no request
	// is sent.
	if(const MountEquipCostRow *cost = the<StrengthenCfg>().getMountEquipStrengthenCostCfg(piece->goods_id))
		for(auto &material : cost->consume_material)
			if(countInBag(material.goods_id) < material.num)
				return showLackOfResCfgAlert(material.goods_id);
	the<MountController>().strengthenMountEquip(selectedPart);
}

void MountEquipUI::onStrengthenSuccess()
{
	// Plays only the sound and the effect. The new step and luck appear when selectPart next
	// rebuilds the details.
	the<SoundManager>().playEffect("sound/ui/equip_stren_suc.mp3");
	node("nodeEffect").add(SceneEffect::create(MOUNT_SUCCESS_EFFECT, {.movement = "strengthen_success"}));
}
