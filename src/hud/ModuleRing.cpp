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
// Seconds of the animations: UNIT for icons that fly out, BAR for the bar that makes room for them, HALF for others.
constexpr double UNIT = 0.35, HALF = UNIT / 2, BAR = 0.1;
// Rotation of the button in degrees: after the ring has unfolded, and after an unfolded ring was redrawn. They differ
// on purpose.
constexpr float CROSS = 135, REDRAWN = 90;
constexpr float CELL = 90, MARGIN = 10, BAR_DROP = -120;
constexpr Vec2 MALL{0, 100}, BUTTON_CORNER{36, 36};
constexpr int SECOND_ROW = 7, THIRD_ROW = 11; // the number of the first icon in the row

constexpr struct {
	Module module;
	const char *word;
	int function;
	const char *screen;
	bool marks = true;
} MODULES[] = {
	{Module_pack, "baoguo", FunctionIDS::Pack, "CharacterUI"},
	{Module_weapon, "shenbing", FunctionIDS::SacredWeapon, "SacredWeaponUI"},
	{Module_strengthen, "duanzao", FunctionIDS::Strengthen, "EquipUI"},
	{Module_skill, "jineng", FunctionIDS::Skill, "TalentAndSkillUI"},
	{Module_mount, "zuoqi", FunctionIDS::Mount, "ZuoqiUI"},
	{Module_wing, "chibang", FunctionIDS::Wing, "WingUI", false},
	{Module_general, "mingjiang", FunctionIDS::General, "GeneralUI"},
	{Module_camp, "bingying", FunctionIDS::Camp, "CampUI"},
	{Module_attform, "pozheng", FunctionIDS::AttForm, "AttackFormUI"},
	{Module_shining, "1_wuqizhuling", FunctionIDS::ShiningWeapon, "ShiningWeaponUI"},
	{Module_handbook, "1_gonglue", FunctionIDS::Handbook, "HandbookUI", false},
	{Module_mall, "1_shangcheng", FunctionIDS::Mall, "MallUI", false},
	{Module_task, "renwu", FunctionIDS::Task, "TaskUI"},
	{Module_union, "lianmeng", FunctionIDS::Union, "UnionListUI"},
};

const char *screenNow(Module module, const char *usual)
{
	if(module == Module_union && the<RoleController>().get_guild_id())
		return "UnionUI";
	return module == Module_wing && the<WingController>().getOpenWingUIFlag() ? "TriedWingUI" : usual;
}

std::vector<int> openModules()
{
	std::vector<int> open;
	for(auto &it : MODULES)
		if(the<Functions>().isOpen(it.function))
			open.push_back(it.module);
	return open;
}
}

std::map<int, Vec2> moduleIconPositions(std::span<const int> openModuleIds)
{
	std::map<int, Vec2> places;
	int count = 0, row = 0, column = 0, stacked = 0;
	for(int module : openModuleIds) {
		count++;
		if(count == SECOND_ROW || count == THIRD_ROW) {
			row++;
			column = 0;
		}
		if(module > Module_mall)
			places[module] = {0, CELL * ++stacked + MARGIN}; // in a column above the button
		else
			places[module] = {-CELL * ++column - MARGIN, CELL * row + MARGIN};
	}
	return places;
}

ModuleRing::ModuleRing(Node &place, Node &expanseBtn, Node &shade, Node &bar)
	: place(place), expanseBtn(expanseBtn), shade(shade), bar(bar)
{
}

Node *ModuleRing::findIcon(int module) const
{
	const Node *icons = place.findChild(1);
	return icons ? icons->findChild(module) : nullptr;
}

Vec2 ModuleRing::iconPosition(int module) const
{
	const auto places = moduleIconPositions(openModules());
	const auto it = places.find(module);
	return mflag || it == places.end() ? Vec2() : it->second;
}

void ModuleRing::updateModuleInfo()
{
	place.removeChildren();
	const auto icons = std::make_shared<Node>();
	place.add(icons, 0, 1);
	modules = moduleIconPositions(openModules());
	for(auto &it : MODULES) {
		if(!modules.contains(it.module))
			continue;
		const auto icon = std::make_shared<TownIcon>(it.word, [this, it] {
			const bool fights = it.module == Module_union && the<Functions>().hasLiveEvent(it.function);
			if(Node *tapped = this->findIcon(it.module); tapped && !fights)
				showGlow(*tapped, false);
			openFunctionFromTown(it.function, screenNow(it.module, it.screen));
		});
		icon->passOpacityToChildren(true);
		icon->setPosition(!mflag ? modules[it.module] : it.module == Module_mall ? MALL : Vec2());
		icon->setVisible(!mflag || it.module == Module_mall);
		icons->add(icon, 0, it.module);
	}
	expanseBtn.stopActions();
	expanseBtn.setRotation(mflag ? 0 : REDRAWN);
}

// The button is marked if any icon in the ring is. The guild's icon only counts for this during a guild battle.
void ModuleRing::check_module_notice()
{
	const auto &functions = the<Functions>();
	bool any = false;
	for(auto &it : MODULES) {
		if(!it.marks)
			continue;
		const bool marked = functions.isIconMarked(it.function), live = functions.hasLiveEvent(it.function);
		any = any || (it.module == Module_union ? live : marked);
		if(Node *its = findIcon(it.module)) {
			showNotice(*its, marked);
			if(it.module == Module_union)
				showGlow(*its, live);
		}
	}
	showNotice(*expanseBtn.parent(), any, BUTTON_CORNER); // on the parent, because the button itself rotates
}

void ModuleRing::foldOrUnfold()
{
	the<SoundManager>().playEffect("sound/ui/expanse_menu.mp3");
	mflag = !mflag;
	bar.stopActions();
	bar.run(moveTo(BAR, {the<Theatre>().visibleSize().width / 2, mflag ? 0 : BAR_DROP}));
	expanseBtn.stopActions();
	expanseBtn.run(rotateTo(HALF, mflag ? 0 : CROSS));
	shade.stopActions();
	shade.run(fadeTo(HALF, mflag ? 0 : 255));
	mflag ? fold() : unfold();
}

void ModuleRing::unfold()
{
	for(auto &[module, to] : modules)
		if(Node *its = findIcon(module))
			flyOut(*its, to);
}

void ModuleRing::flyOut(Node &icon, Vec2 to)
{
	auto &button = static_cast<TownIcon &>(icon).button();
	icon.stopActions();
	icon.setOpacity(0);
	icon.setVisible(true);
	button.setEnabled(false);
	icon.run(fadeIn(HALF));
	icon.run(sequence(ease(Ease::backOut, moveTo(UNIT, to)), call([&button] { button.setEnabled(true); })));
}

void ModuleRing::fold()
{
	for(auto &[module, from] : modules) {
		Node *its = findIcon(module);
		if(!its)
			continue;
		its->stopActions();
		its->setOpacity(255);
		static_cast<TownIcon *>(its)->button().setEnabled(module == Module_mall);
		if(module == Module_mall) {
			its->run(moveTo(HALF, MALL));
			continue;
		}
		its->run(fadeOut(HALF));
		its->run(sequence(moveTo(HALF, {}), hide()));
	}
}
