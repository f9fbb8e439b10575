/*
 * Shows the player's command cards as a number and a row of pictures, explains them while the
 * button is held, and offers another one for gold. The counts come from the controller each time,
 * so the row changes only when refresh is called, and buying a card doesn't redraw it by itself.
 */
#include "features/campwar/CommandCards.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/campwar/CampWarController.h"
#include "ui/AlertManager.h"
#include "ui/Formats.h"
#include "ui/Screen.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/CountDown.h"

CommandCards::CommandCards(const DialogUI &screen) : screen(screen)
{
	// The handler keeps `this`, so the object must stay at the same address as long as the button
	// can call it.
	const auto onHold = [this](bool isHeld) {
		if(isHeld)
			showCardTip();
		else
			the<TipsManager>().hideTips();
	};
	Button::registerLongPressHandler(screen.node("btnCommandCard"), {.onHold = onHold});
}

void CommandCards::refresh()
{
	constexpr float CARD_DISTANCE = 13.6f;
	const int maxCards = CampWarController::MAX_COMMAND_CARD_NUM;
	const int ownCards = the<CampWarController>().get_campwar_data().command_card_num;
	screen.node<Label>("ttfCommandCard").setText(std::to_string(ownCards) + "/" + std::to_string(maxCards));

	Node &cardRow = screen.node("nodeOrders");
	cardRow.removeChildren();
	// The row has a picture for each possible card, and the first `ownCards` of them are lit. If
	// the player owns more than the maximum, all are lit and only the label tells the real number.
	for(int i = 0; i < maxCards; i++) {
		auto &card = cardRow.addNew<Sprite>(i < ownCards ? "campwar_order_on.png" : "campwar_order_off.png");
		card.setPosition(i * CARD_DISTANCE, i % 2 * 5); // every other card is a little higher
	}
}

// Tells when the player gets the next card, and how many he has bought today.
void CommandCards::showCardTip()
{
	constexpr Size SIZE{300, 84};
	constexpr Vec2 CENTRE{SIZE.width / 2, SIZE.height / 2};
	constexpr float HALF_LINE = 14;
	const CampWarData &data = the<CampWarController>().get_campwar_data();
	const auto tip = std::make_shared<Node>();
	tip->setSize(SIZE);
	tip->addNew<Panel>("common_tipskuang.png", SIZE).setPosition(CENTRE.x, CENTRE.y);

	// The label starts empty because countDown writes its text, putting the remaining time into a
	// sentence.
	auto &nextCardTime = tip->addNew<Label>("", TextStyle{.size = 16});
	// The tip is 84 high, so the two lines stand at 56 and 28, which is 14 above and below its
	// middle.
	nextCardTime.setPosition(CENTRE.x, CENTRE.y + HALF_LINE);
	countDown(nextCardTime, data.nextCard,
			  [](double seconds) { return text("campwar.command_card_recover_tips_1", format_time(seconds)); });

	auto &purchases = tip->addNew<Label>(text("campwar.command_card_recover_tips_2", data.command_card_buy_times),
										 TextStyle{.size = 16});
	purchases.setPosition(CENTRE.x, CENTRE.y - HALF_LINE);
	the<TipsManager>().showTips(TipsType::eCustom, tip, screen.node("btnCommandCard"));
}

void CommandCards::askToBuyCard()
{
	// The price goes only to the alert, as the request to buy carries no amount. The flag for
	// buying without a question belongs to the controller, so it outlasts this screen.
	constexpr int PRICE = 10;
	showUseGoldAlert({.goldNum = PRICE,
					  .content = text("campwar.buy_command_card_confirm"),
					  .buy = [] { the<CampWarController>().buy_command_card(); },
					  .notPrompt = &the<CampWarController>().buysCardsUnasked});
}
