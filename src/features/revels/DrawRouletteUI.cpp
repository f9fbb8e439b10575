#include "features/revels/DrawRouletteUI.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/activity/ActivityKind.h"
#include "features/revels/Revels.h"
#include "features/revels/RevelsController.h"
#include "features/revels/WheelSpin.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"

namespace {
constexpr float PRIZE_SCALE = 0.92f; // scale of an icon on its field
constexpr double REPLY_SECONDS = 10; // seconds to wait for a reply

const RouletteState &prizes()
{
	return the<RevelsController>().getRoulette();
}

const MultiplierState &multipliers()
{
	return the<RevelsController>().getMultiplierRoulette();
}

// All multipliers are in hundredths.
std::string formatMultiplier(int multiplier)
{
	if(multiplier > 0)
		return text("show_activity.recharge_multi", multiplier / 100.0);
	return text("show_activity.recharge_multi_none");
}

std::string formatCurrentMultiplier(int multiplier)
{
	if(multiplier > 0)
		return text("show_activity.recharge_multi_remind", multiplier / 100.0);
	return text("show_activity.recharge_multi_none_remind");
}

Markup formatPrize(const DATA_ACT_DRAW_RECORD_ITEM &record)
{
	return translateRewardItemToHtmlText(record.reward);
}

Markup formatPrize(const DATA_ACT_DRAW_MULTI_RECORD_ITEM &record)
{
	// From each of these multipliers on, the text has the colour of the next higher quality.
	constexpr int QUALITY_LIMITS[] = {150, 200, 300};
	const int quality = 1 + std::ranges::count_if(QUALITY_LIMITS, [&](int limit) { return record.multi >= limit; });
	return colorByQuality(quality, formatMultiplier(record.multi));
}

template <class Record> std::vector<Markup> formatRecords(const std::vector<Record> &records)
{
	std::vector<Markup> lines;
	for(auto &record : records) {
		const bool isOwnPrize = record.drawer_name == the<RoleController>().get_name();
		lines.push_back(colorByQuality(isOwnPrize ? 1 : 4, record.drawer_name) +
						markup("show_activity.draw_roulette_record") + formatPrize(record));
	}
	return lines;
}
}

DrawRouletteUI::DrawRouletteUI(const ScreenArg &arg) : isMultiplierWheel(arg.number == ActivityKind::multiplier) {}

std::vector<int> DrawRouletteUI::onPullData()
{
	if(isMultiplierWheel) {
		the<GameSocket>().send(RequestMultiplierState{});
		return replyCommandNumbers<MultiplierState>();
	}
	the<GameSocket>().send(RequestRouletteState{});
	return replyCommandNumbers<RouletteState>();
}

void DrawRouletteUI::initUI()
{
	createLamps();
	setLampPattern(LampPattern::rest);
	if(isMultiplierWheel)
		initMultiplierWheel();
	else {
		showPrizes();
		keepSubscription(
			the<GameSocket>().subscribeTo<RouletteTurned>([this](auto &turned) { drawRouletteRet(turned); }));
	}
	onButton("onBtnDrawRoulette", [this] { requestSpin(); });
}

void DrawRouletteUI::createLamps()
{
	constexpr int LAMP_COUNT = 16;
	constexpr float RADIUS = 247, ANGLE_PER_LAMP = 2 * M_PI / LAMP_COUNT;
	for(int i = 0; i < LAMP_COUNT; i++) {
		const float angle = (i + 0.5f) * ANGLE_PER_LAMP;
		auto &lamp = node("nodeLamps").addNew<Sprite>("revels_light.png");
		lamp.setPosition(RADIUS * std::sin(angle), RADIUS * std::cos(angle));
	}
}

void DrawRouletteUI::initMultiplierWheel()
{
	auto &title = node<Label>("labelTitle");
	title.setText(text("show_activity.recharge_multi_roulette"));
	fitPanelToTitle(node<Panel>("bgTitle"), title);
	node<Label>("labelDrawChanceTitle").setText(text("show_activity.draw_roulette_chance"));
	showMultipliers();
	keepSubscription(
		the<GameSocket>().subscribeTo<MultiplierTurned>([this](auto &turned) { drawRouletteRet(turned); }));
	keepSubscription(the<GameSocket>().subscribeTo<MultiplierLost>([this](auto &) { onMultiplierLost(); }));
}

void DrawRouletteUI::refresh()
{
	if(spinTimer.isRunning())
		return; // spinToField() refreshes the screen when the wheel stops
	if(isMultiplierWheel)
		node<Label>("labelMsg").setText(formatCurrentMultiplier(multipliers().cur_multi));
	showDrawsLeft();
	const auto records =
		isMultiplierWheel ? formatRecords(multipliers().act_draw_record) : formatRecords(prizes().act_draw_record);
	showPrizeRecords(node("nodeRecordList"), records);
}

void DrawRouletteUI::destroy(bool)
{
	spinTimer.stop();
}

void DrawRouletteUI::showDrawsLeft()
{
	const auto countDraws = [](auto &state) { return state.recharge_draw_chance + state.vip_draw_chance; };
	const auto drawsLeft = isMultiplierWheel ? countDraws(multipliers()) : countDraws(prizes());
	node<Label>("labelDrawChance").setText(std::to_string(drawsLeft));
}

void DrawRouletteUI::showPrizes()
{
	for(auto &prize : prizes().act_draw_conf)
		if(Node *field = node("nodeRewards").findChild(prize.index)) {
			field->setScale(PRIZE_SCALE);
			showGoodTips({prize.reward}, *field);
		}
}

// Writes the multiplier on each field of the wheel. Stops at the first field that the server's list doesn't contain.
void DrawRouletteUI::showMultipliers()
{
	constexpr Rgb COLOR_ON_PAPER{0x1E, 0x13, 0x10}, COLOR_ON_RED{0xFF, 0xF3, 0xD2};
	const auto &entries = multipliers().act_draw_conf;
	for(int number = 1; number <= WheelSpin::FIELDS; number++) {
		const auto entry = std::ranges::find(entries, number, &DATA_ACT_DRAW_MULTI_ITEM::index);
		if(entry == entries.end())
			return;
		const bool isRedField = number % 2 == 1;
		const TextStyle style{.size = entry->multi > 0 ? 30.f : 22.f, .outline = isRedField ? 2.4f : 0};
		Node &field = node("nodeRewards").requireChild<Node>(number);
		auto &label = field.addNew<Label>(formatMultiplier(entry->multi), style);
		label.setColor(isRedField ? COLOR_ON_RED : COLOR_ON_PAPER);
	}
}

// ---------------------------------------------------------------- turning the wheel

void DrawRouletteUI::requestSpin()
{
	setSpinButtonEnabled(false);
	setLampPattern(LampPattern::run);
	if(isMultiplierWheel)
		the<GameSocket>().send(TurnMultiplier{});
	else
		the<GameSocket>().send(TurnRoulette{});
}

void DrawRouletteUI::setSpinButtonEnabled(bool enabled)
{
	auto &button = node<MenuItem>("btnDrawRoulette");
	button.setEnabled(enabled);
	button.stopActions();
	if(enabled)
		setLampPattern(LampPattern::rest);
	else
		button.run(sequence(wait(REPLY_SECONDS), call([this] { setSpinButtonEnabled(true); })));
}

template <class Turned> void DrawRouletteUI::drawRouletteRet(const Turned &turned)
{
	if(turned.ret != 0)
		return setSpinButtonEnabled(true);
	showDrawsLeft();
	spinToField(turned.draw_result.index, [prize = turned.draw_result] {
		if constexpr(requires { prize.reward; })
			showRewardMsg({prize.reward});
		else
			showMsg(text("show_activity.have_drawed_title") + formatMultiplier(prize.multi));
	});
}

void DrawRouletteUI::spinToField(int field, std::function<void()> showPrize)
{
	constexpr double TICK_SECONDS = 0.01;
	setSpinButtonEnabled(false); // needed if the reply came so late that the button had been enabled again
	node("btnDrawRoulette").stopActions();
	setLampPattern(LampPattern::run);
	const WheelSpin newSpin(node("sprPointer").rotation(), field);
	spinTimer = the<Timers>().every(TICK_SECONDS, [=, this, spin = newSpin](double seconds) mutable {
		const bool isTurning = spin.tick(seconds);
		setPointerAngle(spin.getDegrees(), isTurning ? spin.getLastStepDegrees() : 0);
		if(isTurning)
			return;

		spinTimer.stop();
		setSpinButtonEnabled(true);
		setLampPattern(LampPattern::cheer);
		the<SoundManager>().playEffect("sound/ui/lottery_suc.mp3");
		showPrize();
		refresh();
	});
}

// Turns the pointer, which leaves a trail while it is fast.
void DrawRouletteUI::setPointerAngle(float degrees, float lastStepDegrees)
{
	constexpr float MIN_STEP_WITH_TRAIL = 8;
	node("sprPointer").setRotation(degrees);
	const auto trail = node("nodeTrail").children();
	for(size_t i = 0; i < trail.size(); i++) {
		trail[i]->setVisible(lastStepDegrees > MIN_STEP_WITH_TRAIL);
		trail[i]->setRotation(degrees - lastStepDegrees * (i + 1) / (trail.size() + 1));
	}

	const int field = WheelSpin::getFieldAt(degrees);
	const bool isNewField = field != shownField;
	shownField = field;
	if(isNewField)
		onFieldPassed(field);
}

void DrawRouletteUI::onFieldPassed(int field)
{
	constexpr float GROWTH = 1.16f;
	Node &prize = node("nodeRewards").requireChild<Node>(field);
	const float normalScale = isMultiplierWheel ? 1 : PRIZE_SCALE;
	prize.stopActions();
	prize.setScale(normalScale * GROWTH);
	prize.run(scaleTo(0.25, normalScale));
	playTickSound(node("nodeTrail"));
}

void DrawRouletteUI::resetPointer()
{
	spinTimer.stop();
	setPointerAngle(0, 0);
	setSpinButtonEnabled(true);
}

void DrawRouletteUI::onMultiplierLost()
{
	const auto &state = the<RevelsController>().getMultiplierEvent();
	resetPointer();
	node<Label>("labelMsg").setText(formatCurrentMultiplier(0));
	node<Label>("labelDrawChance").setText(std::to_string(state.draw_chance));
	const bool isEventOpen = state.active == 1;
	showMsg(text(isEventOpen ? "show_activity.recharge_multi_clear_at_zero"
							 : "show_activity.recharge_multi_activity_close"));
}

void DrawRouletteUI::setLampPattern(LampPattern pattern)
{
	constexpr double CHEER_SECONDS = 2;
	Node &lampsNode = node("nodeLamps");
	lampsNode.stopActions();
	const auto showNextStep = [pattern, &lampsNode, step = 0]() mutable {
		step++;
		const auto lamps = lampsNode.children();
		for(int i = 0; i < std::ssize(lamps); i++)
			lamps[i]->setVisible(isLampLit(pattern, i, step));
	};
	lampsNode.run(forever(sequence(call(showNextStep), wait(getStepSeconds(pattern)))));
	if(pattern == LampPattern::cheer)
		lampsNode.run(sequence(wait(CHEER_SECONDS), call([this] { setLampPattern(LampPattern::rest); })));
}

bool DrawRouletteUI::isLampLit(LampPattern pattern, int lamp, int step)
{
	constexpr int DISTANCE = 4; // between the lit lamps while they run around the wheel
	switch(pattern) {
	case LampPattern::rest: return (lamp + step) % 2 == 0;
	case LampPattern::run: return (lamp - step % DISTANCE + DISTANCE) % DISTANCE == 0;
	case LampPattern::cheer: return step % 2 == 0;
	}
	return false;
}

double DrawRouletteUI::getStepSeconds(LampPattern pattern)
{
	switch(pattern) {
	case LampPattern::rest: return 0.6;
	case LampPattern::run: return 0.05;
	case LampPattern::cheer: return 0.14;
	}
	return 0;
}
