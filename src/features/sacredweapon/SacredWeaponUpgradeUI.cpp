/*
 * Shows one owned weapon and lets the player raise it by stars, paid with spirit and coins, or by
 * levels, paid with coins and one material per slot. A tap on a button checks the conditions and
 * asks for confirmation before the controller is called; the success events then play an effect
 * and open the comparison dialog. A tap on a slot leads to the screen that fills it or to the one
 * that composes its material. Two remembered slots carry the player's intention across these
 * dialogs, and refresh() redraws everything from the controller's current data.
 */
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
#include "ui/Redraw.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int STAR_LIT_EFFECT = 801, LEVEL_RAISED_EFFECT = 802, STAR_RAISED_EFFECT = 804;
constexpr float STAR_SIZE = 46;

// Returns the position of an element in a row that is centred at 0. `number` starts at 1.
float getCentredX(int number, int count, float distance)
{
	// Three elements at a distance of 150 stand at -150, 0 and 150; four stand at -225, -75, 75
	// and 225.
	return (number - (count + 1) / 2.f) * distance;
}

Rgb chooseStarRequirementColor(const StarCheck &check)
{
	// Without a requirement there is no next star to pay for, so the text is neither good nor bad
	// news.
	if(!check.need)
		return Color::WHITE;
	return check.ok ? Color::GREEN : Color::RED;
}
}

// Sets up what stays the same while the screen is open: buttons, figure, skill picture and
// subscriptions. Whatever depends on the weapon's stars, level or materials is left to refresh(),
// which can run many times.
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
		// The player's weapon is looked up at the time of the tap, so the tip shows the star
		// reached by then and not the one from when the screen opened.
		Button::addClickHandler(node("nodeSkillTap"), [this, row] {
			showWeaponSkillTip(*row, the<SacredWeaponController>().get_sacred_weapon_info(weapon),
							   node("nodeSkillTap"));
		});
	}
	// Set if the player has left to find the material for a slot.
	slotToFill = the<SacredWeaponController>().get_return_info();

	auto &events = the<Event>();
	keepSubscription(events.Register(ON_SACRED_WEAPON_UPSTAR_SUCCESS,
									 [this](auto &newState, auto &oldState) { onStarAdded(newState, oldState); }));
	keepSubscription(events.Register(ON_SACRED_WEAPON_UPLEVEL_SUCCESS,
									 [this](auto &newState, auto &oldState) { onLevelRaised(newState, oldState); }));
	keepSubscription(events.Register(ON_SACRED_WEAPON_EQUIP_MATERIAL_SUCCESS, [this] { refresh(); }));
	keepSubscription(events.Register(ON_SACRED_WEAPON_COMPOSE_SUCCESS,
									 [this](bool isWantedMaterialDone) { onComposed(isWantedMaterialDone); }));
	// The player may open a shop on top of this screen, and buy missing goods there.
	keepSubscription(events.Register(ON_PACK_CELL_UPDATE, [this](auto &) { onBagChanged(); }));
}

void SacredWeaponUpgradeUI::refresh()
{
	const SacredWeaponRow *row = the<SacredWeaponCfg>().get(weapon);
	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weapon);
	// The helpers below rely on this check: showAttributes() uses the config row without testing
	// it again.
	if(!row || !own)
		return;

	auto &name = node<Label>("ttfName");
	writeInQualityColor(name, toVerticalText(row->name), row->color);
	auto &level = node<Label>("ttfLevel");
	level.setText(own->level > 0 ? "+" + std::to_string(own->level) : "");
	// The name has one character per line, so its height depends on its length. Its text must be
	// set before this line, or the level would be placed by the height of the old text.
	level.setY(name.position().y - name.size().height - 18);
	showStars(node("nodeStar"), own->star, {.total = the<SacredWeaponCfg>().getMaxStar(weapon), .size = STAR_SIZE});

	showAttributes(*own);
	showStarRequirement(*own);

	const bool isAtTopLevel = the<SacredWeaponCfg>().getMaxLevel(weapon) <= own->level;
	node("btnUpLevel").setVisible(!isAtTopLevel);
	node("ttfFullLevel").setVisible(isAtTopLevel);
	showMaterialSlots();
}

// Requires that the config knows the weapon, which refresh() has checked. The skill has no level
// of its own: a weapon with three stars shows "Lv.3".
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
	// The check takes the star to reach, not the present one: a weapon with two stars asks about
	// the third. An empty need in the answer means that no star is left, which turns the count
	// into dashes and replaces the button with the label for full stars.
	const StarCheck nextStar = check_weapon_can_upstar(weapon, own.star + 1);
	const int spirit = getStarSpiritId(weapon);
	// This method also runs alone after a change in the bag, so the old icon must go first or the
	// icons would pile up.
	node("nodeSpirit").removeChildren();
	if(spirit)
		node("nodeSpirit").add(createGoodIcon(spirit, {.size = {68, 68}}));
	node<Label>("ttfSpirit").setText(getGoodName(spirit));

	auto &spiritCount = node<Label>("ttfNeed");
	if(nextStar.need)
		spiritCount.setText(std::to_string(nextStar.have) + "/" + std::to_string(*nextStar.need));
	else
		spiritCount.setText("-- / --");
	spiritCount.setColor(colorOnDarkBackground(chooseStarRequirementColor(nextStar)));

	node("btnUpStar").setVisible(nextStar.need.has_value());
	node("ttfFullStar").setVisible(!nextStar.need);
	setNoticeVisible(node("btnUpStar"), canAffordStar(weapon, own.star + 1));
}

// The bag affects the spirit count and the state of the slots, so the name, stars and attributes
// are left alone. showMaterialSlots() fetches the weapon again by itself and needs nothing from
// here.
void SacredWeaponUpgradeUI::onBagChanged()
{
	if(const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weapon))
		showStarRequirement(*own);
	redraw(node("nodeSlots"), [this] { showMaterialSlots(); });
}

// Shows the materials that the current level requires.
void SacredWeaponUpgradeUI::showMaterialSlots()
{
	constexpr int MAX_SLOTS = 6;
	constexpr float ROW_WIDTH = 560, MAX_DISTANCE = 150;
	Node &slotParent = node("nodeSlots");
	slotParent.removeChildren();

	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weapon);
	const SacredWeaponLevelRow *row = own ? the<SacredWeaponCfg>().get_base_level(weapon, own->level) : nullptr;
	// The old slots are removed before this exit, so a weapon or level without a config row leaves
	// the row of slots empty.
	if(!row)
		return;

	// Further materials in the config row get no slot.
	const int count = std::min<int>(row->material.size(), MAX_SLOTS);
	// Few slots keep the full distance, many move together to fit the row: three would get 186 and
	// are capped at 150, four get 140, six get about 93. The lower bound of 1 keeps the divisor
	// from being zero if the level needs no material.
	const float distance = std::min(MAX_DISTANCE, ROW_WIDTH / std::max(count, 1));
	for(int slot = 1; slot <= count; slot++) {
		auto &slotNode = slotParent.addNew<Node>();
		slotNode.setPosition(getCentredX(slot, count, distance), 0);
		// Slots count from 1, the material list from 0.
		showMaterialSlot(slotNode, {weapon, slot, row->material[slot - 1]}, isMaterialSlotFilled(*own, slot));
	}
	// The button follows the slots on each redraw, so filling the last one enables it without a
	// full refresh().
	node<MenuItem>("btnUpLevel").setEnabled(check_weapon_can_upLv(weapon, own->level));
}

void SacredWeaponUpgradeUI::showMaterialSlot(Node &parent, const SacredSlot &slot, bool isFilled)
{
	constexpr float SIZE = 80;
	// A filled slot counts as equipped whatever the bag holds; only for an open slot does the
	// material itself decide.
	const MaterialState state = isFilled ? MATERIAL_STATE_EQUIPED : check_material_state(slot.material_id);
	const auto icon = createGoodIcon(slot.material_id, {.size = {SIZE, SIZE}, .glow = isFilled});
	parent.add(icon);

	if(!isFilled) {
		// Either sprite can be null, so each is tested before it is greyed.
		for(Sprite *sprite : {icon->tipsMarker, icon->picture}) {
			if(sprite)
				sprite->setGrey(true);
		}
		auto &stateLabel = parent.addNew<Label>(text("sacred_weapon.material_state_" + std::to_string(state)),
												TextStyle{.size = 17, .outline = 2});
		stateLabel.setColor(colorOnDarkBackground(getMaterialColor(state)));
		stateLabel.setPosition(0, -SIZE / 2 + 10);
	}

	if(isMaterialAvailable(state)) {
		auto &plus = parent.addNew<Sprite>("common_zhandouli+.png");
		plus.setScale(0.5f);
		plus.setPosition(SIZE * 0.36f, SIZE * 0.36f);
	}

	// Slot and state are copied, because the slot passed in is a temporary of the loop. The state
	// is the one just drawn; when it changes, showMaterialSlots() replaces the icon together with
	// its handler.
	Button::addClickHandler(*icon, [this, slot, state] { onSlotTapped(slot, state); });

	// The tutorial finds the icons by these names.
	if(state == MATERIAL_STATE_EQUIPABLE)
		icon->name = "slot" + std::to_string(slot.index);
	// Several icons can bear this name at once, while the names above differ by slot.
	if(state == MATERIAL_STATE_LACKOFMATERIAL || state == MATERIAL_STATE_NOTAVAILABLE)
		icon->name = "missing";
}

void SacredWeaponUpgradeUI::onSlotTapped(SacredSlot slot, MaterialState state)
{
	// Kept for get_return_info(), so that a later screen can be given this slot and
	// finishAnimation() can continue there.
	tappedSlot = slot;
	if(state == MATERIAL_STATE_EQUIPED || state == MATERIAL_STATE_EQUIPABLE)
		return openMaterialScreen(slot, state == MATERIAL_STATE_EQUIPED);

	// Remembers where the composed material belongs, so that onComposed() can open that slot. If
	// slot 2 is remembered, a tap on slot 3 whose material is missing forgets it, but another tap
	// on slot 2 keeps it even if its material is now missing.
	if(state == MATERIAL_STATE_COMPOSABLE)
		slotToFill = slot;
	else if(slotToFill.index != slot.index) // the player has tapped another slot, so don't fill the previous one
		slotToFill = {};
	// Reached by the states that are neither equipped nor equipable: here the player composes the
	// material or learns what it lacks.
	SacredWeaponComposeUI::showDlg(slot.material_id);
}

void SacredWeaponUpgradeUI::openMaterialScreen(const SacredSlot &slot, bool viewOnly)
{
	if(!slot)
		return cclog("invalid SacredWeaponEquipMaterialUI.showDlg params");
	SacredWeaponEquipMaterialUI::showDlg(slot, viewOnly);
	// The intention is fulfilled once the screen is open. If it stayed, a later composition would
	// open this slot again.
	slotToFill = {};
}

// The slots are redrawn first, because the new material may have changed their state. The screen
// for filling follows only if the wanted material itself is done and a slot still waits for it.
void SacredWeaponUpgradeUI::onComposed(bool isWantedMaterialDone)
{
	showMaterialSlots();
	// A copy is passed, since openMaterialScreen() clears slotToFill while it holds a reference to
	// its argument.
	if(isWantedMaterialDone && slotToFill)
		openMaterialScreen(SacredSlot(slotToFill));
}

void SacredWeaponUpgradeUI::askToAddStar()
{
	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weapon);
	if(!own ||
	   the<GameSocket>().isReplyPending(SacredWeaponStarUpgraded::command)) // the pending request changes the price
		return;

	// This comes before the check of the price, so that a weapon with all its stars gets a message
	// and is not sent to look for spirit. It also ensures that the coins can be read below.
	const SacredWeaponStarRow *nextStar = the<SacredWeaponCfg>().get_base_star(weapon, own->star + 1);
	if(!nextStar)
		return showFailMsg(text("sacred_weapon.up_star_ret_4"));
	if(!check_weapon_can_upstar(weapon, own->star + 1))
		return openSpiritSources();
	// The callback holds the id and not the screen, so it doesn't depend on this object while the
	// alert is open.
	showAlert(AlertOKCancel{.content = text("sacred_weapon.up_star_alert", nextStar->coins),
							.okCallback = [id = weapon] { the<SacredWeaponController>().up_star(id); }});
}

void SacredWeaponUpgradeUI::openSpiritSources()
{
	showSpiritSources(weapon);
}

void SacredWeaponUpgradeUI::askToRaiseLevel()
{
	const auto *own = the<SacredWeaponController>().get_sacred_weapon_info(weapon);
	if(!own || the<GameSocket>().isReplyPending(
				   SacredWeaponLevelUpgraded::command)) // the pending request uses up the materials
		return;
	// Tested before the materials, so that at the top level the player reads that reason and not
	// one about missing materials.
	if(own->level >= the<SacredWeaponCfg>().getMaxLevel(weapon))
		return showFailMsg(text("sacred_weapon.up_level_ret_3"));
	if(!check_weapon_can_upLv(weapon, own->level))
		return showFailMsg(text("sacred_weapon.up_level_ret_1"));

	// The row of the current level holds the price of the next: going from level 4 to 5 reads row
	// 4. Stars differ, as their price comes from the row of the star to reach.
	const int coins = the<SacredWeaponCfg>().get_base_level(weapon, own->level)->coins;
	// Sends the request only if a screen of this type is open when the player confirms. The id is
	// copied, so the screen object itself is not touched.
	const auto raiseLevel = [id = weapon] {
		if(getInstance())
			the<SacredWeaponController>().up_level(id);
	};
	showAlert(AlertOKCancel{.content = text("sacred_weapon.up_level_alert", coins), .okCallback = raiseLevel});
}

// Plays an effect in which the materials whirl around the weapon and vanish in it.
void SacredWeaponUpgradeUI::onLevelRaised(const DATA_SACRED_WEAPON &newState, const DATA_SACRED_WEAPON &oldState)
{
	// The materials used up are those of the old level; the new level's row would show the ones
	// needed next. The state is copied because the effect calls this once it has loaded, when the
	// event's reference may be gone.
	const auto showMaterials = [oldState](Graph &effect) {
		const SacredWeaponLevelRow *row = the<SacredWeaponCfg>().get_base_level(oldState.base_id, oldState.level);
		Armature *figure = effect.getArmature();
		if(!row || !figure)
			return;
		// The attachment points count from 1: the first material goes to LightA_1.
		for(size_t i = 0; i < row->material.size(); i++)
			figure->attachNode("LightA_" + std::to_string(i + 1), createGoodIcon(row->material[i]));
	};
	ignoreImpatientTap(node("btnUpLevel")); // a second tap would show an error: the next level lacks materials

	const auto showResult = [this, newState, oldState] {
		// The effect may end after the screen has been closed or opened anew. Comparing the
		// pointers doesn't touch the old object, so this test must stay ahead of any use of
		// members.
		if(getInstance() != this)
			return;
		SacredWeaponUpgradeSuccessUI::showDlg(SacredWeaponUpgradeSuccessUI::level, newState, oldState);
		refresh();
	};
	node("nodeEffect")
		.add(SceneEffect::create(LEVEL_RAISED_EFFECT, {.onLoaded = showMaterials, .onEnded = showResult}));
}

// Plays two effects at once: one over the weapon, and one on the star just gained. The full
// refresh() and the comparison dialog wait until the first has ended.
void SacredWeaponUpgradeUI::onStarAdded(const DATA_SACRED_WEAPON &newState, const DATA_SACRED_WEAPON &oldState)
{
	ignoreImpatientTap(node("btnUpStar")); // a late second tap would ask about the next star
	const auto showResult = [this, newState, oldState] {
		if(getInstance() != this)
			return;
		refresh();
		SacredWeaponUpgradeSuccessUI::showDlg(SacredWeaponUpgradeSuccessUI::star, newState, oldState);
	};
	node("nodeEffect").add(SceneEffect::create(STAR_RAISED_EFFECT, {.onEnded = showResult}));

	const auto newStarLight = SceneEffect::create(STAR_LIT_EFFECT, {.removes = false});
	const int starCount = the<SacredWeaponCfg>().getMaxStar(weapon);
	// The row spans all possible stars, with the same count and size that refresh() passes to
	// showStars(), so the light falls on the new star. With five stars in total, the fourth is at
	// (4 - 3) * 46 = 46.
	newStarLight->setPosition(getCentredX(newState.star, starCount, STAR_SIZE), 0);
	node("nodeStar").add(newStarLight);
}

void SacredWeaponUpgradeUI::finishAnimation()
{
	// The state is determined afresh, because the player may have obtained the material meanwhile;
	// a slot that was missing it can now lead straight to filling.
	if(tappedSlot) // the player has come back to this slot
		onSlotTapped(tappedSlot, check_material_state(tappedSlot.material_id));
}
