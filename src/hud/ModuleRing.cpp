/*
 * Builds the town's ring of icons from one table, MODULES, and animates its folding.
 * updateModuleInfo draws an icon for each open function and stores the places in
 * `unfoldedPositions`; foldOrUnfold later moves those same icons, so the icons and the stored
 * places must change together. check_module_notice then looks the icons up by tag to set their
 * marks and sums the result up on the button. `folded` decides where icons are drawn, which way
 * they fly and where a new function's icon lands.
 */
#include "hud/ModuleRing.h"
#include "core/Enums.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "features/wing/WingController.h"
#include "hud/IconMarks.h"
#include "hud/TownIcon.h"
#include "ui/Functions.h"
#include <utility>

namespace {
// Folding takes half as long as flying out. In flyOut this also means that an icon is fully opaque
// halfway through its flight.
constexpr double FLY_OUT_SECONDS = 0.35, FOLD_SECONDS = FLY_OUT_SECONDS / 2;
// Unfolding the ring turns the "+" on its button into a "×". If the icons are drawn again later, the design of the HUD
// asks for a "+".
constexpr float DEGREES_AFTER_UNFOLDING = 135, DEGREES_AFTER_REDRAW = 90;

struct ModuleRow {
	enum Flags {
		// check_module_notice skips such a row altogether, so it gets neither a badge nor a glow
		// there and doesn't mark the button.
		NEVER_MARKED = 1,
		// The icon glows while its function has an event, and only then it also marks the ring's button.
		GLOWS_DURING_EVENTS = 2,
		VISIBLE_WHEN_FOLDED = 4, // above the button
	};
	Module module;
	const char *iconName;
	int function;
	const char *screen;
	int flags = 0;
};
using enum ModuleRow::Flags;
// The order of the rows decides the places in the ring, because getOpenModules collects them in
// this order and moduleIconPositions numbers them as they come. The modules after Module_mall have
// to stay last, see there.
constexpr ModuleRow MODULES[] = {
	{Module_pack, "baoguo", FunctionIDS::Pack, "CharacterUI"},
	{Module_weapon, "shenbing", FunctionIDS::SacredWeapon, "SacredWeaponUI"},
	{Module_strengthen, "duanzao", FunctionIDS::Strengthen, "EquipUI"},
	{Module_skill, "jineng", FunctionIDS::Skill, "TalentAndSkillUI"},
	{Module_mount, "zuoqi", FunctionIDS::Mount, "ZuoqiUI"},
	{Module_wing, "chibang", FunctionIDS::Wing, "WingUI", NEVER_MARKED},
	{Module_general, "mingjiang", FunctionIDS::General, "GeneralUI"},
	{Module_camp, "bingying", FunctionIDS::Camp, "CampUI"},
	{Module_attform, "pozheng", FunctionIDS::AttForm, "AttackFormUI"},
	{Module_shining, "1_wuqizhuling", FunctionIDS::ShiningWeapon, "ShiningWeaponUI"},
	{Module_handbook, "1_gonglue", FunctionIDS::Handbook, "HandbookUI", NEVER_MARKED},
	{Module_mall, "1_shangcheng", FunctionIDS::Mall, "MallUI", NEVER_MARKED | VISIBLE_WHEN_FOLDED},
	{Module_task, "renwu", FunctionIDS::Task, "TaskUI"},
	{Module_union, "lianmeng", FunctionIDS::Union, "UnionListUI", GLOWS_DURING_EVENTS},
};

// Some functions open another screen in certain situations.
const char *chooseScreen(Module module, const char *usualScreen)
{
	// A guild id of 0 means that the player has no union yet and gets the list of unions instead.
	if(module == Module_union && the<RoleController>().get_guild_id())
		return "UnionUI";
	if(module == Module_wing && the<WingController>().getOpenWingUIFlag())
		return "TriedWingUI";
	return usualScreen;
}

std::vector<int> getOpenModules()
{
	std::vector<int> openModules;
	for(auto &row : MODULES)
		if(the<Functions>().isOpen(row.function))
			openModules.push_back(row.module);
	return openModules;
}

// The icons of a folded ring are behind its button, except the one that stays visible.
Vec2 getFoldedPosition(const ModuleRow &row)
{
	// ABOVE_BUTTON is also the first place in the column of the unfolded ring (90 * 1 + 10). It is
	// free while the ring is folded, because the icons of the column are behind the button then.
	constexpr Vec2 BUTTON{}, ABOVE_BUTTON{0, 100};
	return row.flags & VISIBLE_WHEN_FOLDED ? ABOVE_BUTTON : BUTTON;
}

// The icon can be tapped once it has arrived.
void flyOut(TownIcon &icon, Vec2 unfoldedPosition)
{
	// Transparent first and visible afterwards, so that the icon doesn't appear at full opacity
	// before it fades in.
	icon.setOpacity(0);
	icon.setVisible(true);
	icon.run(fadeIn(FOLD_SECONDS));

	MenuItem &button = icon.button();
	button.setEnabled(false);
	auto flight = ease(Ease::backOut, moveTo(FLY_OUT_SECONDS, unfoldedPosition));
	// Only the end of this sequence enables the button again. If the flight is stopped early, the
	// button stays disabled until flyBack or another complete flight sets it.
	icon.run(sequence(std::move(flight), call([&button] { button.setEnabled(true); })));
}

void flyBack(TownIcon &icon, const ModuleRow &row)
{
	const bool staysVisible = row.flags & VISIBLE_WHEN_FOLDED;
	// An interrupted flyOut may have left the icon half transparent. The icon that stays visible
	// has no fade of its own here, so it would remain that way.
	icon.setOpacity(255);
	icon.button().setEnabled(staysVisible);

	auto flight = moveTo(FOLD_SECONDS, getFoldedPosition(row));
	if(staysVisible) {
		icon.run(std::move(flight));
	} else {
		icon.run(fadeOut(FOLD_SECONDS));
		// The fade and the flight run side by side and last equally long, so the icon is hidden
		// when it has become transparent and reached the button.
		icon.run(sequence(std::move(flight), hide()));
	}
}
}

// Places the icons in rows to the left of the button, and those after Module_mall in a column
// above it. With all 14 open, icons 1 to 6 are at x = -100 to -550 and y = 10, icons 7 to 10 start
// again at x = -100 with y = 100, icons 11 and 12 have y = 190, and the last two are at x = 0 with
// y = 100 and 190.
std::map<int, Vec2> moduleIconPositions(std::span<const int> openModuleIds)
{
	constexpr float ICON_DISTANCE = 90, MARGIN = 10;
	constexpr int FIRST_OF_SECOND_ROW = 7, FIRST_OF_THIRD_ROW = 11; // numbers of icons, from 1
	std::map<int, Vec2> positions;
	int iconNumber = 0, row = 0, iconsInRow = 0, iconsInColumn = 0;
	for(int module : openModuleIds) {
		// Icons of the column count too. This doesn't disturb the rows as long as the ids of the
		// column come last.
		iconNumber++;
		if(iconNumber == FIRST_OF_SECOND_ROW || iconNumber == FIRST_OF_THIRD_ROW) {
			row++;
			iconsInRow = 0;
		}

		const bool isAboveButton = module > Module_mall; // in a column of its own
		if(isAboveButton) {
			iconsInColumn++;
			positions[module] = {0, ICON_DISTANCE * iconsInColumn + MARGIN};
		} else {
			iconsInRow++;
			positions[module] = {-ICON_DISTANCE * iconsInRow - MARGIN, ICON_DISTANCE * row + MARGIN};
		}
	}
	return positions;
}

ModuleRing::ModuleRing(Node &place, Node &expanseBtn, Node &shade, Node &bar)
	: place(place), expanseBtn(expanseBtn), shade(shade), bar(bar)
{
}

// Returns null if the ring hasn't been drawn yet or the function had no icon when it was drawn.
// The cast relies on updateModuleInfo adding nothing but TownIcons to the group.
TownIcon *ModuleRing::findIcon(int module) const
{
	const Node *icons = place.findChild(ICON_GROUP_TAG);
	return icons ? static_cast<TownIcon *>(icons->findChild(module)) : nullptr;
}

Vec2 ModuleRing::getLandingPosition(int module) const
{
	if(folded)
		return {};
	// `unfoldedPositions` may not contain the new function yet.
	const auto newPositions = moduleIconPositions(getOpenModules());
	// A module that isn't open has no place, so its icon flies to the button, as in a folded ring.
	const auto position = newPositions.find(module);
	return position == newPositions.end() ? Vec2() : position->second;
}

void ModuleRing::updateModuleInfo()
{
	place.removeChildren();
	const auto icons = std::make_shared<Node>();
	place.add(icons, 0, ICON_GROUP_TAG);
	// foldOrUnfold reads these places with at(), so each icon created below needs an entry. The
	// check in the loop ensures that.
	unfoldedPositions = moduleIconPositions(getOpenModules());
	for(auto &row : MODULES) {
		if(!unfoldedPositions.contains(row.module))
			continue;

		// The callback looks its icon up at the time of the tap, since `icon` isn't initialized
		// yet while the callback is being made. It holds a copy of the row and a plain `this`, so
		// the ring has to outlive its icons.
		const auto icon = std::make_shared<TownIcon>(row.iconName, [this, row] {
			// A tap ends the glow of a new function, but not the glow of an event that is still
			// running.
			const bool keepsGlow = row.flags & GLOWS_DURING_EVENTS && the<Functions>().hasLiveEvent(row.function);
			Node *tappedIcon = findIcon(row.module);
			if(tappedIcon && !keepsGlow)
				showGlow(*tappedIcon, false);
			openFunctionFromTown(row.function, chooseScreen(row.module, row.screen));
		});
		icon->passOpacityToChildren(true);
		// The icons are drawn at their final places, so drawing them again in the middle of
		// folding or unfolding skips the rest of their flight.
		icon->setPosition(folded ? getFoldedPosition(row) : unfoldedPositions.at(row.module));
		icon->setVisible(!folded || row.flags & VISIBLE_WHEN_FOLDED);
		icons->add(icon, 0, row.module);
	}

	// A rotation that is still running would overwrite the angle set here.
	expanseBtn.stopActions();
	expanseBtn.setRotation(folded ? 0 : DEGREES_AFTER_REDRAW);
}

void ModuleRing::check_module_notice()
{
	constexpr Vec2 BUTTON_CORNER{36, 36};
	const auto &functions = the<Functions>();
	bool isButtonMarked = false;
	for(auto &row : MODULES) {
		if(row.flags & NEVER_MARKED)
			continue;
		const bool glows = row.flags & GLOWS_DURING_EVENTS;
		const bool isMarked = functions.isIconMarked(row.function);
		const bool hasLiveEvent = functions.hasLiveEvent(row.function);
		// A union icon with a mark but no live event shows its own mark and leaves the button
		// unmarked.
		if(glows ? hasLiveEvent : isMarked)
			isButtonMarked = true;

		if(Node *icon = findIcon(row.module)) {
			showNotice(*icon, isMarked);
			if(glows)
				showGlow(*icon, hasLiveEvent);
		}
	}
	showNotice(*expanseBtn.parent(), isButtonMarked, BUTTON_CORNER); // on the parent, because the button itself rotates
}

void ModuleRing::foldOrUnfold()
{
	constexpr double BAR_SECONDS = 0.1;
	constexpr float HIDDEN_BAR_Y = -120;
	the<SoundManager>().playEffect("sound/ui/expanse_menu.mp3");
	// Switched first: everything below reads `folded` as the state to move to.
	folded = !folded;

	for(Node *node : {&bar, &expanseBtn, &shade})
		node->stopActions();
	bar.run(moveTo(BAR_SECONDS, {the<Theatre>().visibleSize().width / 2, folded ? 0 : HIDDEN_BAR_Y}));
	expanseBtn.run(rotateTo(FOLD_SECONDS, folded ? 0 : DEGREES_AFTER_UNFOLDING));
	shade.run(fadeTo(FOLD_SECONDS, folded ? 0 : 255));

	for(auto &row : MODULES) {
		TownIcon *icon = findIcon(row.module);
		if(!icon)
			continue;
		// Besides the movement, this drops what was to follow it. Without it, the hide() of an
		// unfinished flyBack could make the icon vanish after it has flown out again, or an
		// unfinished flyOut could enable a folded icon.
		icon->stopActions();
		if(folded)
			flyBack(*icon, row);
		else
			flyOut(*icon, unfoldedPositions.at(row.module));
	}
}
