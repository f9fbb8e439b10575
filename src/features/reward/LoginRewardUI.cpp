/*
 * Shows four cards with login gifts, of which one at a time can be open. The cards are built once,
 * and refresh() then derives their look from the lists in RewardController and from openedCard. A
 * tap either opens a card, which slides the others out of view and adds a detail layout to it, or
 * closes the open one. isMoving blocks further taps until the cards have arrived. Taking a gift
 * only sends a request: the new state shows up with a later refresh.
 */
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
constexpr double MOVE_SECONDS = 0.2;
// Tags of the nodes that mark positions for the cards. While no card is open, each card is at HOME + its number. An
// open card is at FIRST. The cards before it are hidden at BEFORE, those after it at AFTER.
constexpr int HOME = 10, BEFORE = 10, FIRST = 11, AFTER = 15;
constexpr int OPAQUE = 255;
constexpr int WINGS_DAY = 7;
constexpr struct {
	int day;
	const char *name;
} CARD_DAYS[] = {{1, "第一天"}, {2, "第二天"}, {3, "第三天"}, {WINGS_DAY, "第七天"}};

// Cards are numbered from 1, and their number isn't the day: card 4 stands for day 7. The reward
// table and the requests need the day.
int getCardDay(int card)
{
	return CARD_DAYS[card - 1].day;
}

GiftState getCardState(int card)
{
	// The server's list is indexed by card, not by day. A card beyond its end counts as early,
	// which covers the time before the first reply, when the list is empty.
	const auto &gifts = the<RewardController>().getRewards().seven_login_rewards;
	return card <= std::ssize(gifts) ? GiftState(gifts[card - 1].state) : GiftState::early;
}

RewardItems getCardGifts(int card)
{
	const auto &rewardRows = the<RewardCfg>().getSevenLoginReward();
	const auto rewardRow = rewardRows.find(getCardDay(card));
	// A day that is missing from the table gives an empty list, so callers check before they use
	// the first gift.
	return rewardRow == rewardRows.end() ? RewardItems() : rewardsStrToRewardItems(rewardRow->second.rewards);
}

void addBrightFrame(Node &icon)
{
	constexpr int FRAME_FIGURE = 37;
	constexpr float FIGURE_WIDTH = 204, FIGURE_HEIGHT = 104, MARGIN = 10;
	const auto frame = RoleGraph::create(FRAME_FIGURE);
	const Size size = icon.size();
	frame->setPosition(size.width / 2, size.height / 2);
	// Width and height are scaled separately to make the frame 10 larger than the icon each way.
	// An icon of 80 x 80 gives 90 / 204 = 0.44 and 90 / 104 = 0.87.
	frame->setScale((size.width + MARGIN) / FIGURE_WIDTH, (size.height + MARGIN) / FIGURE_HEIGHT);
	frame->runAnimation("run");
	icon.add(frame);
}

// Shows only the gift's picture, without the icon's background.
void showGiftPicture(Node &place, const RewardItem &gift)
{
	const auto icon = translateRewardItemToSprite(gift, {.glow = false, .count = false});
	// An icon without a picture shows its tipsMarker instead. If it has neither, the place stays
	// empty.
	Sprite *picture = icon->picture ? icon->picture : icon->tipsMarker;
	if(picture) {
		picture->setPosition({});
		picture->moveInto(place);
	}
}

const char *getLeafFrame(GiftState state)
{
	switch(state) {
	case GiftState::claimable: return "folding_leaf_on.png";
	case GiftState::early: return "folding_leaf_off.png";
	// Covers taken gifts, and also any number from the server that is no GiftState.
	default: return "folding_leaf.png";
	}
}
}

std::vector<int> LoginRewardUI::onPullData()
{
	the<RewardController>().requestRewardStates();
	return replyCommandNumbers<WelfareGifts>();
}

void LoginRewardUI::initUI()
{
	for(int card = 1; card <= CARDS; card++)
		createCard(card);
	// The counts can announce a login gift that the lists don't contain yet. Only then are the
	// lists requested again.
	keepSubscription(the<GameSocket>().subscribeTo<ClaimableRewardCounts>([](const ClaimableRewardCounts &) {
		if(the<RewardController>().hasNewLoginGift())
			the<RewardController>().requestRewardStates();
	}));
}

void LoginRewardUI::createCard(int card)
{
	constexpr int FIGURE = 305, WINGS = 1;
	// The children tagged 1 to 4 hold the cards. Those tagged from 10 on only mark positions.
	Node &place = *node("nodeCatalog").findChild(card);
	const auto layout = Layout::load("ui/loginRewardCard",
									 {{"menuItemCheckDetail", withClickSound([this, card] { onCardTapped(card); })}});
	getCard(card) = {&place, layout};
	place.add(layout->root());
	// moveCard fades the place itself. Both calls are needed to hand its opacity down, first to
	// the layout's root and then to what the root contains.
	place.passOpacityToChildren(true);
	layout->root()->passOpacityToChildren(true);
	place.setPosition(node("nodeCatalog").findChild(HOME + card)->position());
	layout->node<Label>("ttfDay").setText(CARD_DAYS[card - 1].name);

	// The gift is a pair of wings, which a figure wears.
	if(getCardDay(card) == WINGS_DAY) {
		const auto figure = RoleGraph::create(FIGURE);
		dress(*figure, {.wing = WINGS});
		layout->node("nodeFigure").add(figure);
		return;
	}
	const auto gifts = getCardGifts(card);
	if(!gifts.empty())
		showGiftPicture(layout->node("nodeGift"), gifts.front());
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
	Layout &layout = *getCard(card).layout;
	const GiftState state = getCardState(card);
	const bool isClaimable = state == GiftState::claimable;
	layout.node<Sprite>("sprLeaf").setFrame(getLeafFrame(state));
	layout.node<Panel>("sprName").setFrame(isClaimable ? "folding_name_on.png" : "folding_name.png");
	// The figure would stand in the way of the details, so it is hidden while its card is open.
	layout.node("nodeFigure").setVisible(card != openedCard);
	layout.node("sprWaits").setVisible(isClaimable);
	layout.node("sprGot").setVisible(state == GiftState::taken);
	showCardButton(card);
}

void LoginRewardUI::showCardButton(int card)
{
	Layout &layout = *getCard(card).layout;
	auto &button = layout.node<MenuItem>("btnCard");
	auto &label = layout.node<Label>("ttfCard");
	const bool isOpen = card == openedCard, isClaimable = getCardState(card) == GiftState::claimable;
	// Green invites the player to take a gift. An open card gets the dark button even if its gift
	// is claimable, because there the button only leads back.
	if(isClaimable && !isOpen)
		button.setFrames("common_btn_green.png", "common_btn_green_on.png");
	else
		button.setFrames("common_btn_dark.png", "common_btn_dark_on.png");

	if(isOpen)
		label.setText(text("reward.login_return_back"));
	else
		label.setText(text(isClaimable ? "reward.get_login_reward" : "reward.check_detail"));
}

// ---------------------------------------------------------------- opening and closing a card

void LoginRewardUI::onCardTapped(int card)
{
	// isMoving covers the running animation, and the filter covers quick taps outside it.
	if(isMoving || !taps.acceptTap())
		return;
	// Cleared in moveCard when a card arrives. Both branches below move cards, so the screen can't
	// stay blocked.
	isMoving = true;
	// While a card is open, the number of the tapped card doesn't matter: the tap closes the open
	// one.
	if(openedCard)
		closeCard();
	else
		openCard(card);
}

void LoginRewardUI::openCard(int card)
{
	openedCard = card;
	// If card 3 opens, cards 1 and 2 fade out towards tag 10, card 3 goes to tag 11 and card 4
	// fades out towards tag 15.
	for(int i = 1; i <= CARDS; i++) {
		if(i == card)
			moveCard(i, FIRST, OPAQUE);
		else
			moveCard(i, i < card ? BEFORE : AFTER, 0);
	}
	// The details must exist before refresh(), which fills them as soon as openedCard is set.
	createDetail(card);
	refresh();
}

void LoginRewardUI::createDetail(int card)
{
	// The card is captured by value, so the request keeps its day whatever happens to openedCard.
	// Card 4 asks for day 7.
	const auto takeGift = [this, card](int, Node &) {
		if(!isMoving)
			the<RewardController>().takeSevenDayGift(getCardDay(card));
	};
	detail = Layout::load("ui/loginRewardDetail", {{"menuItemGetReward", takeGift}});
	getCard(card).place->add(detail->root());
	detail->root()->setScale(0);
	detail->root()->run(scaleTo(MOVE_SECONDS, 1));
}

void LoginRewardUI::closeCard()
{
	detail->root()->remove();
	detail = nullptr;
	// Must be 0 before refresh(), which would otherwise call showDetail() without a detail layout.
	openedCard = 0;
	for(int card = 1; card <= CARDS; card++)
		moveCard(card, HOME + card, OPAQUE);
	refresh();
}

void LoginRewardUI::moveCard(int card, int positionTag, int opacity)
{
	Node &place = *getCard(card).place;
	// A card that was hidden has to be visible from the start, or its fading in wouldn't be seen.
	place.setVisible(true);
	place.run(fadeTo(MOVE_SECONDS, opacity));
	const Vec2 destination = node("nodeCatalog").findChild(positionTag)->position();
	const auto onArrived = [this, &place, opacity] {
		// Cards that have faded out are hidden as well. All cards take equally long, so the first
		// to arrive may release the taps for all of them.
		place.setVisible(opacity > 0);
		isMoving = false;
	};
	place.run(sequence(moveTo(MOVE_SECONDS, destination), call(onArrived)));
}

void LoginRewardUI::showDetail()
{
	showDetailPicture();
	const GiftState state = getCardState(openedCard);
	const bool isTaken = state == GiftState::taken;
	Node &gifts = detail->node("nodeReward");
	// This runs at each refresh while the card is open, so the old icons have to go first.
	gifts.removeChildren();
	const auto icons = showGoodTips(getCardGifts(openedCard), gifts, {.gap = 20, .align = Align::start});
	if(!isTaken && !icons.empty())
		addBrightFrame(*icons.front());

	// An early gift keeps its button, but disabled. A taken one shows the "got" mark in its place.
	detail->node("btnGetReward").setVisible(!isTaken);
	detail->node<MenuItem>("btnGetReward").setEnabled(state == GiftState::claimable);
	detail->node<Label>("labelGetReward").setText(text("alert.get"));
	detail->node("sprGot").setVisible(isTaken);
}

void LoginRewardUI::showDetailPicture()
{
	Node &place = detail->node("nodeAd");
	place.removeChildren();
	auto &picture = place.addNew<Sprite>();
	// The file name contains the day, such as "ui/denglusongdali_7.jpg" for card 4. Without that
	// picture, there is nothing to stretch.
	const bool exists = picture.setFrame("ui/denglusongdali_" + std::to_string(getCardDay(openedCard)) + ".jpg");
	if(exists)
		picture.stretchTo(place.size());
	picture.setPosition(place.size().width / 2, place.size().height / 2);
}
