#include "features/general/GeneralLook.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "features/pack/PackController.h"
#include "ui/CombatPower.h"
#include "ui/Portraits.h"

namespace {
constexpr int STARS = 5, STAND = 54;
constexpr const char *TIERS[] = {"common_xingxinglv.png", "common_xingxinglan.png", "common_xingxingzi.png"};

int getSortRank(const AttrValue &it)
{
	using namespace BattleAttribute;
	constexpr int ORDER[] = {hp, ext_attack, int_attack, total_attack, total_defence, int_defence, ap};
	return std::find(std::begin(ORDER), std::end(ORDER), it.type) - ORDER;
}
}

std::string get_career_icon_res(int career)
{
	switch(career) {
	case 1: return "common_roudun.png"; // tank
	case 2: return "common_fuzhu.png"; // support
	case 3: return "common_shuchu.png"; // damage dealer
	default: return "";
	}
}

void render_general_starlv(Node &stars, int level, bool hidesUnlit)
{
	const int lit = level > 0 ? (level - 1) % STARS + 1 : 0;
	const char *tier = TIERS[std::max(0, level - 1) / STARS % std::size(TIERS)];
	for(int i = 1; i <= STARS; i++) {
		auto *star = dynamic_cast<Sprite *>(stars.findChild(i));
		if(!star)
			continue;
		if(i <= lit)
			star->setFrame(tier);
		else if(hidesUnlit)
			star->setVisible(false);
		else
			star->setFrame("common_xingxingdi.png");
	}
}

int getGeneralStarLevel(const GeneralRow &general, const GeneralInfo *info)
{
	return info ? info->star_lv : general.star_lv_after_active;
}

std::shared_ptr<Sprite> createGeneralPortrait(const GeneralRow &general, float size)
{
	auto head = std::make_shared<Sprite>(getHeadAndHalf(ObjType::eMonster, general.monster_id).head);
	if(!head->frame())
		return nullptr;
	head->stretchTo({size, size});
	return head;
}

void showSpirits(Gauge &bar, Label &label, const GeneralRow &general, const GeneralInfo *info)
{
	const int held = the<PackController>().get_good_num_by_base_good_id(general.spirit_id);
	const GeneralUpstarRow *next = info ? the<GeneralCfg>().get_base_upstar(info->star_lv + 1) : nullptr;
	if(info && !next) { // the general has all stars
		cclog("[General]: can't find baseStar for star_lv %d", info->star_lv + 1);
		bar.setPercent(100);
		return label.setText(std::to_string(held));
	}
	const int need = info ? next->spirit_required : general.active_spirit_need;
	bar.setPercent(need > 0 ? std::min(100.f, held * 100.f / need) : 100);
	label.setText(fillPlaceholders("%d/%d", {held, need}));
}

std::vector<AttrValue> sortAttributes(std::vector<AttrValue> list)
{
	std::stable_sort(list.begin(), list.end(), [](auto &a, auto &b) { return getSortRank(a) < getSortRank(b); });
	return list;
}

List<AttrValue> &makeAttributeList(Node &parent, int rows)
{
	auto &list =
		List<AttrValue>::createIn(parent, {.repeat_y = rows, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const AttrValue &it) {
		Layout &form = cell.load("ui/mingjiang_shuxing");
		form.node("sprStripe").setVisible(cell.get_cell_id() % 2);
		if(const std::string icon = BattleAttributeRes(it.type); !icon.empty())
			form.node<Sprite>("sprIcon").setFrame(icon);
		form.node<Label>("ttfName").setText(getBaTypeStr(it.type) + "：");
		form.node<Label>("ttfValue").setText(std::to_string(it.value));
	};
	return list;
}

void GeneralStage::show(const GeneralRow &general)
{
	const MonsterRow *body = the<MonsterCfg>().get(general.monster_id);
	if(!stand) {
		const auto made = SceneEffect::create(STAND, {.removes = false});
		place.add(made, -1);
		stand = made.get();
	}
	stand->setVisible(true);
	for(auto &[id, figure] : figures)
		figure->setVisible(false);
	if(!body)
		return;
	Node *&figure = figures[body->res_id];
	if(!figure) {
		const auto made = RoleGraph::create(body->res_id);
		made->setGraphScale(scale);
		place.add(made);
		figure = made.get();
	}
	figure->setVisible(true);
}

void GeneralStage::clear()
{
	for(auto &[id, figure] : figures)
		figure->remove();
	figures.clear();
	if(stand)
		stand->setVisible(false);
}
