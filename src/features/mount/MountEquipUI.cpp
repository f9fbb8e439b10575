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
#include "ui/NodeTools.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
enum { TAB_STRENGTHEN = 1, TAB_BAG = 2 };
constexpr int ICE_STONE = 91330001, IRON_STONE = 91330002, FIRST_MOUNT = 42000803;
constexpr int PARTS = MountEquipSubtype::eArmor, LUCK_MOST = 100;

const DATA_GOODS_BRIEF *findWornEquip(int part)
{
	return the<EquipController>().getMountEquipPartInfoByPart(part);
}

int getStrengthenStep(const DATA_GOODS_BRIEF &piece)
{
	return piece.equip_info ? piece.equip_info->strengthen_step : 0;
}

Rgb getQualityColor(int goodsId)
{
	const GoodsRow *row = the<GoodsCfg>().get(goodsId);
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
	keepSubscription(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] { // the bag may have changed
		refreshMoney();
		selectPart(selectedPart);
	}));
	tabs = Tab({.items = nodes<MenuItem>({"btnStrengthenTab", "btnBagTab"}),
				.views = nodes({"nodeStrengthen", "nodeBag"}),
				.clickHandler = [this](int, int) { showSelectionFrame(); },
				.defaultTab = TAB_BAG});
}

// Shows the mount that the hero rides. If the hero rides none, shows the best mount that the player owns.
void MountEquipUI::showMount()
{
	int mount = the<RoleController>().get_mount_id();
	if(!mount) {
		mount = FIRST_MOUNT;
		for(int own : the<MountController>().unlocked_mounts())
			mount = std::max(mount, own);
	}
	node("nodeModel").addNew<MountFigure>(mount, false);
}

void MountEquipUI::initBag()
{
	auto &stable = the<MountController>();
	bag = &node("nodePack")
			   .addNew<PackUI>(
				   PackOptions{.cells = 200,
							   .tapItem =
								   [](const DATA_GOODS_BRIEF &item, const GoodsRow &goods, ListItem &cell) {
									   const bool gear = goods.type == GoodType::eMountEquip;
									   the<TipsManager>().showTips(
										   gear ? TipsType::eMountEquip : TipsType::eGoodsGeneral, item, cell);
								   },
							   .getUnlockCellNum = [&stable] { return stable.getMountEquipGoodsInfo().mount_cell_num; },
							   .unlockCell = [&stable](int more) { stable.unlockGrid(more); },
							   .packBag = [&stable] { stable.packBag(); }});
	bag->setFilterVisible(false);
	bag->setCustomFilter([&stable] {
		std::vector<DATA_GOODS_BRIEF> pieces;
		for(auto &[cell, piece] : stable.getMountEquipGoodsInfo().goods)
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
	refreshNoticeMarks();
}

// ---------------------------------------------------------------- the four pieces

void MountEquipUI::refreshParts()
{
	for(int part = 1; part <= PARTS; part++)
		renderPart(part);
	refreshNoticeMarks();
	const int part = findPartToSelect();
	if(selectedPart && part != selectedPart)
		ignoreTapAfterReply(node("btnStrengthen")); // a late second tap would strengthen another piece
	selectPart(part);
}

void MountEquipUI::renderPart(int part)
{
	const std::string number = std::to_string(part);
	const DATA_GOODS_BRIEF *piece = findWornEquip(part);
	Node &place = node("nodePart" + number);
	place.removeChildren();
	const auto icon = piece ? createEquipIcon(piece->goods_id, getStrengthenStep(*piece))
							: createEmptyIcon({.frame = GoodIconType::eRect});
	if(!piece)
		icon->addNew<Sprite>("common_zhandouli+.png").setPosition(icon->size().width / 2, icon->size().height / 2);
	place.add(icon);
	Button::addClickHandler(*icon, [this, part] { onPartTapped(part); });
	auto &name = node<Label>("ttfPart" + number);
	name.setText(piece ? getGoodName(piece->goods_id) : "");
	if(piece)
		name.setColor(getQualityColor(piece->goods_id));
}

void MountEquipUI::onPartTapped(int part)
{
	const DATA_GOODS_BRIEF *piece = findWornEquip(part);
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

int MountEquipUI::findPartToSelect() const
{
	const auto first = [this](auto suits) {
		if(selectedPart && suits(selectedPart))
			return selectedPart;
		for(int part = 1; part <= PARTS; part++)
			if(suits(part))
				return part;
		return 0;
	};
	if(const int part = first(checkEquipPartCanbeStrengthen))
		return part;
	if(const int part = first(findWornEquip))
		return part;
	return std::max(1, selectedPart);
}

void MountEquipUI::showSelectionFrame()
{
	for(int part = 1; part <= PARTS; part++)
		node("imgChosen" + std::to_string(part))
			.setVisible(tabs.get_cur_tab() == TAB_STRENGTHEN && part == selectedPart);
}

void MountEquipUI::readyToStrengthenEquipPart(int part)
{
	tabs.set_cur_tab(TAB_STRENGTHEN);
	selectPart(std::clamp(part, 1, PARTS));
}

// ---------------------------------------------------------------- strengthening

void MountEquipUI::selectPart(int part)
{
	selectedPart = part;
	showSelectionFrame();
	const DATA_GOODS_BRIEF *piece = findWornEquip(part);
	node("nodePiece").setVisible(piece);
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
	const auto &rules = the<StrengthenCfg>();
	const int step = getStrengthenStep(piece);
	const bool rises = rules.getMountEquipStrengthenCfgByStep(step + 1);
	node("nodeIcon").add(createGoodIcon(piece.goods_id, {.size = {84, 84}}));
	auto &name = node<Label>("ttfPiece");
	name.setText(getGoodName(piece.goods_id));
	name.setColor(getQualityColor(piece.goods_id));
	auto &stepLabel = node<Label>("ttfStep");
	stepLabel.setText(fillPlaceholders("+%d", {step}));
	stepLabel.setX(name.position().x + name.size().width + 12);
	const int luck = piece.equip_info ? std::min<int>(LUCK_MOST, piece.equip_info->strengthen_lucky_value) : 0;
	node<Gauge>("barLuck").setPercent(luck);
	node<Label>("ttfLuck").setText(fillPlaceholders("%d/%d", {luck, LUCK_MOST}));

	std::vector<AttrChange> gains;
	if(const StrengthenRow *row = rules.get_base_strengthen(piece.goods_id))
		for(auto &[type, gain] : row->attr_list)
			gains.push_back({type, getStrengthenedValue(0, gain, step),
							 rises ? std::optional<int64_t>(getStrengthenedValue(0, gain, step + 1)) : std::nullopt});
	showAttributeChanges(node("nodeGains"), gains, {.ground = Ground::paper, .width = 320});

	const MountEquipStepRow *now = rules.getMountEquipStrengthenCfgByStep(step);
	node("ttfRateTitle").setVisible(rises);
	if(rises && now)
		node<Label>("ttfRate").setText(numberToText(now->rate) + "%");
	node("btnStrengthen").setVisible(rises);
	node<Label>("ttfTop").setText(rises ? "" : text("mount.strengthenMountEquip2"));
	showCost(piece.goods_id);
}

void MountEquipUI::showCost(int goodsId)
{
	const MountEquipCostRow *cost = the<StrengthenCfg>().getMountEquipStrengthenCostCfg(goodsId);
	if(!cost)
		return;
	int place = 1;
	const auto show = [&](const std::string &picture, int num, bool enough) {
		Node &at = node("nodeCost" + std::to_string(place++));
		at.addNew<Sprite>(picture).setScale(0.9f);
		auto &label = at.addNew<Label>(format_currency_num(num), 20);
		label.setAnchor({0, 0.5f});
		label.setPosition(28, 0);
		label.setColor(colorOnLightBackground(enough ? Color::GREEN : Color::RED));
	};
	for(auto &need : cost->consume_material)
		if(place < 3)
			show(getCurrencySpriteFrameName(need.goods_id), need.num, countInBag(need.goods_id) >= need.num);
	place = 3;
	show(getCurrencySpriteFrameName(RewardType::eCoin), cost->consume_coin,
		 the<RoleController>().get_coin() >= cost->consume_coin);
}

void MountEquipUI::strengthenSelectedPart()
{
	const DATA_GOODS_BRIEF *piece = findWornEquip(selectedPart);
	const MountEquipCostRow *cost =
		piece ? the<StrengthenCfg>().getMountEquipStrengthenCostCfg(piece->goods_id) : nullptr;
	if(!piece)
		return;
	if(cost)
		for(auto &need : cost->consume_material)
			if(countInBag(need.goods_id) < need.num)
				return showLackOfResCfgAlert(need.goods_id);
	the<MountController>().strengthenMountEquip(selectedPart);
}

void MountEquipUI::onStrengthenSuccess()
{
	the<SoundManager>().playEffect("sound/ui/equip_stren_suc.mp3");
	node("nodeEffect").add(SceneEffect::create(MOUNT_SUCCESS, {.movement = "strengthen_success"}));
}
