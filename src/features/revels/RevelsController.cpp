/*
 * Keeps the state of the event games for their screens: it registers the screens, ties the town
 * icons to the opening messages, and stores what the server sends. A full state reply replaces a
 * stored struct, while the reply to a single move patches just the fields it carries, so the rest
 * must already have come from a state reply. Where a handler calls reportResult(), a refused
 * request leaves the stored state as it was. Screens read these copies through the getters and may
 * subscribe to the same messages for their own animations.
 */
#include "features/revels/RevelsController.h"
#include "features/revels/DoubleSevenActUI.h"
#include "features/revels/DrawRouletteUI.h"
#include "features/revels/FingerGuessUI.h"
#include "features/revels/ShootHalberdUI.h"
#include "features/revels/WishingPoolUI.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"

namespace {
// Updates the stored state of a roulette after a draw.
template <class State, class Reply> void updateRoulette(State &state, const Reply &reply)
{
	// The reply carries the chances as they stand after the draw, so they are assigned and not
	// counted down.
	state.recharge_draw_chance = reply.recharge_draw_chance;
	state.vip_draw_chance = reply.vip_draw_chance;
	// The stored list is extended, not replaced: just the first record of the reply goes in front
	// of the older ones. A reply without records leaves the list alone.
	if(!reply.act_draw_record.empty())
		state.act_draw_record.insert(state.act_draw_record.begin(), reply.act_draw_record.front());
}
}

void RevelsController::start()
{
	auto &screens = the<Screens>();
	screens.registerScreen<WishingPoolUI>();
	screens.registerScreen<ShootHalberdUI>();
	screens.registerScreen(DrawRouletteUI::NAME, DrawRouletteUI::showDlg);
	screens.registerScreen<DoubleSevenActUI>();
	screens.registerScreen<DoubleSevenAboutUI>();
	screens.registerScreen<FingerGuessUI>();

	registerTownIcons();
	subscribeToWishingPool();
	subscribeToHalberdGame();
	subscribeToRoulettes();
	subscribeToDoubleSeven();
	subscribeToFingerGuess();
}

void RevelsController::registerTownIcons()
{
	// The callbacks read the members at the time of the call, so a later message takes effect
	// without registering again. They capture `this`, so the controller must outlive them.
	auto &town = the<Functions>();
	town.registerCallbacks(TownOffer::WishingPool,
						   {.isIconMarked = [this] { return wishingPoolEvent.can_wish_by_star == 1; },
							.isOpen = [this] { return wishingPoolEvent.active == 1; }});
	town.registerCallbacks(TownOffer::ShootHalberd, {.timesLeft = [this] { return halberdEvent.remain_free_times; },
													 .isOpen = [this] { return halberdEvent.active == 1; }});
	town.registerCallbacks(TownOffer::DrawRoulette,
						   {.isIconMarked = [this] { return rouletteEvent.has_draw_chance == 1; },
							.isOpen = [this] { return rouletteEvent.active == 1; }});
	town.registerCallbacks(TownOffer::DoubleSeven, {.isOpen = [this] { return doubleSevenEvent.active == 1; }});
}

void RevelsController::subscribeToWishingPool()
{
	auto &socket = the<GameSocket>();
	socket.on<WishingPoolOpen>([this](const WishingPoolOpen &message) { // also sent after each wish
		// Compared before the assignment below, which overwrites the old values. A message that
		// changes neither flag, for example if can_wish_by_star stays at 1 after a wish, triggers
		// no event.
		const bool hasIconChanged =
			message.active != wishingPoolEvent.active || message.can_wish_by_star != wishingPoolEvent.can_wish_by_star;
		wishingPoolEvent = message;
		if(hasIconChanged)
			the<Event>().Trigger(ON_MAINUI_MISC_INFO_CHANGE);
	});
	socket.on<WishingPoolState>([this](const WishingPoolState &reply) { wishingPool = reply; });

	socket.on<WishMade>([this](const WishMade &wish) {
		if(!reportResult(wish))
			return;
		// Copies just what a wish changes. The prices and the opening period stay as the last
		// WishingPoolState set them.
		wishingPool.tools_num = wish.tools_num;
		wishingPool.wishing_remain_times = wish.wishing_remain_times;
		wishingPool.cur_wishing = wish.cur_wishing;
		wishingPool.wishing_record = wish.wishing_record;
	});

	socket.on<WishesChanged>([this](const WishesChanged &change) {
		if(!reportResult(change))
			return;
		wishingPool.tools_num = change.tools_num;
		wishingPool.fresh_remain_times = change.fresh_remain_times;
		wishingPool.cur_wishing = change.cur_wishing;
		showMsg(text("show_activity.wishing_poor_refresh_ret_0"));
	});

	socket.on<WishingToolsBought>([this](const WishingToolsBought &bought) {
		if(!reportResult(bought))
			return;
		wishingPool.tools_num = bought.tools_num;
		showMsg(text("show_activity.wishing_poor_buy_tool_ret_0"));
	});
}

void RevelsController::subscribeToHalberdGame()
{
	auto &socket = the<GameSocket>();
	socket.on<HalberdGameOpen>([this](const HalberdGameOpen &message) {
		halberdEvent = message;
		the<Event>().Trigger(ON_MAINUI_MISC_INFO_CHANGE);
	});
	socket.on<HalberdGameState>([this](const HalberdGameState &reply) {
		// A refused request keeps the previous state, so the getter doesn't fall back to an empty
		// one.
		if(reportResult(reply))
			halberdGame = reply;
	});

	socket.on<HalberdShot>([this](const HalberdShot &shot) {
		if(!reportResult(shot))
			return;
		halberdGame.remain_free_times = shot.remain_free_times;
		halberdGame.total_points = shot.total_points;
		halberdGame.used_points = shot.used_points;
		// Unlike the roulettes' records, this list replaces the stored one and isn't added in
		// front of it.
		halberdGame.shoot_record = shot.shoot_record;
	});
}

void RevelsController::subscribeToRoulettes()
{
	auto &socket = the<GameSocket>();
	socket.on<RouletteOpen>([this](const RouletteOpen &message) {
		rouletteEvent = message;
		the<Event>().Trigger(ON_MAINUI_MISC_INFO_CHANGE);
	});
	socket.on<RouletteState>([this](const RouletteState &reply) { roulette = reply; });
	socket.on<RouletteTurned>([this](const RouletteTurned &reply) {
		if(reportResult(reply))
			updateRoulette(roulette, reply);
	});

	socket.on<MultiplierOpen>([this](const MultiplierOpen &message) { multiplierEvent = message; });
	socket.on<MultiplierState>([this](const MultiplierState &reply) { multiplierRoulette = reply; });
	socket.on<MultiplierTurned>([this](const MultiplierTurned &reply) {
		if(!reportResult(reply))
			return;
		// Shares the update of chances and records with the plain roulette. The multiplier exists
		// just here, so it is copied separately.
		updateRoulette(multiplierRoulette, reply);
		multiplierRoulette.cur_multi = reply.draw_result.multi;
	});
}

void RevelsController::subscribeToDoubleSeven()
{
	auto &socket = the<GameSocket>();
	socket.on<DoubleSevenOpen>([this](const DoubleSevenOpen &message) { doubleSevenEvent = message; });
	socket.on<DoubleSevenState>([this](const DoubleSevenState &reply) { doubleSeven = reply; });
	socket.on<LanternSubmitted>([this](const LanternSubmitted &reply) {
		if(!reportResult(reply))
			return;
		doubleSeven.player_submit = reply.player_submit;
		doubleSeven.all_submit = reply.all_submit;
		showMsg(text("show_activity.seven_day_commit_suc"));
	});
}

void RevelsController::subscribeToFingerGuess()
{
	auto &socket = the<GameSocket>();
	socket.on<FingerGuessOpen>([this](const FingerGuessOpen &message) { fingerGuessEvent = message; });
	socket.on<FingerGuessEntered>([this](const FingerGuessEntered &reply) {
		if(reportResult(reply))
			fingerGuess = reply;
	});
	socket.on<FingerGuessOpponentSought>([this](const FingerGuessOpponentSought &reply) {
		if(reportResult(reply))
			fingerGuess.remain_times = reply.remain_times;
	});
	// Nothing is stored here. The call is made for its report of a refusal.
	socket.on<HandShown>([](const HandShown &reply) { reportResult(reply); });
}
