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
constexpr double CLOSES_AFTER_ALL = 1.2, NO_ANSWER = 5, TURNS = 0.2; // seconds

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

std::string boneOf(int position)
{
	return "ka" + std::to_string(position);
}
}

void DungeonDrawUI::initUI()
{
	if(const VipRow *vip = the<VipCfg>().get(the<RoleController>().get_vip())) {
		row(true).left = vip->free_barrier_draw_times;
		row(false).left = vip->gold_barrier_draw_times;
	}
	onButton("menuItemLeave", [this] { exit(); });
	for(const char *name : {"ttfGoldDrawTimes", "ttfGoldNeed", "sprCurrencyIcon", "btnExit"})
		node(name).setVisible(false);
	showTimes();
	row(true).stage = SceneEffect::create(
		row(true).background, {.removes = false, .onEnded = whileAlive(node("aniNode"), [this] { freeReady(); })});
	node("aniNode").add(row(true).stage);
}

void DungeonDrawUI::destroy(bool)
{
	the<DungeonController>().leaveDungeon();
}

void DungeonDrawUI::showTimes()
{
	for(const Row &it : rows)
		node<Label>(it.times).setText(text("dungeon.draw_left", it.left));
	const bool any = !turnedAway && (row(true).left > 0 || row(false).left > 0);
	node<Label>("btnExitLabel").setText(text(any ? "dungeon.draw_onekey" : "dungeon.draw_leave"));
}

// ---------------------------------------------------------------- the rows

void DungeonDrawUI::layCards(Row &row)
{
	const bool free = &row == &this->row(true);
	for(int position = 1; position <= CARDS; position++) {
		Node *slot = node(row.slots).findChild(position);
		if(!slot)
			continue;
		auto &touch = slot->addNew<MenuItem>();
		touch.name = cardName(free, position);
		touch.setSize(SLOT);
		touch.onTap = [this, free, position](int, MenuItem &) { tapped(free, position); };
	}
}

void DungeonDrawUI::freeReady()
{
	node("btnExit").setVisible(true);
	ignoreTapAfterReply(node("btnExit")); // a second tap on the previous screen would buy cards here
	the<GuideManager>().showGuide(GuideId::GUIDE_DUNGEON_DRAW);
	layCards(row(true));
	countDown();
	keepSubscription(
		the<Event>().Register(ON_DRAW_BARRIER_CARD_RESULT, [this](bool free, int position, const RewardItems &items) {
			result(free, position, items);
		}));
	keepSubscription(the<Event>().Register(ON_DRAW_BARRIER_CARD_FAILED, [this] { refused(); }));
	keepSubscription(the<Event>().Register(ON_REFUSED, [this](int command) {
		if(command == SCMD12511::command.number)
			mayAskAgain(); // the player can try again with more money or room in the bag
	}));
	if(row(true).left > 0)
		return;
	if(row(false).left > 0)
		prepareGold();
	else
		hideDlg();
}

// Shows the second row, once the free cards are used up.
void DungeonDrawUI::prepareGold()
{
	node("ttfGoldDrawTimes").setVisible(true);
	node("sprCurrencyIcon").setVisible(true);
	node("ttfGoldNeed").setVisible(true);
	node<Sprite>("sprCurrencyIcon")
		.setFrame(the<Frames>().find(price().currency == 1 ? "commonnew_yuanbao.png" : "commonnew_tongqian.png"));
	node<Label>("ttfGoldNeed").setText(text("dungeon.draw_tips", price().amount));
	node<MenuItem>("btnExit").setEnabled(false);
	row(false).stage = SceneEffect::create(
		row(false).background, {.removes = false, .onEnded = whileAlive(node("aniNode"), [this] { goldReady(); })});
	node("aniNode").add(row(false).stage);
}

void DungeonDrawUI::goldReady()
{
	goldStands = true;
	node<MenuItem>("btnExit").setEnabled(true);
	layCards(row(false));
	if(std::exchange(allForGold, false))
		drawAll(false);
}

// If the player has drawn nothing when the time is up, the server draws the free cards.
void DungeonDrawUI::countDown()
{
	node<Label>("ttfLeftTime").setText(std::to_string(seconds));
	node("aniNode").run(sequence(wait(1), call([this] {
									 if(--seconds > 0)
										 return countDown();
									 node<Label>("ttfLeftTime").setText("0");
									 if(!row(true).drawn.empty() || !row(false).drawn.empty())
										 return hideDlg();
									 automatic = true;
									 the<Campaign>().autoDrawBarrierCard();
									 node("aniNode").run(sequence(wait(NO_ANSWER), call([this] {
																	  if(row(true).drawn.empty())
																		  hideDlg();
																  })));
								 })));
}

// ---------------------------------------------------------------- drawing

void DungeonDrawUI::tapped(bool free, int position)
{
	if(!row(free).shown.contains(position))
		draw(free, position);
}

void DungeonDrawUI::draw(bool free, int position)
{
	if(automatic || !row(free).asked.insert(position).second)
		return;
	free ? the<Campaign>().freeDrawBarrierCard(position) : the<Campaign>().goldDrawBarrierCard(position);
}

void DungeonDrawUI::result(bool free, int position, const RewardItems &items)
{
	if(position < 1 || position > CARDS || items.empty() || !row(free).drawn.insert(position).second)
		return;
	row(free).asked.insert(position);
	lastFree = free;
	turnedAway = false;
	if(free && row(true).left == 1 && !automatic)
		prepareGold();
	row(free).left = std::max(0, row(free).left - 1);
	turnCard(free, position, items);
	showTimes();
}

void DungeonDrawUI::turnCard(bool free, int position, const RewardItems &items)
{
	Node *slot = node(row(free).slots).findChild(position);
	if(!slot)
		return;
	row(free).shown.emplace(position, items.front());
	if(Node *touch = slot->find(cardName(free, position)))
		touch->name.clear(); // the tutorial finds closed cards by their names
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
												 .movement = free	 ? "run2"
															 : goods ? "run3"
																	 : "run1"});
	slot->add(card);
	ignoreSecondTap(*slot); // a second tap would open the tip of a prize that isn't visible yet
	auto &name = slot->addNew<Label>(translateRewardItemToString(item), TextStyle{.size = 18, .outline = 2});
	name.setColor(colorOnInk(Color::GREEN));
	name.setAnchor({0.5f, 1});
	name.setPosition(0, -42);
	name.setDepth(2);
	name.setOpacity(0);
	name.run(sequence(wait(TURNS), fadeIn(TURNS))); // the card is still turning until then
	if(Armature *stage = row(free).stage ? row(free).stage->getArmature() : nullptr)
		stage->removeDisplay(boneOf(position));
	the<SoundManager>().playEffect("sound/ui/dungeon_draw.wav");
}

void DungeonDrawUI::mayAskAgain()
{
	allForGold = false; // otherwise, drawing the last free card by hand would buy the gold cards
	for(Row &it : rows)
		it.asked = it.drawn;
	turnedAway = row(true).left > 0;
	showTimes();
}

void DungeonDrawUI::refused()
{
	mayAskAgain();
	if(lastFree || the<RoleController>().get_vip() > 0)
		return showFailMsg(text("barrier.cannot_draw_anymore_card"));
	showAlert(AlertOKCancel{.content = text("barrier.draw_card_not_vip_tip"), .inFights = true, .okCallback = [] {
								the<Screens>().show("RechargeUI");
							}});
}

void DungeonDrawUI::drawAll(bool free)
{
	const auto &asked = row(free).asked;
	// Cards that are already requested count as drawn.
	int budget = row(free).left - int(asked.size() - row(free).drawn.size());
	for(int position = 1; position <= CARDS && budget > 0; position++)
		if(!asked.contains(position)) {
			draw(free, position);
			budget--;
		}
	if(!free)
		the<Scheduler>().delayCall(whileAlive(node("aniNode"), [this] { hideDlg(); }), CLOSES_AFTER_ALL);
}

// Draws all cards that are left, or leaves if there are none.
void DungeonDrawUI::exit()
{
	the<GuideManager>().finishStep(GuideId::GUIDE_DUNGEON_DRAW, 3); // the player doesn't need this lesson any more
	if(turnedAway)
		hideDlg();
	else if(row(true).left > 0) {
		allForGold = row(false).left > 0;
		drawAll(true);
	} else if(row(false).left > 0 && goldStands)
		drawAll(false);
	else
		hideDlg();
}
