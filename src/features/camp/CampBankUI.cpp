/*
 * Sells coins for gold and shows the deal on a pair of scales. Opening the screen asks the server
 * how many trades were made today, and refresh() works out the next price from that count. A tap
 * only sends the request; the outcome comes back through ON_CAMP_EXCHANGE_INFO_UPDATE, where
 * onTraded() shows the reward, tips the scales and refreshes the offer. Jumps and swings of the
 * scales both go through setScalesAngle(), which keeps `tilt` as the starting point of the next
 * swing.
 */
#include "features/camp/CampBankUI.h"
#include "battle/show/SceneEffect.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/camp/BankTerms.h"
#include "features/camp/CampController.h"
#include "features/camp/CampEvents.h"
#include "features/role/RoleController.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/UnwantedTaps.h"
#include <numbers>

namespace {
constexpr float HALF_BEAM_LENGTH = 216;
// Tilt of the scales in degrees: while the next trade is free, while it costs gold, and right after a trade.
constexpr float FREE_TILT = 9, PAID_TILT = 5, TRADED_TILT = 17;

// Each coin flies up from the pan and down again on a curve of its own. The factors of the index only scatter the
// coins.
ActionPtr coinFlight(int coinIndex)
{
	constexpr float FALL_HEIGHT = 500;
	const float distance = std::sin(coinIndex * 2.4f) * 170;
	const float height = 130 + coinIndex * 37 % 90;
	const double delay = coinIndex % 5 * 0.05;
	// The longest delay is 0.2 s and the flight takes 1.15 s, so a coin is gone after 1.35 s at
	// the latest, before its rotation of 1.4 s ends.
	return parallel(sequence(wait(delay), ease(Ease::out, moveBy(0.45, {distance, height})),
							 ease(Ease::in, moveBy(0.7, {distance / 2, -FALL_HEIGHT})), removeSelf()),
					rotateBy(1.4, distance * 3));
}
}

std::vector<int> CampBankUI::onPullData()
{
	the<CampController>().query_exchange_info();
	return replyCommandNumbers<BankExchangeCount>();
}

void CampBankUI::initUI()
{
	on("menuItemExchange", [] { the<CampController>().exchange(); });
	keepSubscription(the<Event>().Register(ON_CAMP_EXCHANGE_INFO_UPDATE, [this](const GoldExchangedAtBank &trade) {
		const int tradesToday = the<CampController>().get_exchange_times();
		// The trade is already counted here. After the first one this compares price 20 with 0 and
		// is true; after the fifth it compares 50 with 50 and is false.
		const bool getsMoreExpensive = exchangePrice(tradesToday + 1) > exchangePrice(tradesToday);
		if(getsMoreExpensive)
			ignoreImpatientTap(*dialog()); // the player hasn't seen the higher price yet
		onTraded(trade);
	}));
	setScalesAngle(0);
}

void CampBankUI::refresh()
{
	const int price = exchangePrice(the<CampController>().get_exchange_times() + 1);
	node<Label>("ttfCoin").setText(std::to_string(coinsPerExchange(the<RoleController>().get_lv())));
	node<Label>("ttfGold").setText(std::to_string(price));
	node("nodeFree").setVisible(price == 0);
	node("nodeCost").setVisible(price > 0);
	node("sprIngots").setVisible(price > 0);
	animateScalesTo(price ? PAID_TILT : FREE_TILT);
}

void CampBankUI::onTraded(const GoldExchangedAtBank &trade)
{
	const bool hasEffect = trade.mul == 2 || trade.mul == 3 || trade.mul == 5;
	if(hasEffect)
		playBonusEffect(trade.mul);
	showRewardMsg({{RewardType::eCoin, trade.coin}});
	// Must come before refresh(), whose swing starts from `tilt`: the scales drop to 17 degrees
	// and then swing back to 5.
	setScalesAngle(TRADED_TILT);
	refresh();
}

void CampBankUI::animateScalesTo(float degrees)
{
	constexpr double SECONDS = 0.9;
	Node &scales = node("nodeScales");
	// An older swing would go on setting the angle against the new one.
	scales.stopActions();
	auto swing = animateValue(SECONDS, tilt, degrees, [this](float angle) { setScalesAngle(angle); });
	scales.run(ease(Ease::elasticOut, std::move(swing)));
}

void CampBankUI::playBonusEffect(int multiplier)
{
	constexpr int SUCCESS_EFFECT = 38, COIN_COUNT = 24;
	const std::string movement = "crit_success" + std::to_string(multiplier);
	node("nodeEffect").add(SceneEffect::create(SUCCESS_EFFECT, {.movement = movement}));
	for(int i = 0; i < COIN_COUNT; i++)
		node("nodeCoins").addNew<Sprite>("commonnew_tongqian.png").run(coinFlight(i));
}

void CampBankUI::setScalesAngle(float degrees)
{
	tilt = degrees;
	node("sprBeam").setRotation(degrees);

	const float radians = degrees * std::numbers::pi_v<float> / 180;
	const Vec2 middle = node("sprBeam").position();
	// At 9 degrees the beam's end is about 213 to the right and 34 down, so the coin pan sinks by
	// 34 and the gold pan rises as much.
	const Vec2 toBeamEnd{HALF_BEAM_LENGTH * std::cos(radians), -HALF_BEAM_LENGTH * std::sin(radians)};
	node("nodeGoldPan").setPosition(middle - toBeamEnd);
	node("nodeCoinPan").setPosition(middle + toBeamEnd);
}
