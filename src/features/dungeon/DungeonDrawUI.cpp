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
#include "ui/NodeTools.h"
#include "ui/ReplyEvents.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int CARD = 62;
constexpr Size SLOT{132, 175};
// In seconds. CLOSES_AFTER_ALL: from the request for the last cards until the screen closes. NO_ANSWER: how long the
// screen waits for a reply. TURNS: how long a card takes to turn.
constexpr double CLOSES_AFTER_ALL = 1.2, NO_ANSWER = 5, TURNS = 0.2;

const DrawPrice &price()
{
	static const DrawPrice USUAL;
	const BarrierRow *row = the<BarrierCfg>().get(the<DungeonController>().getCurBarrier());
	return row ? row->gold_draw_need : USUAL;
}

std::string cardName(bool free, int position)
{
	return (free ? "freeCard" : "goldCard") + std::to_string(position);
}

std::string getCardBone(int position)
{
	return "ka" + std::to_string(position);
}
}

void DungeonDrawUI::initUI()
{
	if(const VipRow *vip = the<VipCfg>().get(the<RoleController>().get_vip())) {
		getCardRow(true).left = vip->free_barrier_draw_times;
		getCardRow(false).left = vip->gold_barrier_draw_times;
	}
	onButton("menuItemLeave", [this] { drawAllOrLeave(); });
	for(const char *name : {"ttfGoldDrawTimes", "ttfGoldNeed", "sprCurrencyIcon", "btnExit"})
		node(name).setVisible(false);
	showDrawsLeft();
	getCardRow(true).stage =
		SceneEffect::create(getCardRow(true).background,
							{.removes = false, .onEnded = whileAlive(node("aniNode"), [this] { onFreeRowShown(); })});
	node("aniNode").add(getCardRow(true).stage);
}

void DungeonDrawUI::destroy(bool)
{
	the<DungeonController>().leaveDungeon();
}

void DungeonDrawUI::showDrawsLeft()
{
	for(const Row &it : rows)
		node<Label>(it.times).setText(text("dungeon.draw_left", it.left));
	const bool any = !isFreeCardRefused && (getCardRow(true).left > 0 || getCardRow(false).left > 0);
	node<Label>("btnExitLabel").setText(text(any ? "dungeon.draw_onekey" : "dungeon.draw_leave"));
}

// ---------------------------------------------------------------- the two rows of cards

void DungeonDrawUI::makeCardsTappable(Row &row)
{
	const bool free = &row == &this->getCardRow(true);
	for(int position = 1; position <= CARDS; position++) {
		Node *slot = node(row.slots).findChild(position);
		if(!slot)
			continue;
		auto &touch = slot->addNew<MenuItem>();
		touch.name = cardName(free, position);
		touch.setSize(SLOT);
		touch.onTap = [this, free, position](int, MenuItem &) { onCardTapped(free, position); };
	}
}

void DungeonDrawUI::onFreeRowShown()
{
	node("btnExit").setVisible(true);
	ignoreTapAfterReply(node("btnExit")); // a second tap on the previous screen would buy cards here
	the<GuideManager>().showGuide(GuideId::GUIDE_DUNGEON_DRAW);
	makeCardsTappable(getCardRow(true));
	countDownToClosing();
	keepSubscription(
		the<Event>().Register(ON_DRAW_BARRIER_CARD_RESULT, [this](bool free, int position, const RewardItems &items) {
			onCardDrawn(free, position, items);
		}));
	keepSubscription(the<Event>().Register(ON_DRAW_BARRIER_CARD_FAILED, [this] { onNoDrawLeft(); }));
	keepSubscription(the<Event>().Register(ON_REFUSED, [this](int command) {
		if(command == SCMD12511::command.number)
			allowNewRequests(); // the player can try again with more money or room in the bag
	}));
	if(getCardRow(true).left > 0)
		return;
	if(getCardRow(false).left > 0)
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
	node<Sprite>("sprCurrencyIcon")
		.setFrame(the<Frames>().find(price().currency == 1 ? "commonnew_yuanbao.png" : "commonnew_tongqian.png"));
	node<Label>("ttfGoldNeed").setText(text("dungeon.draw_tips", price().amount));
	node<MenuItem>("btnExit").setEnabled(false);
	getCardRow(false).stage =
		SceneEffect::create(getCardRow(false).background,
							{.removes = false, .onEnded = whileAlive(node("aniNode"), [this] { onGoldRowShown(); })});
	node("aniNode").add(getCardRow(false).stage);
}

void DungeonDrawUI::onGoldRowShown()
{
	isGoldRowShown = true;
	node<MenuItem>("btnExit").setEnabled(true);
	makeCardsTappable(getCardRow(false));
	if(std::exchange(drawsAllGoldCards, false))
		requestRemainingCards(false);
}

// If the player has drawn nothing when the time is up, the server draws the free cards.
void DungeonDrawUI::countDownToClosing()
{
	node<Label>("ttfLeftTime").setText(std::to_string(seconds));
	node("aniNode").run(sequence(wait(1), call([this] {
									 if(--seconds > 0)
										 return countDownToClosing();
									 node<Label>("ttfLeftTime").setText("0");
									 if(!getCardRow(true).drawn.empty() || !getCardRow(false).drawn.empty())
										 return hideDlg();
									 automatic = true;
									 the<Campaign>().autoDrawBarrierCard();
									 node("aniNode").run(sequence(wait(NO_ANSWER), call([this] {
																	  if(getCardRow(true).drawn.empty())
																		  hideDlg();
																  })));
								 })));
}

// ---------------------------------------------------------------- drawing

void DungeonDrawUI::onCardTapped(bool isFree, int position)
{
	if(!getCardRow(isFree).shown.contains(position))
		requestCard(isFree, position);
}

void DungeonDrawUI::requestCard(bool isFree, int position)
{
	if(automatic || !getCardRow(isFree).requested.insert(position).second)
		return;
	isFree ? the<Campaign>().freeDrawBarrierCard(position) : the<Campaign>().goldDrawBarrierCard(position);
}

void DungeonDrawUI::onCardDrawn(bool isFree, int position, const RewardItems &items)
{
	if(position < 1 || position > CARDS || items.empty() || !getCardRow(isFree).drawn.insert(position).second)
		return;
	getCardRow(isFree).requested.insert(position);
	lastFree = isFree;
	isFreeCardRefused = false;
	if(isFree && getCardRow(true).left == 1 && !automatic)
		showGoldRow();
	getCardRow(isFree).left = std::max(0, getCardRow(isFree).left - 1);
	turnCard(isFree, position, items);
	showDrawsLeft();
}

void DungeonDrawUI::turnCard(bool isFree, int position, const RewardItems &items)
{
	Node *slot = node(getCardRow(isFree).slots).findChild(position);
	if(!slot)
		return;
	getCardRow(isFree).shown.emplace(position, items.front());
	if(Node *touch = slot->find(cardName(isFree, position)))
		touch->name.clear(); // the tutorial looks for closed cards by name, so it must not find this one
	const RewardItem item = items.back();
	const auto fill = [item](Graph &card) {
		auto place = std::make_shared<Node>();
		showGoodTips({item}, *place);
		place->setScale(0.8f);
		if(card.getArmature())
			card.getArmature()->attachNode("item", place);
	};
	const bool goods = the<GoodsCfg>().get(adaptToPlayerCareer(item).goods_id) != nullptr;
	const auto card = SceneEffect::create(CARD, {.removes = false,
												 .onLoaded = fill,
												 .onEnded = whileAlive(*slot,
																	   [this] {
																		   if(automatic)
																			   hideDlg();
																	   }),
												 .movement = isFree	 ? "run2"
															 : goods ? "run3"
																	 : "run1"});
	slot->add(card);
	ignoreSecondTap(*slot); // a second tap would open the tip of a prize that isn't visible yet
	auto &name = slot->addNew<Label>(translateRewardItemToString(item), TextStyle{.size = 18, .outline = 2});
	name.setColor(colorOnDarkBackground(Color::GREEN));
	name.setAnchor({0.5f, 1});
	name.setPosition(0, -42);
	name.setDepth(2);
	name.setOpacity(0);
	name.run(sequence(wait(TURNS), fadeIn(TURNS))); // the card is still turning until then
	if(Armature *stage = getCardRow(isFree).stage ? getCardRow(isFree).stage->getArmature() : nullptr)
		stage->removeFirstDisplay(getCardBone(position));
	the<SoundManager>().playEffect("sound/ui/dungeon_draw.wav");
}

void DungeonDrawUI::allowNewRequests()
{
	drawsAllGoldCards = false; // otherwise, drawing the last free card by hand would buy the gold cards
	for(Row &it : rows)
		it.requested = it.drawn;
	isFreeCardRefused = getCardRow(true).left > 0;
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

void DungeonDrawUI::requestRemainingCards(bool areFree)
{
	const auto &asked = getCardRow(areFree).requested;
	// Cards that are already requested count as drawn.
	int budget = getCardRow(areFree).left - int(asked.size() - getCardRow(areFree).drawn.size());
	for(int position = 1; position <= CARDS && budget > 0; position++)
		if(!asked.contains(position)) {
			requestCard(areFree, position);
			budget--;
		}
	if(!areFree)
		the<Scheduler>().delayCall(whileAlive(node("aniNode"), [this] { hideDlg(); }), CLOSES_AFTER_ALL);
}

// Draws all cards that are left, or leaves if there are none.
void DungeonDrawUI::drawAllOrLeave()
{
	the<GuideManager>().finishStep(GuideId::GUIDE_DUNGEON_DRAW, 3); // the player doesn't need this lesson any more
	if(isFreeCardRefused)
		hideDlg();
	else if(getCardRow(true).left > 0) {
		drawsAllGoldCards = getCardRow(false).left > 0;
		requestRemainingCards(true);
	} else if(getCardRow(false).left > 0 && isGoldRowShown)
		requestRemainingCards(false);
	else
		hideDlg();
}
