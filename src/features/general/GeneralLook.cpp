/*
 * Draws the pieces that the screens about generals share: star rows, portraits, the spirit
 * counter, attribute rows and the figure on its stand. The free functions keep nothing between
 * calls and write straight into the nodes they are given; a null `info` makes them use the table's
 * values for a general not yet owned. GeneralStage is the part with state: it creates the stand
 * and the figures on demand, then shows and hides them until clear() removes the figures.
 */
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
// The rank is the index in ORDER. A type that isn't listed gets the index past the end, 7, and so
// comes after the listed ones.
int getSortRank(const AttrValue &attribute)
{
	using namespace BattleAttribute;
	constexpr int ORDER[] = {hp, ext_attack, int_attack, total_attack, total_defence, int_defence, ap};
	return std::find(std::begin(ORDER), std::end(ORDER), attribute.type) - ORDER;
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
	constexpr int STARS = 5;
	constexpr const char *COLORS[] = {"common_xingxinglv.png", "common_xingxinglan.png", "common_xingxingzi.png"};

	// Level 5 gives (5 - 1) % 5 + 1 = 5 lit stars in colour 4 / 5 = 0, and level 6 gives one star
	// in colour 1. Level 0 lights none. From level 16 on, the colours start over, since 15 / 5 % 3
	// = 0.
	const int litStars = level > 0 ? (level - 1) % STARS + 1 : 0;
	const int colorIndex = std::max(0, level - 1) / STARS % std::size(COLORS);
	for(int position = 1; position <= STARS; position++) {
		auto *star = dynamic_cast<Sprite *>(stars.findChild(position));
		if(!star)
			continue;
		if(position <= litStars)
			star->setFrame(COLORS[colorIndex]);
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
	auto portrait = std::make_shared<Sprite>(getHeadAndHalf(ObjType::eMonster, general.monster_id).head);
	// Without a frame there is nothing to draw, so callers get null and must check for it before
	// they add the portrait.
	if(!portrait->frame())
		return nullptr;
	portrait->stretchTo({size, size});
	return portrait;
}

void showSpirits(Gauge &bar, Label &label, const GeneralRow &general, const GeneralInfo *info)
{
	const int ownedSpirits = the<PackController>().get_good_num_by_base_good_id(general.spirit_id);
	int neededSpirits = general.active_spirit_need;
	// An owned general needs spirits for the next star; otherwise the cost of the activation stays
	// in place.
	if(info) {
		const GeneralUpstarRow *nextStar = the<GeneralCfg>().get_base_upstar(info->star_lv + 1);
		if(!nextStar) { // the general has all stars
			cclog("[General]: can't find baseStar for star_lv %d", info->star_lv + 1);
			bar.setPercent(100);
			return label.setText(std::to_string(ownedSpirits));
		}
		neededSpirits = nextStar->spirit_required;
	}

	// The player may own more than needed: 30 of 20 would be 150 percent, so the bar is capped. A
	// cost of 0 counts as full and is never used as a divisor.
	bar.setPercent(neededSpirits > 0 ? std::min(100.f, ownedSpirits * 100.f / neededSpirits) : 100);
	label.setText(fillPlaceholders("%d/%d", {ownedSpirits, neededSpirits}));
}

std::vector<AttrValue> sortAttributes(std::vector<AttrValue> list)
{
	// The sort is stable, so attributes of equal rank, such as those missing in ORDER, keep their
	// order from the input.
	std::stable_sort(list.begin(), list.end(), [](auto &a, auto &b) { return getSortRank(a) < getSortRank(b); });
	return list;
}

List<AttrValue> &makeAttributeList(Node &parent, int rows)
{
	auto &list =
		List<AttrValue>::createIn(parent, {.repeat_y = rows, .direction = DIRECTION_VERTICAL, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, const AttrValue &attribute) {
		Layout &form = cell.load("ui/mingjiang_shuxing");
		form.node("sprStripe").setVisible(cell.get_cell_id() % 2);
		const std::string icon = BattleAttributeRes(attribute.type);
		if(!icon.empty())
			form.node<Sprite>("sprIcon").setFrame(icon);
		form.node<Label>("ttfName").setText(getBaTypeStr(attribute.type) + "：");
		form.node<Label>("ttfValue").setText(std::to_string(attribute.value));
	};
	return list;
}

void GeneralStage::show(const GeneralRow &general)
{
	constexpr int STAND_EFFECT = 54;
	if(!stand) {
		const auto newStand = SceneEffect::create(STAND_EFFECT, {.removes = false});
		parent.add(newStand, -1);
		stand = newStand.get();
	}
	stand->setVisible(true);

	// Hides the previous figure before the table lookup, so a general without a monster row leaves
	// the stand empty instead of showing somebody else.
	for(auto &[id, figure] : figures)
		figure->setVisible(false);
	const MonsterRow *monster = the<MonsterCfg>().get(general.monster_id);
	if(!monster)
		return;
	// The reference points to the map's slot, which is null for a new resource, so the new figure
	// is stored by assigning to it. Generals with the same resource share one figure.
	Node *&figure = figures[monster->res_id];
	if(!figure) {
		const auto newFigure = RoleGraph::create(monster->res_id);
		newFigure->setGraphScale(scale);
		parent.add(newFigure);
		figure = newFigure.get();
	}
	figure->setVisible(true);
}

void GeneralStage::clear()
{
	// The figures leave the parent before the map forgets them, as nothing could find them
	// afterwards. The stand is only hidden, and the next show() uses it again.
	for(auto &[id, figure] : figures)
		figure->remove();
	figures.clear();
	if(stand)
		stand->setVisible(false);
}
