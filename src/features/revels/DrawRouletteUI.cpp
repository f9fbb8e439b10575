#include "features/revels/DrawRouletteUI.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/activity/ActivityController.h"
#include "features/revels/Revels.h"
#include "features/revels/WheelSpin.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"

namespace {
constexpr float PRIZE_SIZE = 0.92f; // scale of an icon on its field
constexpr double REPLY_SECONDS = 10; // seconds to wait for a reply

const Roulette &prizes()
{
	return the<ActivityController>().latestReply<Roulette>();
}

const Multiplier &multipliers()
{
	return the<ActivityController>().latestReply<Multiplier>();
}

std::string multiplierText(int multi) // in hundredths
{
	return multi > 0 ? text("show_activity.recharge_multi", multi / 100.0) : text("show_activity.recharge_multi_none");
}

std::string currentText(int multi)
{
	return multi > 0 ? text("show_activity.recharge_multi_remind", multi / 100.0)
					 : text("show_activity.recharge_multi_none_remind");
}

Markup prizeOf(const DATA_ACT_DRAW_RECORD_ITEM &record)
{
	return translateRewardItemToHtmlText(record.reward);
}

Markup prizeOf(const DATA_ACT_DRAW_MULTI_RECORD_ITEM &record)
{
	// At each of these multipliers, in hundredths, the text gets the colour of the next higher quality.
	constexpr int GROWS_AT[] = {150, 200, 300};
	const int quality = 1 + std::ranges::count_if(GROWS_AT, [&](int least) { return record.multi >= least; });
	return colorByQuality(quality, multiplierText(record.multi));
}

template <class Record> std::vector<Markup> formatRecords(const std::vector<Record> &records)
{
	std::vector<Markup> lines;
	for(auto &record : records) {
		const bool mine = record.drawer_name == the<RoleController>().get_name();
		lines.push_back(colorByQuality(mine ? 1 : 4, record.drawer_name) +
						markup("show_activity.draw_roulette_record") + prizeOf(record));
	}
	return lines;
}
}

DrawRouletteUI::DrawRouletteUI(const ScreenArg &arg) : isMultiplierWheel(arg.number == ActivityKind::multiplier) {}

std::vector<int> DrawRouletteUI::onPullData()
{
	if(isMultiplierWheel) {
		the<GameSocket>().send(AskMultiplier{});
		return replyCommandNumbers<Multiplier>();
	}
	the<GameSocket>().send(AskRoulette{});
	return replyCommandNumbers<Roulette>();
}

void DrawRouletteUI::initUI()
{
	constexpr int LAMPS = 16;
	constexpr float RIM = 247, TURN = 2 * M_PI / LAMPS;
	for(int i = 0; i < LAMPS; i++) {
		const float at = (i + 0.5f) * TURN;
		node("nodeLamps").addNew<Sprite>("revels_light.png").setPosition(RIM * std::sin(at), RIM * std::cos(at));
	}
	setLampPattern(LampPattern::rest);
	if(isMultiplierWheel) {
		auto &title = node<Label>("labelTitle");
		title.setText(text("show_activity.recharge_multi_roulette"));
		fitPanelToTitle(node<Panel>("bgTitle"), title);
		node<Label>("labelDrawChanceTitle").setText(text("show_activity.draw_roulette_chance"));
		showMultipliers();
		keepSubscription(
			the<GameSocket>().subscribeTo<MultiplierTurned>([this](auto &turned) { drawRouletteRet(turned); }));
		keepSubscription(the<GameSocket>().subscribeTo<MultiplierLost>([this](auto &) { onMultiplierLost(); }));
	} else {
		showPrizes();
		keepSubscription(
			the<GameSocket>().subscribeTo<RouletteTurned>([this](auto &turned) { drawRouletteRet(turned); }));
	}
	onButton("onBtnDrawRoulette", [this] { requestSpin(); });
}

void DrawRouletteUI::refresh()
{
	if(spinTimer.isRunning())
		return; // spinToField() refreshes the screen when the wheel stops
	if(isMultiplierWheel)
		node<Label>("labelMsg").setText(currentText(multipliers().cur_multi));
	showDrawsLeft();
	showPrizeRecords(node("nodeRecordList"), isMultiplierWheel ? formatRecords(multipliers().act_draw_record)
															   : formatRecords(prizes().act_draw_record));
}

void DrawRouletteUI::destroy(bool)
{
	spinTimer.stop();
}

void DrawRouletteUI::showDrawsLeft()
{
	const auto count = [](auto &told) { return told.recharge_draw_chance + told.vip_draw_chance; };
	node<Label>("labelDrawChance").setText(std::to_string(isMultiplierWheel ? count(multipliers()) : count(prizes())));
}

void DrawRouletteUI::showPrizes()
{
	for(auto &prize : prizes().act_draw_conf)
		if(Node *field = node("nodeRewards").findChild(prize.index)) {
			field->setScale(PRIZE_SIZE);
			showGoodTips({prize.reward}, *field);
		}
}

// Writes the multiplier on each field of the wheel. Stops at the first field that the server's list doesn't contain.
void DrawRouletteUI::showMultipliers()
{
	constexpr Rgb ON_PAPER{0x1E, 0x13, 0x10}, ON_RED{0xFF, 0xF3, 0xD2};
	const auto &all = multipliers().act_draw_conf;
	for(int index = 1; index <= WheelSpin::FIELDS; index++) {
		const auto it = std::ranges::find(all, index, &DATA_ACT_DRAW_MULTI_ITEM::index);
		if(it == all.end())
			return;
		const bool red = index % 2;
		auto &words = node("nodeRewards")
						  .requireChild<Node>(index)
						  .addNew<Label>(multiplierText(it->multi),
										 TextStyle{.size = it->multi > 0 ? 30.f : 22.f, .outline = red ? 2.4f : 0});
		words.setColor(red ? ON_RED : ON_PAPER);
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
	spinToField(turned.draw_result.index, [won = turned.draw_result] {
		if constexpr(requires { won.reward; })
			showRewardMsg({won.reward});
		else
			showMsg(text("show_activity.have_drawed_title") + multiplierText(won.multi));
	});
}

void DrawRouletteUI::spinToField(int field, std::function<void()> showPrize)
{
	setSpinButtonEnabled(false); // needed if the reply came so late that the button had been enabled again
	node("btnDrawRoulette").stopActions();
	setLampPattern(LampPattern::run);
	spinTimer = the<Timers>().every(
		0.01, [=, this, wheel = WheelSpin(node("sprPointer").rotation(), field)](double seconds) mutable {
			const bool goesOn = wheel.tick(seconds);
			setPointerAngle(wheel.getDegrees(), goesOn ? wheel.getLastStepDegrees() : 0);
			if(goesOn)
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
	constexpr float FAST = 8;
	node("sprPointer").setRotation(degrees);
	const auto trail = node("nodeTrail").children();
	for(size_t i = 0; i < trail.size(); i++) {
		trail[i]->setVisible(lastStepDegrees > FAST);
		trail[i]->setRotation(degrees - lastStepDegrees * (i + 1) / (trail.size() + 1));
	}
	if(const int field = WheelSpin::getFieldAt(degrees); std::exchange(shownField, field) != field)
		onFieldPassed(field);
}

void DrawRouletteUI::onFieldPassed(int field)
{
	Node &place = node("nodeRewards").requireChild<Node>(field);
	const float size = isMultiplierWheel ? 1 : PRIZE_SIZE;
	place.stopActions();
	place.setScale(size * 1.16f);
	place.run(scaleTo(0.25, size));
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
	const auto &now = the<ActivityController>().latestReply<MultiplierOpen>();
	resetPointer();
	node<Label>("labelMsg").setText(currentText(0));
	node<Label>("labelDrawChance").setText(std::to_string(now.draw_chance));
	showMsg(text(now.active == 1 ? "show_activity.recharge_multi_clear_at_zero"
								 : "show_activity.recharge_multi_activity_close"));
}

void DrawRouletteUI::setLampPattern(LampPattern pattern)
{
	constexpr double SLOW = 0.6, FAST = 0.05, FLASH = 0.14, CHEER = 2;
	Node &rim = node("nodeLamps");
	rim.stopActions();
	const auto step = [pattern, &rim, now = 0]() mutable {
		now++;
		const auto lamps = rim.children();
		for(int i = 0; i < std::ssize(lamps); i++)
			lamps[i]->setVisible(pattern == LampPattern::rest  ? (i + now) % 2 == 0
								 : pattern == LampPattern::run ? (i - now % 4 + 4) % 4 == 0
															   : now % 2 == 0);
	};
	rim.run(forever(sequence(call(step), wait(pattern == LampPattern::rest	? SLOW
											  : pattern == LampPattern::run ? FAST
																			: FLASH))));
	if(pattern == LampPattern::cheer)
		rim.run(sequence(wait(CHEER), call([this] { setLampPattern(LampPattern::rest); })));
}
