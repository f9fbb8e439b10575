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
#include "ui/NodeTools.h"
#include <numbers>

namespace {
constexpr int SUCCESS = 38; // effect id
constexpr float ARM = 216; // half the length of the scales' beam
// Tilt of the scales in degrees: while the next trade is free, while it costs gold, and right after a trade.
constexpr float FREE_TILT = 9, PAID_TILT = 5, TRADED_TILT = 17;
constexpr int COINS = 24; // number of coins in the animation

// Each coin flies up from the pan and down again on a curve of its own.
ActionPtr coinFlight(int coin)
{
	const float aside = std::sin(coin * 2.4f) * 170, high = 130 + coin * 37 % 90;
	return parallel(sequence(wait(coin % 5 * 0.05), ease(Ease::out, moveBy(0.45, {aside, high})),
							 ease(Ease::in, moveBy(0.7, {aside / 2, -500})), removeSelf()),
					rotateBy(1.4, aside * 3));
}
}

std::vector<int> CampBankUI::onPullData()
{
	the<CampController>().query_exchange_info();
	return replyCommandNumbers<SCMD45019>();
}

void CampBankUI::initUI()
{
	on("menuItemExchange", [] { the<CampController>().exchange(); });
	keepSubscription(the<Event>().Register(ON_CAMP_EXCHANGE_INFO_UPDATE, [this](const SCMD45020 &trade) {
		const int today = the<CampController>().get_exchange_times();
		if(exchangePrice(today + 1) > exchangePrice(today))
			ignoreTapAfterReply(*dialog()); // the player hasn't seen the next, higher price yet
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

void CampBankUI::onTraded(const SCMD45020 &trade)
{
	if(trade.mul == 2 || trade.mul == 3 || trade.mul == 5)
		playBonusEffect(trade.mul);
	showRewardMsg({{RewardType::eCoin, trade.coin}});
	setScalesAngle(TRADED_TILT);
	refresh();
}

void CampBankUI::animateScalesTo(float degrees)
{
	constexpr double SECONDS = 0.9;
	Node &scales = node("nodeScales");
	scales.stopActions();
	scales.run(ease(Ease::elasticOut, animateValue(SECONDS, tilt, degrees, [this](float to) { setScalesAngle(to); })));
}

void CampBankUI::playBonusEffect(int multiplier)
{
	node("nodeEffect").add(SceneEffect::create(SUCCESS, {.movement = "crit_success" + std::to_string(multiplier)}));
	for(int i = 0; i < COINS; i++)
		node("nodeCoins").addNew<Sprite>("commonnew_tongqian.png").run(coinFlight(i));
}

void CampBankUI::setScalesAngle(float degrees)
{
	tilt = degrees;
	node("sprBeam").setRotation(degrees);
	const float turn = degrees * std::numbers::pi_v<float> / 180;
	const Vec2 middle = node("sprBeam").position(), end{ARM * std::cos(turn), -ARM * std::sin(turn)};
	node("nodeGoldPan").setPosition(middle - end);
	node("nodeCoinPan").setPosition(middle + end);
}
