#include "features/sacredweapon/SacredWeaponUpgradeUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/SacredWeaponCfg.h"
#include "config/tables/SkillCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/pack/PackEvents.h"
#include "features/sacredweapon/SacredWeaponComposeUI.h"
#include "features/sacredweapon/SacredWeaponEquipMaterialUI.h"
#include "features/sacredweapon/SacredWeaponEvents.h"
#include "features/sacredweapon/SacredWeaponUpgradeSuccessUI.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/Redraw.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int STAR_LIT = 801, LEVEL_RAISED = 802, STAR_RAISED = 804; // ids of effects
constexpr float STAR = 46, SLOT = 80;
}

void SacredWeaponUpgradeUI::initUI()
{
	onButton("menuItemUpStar", [this] { askToAddStar(); });
	onButton("menuItemUpLevel", [this] { askToRaiseLevel(); });
	onButton("menuItemGivingAdvice", [this] { openSpiritSources(); });
	on("onCloseDialog", [this] {
		hideDlg();
		// Forget the slot to return to. It is set if the player tried to go to a barrier that was still closed.
		the<SacredWeaponController>().erase_return_info();
	});
	if(const SacredWeaponRow *row = the<SacredWeaponCfg>().get(weapon)) {
		showWeaponFigure(node("nodeFigure"), *row, 0.88f);
		showWeaponSkill(node("nodeSkill"), *row);
		Button::addClickHandler(node("nodeSkillTap"), [this, row] {
			showWeaponSkillTip(*row, the<SacredWeaponController>().get_sacred_weapon_info(weapon),
							   node("nodeSkillTap"));
		});
	}
	slotToFill = the<SacredWeaponController>().get_return_info();
	auto &events = the<Event>();
	keepSubscription(events.Register(ON_SACRED_WEAPON_UPSTAR_SUCCESS,
									 [this](auto &now, auto &before) { onStarAdded(now, before); }));
	keepSubscription(events.Register(ON_SACRED_WEAPON_UPLEVEL_SUCCESS,
									 [this](auto &now, auto &before) { onLevelRaised(now, before); }));
	keepSubscription(events.Register(ON_SACRED_WEAPON_EQUIP_MATERIAL_SUCCESS, [this] { refresh(); }));
	keepSubscription(
		events.Register(ON_SACRED_WEAPON_COMPOSE_SUCCESS, [this](bool rootMade) { onComposed(rootMade); }));
	// The player may open a shop on top of this screen, and buy missing goods there.
	keepSubscription(events.Register(ON_PACK_CELL_UPDATE, [this](auto &) { onBagChanged(); }));
}

void SacredWeaponUpgradeUI::refresh()
{
	const SacredWeaponRow *row = the<SacredWeaponCfg>().get(weapon);
	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weapon);
	if(!row || !own)
		return;
	auto &name = node<Label>("ttfName");
	writeInQualityColor(name, toVerticalText(row->name), row->color);
	auto &level = node<Label>("ttfLevel");
	level.setText(own->level > 0 ? "+" + std::to_string(own->level) : "");
	level.setY(name.position().y - name.size().height - 18);
	showStars(node("nodeStar"), own->star, {.total = the<SacredWeaponCfg>().getMaxStar(weapon), .size = STAR});
	showAttributes(*own);
	showStarRequirement(*own);
	const bool topLevel = the<SacredWeaponCfg>().getMaxLevel(weapon) <= own->level;
	node("btnUpLevel").setVisible(!topLevel);
	node("ttfFullLevel").setVisible(topLevel);
	showMaterialSlots();
}

void SacredWeaponUpgradeUI::showAttributes(const DATA_SACRED_WEAPON &own)
{
	const std::pair<const char *, int64_t> gains[] = {{"ttfHp", own.battle_attr.hp},
													  {"ttfDefence", own.battle_attr.total_defence},
													  {"ttfAttack", own.battle_attr.total_attack}};
	for(auto &[label, value] : gains)
		node<Label>(label).setText("+" + std::to_string(value));
	const SkillRow *skill = the<SkillCfg>().get(the<SacredWeaponCfg>().get(weapon)->skill_id);
	node<Label>("ttfSkill").setText(skill ? skill->name : "");
	node<Label>("ttfSkillLv").setText(skill ? "Lv." + std::to_string(own.star) : "");
}

void SacredWeaponUpgradeUI::showStarRequirement(const DATA_SACRED_WEAPON &own)
{
	const StarCheck next = check_weapon_can_upstar(weapon, own.star + 1);
	const int spirit = getStarSpiritId(weapon);
	node("nodeSpirit").removeChildren();
	if(spirit)
		node("nodeSpirit").add(createGoodIcon(spirit, {.size = {68, 68}}));
	node<Label>("ttfSpirit").setText(getGoodName(spirit));
	auto &count = node<Label>("ttfNeed");
	count.setText(next.need ? std::to_string(next.have) + "/" + std::to_string(*next.need) : "-- / --");
	count.setColor(colorOnDarkBackground(!next.need ? Color::WHITE : next.ok ? Color::GREEN : Color::RED));
	node("btnUpStar").setVisible(next.need.has_value());
	node("ttfFullStar").setVisible(!next.need);
	setNoticeVisible(node("btnUpStar"), canAffordStar(weapon, own.star + 1));
}

void SacredWeaponUpgradeUI::onBagChanged()
{
	if(const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weapon))
		showStarRequirement(*own);
	redraw(node("nodeSlots"), [this] { showMaterialSlots(); });
}

// Shows the materials that the current level requires.
void SacredWeaponUpgradeUI::showMaterialSlots()
{
	Node &altar = node("nodeSlots");
	altar.removeChildren();
	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weapon);
	const SacredWeaponLevelRow *row = own ? the<SacredWeaponCfg>().get_base_level(weapon, own->level) : nullptr;
	if(!row)
		return;
	const int count = std::min<int>(row->material.size(), 6);
	const float pitch = std::min(150.f, 560.f / std::max(count, 1));
	for(int k = 1; k <= count; k++) {
		auto &place = altar.addNew<Node>();
		place.setPosition((k - (count + 1) / 2.f) * pitch, 0);
		showMaterialSlot(place, k, row->material[k - 1], isMaterialSlotFilled(*own, k));
	}
	node<MenuItem>("btnUpLevel").setEnabled(check_weapon_can_upLv(weapon, own->level));
}

void SacredWeaponUpgradeUI::showMaterialSlot(Node &parent, int index, int materialId, bool filled)
{
	const MaterialState state = filled ? MATERIAL_STATE_EQUIPED : check_material_state(materialId);
	const auto icon = createGoodIcon(materialId, {.size = {SLOT, SLOT}, .glow = filled});
	parent.add(icon);
	if(!filled) {
		for(Sprite *sprite : {icon->tipsMarker, icon->picture})
			if(sprite)
				sprite->setGrey(true);
		auto &label = parent.addNew<Label>(text("sacred_weapon.material_state_" + std::to_string(state)),
										   TextStyle{.size = 17, .outline = 2});
		label.setColor(colorOnDarkBackground(getMaterialColor(state)));
		label.setPosition(0, -SLOT / 2 + 10);
	}
	if(isMaterialAvailable(state)) {
		auto &plus = parent.addNew<Sprite>("common_zhandouli+.png");
		plus.setScale(0.5f);
		plus.setPosition(SLOT * 0.36f, SLOT * 0.36f);
	}
	Button::addClickHandler(*icon, [=, this] { onSlotTapped({weapon, index, materialId}, state); });
	if(state == MATERIAL_STATE_EQUIPABLE)
		icon->name = "slot" + std::to_string(index);
	if(state == MATERIAL_STATE_LACKOFMATERIAL || state == MATERIAL_STATE_NOTAVAILABLE)
		icon->name = "missing";
}

void SacredWeaponUpgradeUI::onSlotTapped(SacredSlot slot, MaterialState state)
{
	tappedSlot = slot;
	if(state == MATERIAL_STATE_EQUIPED || state == MATERIAL_STATE_EQUIPABLE)
		return openMaterialScreen(slot, state == MATERIAL_STATE_EQUIPED);
	if(state == MATERIAL_STATE_COMPOSABLE)
		slotToFill = slot;
	else if(slotToFill.index != slot.index) // the player has tapped another slot, so don't fill the previous one
		slotToFill = {};
	SacredWeaponComposeUI::showDlg(slot.material_id);
}

void SacredWeaponUpgradeUI::openMaterialScreen(const SacredSlot &slot, bool viewOnly)
{
	if(!slot)
		return cclog("invalid SacredWeaponEquipMaterialUI.showDlg params");
	SacredWeaponEquipMaterialUI::showDlg(slot, viewOnly);
	slotToFill = {};
}

void SacredWeaponUpgradeUI::onComposed(bool isWantedMaterialDone)
{
	showMaterialSlots();
	if(isWantedMaterialDone && slotToFill)
		openMaterialScreen(SacredSlot(slotToFill));
}

void SacredWeaponUpgradeUI::askToAddStar()
{
	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weapon);
	if(!own || the<GameSocket>().isReplyPending(SCMD15051::command)) // the pending request changes the price
		return;
	const SacredWeaponStarRow *next = the<SacredWeaponCfg>().get_base_star(weapon, own->star + 1);
	if(!next)
		return showFailMsg(text("sacred_weapon.up_star_ret_4"));
	if(!check_weapon_can_upstar(weapon, own->star + 1))
		return openSpiritSources();
	showAlert(AlertOKCancel{.content = text("sacred_weapon.up_star_alert", next->coins),
							.okCallback = [id = weapon] { the<SacredWeaponController>().up_star(id); }});
}

void SacredWeaponUpgradeUI::openSpiritSources()
{
	showSpiritSources(weapon);
}

void SacredWeaponUpgradeUI::askToRaiseLevel()
{
	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weapon);
	if(!own || the<GameSocket>().isReplyPending(SCMD15052::command)) // the pending request uses up the materials
		return;
	if(own->level >= the<SacredWeaponCfg>().getMaxLevel(weapon))
		return showFailMsg(text("sacred_weapon.up_level_ret_3"));
	if(!check_weapon_can_upLv(weapon, own->level))
		return showFailMsg(text("sacred_weapon.up_level_ret_1"));
	const int coins = the<SacredWeaponCfg>().get_base_level(weapon, own->level)->coins;
	showAlert(AlertOKCancel{.content = text("sacred_weapon.up_level_alert", coins), .okCallback = [id = weapon] {
								if(getInstance())
									the<SacredWeaponController>().up_level(id);
							}});
}

// Plays an effect in which the materials whirl around the weapon and vanish in it.
void SacredWeaponUpgradeUI::onLevelRaised(const DATA_SACRED_WEAPON &now, const DATA_SACRED_WEAPON &before)
{
	const auto showMaterials = [before](Graph &effect) {
		const SacredWeaponLevelRow *row = the<SacredWeaponCfg>().get_base_level(before.base_id, before.level);
		Armature *figure = effect.getArmature();
		for(size_t k = 0; row && figure && k < row->material.size(); k++)
			figure->attachNode("LightA_" + std::to_string(k + 1), createGoodIcon(row->material[k]));
	};
	ignoreTapAfterReply(node("btnUpLevel")); // a second tap would show an error: the next level lacks materials
	const auto ended = [this, now, before] {
		if(getInstance() != this)
			return;
		SacredWeaponUpgradeSuccessUI::showDlg(SacredWeaponUpgradeSuccessUI::level, now, before);
		refresh();
	};
	node("nodeEffect").add(SceneEffect::create(LEVEL_RAISED, {.onLoaded = showMaterials, .onEnded = ended}));
}

void SacredWeaponUpgradeUI::onStarAdded(const DATA_SACRED_WEAPON &now, const DATA_SACRED_WEAPON &before)
{
	ignoreTapAfterReply(node("btnUpStar")); // a late second tap would ask about the next star
	const auto ended = [this, now, before] {
		if(getInstance() != this)
			return;
		refresh();
		SacredWeaponUpgradeSuccessUI::showDlg(SacredWeaponUpgradeSuccessUI::star, now, before);
	};
	node("nodeEffect").add(SceneEffect::create(STAR_RAISED, {.onEnded = ended}));
	const auto lit = SceneEffect::create(STAR_LIT, {.removes = false});
	const int stars = the<SacredWeaponCfg>().getMaxStar(weapon);
	lit->setPosition((now.star - (stars + 1) / 2.f) * STAR, 0);
	node("nodeStar").add(lit);
}

void SacredWeaponUpgradeUI::finishAnimation()
{
	if(tappedSlot) // the player has come back to this slot
		onSlotTapped(tappedSlot, check_material_state(tappedSlot.material_id));
}
