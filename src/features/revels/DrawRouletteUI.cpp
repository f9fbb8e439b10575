/*
 * Runs a wheel of fortune whose results come from the server. The base class owns the wheel, the
 * draw button and the order of a draw: a tap blocks the button and sends the request, the reply
 * reaches drawRouletteRet(), and the prize is shown when the wheel has stopped. The two subclasses
 * supply the request, the contents of the fields, the number of draws and the records, and they
 * subscribe to their own replies. Their data is read from RevelsController each time it is shown.
 */
#include "features/revels/DrawRouletteUI.h"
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
Markup formatRecord(const std::string &drawerName, const Markup &prize)
{
	// The player is recognised by name; own draws get the colour of quality 1, those of others
	// quality 4.
	const bool isOwnPrize = drawerName == the<RoleController>().get_name();
	return colorByQuality(isOwnPrize ? 1 : 4, drawerName) + markup("show_activity.draw_roulette_record") + prize;
}

// ---------------------------------------------------------------- the roulette with prizes

class PrizeRoulette : public DrawRouletteUI {
public:
	std::vector<int> onPullData() override
	{
		the<GameSocket>().send(RequestRouletteState{});
		return replyCommandNumbers<RouletteState>();
	}

	void initUI() override
	{
		DrawRouletteUI::initUI();
		keepSubscription(the<GameSocket>().subscribeTo<RouletteTurned>([this](const RouletteTurned &reply) {
			// The prize is copied because the callback runs when the wheel has stopped, long after
			// this handler has returned.
			const RewardItem prize = reply.draw_result.reward;
			drawRouletteRet(reply.ret, reply.draw_result.index, [prize] { showRewardMsg({prize}); });
		}));
	}

private:
	static const RouletteState &state() { return the<RevelsController>().getRoulette(); }

	void requestDraw() override { the<GameSocket>().send(TurnRoulette{}); }
	int countDrawsLeft() const override { return state().recharge_draw_chance + state().vip_draw_chance; }

	void showFields(Node &fields) override
	{
		constexpr float ICON_SCALE = 0.92f;
		// The index of a prize is the tag of its field. A prize without a matching field is
		// skipped.
		for(auto &prize : state().act_draw_conf)
			if(Node *field = fields.findChild(prize.index)) {
				auto &icon = field->addNew<Node>();
				icon.setScale(ICON_SCALE);
				showGoodTips({prize.reward}, icon);
			}
	}

	std::vector<Markup> formatRecords() const override
	{
		std::vector<Markup> lines;
		for(auto &record : state().act_draw_record)
			lines.push_back(formatRecord(record.drawer_name, translateRewardItemToHtmlText(record.reward)));
		return lines;
	}
};

// ---------------------------------------------------------------- the roulette with multipliers for recharges

// All multipliers are in hundredths.
std::string formatMultiplier(int multiplier)
{
	// A multiplier of 150 is shown as 1.5. Zero and below mean that there is no multiplier, which
	// has a text of its own.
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

Markup colorMultiplier(int multiplier)
{
	// From each of these multipliers on, the text has the colour of the next higher quality.
	constexpr int QUALITY_LIMITS[] = {150, 200, 300};
	// A multiplier of 250 reaches the limits 150 and 200, so its quality is 3. Below 150 it is 1,
	// from 300 on it is 4.
	const int quality = 1 + std::ranges::count_if(QUALITY_LIMITS, [&](int limit) { return multiplier >= limit; });
	return colorByQuality(quality, formatMultiplier(multiplier));
}

class MultiplierRoulette : public DrawRouletteUI {
public:
	std::vector<int> onPullData() override
	{
		the<GameSocket>().send(RequestMultiplierState{});
		return replyCommandNumbers<MultiplierState>();
	}

	void initUI() override
	{
		// Must come first: it creates the wheel that the handlers below use.
		DrawRouletteUI::initUI();
		auto &title = node<Label>("labelTitle");
		title.setText(text("show_activity.recharge_multi_roulette"));
		// The panel is fitted after the text has been set, since it depends on the title's size.
		fitPanelToTitle(node<Panel>("bgTitle"), title);
		node<Label>("labelDrawChanceTitle").setText(text("show_activity.draw_roulette_chance"));

		keepSubscription(the<GameSocket>().subscribeTo<MultiplierTurned>([this](const MultiplierTurned &reply) {
			const int multiplier = reply.draw_result.multi;
			drawRouletteRet(reply.ret, reply.draw_result.index, [multiplier] {
				showMsg(text("show_activity.have_drawed_title") + formatMultiplier(multiplier));
			});
		}));
		keepSubscription(the<GameSocket>().subscribeTo<MultiplierLost>([this](auto &) { onMultiplierLost(); }));
	}

private:
	static const MultiplierState &state() { return the<RevelsController>().getMultiplierRoulette(); }

	void requestDraw() override { the<GameSocket>().send(TurnMultiplier{}); }
	int countDrawsLeft() const override { return state().recharge_draw_chance + state().vip_draw_chance; }
	std::string formatStatus() const override { return formatCurrentMultiplier(state().cur_multi); }

	// Stops at the first field that the server's list doesn't contain.
	void showFields(Node &fields) override
	{
		constexpr Rgb COLOR_ON_PAPER{0x1E, 0x13, 0x10}, COLOR_ON_RED{0xFF, 0xF3, 0xD2};
		const auto &entries = state().act_draw_conf;
		for(int number = 1; number <= WheelSpin::FIELDS; number++) {
			// The entry is looked up by its index, so the order of the server's list doesn't
			// matter.
			const auto entry = std::ranges::find(entries, number, &DATA_ACT_DRAW_MULTI_ITEM::index);
			if(entry == entries.end())
				return;
			const bool isRedField = number % 2 == 1;
			const TextStyle style{.size = entry->multi > 0 ? 30.f : 22.f, .outline = isRedField ? 2.4f : 0};
			auto &label = fields.requireChild<Node>(number).addNew<Label>(formatMultiplier(entry->multi), style);
			label.setColor(isRedField ? COLOR_ON_RED : COLOR_ON_PAPER);
		}
	}

	std::vector<Markup> formatRecords() const override
	{
		std::vector<Markup> lines;
		for(auto &record : state().act_draw_record)
			lines.push_back(formatRecord(record.drawer_name, colorMultiplier(record.multi)));
		return lines;
	}

	void onMultiplierLost()
	{
		// The number of draws is taken from the event here, not from state() as in
		// countDrawsLeft().
		const MultiplierOpen &event = the<RevelsController>().getMultiplierEvent();
		resetPointer();
		node<Label>("labelMsg").setText(formatCurrentMultiplier(0));
		node<Label>("labelDrawChance").setText(std::to_string(event.draw_chance));

		const bool isEventOpen = event.active == 1;
		showMsg(text(isEventOpen ? "show_activity.recharge_multi_clear_at_zero"
								 : "show_activity.recharge_multi_activity_close"));
	}
};
}

// ---------------------------------------------------------------- both roulettes

void DrawRouletteUI::showDlg(const ScreenArg &arg)
{
	// Both roulettes are opened under the same NAME, so this finds either of them, and `arg` is
	// then not looked at.
	if(the<Screens>().showAgainIfOpen(NAME, true))
		return;
	if(arg.number == ActivityKind::multiplier)
		the<Screens>().openScreen(NAME, std::make_shared<MultiplierRoulette>());
	else
		the<Screens>().openScreen(NAME, std::make_shared<PrizeRoulette>());
}

void DrawRouletteUI::initUI()
{
	// refresh(), destroy() and the handling of draws use the wheel without checking that it
	// exists, so it is created before anything else.
	wheel.emplace(RouletteWheel::Parts{.pointer = node("sprPointer"),
									   .trail = node("nodeTrail"),
									   .fields = node("nodeRewards"),
									   .lamps = node("nodeLamps")});
	// Calls the subclass, which puts its prizes or multipliers into the fields.
	showFields(node("nodeRewards"));
	onButton("onBtnDrawRoulette", [this] { onDrawTapped(); });
}

void DrawRouletteUI::destroy(bool)
{
	// The callback of a turn uses this screen, so a turn must not go on after the screen is gone.
	wheel->cancelTurn();
}

void DrawRouletteUI::refresh()
{
	// During a turn, new records or a new status could give away the result before the pointer
	// reaches the field.
	if(wheel->isTurning())
		return; // drawRouletteRet() refreshes the screen when the wheel stops
	node<Label>("labelMsg").setText(formatStatus());
	node<Label>("labelDrawChance").setText(std::to_string(countDrawsLeft()));
	showPrizeRecords(node("nodeRecordList"), formatRecords());
}

// If no reply arrives, the player can try again after a while.
void DrawRouletteUI::onDrawTapped()
{
	constexpr double MAX_REPLY_SECONDS = 10;
	// Has to come before the time limit is started below, because it stops all actions of the
	// button and would remove the limit as well.
	blockDraws();
	wheel->setLampPattern(RouletteWheel::LampPattern::run);
	const auto stopWaiting = [this] {
		allowDraws();
		wheel->setLampPattern(RouletteWheel::LampPattern::rest);
	};
	node("btnDrawRoulette").run(sequence(wait(MAX_REPLY_SECONDS), call(stopWaiting)));
	requestDraw();
}

void DrawRouletteUI::drawRouletteRet(int result, int field, std::function<void()> showPrize)
{
	// A refused draw doesn't turn the wheel. The button is enabled at once, and allowDraws() also
	// ends the time limit.
	if(result != 0) {
		allowDraws();
		return wheel->setLampPattern(RouletteWheel::LampPattern::rest);
	}

	blockDraws(); // needed if the reply came so late that the button had been enabled again
	// refresh() does nothing while the wheel turns, so the number of draws is updated here.
	node<Label>("labelDrawChance").setText(std::to_string(countDrawsLeft()));
	// The button is enabled before the prize is shown; the final refresh() catches up on the
	// records and the status.
	wheel->turnToField(field, [this, showPrize] {
		allowDraws();
		showPrize();
		refresh();
	});
}

void DrawRouletteUI::resetPointer()
{
	wheel->resetPointer();
	allowDraws();
}

void DrawRouletteUI::blockDraws()
{
	auto &button = node<MenuItem>("btnDrawRoulette");
	button.stopActions(); // the time limit for the reply
	button.setEnabled(false);
}

void DrawRouletteUI::allowDraws()
{
	auto &button = node<MenuItem>("btnDrawRoulette");
	// Otherwise the time limit of a draw that has already been answered would keep running.
	button.stopActions();
	button.setEnabled(true);
}
