/*
 * Announces spirits that have arrived, in a dialog for one kind and a list for several. The dialog
 * copies its arrival from the argument; initUI then shows the weapon or general, and refresh shows
 * the progress towards the next step. The list screen copies its arrivals from a map and draws
 * them with fillRow. Both take name and stars from getSpiritProgress and fill their bars with
 * showSpiritCount.
 */
#include "features/pack/GetSpecialShowUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/MultiLang.h"
#include "engine/Gauge.h"
#include "features/general/GeneralLook.h"
#include "features/pack/PackController.h"
#include "features/pack/SpiritProgress.h"
#include "features/sacredweapon/SacredWeaponRules.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"
#include "ui/Icons.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Palette.h"

namespace {
// A need of 0 means that there is nothing to collect: the label is emptied, and the division by
// zero is avoided. With 30 of 80, the label reads 30/80 and the bar gets 37.5.
void showSpiritCount(Label &label, Gauge &bar, int have, int need)
{
	if(need > 0) {
		label.setText(fillPlaceholders("%d/%d", {have, need}));
		bar.setPercent(100.f * have / need);
	} else {
		label.setText("");
		bar.setPercent(0);
	}
}

// Generals can have more than five stars: the sixth is the first one again, in another colour.
void showGeneralStars(Node &parent, int stars)
{
	constexpr float HALF_WIDTH = 77;
	const auto row = Layout::load("ui/mingjiang_xing");
	render_general_starlv(*row->root(), stars);
	// Moves the row left by half its width, which centres it on the parent.
	row->root()->setX(-HALF_WIDTH);
	// Stars from an earlier refresh must go first, or both rows would show.
	parent.removeChildren();
	parent.add(row->root());
}

// Shows the price of the activation, even if the weapon or general is active already.
void showActivationSpirits(Label &label, Gauge &bar, const SpiritArrival &arrival)
{
	if(arrival.type == SpiritArrival::SACRED) {
		const SacredWeaponRow *weapon = findWeaponBySpirit(arrival.goods_id);
		const StarCheck activation = weapon ? check_weapon_can_upstar(weapon->id) : StarCheck();
		return showSpiritCount(label, bar, activation.have, activation.need.value_or(0));
	}

	const GeneralRow *general = the<GeneralCfg>().get_base_general_by_spirit_id(arrival.goods_id);
	const int ownSpirits = the<PackController>().get_good_num_by_base_good_id(arrival.goods_id);
	// For generals, this list is meant to add the new spirits to those in the bag, which already contains them.
	showSpiritCount(label, bar, ownSpirits + arrival.num, general ? general->active_spirit_need : 0);
}

void fillRow(ListItem &cell, const SpiritArrival &arrival)
{
	Layout &form = cell.load("ui/mail/multi_get_spec_item");
	form.node("nodeIcon").add(createGoodIcon(arrival.goods_id));
	const auto progress = getSpiritProgress(arrival);
	// Without progress data, the row shows only the icon and whatever the layout contains.
	if(!progress)
		return;
	// Tests whether stars has a value, not whether it is above 0: an active weapon or general with
	// 0 stars still counts as active and shows X0.
	form.node("nodeActive").setVisible(progress->stars.has_value());
	form.node("nodeUnActive").setVisible(!progress->stars);
	form.node<Label>("ttfStars").setText("X" + std::to_string(progress->stars.value_or(0)));
	form.node<Label>("ttfName").setText(progress->name);
	form.node<Label>("ttfAdd").setText("+" + std::to_string(arrival.num));
	showActivationSpirits(form.node<Label>("ttfPer"), form.node<Gauge>("sprProgress"), arrival);
}
}

// An argument without a SpiritArrival gives a default one, so the other methods needn't check for
// null.
GetSpecialShowUI::GetSpecialShowUI(const ScreenArg &arg)
	: arrival(arg.recordAs<SpiritArrival>() ? *arg.recordAs<SpiritArrival>() : SpiritArrival())
{
}

void GetSpecialShowUI::initUI()
{
	onButton("onGoAct", [this] { onGoAct(); });
	// Done here and not in refresh, because it adds nodes without removing earlier ones, and the
	// arrival can't change.
	showWeaponOrGeneral();
}

void GetSpecialShowUI::refresh()
{
	node<Label>("ttfNum").setText("+" + std::to_string(arrival.num));
	if(const auto progress = getSpiritProgress(arrival))
		showProgress(*progress);
}

// Shows the weapon or general that the spirits belong to.
void GetSpecialShowUI::showWeaponOrGeneral()
{
	constexpr float WEAPON_SCALE = 0.6f;
	constexpr int LIGHT_EFFECT = 54; // behind the general
	if(arrival.type == SpiritArrival::SACRED) {
		if(const SacredWeaponRow *weapon = findWeaponBySpirit(arrival.goods_id)) {
			showWeaponFigure(node("nodeTarget"), *weapon, WEAPON_SCALE);
			node<Label>("ttfTarget").setText(weapon->name);
		}
		return;
	}

	const GeneralRow *general = the<GeneralCfg>().get_base_general_by_spirit_id(arrival.goods_id);
	// Either lookup can fail. The place of the figure then stays empty.
	const MonsterRow *monster = general ? the<MonsterCfg>().get(general->monster_id) : nullptr;
	if(!monster)
		return;
	// The light is added before the figure, which keeps it behind the general.
	node("nodeRole").add(SceneEffect::create(LIGHT_EFFECT));
	node("nodeRole").add(RoleGraph::create(monster->res_id));
}

void GetSpecialShowUI::showProgress(const SpiritProgress &progress)
{
	// A general shows his stars even before he is activated.
	const bool isGeneral = arrival.type == SpiritArrival::GENERAL;
	node<Label>("ttfMingJiang").setText(progress.name);
	node("ttfMingJiang").setVisible(isGeneral);
	// A weapon shows either this label or its stars, never both. A general never shows the label.
	node("ttfUnActive").setVisible(!isGeneral && !progress.stars);
	node("nodeStar").setVisible(isGeneral || progress.stars);
	if(isGeneral)
		showGeneralStars(node("nodeStar"), progress.stars.value_or(0));
	else
		showStars(node("nodeStar"), progress.stars.value_or(0));

	// The need is empty when no further star can be bought. It becomes 0 here, which makes
	// showSpiritCount clear label and bar.
	showSpiritCount(node<Label>("ttfPer"), node<Gauge>("sprProgress"), progress.have, progress.need.value_or(0));
	node<Label>("ttfPer").setColor(colorOnLightBackground(progress.isEnough ? Color::GREEN : Color::RED));
	node<Label>("ttfLeft").setText(progress.shortfallText);

	// A weapon keeps the button at its highest star, a general doesn't.
	const bool isCompleteWeapon = !isGeneral && progress.stars && !progress.need;
	// Having enough spirits shows the button for both kinds. A weapon that has stars but no
	// further need is complete and shows it too.
	node("nodeActive").setVisible(progress.isEnough || isCompleteWeapon);
	node<Label>("ttfBtnName")
		.setText(text(progress.stars ? "sacred_weapon.spec_go_upstar" : "sacred_weapon.spec_go_active"));
}

void GetSpecialShowUI::onGoAct()
{
	if(arrival.type == SpiritArrival::SACRED)
		return the<Screens>().show("SacredWeaponUI");
	const GeneralRow *general = the<GeneralCfg>().get_base_general_by_spirit_id(arrival.goods_id);
	// If no general belongs to the spirit, GeneralUI opens with number 0.
	the<Screens>().show("GeneralUI", {.number = general ? general->id : 0});
}

GetMultiSpecialShowUI::GetMultiSpecialShowUI(const ScreenArg &arg)
{
	// Without a map in the argument, the list stays empty.
	const auto *givenArrivals = arg.recordAs<std::map<int, SpiritArrival>>();
	if(!givenArrivals)
		return;
	// The map is sorted by its key, so the rows appear in ascending order of goods id.
	for(auto &[goodsId, arrival] : *givenArrivals)
		arrivals.push_back(arrival);
}

void GetMultiSpecialShowUI::initUI()
{
	auto &list = List<SpiritArrival>::createIn(node("nodeContent"),
											   {.repeat_x = 2, .repeat_y = 3, .direction = DIRECTION_VERTICAL});
	list.renderItemHandler = fillRow;
	list.set_data(arrivals);
}
