#include "features/reward/LoginRewardUI.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/RewardCfg.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/reward/RewardController.h"
#include "scene/Dress.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"

namespace {
constexpr double MOVE = 0.2; // seconds
// Tags of the nodes that mark positions for the cards. While no card is open, each card is at HOME + its number. An
// open card is at FIRST. The cards before it are hidden at BEFORE, those after it at AFTER.
constexpr int HOME = 10, BEFORE = 10, FIRST = 11, AFTER = 15;
constexpr int LAST_DAY = 7, FIGURE = 305, WINGS = 1, FRAME = 37, SHOWN = 255;
constexpr const char *NAMES[] = {"第一天", "第二天", "第三天", "第七天"};

int getCardDay(int card)
{
	return card == std::ssize(NAMES) ? LAST_DAY : card;
}

GiftState getCardState(int card)
{
	const auto &gifts = the<RewardController>().getRewards().seven_login_rewards;
	return card <= std::ssize(gifts) ? GiftState(gifts[card - 1].state) : GiftState::early;
}

RewardItems getCardGifts(int card)
{
	const auto &all = the<RewardCfg>().getSevenLoginReward();
	const auto it = all.find(getCardDay(card));
	return it == all.end() ? RewardItems() : rewardsStrToRewardItems(it->second.rewards);
}

// Adds a bright frame to an icon.
void mark(Node &icon)
{
	constexpr float ROOM = 10, WIDE = 204, HIGH = 104; // margin of the frame, and the size of its figure
	const auto frame = RoleGraph::create(FRAME);
	const Size size = icon.size();
	frame->setPosition(size.width / 2, size.height / 2);
	frame->setScale((size.width + ROOM) / WIDE, (size.height + ROOM) / HIGH);
	frame->runAnimation("run");
	icon.add(frame);
}

// Shows only the gift's picture, without the icon's background.
void showThing(Node &place, const RewardItem &gift)
{
	const auto icon = translateRewardItemToSprite(gift, {.glow = false, .count = false});
	if(Sprite *thing = icon->picture ? icon->picture : icon->tipsMarker) {
		thing->setPosition({});
		thing->moveInto(place);
	}
}
}

std::vector<int> LoginRewardUI::onPullData()
{
	the<RewardController>().requestRewardStates();
	return replyCommandNumbers<SCMD13029>();
}

void LoginRewardUI::initUI()
{
	for(int card = 1; card <= CARDS; card++)
		createCard(card);
	keepSubscription(the<GameSocket>().subscribeTo<SCMD13028>([](const SCMD13028 &) {
		if(the<RewardController>().hasNewLoginGift())
			the<RewardController>().requestRewardStates();
	}));
}

void LoginRewardUI::createCard(int card)
{
	Node &place = *node("nodeCatalog").findChild(card);
	getCard(card) = {&place,
					 Layout::load("ui/loginRewardCard",
								  {{"menuItemCheckDetail", withClickSound([this, card] { onCardTapped(card); })}})};
	Layout &form = *getCard(card).form;
	place.add(form.root());
	place.passOpacityToChildren(true);
	form.root()->passOpacityToChildren(true);
	place.setPosition(node("nodeCatalog").findChild(HOME + card)->position());
	form.node<Label>("ttfDay").setText(NAMES[card - 1]);
	if(getCardDay(card) == LAST_DAY) {
		const auto figure = RoleGraph::create(FIGURE);
		dress(*figure, {.wing = WINGS});
		form.node("nodeFigure").add(figure);
	} else if(const auto gifts = getCardGifts(card); !gifts.empty())
		showThing(form.node("nodeGift"), gifts.front());
}

void LoginRewardUI::refresh()
{
	for(int card = 1; card <= CARDS; card++)
		showCardState(card);
	if(openedCard)
		showDetail();
}

void LoginRewardUI::showCardState(int card)
{
	Layout &form = *getCard(card).form;
	const GiftState state = getCardState(card);
	const bool waits = state == GiftState::claimable, isOpen = card == openedCard;
	form.node<Sprite>("sprLeaf").setFrame(waits						  ? "folding_leaf_on.png"
										  : state == GiftState::early ? "folding_leaf_off.png"
																	  : "folding_leaf.png");
	form.node<Panel>("sprName").setFrame(waits ? "folding_name_on.png" : "folding_name.png");
	form.node("nodeFigure").setVisible(!isOpen);
	form.node("sprWaits").setVisible(waits);
	form.node("sprGot").setVisible(state == GiftState::taken);
	const bool green = waits && !isOpen;
	form.node<MenuItem>("btnCard").setFrames(green ? "common_btn_green.png" : "common_btn_dark.png",
											 green ? "common_btn_green_on.png" : "common_btn_dark_on.png");
	form.node<Label>("ttfCard").setText(text(isOpen	 ? "reward.login_return_back"
											 : waits ? "reward.get_login_reward"
													 : "reward.check_detail"));
}

// ---------------------------------------------------------------- opening and closing a card

void LoginRewardUI::onCardTapped(int card)
{
	if(isMoving || taps.isSecondTap())
		return;
	isMoving = true;
	openedCard ? closeCard() : openCard(card);
}

void LoginRewardUI::openCard(int card)
{
	openedCard = card;
	for(int other = 1; other <= CARDS; other++)
		if(other == card)
			moveCard(other, FIRST, SHOWN);
		else
			moveCard(other, other < card ? BEFORE : AFTER, 0);
	detail =
		Layout::load("ui/loginRewardDetail", {{"menuItemGetReward", [this](int, Node &) {
												   if(!isMoving)
													   the<RewardController>().takeSevenDayGift(getCardDay(openedCard));
											   }}});
	getCard(card).place->add(detail->root());
	detail->root()->setScale(0);
	detail->root()->run(scaleTo(MOVE, 1));
	refresh();
}

void LoginRewardUI::closeCard()
{
	detail->root()->remove();
	detail = nullptr;
	openedCard = 0;
	for(int card = 1; card <= CARDS; card++)
		moveCard(card, HOME + card, SHOWN);
	refresh();
}

void LoginRewardUI::moveCard(int card, int positionTag, int opacity)
{
	Node &place = *getCard(card).place;
	place.setVisible(true);
	place.run(fadeTo(MOVE, opacity));
	place.run(
		sequence(moveTo(MOVE, node("nodeCatalog").findChild(positionTag)->position()), call([this, &place, opacity] {
					 place.setVisible(opacity > 0);
					 isMoving = false;
				 })));
}

void LoginRewardUI::showDetail()
{
	const GiftState state = getCardState(openedCard);
	const bool taken = state == GiftState::taken;
	Node &picture = detail->node("nodeAd"), &gifts = detail->node("nodeReward");
	picture.removeChildren();
	gifts.removeChildren();
	auto &shown = picture.addNew<Sprite>();
	if(shown.setFrame("ui/denglusongdali_" + std::to_string(getCardDay(openedCard)) + ".jpg"))
		shown.stretchTo(picture.size());
	shown.setPosition(picture.size().width / 2, picture.size().height / 2);
	const auto icons = showGoodTips(getCardGifts(openedCard), gifts, {.gap = 20, .align = Align::start});
	if(!taken && !icons.empty())
		mark(*icons.front());
	detail->node("btnGetReward").setVisible(!taken);
	detail->node<MenuItem>("btnGetReward").setEnabled(state == GiftState::claimable);
	detail->node<Label>("labelGetReward").setText(text("alert.get"));
	detail->node("sprGot").setVisible(taken);
}
