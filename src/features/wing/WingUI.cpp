#include "features/wing/WingUI.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/WingCfg.h"
#include "core/Log.h"
#include "engine/Controls.h"
#include "features/demon/DemonController.h"
#include "features/role/RoleController.h"
#include "features/wing/RemainingTime.h"
#include "features/wing/WingController.h"
#include "features/wing/WingEvents.h"
#include "scene/Dress.h"
#include "ui/CombatPower.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Icons.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Growth.h"

namespace {
// Wings with the ids FIRST_PRECIOUS to LAST_PRECIOUS have an additional bonus. STAND is the effect below the hero.
constexpr int FIRST_PRECIOUS = 22, LAST_PRECIOUS = 27, STAND = 54;

int getWingState(const WingRow &wing)
{
	const auto *info = the<WingController>().getWingInfo(wing.id);
	return info ? info->state : int(WingState::lacking);
}

void openHunt()
{
	constexpr int REWARDS_TAB = 4;
	if(the<DemonController>().is_function_open())
		the<Screens>().show("DemonUI", {.number = REWARDS_TAB});
	else
		showMsg(text("wing.from_ui_activity_not_open"));
}

void openTournament()
{
	if(!the<RoleController>().is_function_open(FunctionIDS::Mars))
		showFailMsg(text("wing.mars_function_not_open"));
	else if(!the<Functions>().isInSeason(FunctionIDS::Mars))
		showFailMsg(text("wing.mars_not_start"));
	else
		the<Screens>().show("MarsUI");
}

// Where to get a wing, by `from_ui` in its row.
constexpr struct {
	std::string_view from;
	void (*go)();
} WAYS[] = {{"vip", [] { the<Screens>().show("RechargeUI"); }},
			{"activity", openHunt},
			{"login", [] { the<Screens>().show("LoginRewardUI"); }},
			{"mars", openTournament}};
}

std::vector<int> WingUI::onPullData()
{
	the<WingController>().query_wing_info();
	return replyCommandNumbers<SCMD28001>();
}

void WingUI::initUI()
{
	const auto &role = the<RoleController>();
	wings = &List<const WingRow *>::createIn(node("nodeList"),
											 {.repeat_y = 3, .direction = DIRECTION_VERTICAL, .extra_height = 30});
	wings->renderItemHandler = [this](ListItem &cell, const WingRow *wing) { renderWing(cell, *wing); };
	wings->clickItemHandler = [this](const WingRow *wing, ListTap) { selectWing(*wing); };
	onButton("menuItemOnBtnClick", [this] { toggleWearingOrShowSource(); });
	node("nodeStand").add(SceneEffect::create(STAND, {.removes = false}));
	hero = createHeroFigure();
	node("nodeHero").add(hero);
	the<WingController>().start_count_down();
	keepSubscription(the<Event>().Register(ON_PLAYER_WING_STATE_CHANGE, [this](ObjId player, int) {
		if(player == the<RoleController>().getRoleID())
			refresh();
	}));
	wings->set_data(the<WingCfg>().getAllWings(role.get_career(), role.get_gender()));
	wings->click_item(1);
}

void WingUI::refresh()
{
	wings->refresh();
	if(selectedWing)
		selectWing(*selectedWing);
}

void WingUI::destroy(bool)
{
	the<WingController>().stop_count_down();
}

void WingUI::renderWing(ListItem &cell, const WingRow &wing)
{
	if(!the<WingController>().getWingInfo(wing.id))
		cclog("can't find config for wing %d", wing.id);
	const int state = getWingState(wing);
	Layout &form = cell.load("ui/wing_item");
	form.node<Label>("ttfName").setText(wing.name);
	form.node("nodeIcon").add(createIcon(std::to_string(wing.icon_id) + ".png", {.size = {60, 60}}));
	form.node("imgLocked").setVisible(state == WingState::lacking);
	form.node("nodeUsed").setVisible(state == WingState::worn || state == WingState::onTrial);
	form.node<Label>("ttfState").setText(text("wing.state_" + std::to_string(state)));
}

void WingUI::selectWing(const WingRow &wing)
{
	const bool another = std::exchange(selectedWing, &wing) != &wing;
	const int state = getWingState(wing);
	node<Label>("ttfCondition").setText(wing.des);
	node<Label>("ttfSpecial").setText(wing.spec_attr_desc);
	node("ttfAddition").setVisible(wing.id >= FIRST_PRECIOUS && wing.id <= LAST_PRECIOUS);
	node<Label>("ttfAction").setText(text("wing.btn_state_" + std::to_string(state)));
	showTimeLeft(wing, state);
	showAttributes(wing);
	if(another)
		the<WingController>().load_wing(*hero, wing.id);
}

void WingUI::showTimeLeft(const WingRow &wing, int wingState)
{
	auto &label = node<Label>("ttfTime");
	label.setText("");
	if(wing.duration == UNLIMITED_DURATION)
		label.setText(text(wingState == WingState::onTrial ? "wing.duration_forever_tried" : "wing.duration_forever"));
	else if(wingState == WingState::lacking)
		label.setText(formatRemainingTime(wing.duration));
	else
		countDown(label, TimeLeft(the<WingController>().getWingRemainTime(wing.id)), formatRemainingTime);
}

void WingUI::showAttributes(const WingRow &wing)
{
	constexpr float COLUMN = 146, ROW = 28;
	Node &place = node("nodeGains");
	place.removeChildren();
	const auto *info = the<WingController>().getWingInfo(wing.id);
	const auto gains = info ? parse_ba_list(info->attr) : std::vector<AttrValue>();
	for(size_t i = 0; i < gains.size(); i++) {
		const Vec2 at{COLUMN * (i % 2), -ROW * (i / 2)};
		auto &name = place.addNew<Label>(getBaTypeStr(gains[i].type), 17);
		name.setColor(the<LayoutStyles>().color("dusk"));
		name.setAnchor({0, 0.5f});
		name.setPosition(at);
		auto &value = place.addNew<Label>("+" + std::to_string(gains[i].value), 19);
		value.setColor(the<LayoutStyles>().color("glow"));
		value.setAnchor({0, 0.5f});
		value.setPosition(at.x + name.size().width + 10, at.y);
	}
	showCombatPower(node("nodePower"), count_ba_attr_list_power(gains));
}

void WingUI::toggleWearingOrShowSource()
{
	if(!selectedWing)
		return;
	if(getWingState(*selectedWing) != WingState::lacking)
		return the<WingController>().changeState(selectedWing->id);
	for(auto &way : WAYS)
		if(way.from == selectedWing->from_ui)
			return way.go();
}
