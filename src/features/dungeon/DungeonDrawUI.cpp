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
	static const DrawPrice DEFAULT_PRICE;
	const BarrierRow *row = the<BarrierCfg>().get(the<DungeonController>().getCurBarrier());
	return row ? row->gold_draw_need : DEFAULT_PRICE;
}

std::string getCardName(bool isFree, int position)
{
	return (isFree ? "freeCard" : "goldCard") + std::to_string(position);
}

std::string getCardBone(int position)
{
	return "ka" + std::to_string(position);
}
}

void DungeonDrawUI::initUI()
{
	if(const VipRow *vip = the<VipCfg>().get(the<RoleController>().get_vip())) {
		freeRow.drawsLeft = vip->free_barrier_draw_times;
		goldRow.drawsLeft = vip->gold_barrier_draw_times;
	}

	onButton("menuItemLeave", [this] { drawAllOrLeave(); });
	for(const char *name : {"ttfGoldDrawTimes", "ttfGoldNeed", "sprCurrencyIcon", "btnExit"})
		node(name).setVisible(false);
	showDrawsLeft();

	freeRow.background =
		SceneEffect::create(freeRow.backgroundEffect,
							{.removes = false, .onEnded = whileAlive(node("aniNode"), [this] { onFreeRowShown(); })});
	node("aniNode").add(freeRow.background);
}

void DungeonDrawUI::destroy(bool)
{
	the<DungeonController>().leaveDungeon();
}

void DungeonDrawUI::showDrawsLeft()
{
	for(const Row *row : {&freeRow, &goldRow})
		node<Label>(row->drawsLeftLabel).setText(text("dungeon.draw_left", row->drawsLeft));
	const bool canDraw = !isFreeCardRefused && (freeRow.drawsLeft > 0 || goldRow.drawsLeft > 0);
	node<Label>("btnExitLabel").setText(text(canDraw ? "dungeon.draw_onekey" : "dungeon.draw_leave"));
}

// ---------------------------------------------------------------- the two rows of cards

void DungeonDrawUI::makeCardsTappable(Row &row)
{
	constexpr Size CARD_SIZE{132, 175};
	const bool isFree = &row == &freeRow;
	for(int position = 1; position <= CARDS; position++) {
		Node *slot = node(row.slotsNode).findChild(position);
		if(!slot)
			continue;
		auto &button = slot->addNew<MenuItem>();
		button.name = getCardName(isFree, position);
		button.setSize(CARD_SIZE);
		button.onTap = [this, isFree, position](int, MenuItem &) { onCardTapped(isFree, position); };
	}
}

void DungeonDrawUI::onFreeRowShown()
{
	node("btnExit").setVisible(true);
	ignoreImpatientTap(node("btnExit")); // a second tap on the previous screen would buy cards here
	the<GuideManager>().showGuide(GuideId::GUIDE_DUNGEON_DRAW);
	makeCardsTappable(freeRow);
	countDownToClosing();

	keepSubscription(
		the<Event>().Register(ON_DRAW_BARRIER_CARD_RESULT, [this](bool isFree, int position, const RewardItems &items) {
			onCardDrawn(isFree, position, items);
		}));
	keepSubscription(the<Event>().Register(ON_DRAW_BARRIER_CARD_FAILED, [this] { onNoDrawLeft(); }));
	keepSubscription(the<Event>().Register(ON_REFUSED, [this](int command) {
		if(command == BarrierCardDrawn::command.number)
			allowNewRequests(); // the player can try again with more money or room in the bag
	}));

	if(freeRow.drawsLeft > 0)
		return;
	if(goldRow.drawsLeft > 0)
		showGoldRow();
	else
		hideDlg();
}

// Shows the second row, once the free cards are used up.
void DungeonDrawUI::showGoldRow()
{
	node("ttfGoldDrawTimes").setVisible(true);
	node("sprCurrencyIcon").setVisible(true);
	node("ttfGoldNeed").setVisible(true);
	const DrawPrice &price = getGoldDrawPrice();
	const bool costsGold = price.currency == 1;
	node<Sprite>("sprCurrencyIcon")
		.setFrame(the<Frames>().find(costsGold ? "commonnew_yuanbao.png" : "commonnew_tongqian.png"));
	node<Label>("ttfGoldNeed").setText(text("dungeon.draw_tips", price.amount));
	node<MenuItem>("btnExit").setEnabled(false);

	goldRow.background =
		SceneEffect::create(goldRow.backgroundEffect,
							{.removes = false, .onEnded = whileAlive(node("aniNode"), [this] { onGoldRowShown(); })});
	node("aniNode").add(goldRow.background);
}

void DungeonDrawUI::onGoldRowShown()
{
	isGoldRowShown = true;
	node<MenuItem>("btnExit").setEnabled(true);
	makeCardsTappable(goldRow);
	if(drawsAllGoldCards) {
		drawsAllGoldCards = false;
		requestRemainingCards(goldRow);
	}
}

void DungeonDrawUI::countDownToClosing()
{
	node<Label>("ttfLeftTime").setText(std::to_string(seconds));
	const auto onSecondPassed = [this] {
		seconds--;
		if(seconds > 0)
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
	const bool hasDrawn = !freeRow.drawn.empty() || !goldRow.drawn.empty();
	if(hasDrawn)
		return hideDlg();

	automatic = true;
	the<Campaign>().autoDrawBarrierCard();
	const auto closeWithoutReply = [this] {
		if(freeRow.drawn.empty())
			hideDlg();
	};
	node("aniNode").run(sequence(wait(MAX_REPLY_SECONDS), call(closeWithoutReply)));
}

// ---------------------------------------------------------------- drawing

void DungeonDrawUI::onCardTapped(bool isFree, int position)
{
	if(!getCardRow(isFree).shownRewards.contains(position))
		requestCard(isFree, position);
}

void DungeonDrawUI::requestCard(bool isFree, int position)
{
	if(automatic)
		return;
	const bool isNewRequest = getCardRow(isFree).requested.insert(position).second;
	if(!isNewRequest)
		return;
	if(isFree)
		the<Campaign>().freeDrawBarrierCard(position);
	else
		the<Campaign>().goldDrawBarrierCard(position);
}

void DungeonDrawUI::onCardDrawn(bool isFree, int position, const RewardItems &items)
{
	if(position < 1 || position > CARDS || items.empty())
		return;
	Row &row = getCardRow(isFree);
	const bool isNewCard = row.drawn.insert(position).second;
	if(!isNewCard)
		return;

	row.requested.insert(position);
	lastFree = isFree;
	isFreeCardRefused = false;
	const bool isLastFreeCard = isFree && row.drawsLeft == 1;
	if(isLastFreeCard && !automatic)
		showGoldRow();
	row.drawsLeft = std::max(0, row.drawsLeft - 1);
	turnCard(isFree, position, items);
	showDrawsLeft();
}

void DungeonDrawUI::turnCard(bool isFree, int position, const RewardItems &items)
{
	Row &row = getCardRow(isFree);
	Node *slot = node(row.slotsNode).findChild(position);
	if(!slot)
		return;
	row.shownRewards.emplace(position, items.front());
	if(Node *button = slot->find(getCardName(isFree, position)))
		button->name.clear(); // the tutorial looks for closed cards by name, so it must not find this one

	const RewardItem prize = items.back();
	addTurningCard(*slot, isFree, prize);
	ignoreDoubleTap(*slot); // a second tap would open the tip of a prize that isn't visible yet
	addPrizeName(*slot, prize);

	Armature *closedCards = row.background ? row.background->getArmature() : nullptr;
	if(closedCards)
		closedCards->removeFirstDisplay(getCardBone(position));
	the<SoundManager>().playEffect("sound/ui/dungeon_draw.wav");
}

void DungeonDrawUI::addTurningCard(Node &slot, bool isFree, const RewardItem &prize)
{
	constexpr int CARD_EFFECT = 62;
	const auto addPrize = [prize](Graph &card) {
		auto icon = std::make_shared<Node>();
		showGoodTips({prize}, *icon);
		icon->setScale(0.8f);
		if(card.getArmature())
			card.getArmature()->attachNode("item", icon);
	};
	const auto onTurned = [this] {
		if(automatic)
			hideDlg();
	};

	const bool isGoods = the<GoodsCfg>().get(adaptToPlayerCareer(prize).goods_id) != nullptr;
	const char *movement = "run1";
	if(isFree)
		movement = "run2";
	else if(isGoods)
		movement = "run3";
	slot.add(SceneEffect::create(
		CARD_EFFECT,
		{.removes = false, .onLoaded = addPrize, .onEnded = whileAlive(slot, onTurned), .movement = movement}));
}

void DungeonDrawUI::addPrizeName(Node &slot, const RewardItem &prize)
{
	constexpr double TURN_SECONDS = 0.2; // how long the card takes to turn
	auto &name = slot.addNew<Label>(translateRewardItemToString(prize), TextStyle{.size = 18, .outline = 2});
	name.setColor(colorOnDarkBackground(Color::GREEN));
	name.setAnchor({0.5f, 1});
	name.setPosition(0, -42);
	name.setDepth(2);
	name.setOpacity(0);
	name.run(sequence(wait(TURN_SECONDS), fadeIn(TURN_SECONDS)));
}

void DungeonDrawUI::allowNewRequests()
{
	drawsAllGoldCards = false; // otherwise, drawing the last free card by hand would buy the gold cards
	for(Row *row : {&freeRow, &goldRow})
		row->requested = row->drawn;
	isFreeCardRefused = freeRow.drawsLeft > 0;
	showDrawsLeft();
}

void DungeonDrawUI::onNoDrawLeft()
{
	allowNewRequests();
	if(lastFree || the<RoleController>().get_vip() > 0)
		return showFailMsg(text("barrier.cannot_draw_anymore_card"));
	showAlert(AlertOKCancel{.content = text("barrier.draw_card_not_vip_tip"), .inFights = true, .okCallback = [] {
								the<Screens>().show("RechargeUI");
							}});
}

void DungeonDrawUI::requestRemainingCards(const Row &row)
{
	constexpr double CLOSE_DELAY = 1.2; // seconds from the request for the last cards until the screen closes
	const bool isFree = &row == &freeRow;
	const int unconfirmed = row.requested.size() - row.drawn.size();
	int possibleRequests = row.drawsLeft - unconfirmed;
	for(int position = 1; position <= CARDS && possibleRequests > 0; position++)
		if(!row.requested.contains(position)) {
			requestCard(isFree, position);
			possibleRequests--;
		}
	if(!isFree)
		the<Scheduler>().delayCall(whileAlive(node("aniNode"), [this] { hideDlg(); }), CLOSE_DELAY);
}

// Draws all cards that are left, or leaves if there are none.
void DungeonDrawUI::drawAllOrLeave()
{
	the<GuideManager>().finishStep(GuideId::GUIDE_DUNGEON_DRAW, 3); // the player doesn't need this lesson any more
	if(isFreeCardRefused)
		hideDlg();
	else if(freeRow.drawsLeft > 0) {
		drawsAllGoldCards = goldRow.drawsLeft > 0;
		requestRemainingCards(freeRow);
	} else if(goldRow.drawsLeft > 0 && isGoldRowShown)
		requestRemainingCards(goldRow);
	else
		hideDlg();
}
