/*
 * Lists the wings for the hero's career and gender, and shows the selected one on a figure with
 * its time, attributes and power. The rows come from WingCfg, while state, remaining time and
 * attributes come from the records in WingController, which exist just for wings the server has
 * listed. A tap in the list goes through selectWing, which fills all the details; refresh runs it
 * again for the same wing. The button toggles a wing the player has, or opens the place where a
 * lacking one can be obtained.
 */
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
bool hasAdditionalBonus(const WingRow &wing)
{
	// Both ends belong to the range: 22 and 27 have the bonus, 21 and 28 don't.
	constexpr int FIRST_ID = 22, LAST_ID = 27;
	return wing.id >= FIRST_ID && wing.id <= LAST_ID;
}

int getWingState(const WingRow &wing)
{
	// A wing that the server hasn't listed counts as lacking.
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
	// Two separate conditions with their own messages: the player must have opened the function,
	// and its season must be running.
	if(!the<RoleController>().is_function_open(FunctionIDS::Mars))
		showFailMsg(text("wing.mars_function_not_open"));
	else if(!the<Functions>().isInSeason(FunctionIDS::Mars))
		showFailMsg(text("wing.mars_not_start"));
	else
		the<Screens>().show("MarsUI");
}

// Where to get a wing. `name` is the value of `from_ui` in the wing's row.
constexpr struct {
	// Must match `from_ui` exactly. To support a new source, add an entry here.
	std::string_view name;
	void (*open)();
} SOURCES[] = {{"vip", [] { the<Screens>().show("RechargeUI"); }},
			   {"activity", openHunt},
			   {"login", [] { the<Screens>().show("LoginRewardUI"); }},
			   {"mars", openTournament}};
}

std::vector<int> WingUI::onPullData()
{
	the<WingController>().query_wing_info();
	return replyCommandNumbers<WingList>();
}

void WingUI::initUI()
{
	constexpr int STAND_EFFECT = 54; // below the hero
	wings = &List<const WingRow *>::createIn(node("nodeList"),
											 {.repeat_y = 3, .direction = DIRECTION_VERTICAL, .extra_height = 30});
	wings->renderItemHandler = [this](ListItem &cell, const WingRow *wing) { renderWing(cell, *wing); };
	wings->clickItemHandler = [this](const WingRow *wing, ListTap) { selectWing(*wing); };
	onButton("menuItemOnBtnClick", [this] { toggleWearingOrShowSource(); });

	node("nodeStand").add(SceneEffect::create(STAND_EFFECT, {.removes = false}));
	// The hero must exist before the first wing is selected at the end, because selectWing puts
	// the wing on it.
	hero = createHeroFigure();
	node("nodeHero").add(hero);

	// Runs while this screen exists; destroy stops it.
	the<WingController>().start_count_down();
	keepSubscription(the<Event>().Register(ON_PLAYER_WING_STATE_CHANGE, [this](ObjId player, int) {
		// The event is fired for every player whose wing changes, but the list shows just this
		// player's wings.
		if(player == the<RoleController>().getRoleID())
			refresh();
	}));

	const auto &role = the<RoleController>();
	wings->set_data(the<WingCfg>().getAllWings(role.get_career(), role.get_gender()));
	wings->click_item(1);
}

void WingUI::refresh()
{
	wings->refresh();
	// Nothing is selected before the first tap, and then the list alone is redrawn.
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
	Layout &layout = cell.load("ui/wing_item");
	layout.node<Label>("ttfName").setText(wing.name);
	layout.node("nodeIcon").add(createIcon(std::to_string(wing.icon_id) + ".png", {.size = {60, 60}}));
	layout.node("imgLocked").setVisible(state == WingState::lacking);
	// A wing on trial is marked as used, just like a worn one.
	layout.node("nodeUsed").setVisible(state == WingState::worn || state == WingState::onTrial);
	layout.node<Label>("ttfState").setText(text("wing.state_" + std::to_string(state)));
}

void WingUI::selectWing(const WingRow &wing)
{
	// Compared before `selectedWing` is overwritten. On a refresh the wing is the same, so its
	// figure isn't loaded again.
	const bool isOtherWing = selectedWing != &wing;
	selectedWing = &wing;
	const int state = getWingState(wing);
	node<Label>("ttfCondition").setText(wing.des);
	node<Label>("ttfSpecial").setText(wing.spec_attr_desc);
	node("ttfAddition").setVisible(hasAdditionalBonus(wing));
	node<Label>("ttfAction").setText(text("wing.btn_state_" + std::to_string(state)));
	showTimeLeft(wing, state);
	showAttributes(wing);
	if(isOtherWing)
		the<WingController>().load_wing(*hero, wing.id);
}

void WingUI::showTimeLeft(const WingRow &wing, int wingState)
{
	auto &label = node<Label>("ttfTime");
	label.setText("");
	// This case comes first because the duration is then -1, which must not be formatted as a
	// time. A lacking wing shows the full duration it would have, and the others count down what
	// is left.
	if(wing.duration == UNLIMITED_DURATION)
		label.setText(text(wingState == WingState::onTrial ? "wing.duration_forever_tried" : "wing.duration_forever"));
	else if(wingState == WingState::lacking)
		label.setText(formatRemainingTime(wing.duration));
	else
		countDown(label, TimeLeft(the<WingController>().getWingRemainTime(wing.id)), formatRemainingTime);
}

void WingUI::showAttributes(const WingRow &wing)
{
	constexpr int COLUMNS = 2;
	constexpr float COLUMN_WIDTH = 146, ROW_HEIGHT = 28;
	node("nodeGains").removeChildren();
	const auto *info = the<WingController>().getWingInfo(wing.id);
	// The values come from the server's record, not from the config row, so an unlisted wing shows
	// no attributes.
	const auto attributes = info ? parse_ba_list(info->attr) : std::vector<AttrValue>();
	for(size_t i = 0; i < attributes.size(); i++) {
		// Fills the rows from left to right, then downwards: the attribute with index 3 gets
		// column 1 and row 1, at (146, -28).
		const size_t column = i % COLUMNS, row = i / COLUMNS;
		addAttributeLabels(getBaTypeStr(attributes[i].type), "+" + std::to_string(attributes[i].value),
						   {COLUMN_WIDTH * column, -ROW_HEIGHT * row});
	}
	showCombatPower(node("nodePower"), count_ba_attr_list_power(attributes));
}

void WingUI::addAttributeLabels(const std::string &name, const std::string &value, Vec2 position)
{
	constexpr float GAP = 10;
	Node &parent = node("nodeGains");
	auto &nameLabel = parent.addNew<Label>(name, 17);
	nameLabel.setColor(the<LayoutStyles>().color("dusk"));
	nameLabel.setAnchor({0, 0.5f});
	nameLabel.setPosition(position);
	auto &valueLabel = parent.addNew<Label>(value, 19);
	valueLabel.setColor(the<LayoutStyles>().color("glow"));
	valueLabel.setAnchor({0, 0.5f});
	// The value starts 10 behind the end of the name, so the name label must be created first to
	// be measured. Both are anchored at the middle of their left edge, which keeps the two font
	// sizes on one line.
	valueLabel.setPosition(position.x + nameLabel.size().width + GAP, position.y);
}

void WingUI::toggleWearingOrShowSource()
{
	if(!selectedWing)
		return;
	// A wing on trial also takes this path, as it isn't lacking.
	if(getWingState(*selectedWing) != WingState::lacking)
		return the<WingController>().changeState(selectedWing->id);
	// If `from_ui` matches no entry, the tap has no effect.
	for(auto &source : SOURCES)
		if(source.name == selectedWing->from_ui)
			return source.open();
}
