#include "features/sacredweapon/SacredWeaponEquipMaterialUI.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "engine/Controls.h"
#include "features/guide/GuideManager.h"
#include "features/pack/PackController.h"
#include "features/sacredweapon/SacredWeaponEvents.h"
#include "ui/CombatPower.h"
#include "ui/Icons.h"
#include "ui/ScreenLock.h"
#include "ui/widgets/Palette.h"

namespace {
using namespace GuideId;

// The step that points at a slot; the next one is done when its material was put in.
constexpr struct {
	int slot, guide, step;
} STEPS[] = {{1, GUIDE_SACRED_WEAPON_2, 4},	 {1, GUIDE_SACRED_WEAPON_6, 3},	 {2, GUIDE_SACRED_WEAPON_2, 6},
			 {2, GUIDE_SACRED_WEAPON_6, 5},	 {3, GUIDE_SACRED_WEAPON_2, 8},	 {3, GUIDE_SACRED_WEAPON_6, 12},
			 {4, GUIDE_SACRED_WEAPON_6, 14}, {5, GUIDE_SACRED_WEAPON_6, 16}, {6, GUIDE_SACRED_WEAPON_4, 4}};

void reportSlot(int slot, bool tapped)
{
	for(auto &it : STEPS)
		if(it.slot == slot)
			the<GuideManager>().finishStep(it.guide, it.step + tapped);
}
}

void SacredWeaponEquipMaterialUI::initUI()
{
	onButton("menuItemEquipMaterial", [this] { equip(); });
	keep(the<Event>().Register(ON_SACRED_WEAPON_EQUIP_MATERIAL_SUCCESS, [this] { hideDlg(); }));
	const int held = the<PackController>().get_good_num_by_base_good_id(slot.material_id);
	node<Label>("ttfName").setText(the<GoodsCfg>().get_goods_name(slot.material_id));
	node<Label>("ttfCount").setText(text("sacred_weapon.material_own_num", held));
	node("nodeIcon").add(createGoodIcon(slot.material_id, {.size = {104, 104}}));
	showGains();
	if(viewOnly)
		node<Label>("ttfEquip").setText(text("common.confirm"));
	node<MenuItem>("btnEquip").setEnabled(viewOnly || held > 0);
}

// Only what there is, from the left.
void SacredWeaponEquipMaterialUI::showGains()
{
	using namespace BattleAttribute;
	constexpr float PITCH = 122;
	const GoodsRow *row = the<GoodsCfg>().get(slot.material_id);
	float x = 0;
	for(const int attribute : {hp, total_attack, total_defence}) {
		const int gain = row ? row->attributes[attribute] : 0;
		if(gain <= 0)
			continue;
		auto &name = node("nodeGains").make<Label>(getBaTypeStr(attribute), 18);
		name.setColor({0x6E, 0x4A, 0x31});
		auto &value = node("nodeGains").make<Label>("+" + std::to_string(gain), 20);
		value.setColor(onPaper(Color::GREEN));
		for(Label *label : {&name, &value})
			label->setAnchor({0, 0.5f});
		name.setPosition(x, 0);
		value.setPosition(x + 46, 0);
		x += PITCH;
	}
}

void SacredWeaponEquipMaterialUI::equip()
{
	constexpr double A_MOMENT = 0.1;
	if(getInstance() != this) // it closes
		return;
	the<GuideManager>().setCurGuideVisible(false);
	the<Scheduler>().delayCall([index = slot.index] { reportSlot(index, true); }, A_MOMENT);
	if(viewOnly)
		return hideDlg();
	if(!slot)
		return;
	the<ScreenLock>().showLoadingEffect();
	the<SacredWeaponController>().equip_material(slot);
}

void SacredWeaponEquipMaterialUI::finishAnimation()
{
	reportSlot(slot.index, false);
}

GuideTarget SacredWeaponEquipMaterialUI::guideTarget(int guide, int)
{
	if(guide != GUIDE_SACRED_WEAPON_2 && guide != GUIDE_SACRED_WEAPON_4 && guide != GUIDE_SACRED_WEAPON_6)
		return {};
	return {&node("btnEquip"), {150, 55}, "common_tubiaokuang.png"};
}
