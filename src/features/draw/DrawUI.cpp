/*
 * Runs the lottery screen: it builds a card for each open pool, shows the secret pool, and
 * presents the results of draws. A draw goes through DrawController, which calls onRecvDraw() or
 * onDrawRefused() when the server has answered. A result then appears either in a DrawStage on top
 * of the pools or, if the player skips animations, in DrawRewardUI. After an animation the player
 * can confirm or repeat the draw; lastKind and isRepeatedDraw carry the repeated draw until its
 * reply. The music outlasts the animation, so each way back to the pools has to stop it.
 */
#include "features/draw/DrawUI.h"
#include "app/GameMgr.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Theatre.h"
#include "features/draw/DrawRewardUI.h"
#include "features/draw/DrawStage.h"
#include "features/equip/EquipRules.h"
#include "features/equip/EquipUI.h"
#include "features/pack/PackEvents.h"
#include "features/role/RoleController.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/Growth.h"

namespace {
constexpr int FEATURED_PRIZES = 3; // of the secret pool, besides the main prize

void renderFeaturedPrize(ListItem &cell, const RewardItem &item)
{
	constexpr float ICON_SIZE = 70, NORMAL_ICON_SIZE = 80;
	// The goods id 0 marks an empty place; showSecretPool() fills up the row with such items.
	if(item.goods_id)
		showGoodTips({item}, cell).front()->setScale(ICON_SIZE / NORMAL_ICON_SIZE);
	else
		cell.add(createEmptyIcon({.size = {ICON_SIZE, ICON_SIZE}, .frame = GoodIconType::eRect}));
}

void showWeaponMessages(const DrawResult &result)
{
	if(!result.newWeapons.empty())
		showMsg(getNewWeaponText(result.newWeapons[0]));
	if(!result.converted.empty())
		showMsg(getConvertedWeaponText(result.converted[0]));
}

// In very wide windows, the night sky is enlarged more than the chest in front of it. Raise the sky there, so that the
// chest still stands on the ground.
void alignNightSky(Node &sky)
{
	// For example, a width of 2272 gives a sky scale of 2. If the general scale factor is 1.5, the
	// extra scale is 0.5, and the sky rises by 256 * 0.5 = 128.
	constexpr float USUAL_WIDTH = 1136, CHEST_BELOW_MIDDLE = 256;
	const float skyScale = the<Theatre>().visibleSize().width / USUAL_WIDTH;
	const float extraScale = skyScale - the<GameMgr>().getScaleFactor();
	if(extraScale > 0)
		sky.setY(sky.position().y + CHEST_BELOW_MIDDLE * extraScale);
}
}

std::vector<int> DrawUI::onPullData()
{
	the<DrawController>().requestDrawInfo();
	the<DrawController>().requestSecret();
	return replyCommandNumbers<LotteryState, SecretLotteryPrizes>();
}

void DrawUI::initUI()
{
	onButton("onShowSecret", [this] { drawFromSecretPool(); });
	onButton("onJumpAnimation", [this] { toggleSkipAnimation(); });
	onButton("onDrawTenAg", [this] { drawAgain(); });
	onButton("onConfirm", [this] {
		closeAnimation();
		music.stop();
	});
	on("onBtnGoInlay", [] { EquipUI::showDlg(ScreenArg{.number = EquipTab::TabInlay}); });

	createCards();
	createFeaturedList();
	showBalance(node<Label>("ttfGold"), node("nodeGold"), RewardType::eGold);
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), RewardType::eCoin);
	keepSubscription(the<Event>().Register(ON_PACK_CELL_UPDATE, [this](auto &) {
		showTickets();
		cards.front()->refresh(); // the breeze pool's card also shows the tickets
	}));

	auto pools = node("nodePools").children();
	// Hidden pools would leave gaps in the row. This has to follow createCards(), which decides
	// what is visible.
	std::erase_if(pools, [](Node *pool) { return !pool->visible(); });
	alignInRow(pools, 0);
	alignNightSky(node("sprNight"));
	closeAnimation();
}

void DrawUI::createCards()
{
	constexpr int MIN_VIP_FOR_SECRET_POOL = 7; // can see the pool; only the next level can draw from it
	const auto &role = the<RoleController>();
	// This card is created unconditionally and before the others, because the handler for changes
	// in the pack takes cards.front() for the breeze pool's card.
	cards.push_back(std::make_unique<DrawCard>(node("nodeClipBreeze"), DrawKind::breeze));

	const bool hasGoldenPool = role.is_function_open(FunctionIDS::DrawGolden);
	node("nodeGoldenBefore").setVisible(hasGoldenPool);
	if(hasGoldenPool)
		cards.push_back(std::make_unique<DrawCard>(node("nodeClipGolden"), DrawKind::golden));

	const bool hasSecondPool = role.is_function_open(FunctionIDS::DrawGolden2);
	node("nodeGoldenBefore2").setVisible(hasSecondPool);
	if(hasSecondPool)
		cards.push_back(std::make_unique<DrawCard>(node("nodeClipGolden2"), DrawKind::second));

	const bool seesSecretPool = role.is_function_open(FunctionIDS::Draw) && role.get_vip() >= MIN_VIP_FOR_SECRET_POOL;
	node("nodeSecret").setVisible(seesSecretPool);
}

void DrawUI::createFeaturedList()
{
	featured = &List<RewardItem>::createIn(
		node("nodeSecretHot"), {.repeat_x = FEATURED_PRIZES, .enable_scroll = false, .enable_click = false});
	featured->renderItemHandler = renderFeaturedPrize;
}

void DrawUI::refresh()
{
	for(auto &card : cards)
		card->refresh();
	const auto &info = the<DrawController>().getDrawInfo();
	node<Label>("ttfSecretCost").setText(std::to_string(info.draw_secret_need));
	node("sprZhekou").setVisible(info.discount < FULL_PRICE);
	node<Label>("ttfZhekou").setText(discountText(info.discount));
	showTickets();
	showSecretPool();
}

void DrawUI::showTickets()
{
	node<Label>("ttfBreezeDrawGoodsNum1").setText(std::to_string(countTenDrawTickets()));
}

void DrawUI::destroy(bool)
{
	// The music belongs to the sound manager and not to the nodes of the screen, so it would play
	// on after the screen has closed.
	music.stop();
}

// The tutorial only points at draws that are free.
Node *DrawUI::findTutorialTarget(const std::string &button)
{
	// Both golden pools use the same button names. If both have a free draw, the card that was
	// created first is found.
	for(auto &card : cards) {
		Node *target = card->isSingleDrawFree() ? card->findNode(button) : nullptr;
		if(target)
			return target;
	}
	return nullptr;
}

// ---------------------------------------------------------------- the secret pool

void DrawUI::showSecretPool()
{
	const auto &secret = the<DrawController>().getSecretInfo();
	Node &mainNode = node("sprSecretMain");
	// The pool is shown anew on each refresh, so the icon from the last time has to go first.
	mainNode.removeChildren();
	if(!secret.main_goods.empty()) {
		const auto &mainPrize = secret.main_goods[0];
		const auto icon = createGoodIcon(mainPrize.goods_id);
		// The handler copies the prize, because the next reply replaces the controller's list. It
		// refers to the icon without owning it, since an icon that is owned by its own handler
		// would never be freed.
		Button::addClickHandler(*icon, [mainPrize, &icon = *icon] { the<TipsManager>().showUITips(mainPrize, icon); });
		mainNode.add(icon);
		node<Label>("ttfSecretMain").setText(getGoodName(mainPrize.goods_id));
	}

	std::vector<RewardItem> prizes(FEATURED_PRIZES, RewardItem(0, 0)); // empty places remain visible
	// With two featured goods, the third place keeps the id 0 and stays empty. With five, the last
	// two are left out.
	std::copy_n(secret.hot_goods.begin(), std::min<size_t>(FEATURED_PRIZES, secret.hot_goods.size()), prizes.begin());
	featured->set_data(prizes);
}

void DrawUI::drawFromSecretPool()
{
	constexpr int MIN_VIP_TO_DRAW = 8;
	if(the<RoleController>().get_vip() < MIN_VIP_TO_DRAW)
		return showMsg(text("draw.draw_secret_not_enough_vip_level"));
	node<MenuItem>("btnDrawSecret").setEnabled(false);
	the<DrawController>().draw(DrawKind::secret);
}

// ---------------------------------------------------------------- results

void DrawUI::toggleSkipAnimation()
{
	skipsAnimation = !skipsAnimation;
	const char *frame = skipsAnimation ? "common_duoxuananniu_Selected.png" : "common_duoxuananniu_Normal.png";
	node<Sprite>("sprJumpState").setFrame(frame);
}

void DrawUI::enableDraws()
{
	for(auto &card : cards)
		card->enableDraws();
	node<MenuItem>("btnDrawSecret").setEnabled(true);
}

void DrawUI::setDrawEnabled(DrawKind kind, bool isEnabled)
{
	for(auto &card : cards)
		card->setDrawEnabled(kind, isEnabled);
	if(kind == DrawKind::secret)
		node<MenuItem>("btnDrawSecret").setEnabled(isEnabled);
}

void DrawUI::onDrawRefused(bool lacksMoney)
{
	music.stop();
	// Remembered before the flag is cleared, because the choice below still depends on it.
	const bool wasRepeatedDraw = isRepeatedDraw;
	isRepeatedDraw = false;
	if(lacksMoney)
		enableDraws();
	else if(wasRepeatedDraw) // drawAgain has disabled this button
		setDrawEnabled(lastKind, true);
}

// The animation covers all buttons, so the pressed button can be enabled again.
void DrawUI::onRecvDraw(const DrawResult &result)
{
	isRepeatedDraw = false;
	// Removes the stage of an earlier draw, so that two animations never run on top of each other.
	closeAnimation();
	if(!skipsAnimation) {
		setDrawEnabled(result.kind, true);
		return playAnimation(result);
	}

	// After a repeated draw the town's music is still paused, and without an animation no confirm
	// button follows that would resume it.
	music.stop();
	DrawRewardUI::showDlg(result.goods, isSingleDraw(result.kind));
	enableDraws();
	showWeaponMessages(result);
}

void DrawUI::playAnimation(const DrawResult &result)
{
	// The button for another draw appears only at the end of an animation, so this is the kind
	// that drawAgain() repeats.
	lastKind = result.kind;
	const bool hasWonJade = std::ranges::any_of(result.goods, [](auto &prize) {
		const GoodsRow *goods = the<GoodsCfg>().get(prize.goods_id);
		return goods && goods->type == GoodType::eStone;
	});
	const bool canInlayJade = hasWonJade && the<RoleController>().is_function_open(FunctionIDS::StrengthenInlay);
	// Set for each draw, because the node would otherwise keep the state from the previous one.
	node("nodeBtnGoInlay").setVisible(canInlayJade);

	const auto onCovered = [this] {
		if(!isBuilt()) // the screen is already closing, so nothing would stop the music
			return;
		node("nodeRewardAnimation").setVisible(true);
		music.play();
	};
	// The callback keeps its own copy of the result, because it runs long after the caller's
	// reference has ended.
	const auto onEnded = [this, result] { onAnimationEnded(result); };
	Node &place = node("nodeAnimation");
	place.setVisible(true);
	auto &stage = place.addNew<DrawStage>(result, DrawStage::Callbacks{onCovered, onEnded});
	stage.startAnimation();
}

void DrawUI::onAnimationEnded(const DrawResult &result)
{
	// A secret draw counts as neither single nor ten, so it gets the text for drawing once more.
	node<Label>("ttfOnceOrTen").setText(text(isTenDraw(result.kind) ? "draw.draw_ten_ag" : "draw.draw_once_ag"));
	node("nodeButtons").setVisible(true);
	if(isSingleDraw(result.kind))
		showWeaponMessages(result);
}

void DrawUI::drawAgain()
{
	constexpr double PAUSE_SECONDS = 0.5; // a quick second tap would hit the skip button
	auto &skipButton = node<MenuItem>("btnJump");
	skipButton.setEnabled(false);
	skipButton.run(sequence(wait(PAUSE_SECONDS), call([&skipButton] { skipButton.setEnabled(true); })));

	closeAnimation();
	// The town's music stays paused here, so that it isn't heard briefly while the reply is on its
	// way.
	music.silenceUntilNextDraw();
	setDrawEnabled(lastKind, false); // until the server replies
	// Tells onDrawRefused() that the button of this kind was disabled here and has to be enabled
	// again.
	isRepeatedDraw = true;
	the<DrawController>().draw(lastKind);
}

void DrawUI::closeAnimation()
{
	for(const char *place : {"nodeRewardAnimation", "nodeButtons", "nodeAnimation"})
		node(place).setVisible(false);
	// Hiding the node isn't enough: the old stage would stay in it with its effects and callbacks,
	// and the next stage would be added beside it.
	node("nodeAnimation").removeChildren();
}
