/*
 * Lets the player draw prize cards after a victory, against a countdown of 30 seconds. Taps and
 * the exit button lead to requestCard, which asks CardDraw and then sends the request through
 * Campaign. No card turns until the server's reply arrives as an event and onCardDrawn confirms
 * it. The gold row opens once the last free card is confirmed, or at once if there are no free
 * draws. The labels and the exit button follow the state in CardDraw, so it has to change before
 * showDrawsLeft is called.
 */
#include "features/dungeon/DungeonDrawUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/VipCfg.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonController.h"
#include "features/guide/GuideManager.h"
#include "features/role/RoleController.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/ReplyEvents.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"

namespace {
const DrawPrice &getGoldDrawPrice()
{
	// Static, because the function returns a reference that must stay valid when the table has no
	// row for the current barrier.
	static const DrawPrice DEFAULT_PRICE;
	const BarrierRow *row = the<BarrierCfg>().get(the<DungeonController>().getCurBarrier());
	return row ? row->gold_draw_need : DEFAULT_PRICE;
}

const char *getSlotsNode(CardRow row)
{
	return row == CardRow::free ? "nodeFreeDraw" : "nodeGoldDraw";
}

std::string getCardName(CardRow row, int position)
{
	// Position 3 of the gold row gives "goldCard3". makeCardsTappable names the button this way
	// and turnCard finds it by the same name.
	return (row == CardRow::free ? "freeCard" : "goldCard") + std::to_string(position);
}

const char *getTurningMovement(CardRow row, const RewardItem &prize)
{
	if(row == CardRow::free)
		return "run2";
	const bool isGoods = the<GoodsCfg>().get(adaptToPlayerCareer(prize).goods_id) != nullptr;
	return isGoods ? "run3" : "run1";
}

void addPrizeName(Node &slot, const RewardItem &prize)
{
	constexpr double TURN_SECONDS = 0.2; // how long the card takes to turn
	auto &name = slot.addNew<Label>(translateRewardItemToString(prize), TextStyle{.size = 18, .outline = 2});
	name.setColor(colorOnDarkBackground(Color::GREEN));
	name.setAnchor({0.5f, 1});
	name.setPosition(0, -42);
	name.setDepth(2);
	// Invisible at first: the name waits 0.2 seconds while the card turns, then fades in for
	// another 0.2, so it is fully visible after 0.4 seconds.
	name.setOpacity(0);
	name.run(sequence(wait(TURN_SECONDS), fadeIn(TURN_SECONDS)));
}
}

void DungeonDrawUI::initUI()
{
	constexpr int FREE_CARDS_EFFECT = 61;
	// Has to come before showDrawsLeft, which reads the counts. Without a row for the VIP level,
	// `draw` keeps its default.
	if(const VipRow *vip = the<VipCfg>().get(the<RoleController>().get_vip()))
		draw = CardDraw(vip->free_barrier_draw_times, vip->gold_barrier_draw_times);

	onButton("menuItemLeave", [this] { drawAllOrLeave(); });
	for(const char *name : {"ttfGoldDrawTimes", "ttfGoldNeed", "sprCurrencyIcon", "btnExit"})
		node(name).setVisible(false);
	showDrawsLeft();
	closedFreeCards = showClosedCards(FREE_CARDS_EFFECT, [this] { onFreeRowShown(); });
}

void DungeonDrawUI::destroy(bool)
{
	// Leaving is tied to the closing of the screen, so the other methods just call hideDlg.
	the<DungeonController>().leaveDungeon();
}

void DungeonDrawUI::showDrawsLeft()
{
	node<Label>("ttfFreeDrawTimes").setText(text("dungeon.draw_left", draw.getDrawsLeft(CardRow::free)));
	node<Label>("ttfGoldDrawTimes").setText(text("dungeon.draw_left", draw.getDrawsLeft(CardRow::gold)));
	node<Label>("btnExitLabel").setText(text(draw.offersMoreCards() ? "dungeon.draw_onekey" : "dungeon.draw_leave"));
}

// ---------------------------------------------------------------- the two rows of cards

std::shared_ptr<SceneEffect> DungeonDrawUI::showClosedCards(int effect, std::function<void()> onShown)
{
	// The effect stays after its animation, because its pictures are the closed cards, which
	// turnCard takes away one by one.
	const auto cards =
		SceneEffect::create(effect, {.removes = false, .onEnded = whileAlive(node("aniNode"), std::move(onShown))});
	node("aniNode").add(cards);
	return cards;
}

// The countdown starts here and not in initUI, so the opening animation doesn't use up any of the
// player's 30 seconds.
void DungeonDrawUI::onFreeRowShown()
{
	node("btnExit").setVisible(true);
	ignoreImpatientTap(node("btnExit")); // a second tap on the previous screen would buy cards here
	the<GuideManager>().showGuide(GuideId::GUIDE_DUNGEON_DRAW);
	makeCardsTappable(CardRow::free);
	countDownToClosing();
	subscribeToDraws();

	// Without free draws no reply would ever open the gold row, so it has to be opened here.
	// Without gold draws either, the screen closes at once.
	if(draw.getDrawsLeft(CardRow::free) > 0)
		return;
	if(draw.getDrawsLeft(CardRow::gold) > 0)
		showGoldRow();
	else
		hideDlg();
}

void DungeonDrawUI::subscribeToDraws()
{
	keepSubscription(
		the<Event>().Register(ON_DRAW_BARRIER_CARD_RESULT, [this](bool isFree, int position, const RewardItems &items) {
			onCardDrawn(isFree ? CardRow::free : CardRow::gold, position, items);
		}));
	keepSubscription(the<Event>().Register(ON_DRAW_BARRIER_CARD_FAILED, [this] { onNoDrawLeft(); }));
	// Refusals of other commands arrive here too and must not be taken for a refused card.
	keepSubscription(the<Event>().Register(ON_REFUSED, [this](int command) {
		if(command == BarrierCardDrawn::command.number)
			onRequestRefused(); // the player can try again with more money or room in the bag
	}));
}

// Shows the second row, once the free cards are used up.
void DungeonDrawUI::showGoldRow()
{
	constexpr int GOLD_CARDS_EFFECT = 66;
	node("ttfGoldDrawTimes").setVisible(true);
	node("sprCurrencyIcon").setVisible(true);
	node("ttfGoldNeed").setVisible(true);
	const DrawPrice &price = getGoldDrawPrice();
	const bool costsGold = price.currency == 1;
	node<Sprite>("sprCurrencyIcon")
		.setFrame(the<Frames>().find(costsGold ? "commonnew_yuanbao.png" : "commonnew_tongqian.png"));
	node<Label>("ttfGoldNeed").setText(text("dungeon.draw_tips", price.amount));

	node<MenuItem>("btnExit").setEnabled(false); // until the row is shown
	closedGoldCards = showClosedCards(GOLD_CARDS_EFFECT, [this] { onGoldRowShown(); });
}

void DungeonDrawUI::onGoldRowShown()
{
	// The row counts as open only from here, not from showGoldRow, because its cards can't be
	// tapped before the animation has ended.
	draw.openGoldRow();
	node<MenuItem>("btnExit").setEnabled(true);
	makeCardsTappable(CardRow::gold);
	if(drawsGoldCardsNext) {
		drawsGoldCardsNext = false;
		requestGoldCardsAndClose();
	}
}

void DungeonDrawUI::makeCardsTappable(CardRow row)
{
	constexpr Size CARD_SIZE{132, 175};
	for(int position = 1; position <= CardDraw::CARDS_PER_ROW; position++) {
		Node *slot = node(getSlotsNode(row)).findChild(position);
		if(!slot)
			continue;
		auto &button = slot->addNew<MenuItem>();
		button.name = getCardName(row, position);
		button.setSize(CARD_SIZE);
		button.onTap = [this, row, position](int, MenuItem &) { requestCard(row, position); };
	}
}

// ---------------------------------------------------------------- the time limit

void DungeonDrawUI::countDownToClosing()
{
	node<Label>("ttfLeftTime").setText(std::to_string(secondsLeft));
	// Each call waits one second and starts the next, so the label shows 30 down to 1. At 0,
	// onTimeOver takes over. Drawing cards doesn't stop the countdown.
	const auto onSecondPassed = [this] {
		secondsLeft--;
		if(secondsLeft > 0)
			countDownToClosing();
		else
			onTimeOver();
	};
	node("aniNode").run(sequence(wait(1), call(onSecondPassed)));
}

// If the player has drawn nothing when the time is up, the server draws the free cards.
void DungeonDrawUI::onTimeOver()
{
	constexpr double MAX_REPLY_SECONDS = 5;
	node<Label>("ttfLeftTime").setText("0");
	if(draw.isAnyCardDrawn())
		return hideDlg();

	// Has to be set before the reply arrives: it keeps onCardDrawn from opening the gold row, and
	// makes the screen close once a card has turned.
	draw.letServerDraw();
	the<Campaign>().autoDrawBarrierCard();
	// If a card has been confirmed within 5 seconds, the end of its turning closes the screen.
	// This covers a reply that is late or lost.
	const auto closeWithoutReply = [this] {
		if(!draw.isAnyCardDrawn())
			hideDlg();
	};
	node("aniNode").run(sequence(wait(MAX_REPLY_SECONDS), call(closeWithoutReply)));
}

// ---------------------------------------------------------------- requests

void DungeonDrawUI::requestCard(CardRow row, int position)
{
	// Single taps and requestRemainingCards both pass this check; if CardDraw declines, nothing is
	// sent.
	if(!draw.addRequest(row, position))
		return;
	if(row == CardRow::free)
		the<Campaign>().freeDrawBarrierCard(position);
	else
		the<Campaign>().goldDrawBarrierCard(position);
}

void DungeonDrawUI::requestRemainingCards(CardRow row)
{
	for(int position : draw.listCardsToRequest(row))
		requestCard(row, position);
}

// Closes after a moment in which the player can see the cards. It doesn't wait for the replies: a lost one would keep
// the player here.
void DungeonDrawUI::requestGoldCardsAndClose()
{
	constexpr double CLOSE_DELAY = 1.2;
	requestRemainingCards(CardRow::gold);
	// The time may run out during these 1.2 seconds and close the screen first; whileAlive then
	// drops the call.
	the<Scheduler>().delayCall(whileAlive(node("aniNode"), [this] { hideDlg(); }), CLOSE_DELAY);
}

// Draws all cards that are left, or leaves if there are none.
void DungeonDrawUI::drawAllOrLeave()
{
	the<GuideManager>().finishStep(GuideId::GUIDE_DUNGEON_DRAW, 3); // the player doesn't need this lesson any more
	switch(draw.getExitAction()) {
	case CardDraw::ExitAction::drawFreeCards:
		// The gold cards have to wait for their row, so the wish is stored before the free cards
		// are requested. The reply to the last free card leads through showGoldRow to
		// onGoldRowShown, which carries it out. With 2 free draws and 1 gold draw left, the free
		// cards come first and the gold card follows once its row has appeared.
		drawsGoldCardsNext = draw.getDrawsLeft(CardRow::gold) > 0;
		return requestRemainingCards(CardRow::free);
	case CardDraw::ExitAction::drawGoldCards: return requestGoldCardsAndClose();
	case CardDraw::ExitAction::leave: return hideDlg();
	}
}

void DungeonDrawUI::onRequestRefused()
{
	drawsGoldCardsNext = false; // otherwise, drawing the last free card by hand would buy the gold cards
	draw.onRequestRefused();
	showDrawsLeft();
}

void DungeonDrawUI::onNoDrawLeft()
{
	onRequestRefused();
	// Only a player without VIP whose last card was in the gold row is offered RechargeUI; others
	// get a plain message.
	const bool couldBuyMoreAsVip = draw.getRowOfLastCard() == CardRow::gold && the<RoleController>().get_vip() <= 0;
	if(!couldBuyMoreAsVip)
		return showFailMsg(text("barrier.cannot_draw_anymore_card"));
	showAlert(AlertOKCancel{.content = text("barrier.draw_card_not_vip_tip"), .inFights = true, .okCallback = [] {
								the<Screens>().show("RechargeUI");
							}});
}

// ---------------------------------------------------------------- drawn cards

void DungeonDrawUI::onCardDrawn(CardRow row, int position, const RewardItems &items)
{
	// The last item is shown as the prize and the position selects the slot, so a reply without
	// items or outside the row is dropped before it changes `draw`.
	if(position < 1 || position > CardDraw::CARDS_PER_ROW || items.empty())
		return;
	// Read before confirmCard: 1 draw left at this point means that this reply uses up the free
	// cards.
	const bool isLastFreeCard = row == CardRow::free && draw.getDrawsLeft(row) == 1;
	const bool isNewCard = draw.confirmCard(row, position);
	// A repeated reply for the same card ends here; otherwise the card would turn twice.
	if(!isNewCard)
		return;

	if(isLastFreeCard && !draw.isServerDrawing())
		showGoldRow();
	turnCard(row, position, items.back());
	showDrawsLeft();
}

void DungeonDrawUI::turnCard(CardRow row, int position, const RewardItem &prize)
{
	Node *slot = node(getSlotsNode(row)).findChild(position);
	if(!slot)
		return;
	auto *button = slot->find<MenuItem>(getCardName(row, position));
	if(button)
		button->name.clear(); // the tutorial looks for closed cards by name, so it must not find this one

	addTurningCard(*slot, button, row, prize);
	ignoreDoubleTap(*slot); // a second tap would open the tip of a prize that isn't visible yet
	addPrizeName(*slot, prize);

	// The closed card at position 3 is the display "ka3" in the effect of its row. It is removed
	// so that only the turning card remains.
	const auto &closedCards = row == CardRow::free ? closedFreeCards : closedGoldCards;
	Armature *armature = closedCards ? closedCards->getArmature() : nullptr;
	if(armature)
		armature->removeFirstDisplay("ka" + std::to_string(position));
	the<SoundManager>().playEffect("sound/ui/dungeon_draw.wav");
}

void DungeonDrawUI::addTurningCard(Node &slot, MenuItem *button, CardRow row, const RewardItem &prize)
{
	constexpr int CARD_EFFECT = 62;
	constexpr float PRIZE_SCALE = 0.8f;
	const auto icon = std::make_shared<Node>();
	// Only one prize goes in, so front() is its button. The icon is built now, but can be attached
	// only when the card's armature has loaded.
	const auto *prizeButton = static_cast<MenuItem *>(showGoodTips({prize}, *icon).front());
	icon->setScale(PRIZE_SCALE);
	const auto addPrize = [icon](Graph &card) {
		if(card.getArmature())
			card.getArmature()->attachNode("item", icon);
	};
	// Until the card has turned, its button keeps the handler that requests the card. While the
	// server is drawing, the first card to finish turning closes the screen.
	const auto onTurned = [this, button, prizeButton] {
		if(button)
			button->onTap = prizeButton->onTap; // now a tap anywhere on the card opens the tip
		if(draw.isServerDrawing())
			hideDlg();
	};
	slot.add(SceneEffect::create(CARD_EFFECT, {.removes = false,
											   .onLoaded = addPrize,
											   .onEnded = whileAlive(slot, onTurned),
											   .movement = getTurningMovement(row, prize)}));
}
