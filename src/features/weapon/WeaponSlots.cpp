#include "features/weapon/WeaponSlots.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/MultiLang.h"
#include "features/weapon/WeaponController.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/widgets/ListItem.h"
#include "ui/widgets/Palette.h"

// A limit in case the table contains a wrong number. The best weapon has far fewer slots.
static constexpr int MOST_SLOTS = 40;

std::vector<WeaponSlot> listWeaponSlots()
{
	const auto &weapon = the<WeaponController>();
	const WeaponRow *now = weapon.getForgeRow(), *next = weapon.getForgeRow(1);
	std::vector<WeaponSlot> slots;
	for(int place = 1; now && place <= std::min(now->inlay_num, MOST_SLOTS); place++) {
		const DATA_WEAPON_STONE *stone = weapon.get_load_stone_by_cell(place);
		slots.push_back({stone ? std::optional(*stone) : std::nullopt});
	}
	for(int more = next ? std::min(next->inlay_num, MOST_SLOTS) - int(slots.size()) : 0; more > 0; more--)
		slots.push_back({{}, next->forge_step});
	return slots;
}

void renderWeaponSlot(ListItem &cell, const WeaponSlot &slot)
{
	const float frame = std::min(66.f, cell.height() * 0.86f), left = 8 + frame / 2;
	Layout &form = cell.load("ui/weapon/slot_item");
	form.node<Sprite>("sprSlot").setFrame(slot.open_forge_step ? "common_wupingkuang.png" : "common_wupingkuangk.png");
	form.node<Sprite>("sprSlot").stretchTo({frame, frame});
	for(const char *picture : {"sprSlot", "sprStone"})
		form.node(picture).setX(left);
	for(const char *words : {"ttfName", "ttfLevel", "ttfHint"})
		form.node(words).setX(left + frame / 2 + 10);
	if(slot.open_forge_step)
		return form.node<Label>("ttfHint").setText(text("weapon.unlock_at_lv", slot.open_forge_step));
	if(!slot.stone) {
		form.node("sprStone").addNew<Sprite>("common_zhandouli+.png");
		return form.node<Label>("ttfHint").setText(text("weapon.click_to_load"));
	}
	const int goods = slot.stone->goods_id;
	const GoodsRow *row = the<GoodsCfg>().get(goods);
	form.node("sprStone").add(createGood(goods, {frame * 1.1f, frame * 1.1f}));
	writeInQualityColor(form.node<Label>("ttfName"), getGoodName(goods), row ? row->color : 0);
	form.node<Label>("ttfLevel").setText(levelText(slot.stone->lv));
}
