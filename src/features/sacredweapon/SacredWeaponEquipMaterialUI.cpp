/*
 * Shows a material's name, own count, icon and gains, and puts it into its weapon slot when the
 * button is tapped. equipMaterial just sends the request; the screen closes once the success event
 * arrives. With `viewOnly`, the same button closes the screen and sends nothing.
 */
#include "features/sacredweapon/SacredWeaponEquipMaterialUI.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/pack/PackController.h"
#include "features/sacredweapon/SacredWeaponEvents.h"
#include "ui/CombatPower.h"
#include "ui/Icons.h"
#include "ui/ScreenLock.h"
#include "ui/widgets/Palette.h"

void SacredWeaponEquipMaterialUI::initUI()
{
	onButton("menuItemEquipMaterial", [this] { equipMaterial(); });
	keepSubscription(the<Event>().Register(ON_SACRED_WEAPON_EQUIP_MATERIAL_SUCCESS, [this] { hideDlg(); }));

	const int ownCount = the<PackController>().get_good_num_by_base_good_id(slot.material_id);
	node<Label>("ttfName").setText(the<GoodsCfg>().get_goods_name(slot.material_id));
	node<Label>("ttfCount").setText(text("sacred_weapon.material_own_num", ownCount));
	node("nodeIcon").add(createGoodIcon(slot.material_id, {.size = {104, 104}}));
	showAttributes();

	if(viewOnly)
		node<Label>("ttfEquip").setText(text("common.confirm"));
	// A view needs no material in the bag, as its button doesn't use one up.
	node<MenuItem>("btnEquip").setEnabled(viewOnly || ownCount > 0);
}

// Shows the attributes that the material raises side by side, without gaps for the others.
void SacredWeaponEquipMaterialUI::showAttributes()
{
	using namespace BattleAttribute;
	constexpr float DISTANCE = 122, VALUE_OFFSET = 46;
	const GoodsRow *row = the<GoodsCfg>().get(slot.material_id);
	// Moves on only after an attribute that is shown: without a gain in hp, attack stands at 0 and
	// defence at 122.
	float x = 0;
	for(const int attribute : {hp, total_attack, total_defence}) {
		const int gain = row ? row->attributes[attribute] : 0;
		if(gain <= 0)
			continue;

		auto &name = node("nodeGains").addNew<Label>(getBaTypeStr(attribute), 18);
		name.setColor({0x6E, 0x4A, 0x31});
		auto &value = node("nodeGains").addNew<Label>("+" + std::to_string(gain), 20);
		value.setColor(colorOnLightBackground(Color::GREEN));
		for(Label *label : {&name, &value})
			label->setAnchor({0, 0.5f});
		name.setPosition(x, 0);
		value.setPosition(x + VALUE_OFFSET, 0);
		x += DISTANCE;
	}
}

void SacredWeaponEquipMaterialUI::equipMaterial()
{
	if(viewOnly)
		return hideDlg();
	// Without a valid weapon, index and material nothing is sent. This is checked before the
	// loading effect starts, since no reply would follow.
	if(!slot)
		return;
	the<ScreenLock>().showLoadingEffect();
	the<SacredWeaponController>().equip_material(slot);
}
