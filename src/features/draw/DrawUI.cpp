#include "features/draw/DrawUI.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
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
// The secret pool is visible from the first of these VIP levels, and usable from the second.
constexpr int SECRET_SHOWS = 7, SECRET_OPENS = 8;
constexpr int FEATURED = 3;
constexpr float ICON = 70, MAIN_ICON = 80;

void showWeaponMessages(const DrawResult &result)
{
	if(!result.newWeapons.empty())
		showMsg(getNewWeaponText(result.newWeapons[0]));
	if(!result.converted.empty())
		showMsg(getConvertedWeaponText(result.converted[0]));
}
}

std::vector<int> DrawUI::onPullData()
{
	the<DrawController>().requestDrawInfo();
	the<DrawController>().requestSecret();
	return replyCommandNumbers<SCMD13221, SCMD13223>();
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
	const auto &role = the<RoleController>();
	cards.push_back(std::make_unique<DrawCard>(node("nodeClipBreeze"), DrawKind::breeze));
	const bool golden = role.is_function_open(FunctionIDS::DrawGolden);
	node("nodeGoldenBefore").setVisible(golden);
	if(golden)
		cards.push_back(std::make_unique<DrawCard>(node("nodeClipGolden"), DrawKind::golden));
	const bool second = role.is_function_open(FunctionIDS::DrawGolden2);
	node("nodeGoldenBefore2").setVisible(second);
	if(second)
		cards.push_back(std::make_unique<DrawCard>(node("nodeClipGolden2"), DrawKind::second));
	node("nodeSecret").setVisible(role.is_function_open(FunctionIDS::Draw) && role.get_vip() >= SECRET_SHOWS);
	featured = &List<RewardItem>::createIn(node("nodeSecretHot"),
										   {.repeat_x = FEATURED, .enable_scroll = false, .enable_click = false});
	featured->renderItemHandler = [](ListItem &cell, const RewardItem &item) {
		if(item.goods_id)
			showGoodTips({item}, cell).front()->setScale(ICON / MAIN_ICON);
		else
			cell.add(createEmptyIcon({.size = {ICON, ICON}, .frame = GoodIconType::eRect}));
	};
	showBalance(node<Label>("ttfGold"), node("nodeGold"), RewardType::eGold);
	showBalance(node<Label>("ttfCoin"), node("nodeCoin"), RewardType::eCoin);
	keepSubscription(the<Event>().Register(ON_PACK_CELL_UPDATE, [this](auto &) {
		showTickets();
		cards[0]->refresh();
	}));
	auto pools = node("nodePools").children();
	std::erase_if(pools, [](Node *pool) { return !pool->visible(); });
	alignInRow(pools, 0);
	closeAnimation();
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
	music.stop();
}

// The tutorial only points at draws that are free.
Node *DrawUI::findTutorialTarget(const std::string &button)
{
	for(auto &card : cards)
		if(Node *there = card->isSingleDrawFree() ? card->findNode(button) : nullptr)
			return there;
	return nullptr;
}

// ---------------------------------------------------------------- the secret pool

void DrawUI::showSecretPool()
{
	const auto &secret = the<DrawController>().getSecretInfo();
	Node &main = node("sprSecretMain");
	main.removeChildren();
	if(!secret.main_goods.empty()) {
		const auto icon = createGoodIcon(secret.main_goods[0].goods_id);
		Button::addClickHandler(
			*icon, [prize = secret.main_goods[0], &icon = *icon] { the<TipsManager>().showUITips(prize, icon); });
		main.add(icon);
		node<Label>("ttfSecretMain").setText(getGoodName(secret.main_goods[0].goods_id));
	}
	std::vector<RewardItem> hot(FEATURED, RewardItem(0, 0));
	std::copy_n(secret.hot_goods.begin(), std::min<size_t>(FEATURED, secret.hot_goods.size()), hot.begin());
	featured->set_data(hot);
}

void DrawUI::drawFromSecretPool()
{
	if(the<RoleController>().get_vip() < SECRET_OPENS)
		return showMsg(text("draw.draw_secret_not_enough_vip_level"));
	node<MenuItem>("btnDrawSecret").setEnabled(false);
	the<DrawController>().draw(DrawKind::secret);
}

// ---------------------------------------------------------------- results

void DrawUI::toggleSkipAnimation()
{
	skipsAnimation = !skipsAnimation;
	node<Sprite>("sprJumpState")
		.setFrame(skipsAnimation ? "common_duoxuananniu_Selected.png" : "common_duoxuananniu_Normal.png");
}

void DrawUI::enableDraws()
{
	for(auto &card : cards)
		card->enableDraws();
	node<MenuItem>("btnDrawSecret").setEnabled(true);
}

void DrawUI::enableDraw(DrawKind kind, bool enabled)
{
	for(auto &card : cards)
		card->enableDraws(kind, enabled);
	if(kind == DrawKind::secret)
		node<MenuItem>("btnDrawSecret").setEnabled(enabled);
}

void DrawUI::onDrawRefused(bool lacksMoney)
{
	music.stop();
	const bool wasAgain = std::exchange(isRepeatedDraw, false);
	if(lacksMoney)
		enableDraws();
	else if(wasAgain) // drawAgain has disabled this button
		enableDraw(lastKind, true);
}

// The animation covers all buttons, so the pressed button can be enabled again.
void DrawUI::onRecvDraw(const DrawResult &result)
{
	isRepeatedDraw = false;
	closeAnimation();
	if(!skipsAnimation) {
		enableDraw(result.kind, true);
		return playAnimation(result);
	}
	music.stop();
	DrawRewardUI::showDlg(result.goods, isSingleDraw(result.kind));
	enableDraws();
	showWeaponMessages(result);
}

void DrawUI::playAnimation(const DrawResult &result)
{
	lastKind = result.kind;
	const bool jade = std::ranges::any_of(result.goods, [](auto &prize) {
		const GoodsRow *goods = the<GoodsCfg>().get(prize.goods_id);
		return goods && goods->type == GoodType::eStone;
	});
	node("nodeBtnGoInlay").setVisible(jade && the<RoleController>().is_function_open(FunctionIDS::StrengthenInlay));
	const auto dark = [this] {
		if(!isBuilt()) // the screen is already closing, so nothing would stop the music
			return;
		node("nodeRewardAnimation").setVisible(true);
		music.play();
	};
	Node &place = node("nodeAnimation");
	place.setVisible(true);
	place.addNew<DrawStage>(result, DrawStage::Callbacks{dark, [this, result] { onAnimationEnded(result); }})
		.startAnimation();
}

void DrawUI::onAnimationEnded(const DrawResult &result)
{
	node<Label>("ttfOnceOrTen").setText(text(isTenDraw(result.kind) ? "draw.draw_ten_ag" : "draw.draw_once_ag"));
	node("nodeButtons").setVisible(true);
	if(isSingleDraw(result.kind))
		showWeaponMessages(result);
}

void DrawUI::drawAgain()
{
	constexpr double SECOND_TAP = 0.5; // seconds; a quick second tap would hit the skip button
	auto &skip = node<MenuItem>("btnJump");
	skip.setEnabled(false);
	skip.run(sequence(wait(SECOND_TAP), call([&skip] { skip.setEnabled(true); })));
	closeAnimation();
	music.silenceUntilNextDraw();
	enableDraw(lastKind, false); // until the server replies
	isRepeatedDraw = true;
	the<DrawController>().draw(lastKind);
}

void DrawUI::closeAnimation()
{
	for(const char *place : {"nodeRewardAnimation", "nodeButtons", "nodeAnimation"})
		node(place).setVisible(false);
	node("nodeAnimation").removeChildren();
}
