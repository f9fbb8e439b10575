#include "features/pack/GetSpecialShowUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "core/MultiLang.h"
#include "engine/Gauge.h"
#include "features/general/GeneralLook.h"
#include "features/pack/SpiritProgress.h"
#include "features/sacredweapon/SacredWeaponWidgets.h"
#include "ui/Icons.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int LIGHT = 54; // id of the light effect behind the figure
constexpr int COLUMNS = 2, PRIZE_ROWS = 3;
constexpr float WEAPON_SCALE = 0.6f;

void showFigures(Label &figures, Gauge &bar, ActivationSpirits aim)
{
	figures.setText(aim.need > 0 ? fillPlaceholders("%d/%d", {aim.have, aim.need}) : "");
	bar.setPercent(aim.need > 0 ? 100.f * aim.have / aim.need : 0);
}

// Generals can have more than five stars: the sixth is the first one again, in another colour.
void showGeneralStars(Node &place, int stars)
{
	constexpr float MIDDLE = 77;
	const auto row = Layout::load("ui/mingjiang_xing");
	render_general_starlv(*row->root(), stars);
	row->root()->setX(-MIDDLE);
	place.removeChildren();
	place.add(row->root());
}

void fillRow(ListItem &cell, const SpiritArrival &arrival)
{
	Layout &form = cell.load("ui/mail/multi_get_spec_item");
	form.node("nodeIcon").add(createGoodIcon(arrival.goods_id));
	const auto progress = getSpiritProgress(arrival);
	if(!progress)
		return;
	form.node("nodeActive").setVisible(progress->stars.has_value());
	form.node("nodeUnActive").setVisible(!progress->stars);
	form.node<Label>("ttfStars").setText("X" + std::to_string(progress->stars.value_or(0)));
	form.node<Label>("ttfName").setText(progress->name);
	form.node<Label>("ttfAdd").setText("+" + std::to_string(arrival.num));
	showFigures(form.node<Label>("ttfPer"), form.node<Gauge>("sprProgress"), getOwnedAndNeededSpirits(arrival));
}
}

GetSpecialShowUI::GetSpecialShowUI(const ScreenArg &arg)
	: arrival(arg.recordAs<SpiritArrival>() ? *arg.recordAs<SpiritArrival>() : SpiritArrival())
{
}

void GetSpecialShowUI::initUI()
{
	onButton("onGoAct", [this] { onGoAct(); });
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
	if(arrival.type == SpiritArrival::SACRED) {
		if(const SacredWeaponRow *weapon = findWeaponBySpirit(arrival.goods_id)) {
			showWeaponFigure(node("nodeTarget"), *weapon, WEAPON_SCALE);
			node<Label>("ttfTarget").setText(weapon->name);
		}
		return;
	}
	const GeneralRow *general = the<GeneralCfg>().get_base_general_by_spirit_id(arrival.goods_id);
	const MonsterRow *monster = general ? the<MonsterCfg>().get(general->monster_id) : nullptr;
	if(!monster)
		return;
	node("nodeRole").add(SceneEffect::create(LIGHT));
	node("nodeRole").add(RoleGraph::create(monster->res_id));
}

void GetSpecialShowUI::showProgress(const SpiritProgress &progress)
{
	// A general shows his stars even before he is activated.
	const bool isGeneral = arrival.type == SpiritArrival::GENERAL;
	node<Label>("ttfMingJiang").setText(progress.name);
	node("ttfMingJiang").setVisible(isGeneral);
	node("ttfUnActive").setVisible(!isGeneral && !progress.stars);
	node("nodeStar").setVisible(isGeneral || progress.stars);
	if(isGeneral)
		showGeneralStars(node("nodeStar"), progress.stars.value_or(0));
	else
		showStars(node("nodeStar"), progress.stars.value_or(0));
	showFigures(node<Label>("ttfPer"), node<Gauge>("sprProgress"), {progress.have, progress.need.value_or(0)});
	node<Label>("ttfPer").setColor(colorOnLightBackground(progress.isEnough ? Color::GREEN : Color::RED));
	node("nodeActive").setVisible(progress.isEnough);
	node<Label>("ttfLeft").setText(progress.isEnough ? "" : progress.shortfallText);
	node<Label>("ttfBtnName")
		.setText(text(progress.stars ? "sacred_weapon.spec_go_upstar" : "sacred_weapon.spec_go_active"));
}

void GetSpecialShowUI::onGoAct()
{
	the<Screens>().show(arrival.type == SpiritArrival::SACRED ? "SacredWeaponUI" : "GeneralUI");
}

GetMultiSpecialShowUI::GetMultiSpecialShowUI(const ScreenArg &arg)
{
	if(const auto *told = arg.recordAs<std::map<int, SpiritArrival>>())
		for(auto &[goods, arrival] : *told)
			arrivals.push_back(arrival);
}

void GetMultiSpecialShowUI::initUI()
{
	auto &list = List<SpiritArrival>::createIn(
		node("nodeContent"), {.repeat_x = COLUMNS, .repeat_y = PRIZE_ROWS, .direction = DIRECTION_VERTICAL});
	list.renderItemHandler = fillRow;
	list.set_data(arrivals);
}
