/*
 * Shows the mystic merchant's cells as a grid and asks for confirmation before a purchase.
 * onPullData requests the goods, MysticMallController stores them, and refresh turns them into
 * offers, which renderList draws one by one. A tap on a cell's button leads through onClickCell to
 * an alert. Only when the player confirms it is the balance checked and the offer passed to the
 * controller.
 */
#include "features/mall/MysticMallUI.h"
#include "config/tables/GoodsCfg.h"
#include "core/Enums.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/mall/MysticMallController.h"
#include "features/mall/OfferCell.h"
#include "ui/AlertManager.h"
#include "ui/Navigation.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Growth.h"
#include "ui/widgets/HtmlText.h"
#include "ui/widgets/Palette.h"

namespace {
// The mystic merchant takes gold; any other currency in the table counts as fighting spirit.
int getCurrency(const Offer &offer)
{
	return offer.row->currency_type == CurrencyType::eGold ? CurrencyType::eGold : CurrencyType::eFightingSpirit;
}

// The larger number counts: a pack of 5 with a limit of 1 gives 5 pieces, a pack of 1 with a limit
// of 3 gives 3. The price is not multiplied by this, because one payment buys the whole cell.
int getPieceCount(const Offer &offer)
{
	return std::max(offer.row->sell_param.pack, offer.row->sell_param.limit);
}

// Creates the content of the alert that asks before a purchase: the price, and below it the goods.
std::shared_ptr<Node> createQuestion(const Offer &offer, const GoodsRow &goods)
{
	constexpr float PRICE_Y = 32, GOODS_Y = 0;
	const auto question = std::make_shared<Node>();
	const auto addLine = [&](const Markup &content, float y) {
		auto &line = question->addNew<HtmlText>(content, HtmlTextOptions{.paper = true, .size = 20});
		line.setPosition(-line.size().width / 2, y);
	};

	const char *currencyKey = getCurrency(offer) == CurrencyType::eGold ? "common.gold" : "common.fighting_spirit";
	const Markup price = colorByQuality(GoodQuality::RED, std::to_string(offer.row->price));
	// The plain texts are escaped, so that no character in them is read as a tag. The price is
	// already markup and is joined as it is.
	addLine(escapeTags(text("mystic_mall.confirm_buy1")) + price +
				escapeTags(text(currencyKey) + text("mystic_mall.confirm_buy2")),
			PRICE_Y);

	Markup goodsLine = colorByQuality(goods.color, goods.goods_name);
	if(getPieceCount(offer) > 1)
		goodsLine += escapeTags("×" + std::to_string(getPieceCount(offer)));
	addLine(goodsLine, GOODS_Y);
	return question;
}
}

std::vector<int> MysticMallUI::onPullData()
{
	the<MysticMallController>().requestMysticMallInfo();
	return replyCommandNumbers<MysticShopGoods>();
}

void MysticMallUI::initUI()
{
	refreshOnReplies<MysticGoodsBought>(); // a purchase marks the goods as sold
	showBalance(node<Label>("ttfZhanhunNum"), node("nodeZhanhun"), CurrencyType::eFightingSpirit);
	onButton("onRefreshGoods", [] { the<MysticMallController>().askToRefresh(); });
	onButton("menuItemGotoDecompose", [] { goToFunction(FunctionIDS::StrengthenDecompose); });

	// Clicks on whole cells are off, because each cell has its own button for buying.
	goodList = &List<Offer>::createIn(
		node("nodeList"), {.repeat_x = 3, .repeat_y = 2, .direction = DIRECTION_VERTICAL, .enable_click = false});
	goodList->renderItemHandler = [this](ListItem &cell, const Offer &offer) { renderList(cell, offer); };
}

void MysticMallUI::refresh()
{
	const auto &merchant = the<MysticMallController>();
	node<Label>("ttfToolsNum").setText(std::to_string(merchant.getRefreshTokenCount()));
	countDown(node<Label>("ttfRemainRTime"), merchant.getTimeToRefill(), formatRefillTime);
	goodList->set_data(createOffers(merchant.getMysticMallInfo()));
}

void MysticMallUI::renderList(ListItem &cell, const Offer &offer)
{
	// The handler stores a copy of the offer, because the tap comes long after this call, when the
	// reference may no longer be valid.
	Layout &form =
		cell.load("ui/shenmishangrenItem", {{"onMenuItemBuy", [this, offer](int, Node &) { onClickCell(offer); }}});
	form.node("sprSoldout").setVisible(offer.soldOut);
	form.node<MenuItem>("btnBuy").setEnabled(!offer.soldOut);

	const auto icon = createGoodIcon(offer.row->goods_id, {.size = {85, 85}});
	form.node("sprGood").add(icon);
	showTipOnTap(*icon, offer);
	// Goods without a row in the table get no name here, and onClickCell ignores taps on them.
	if(const GoodsRow *goods = the<GoodsCfg>().get(offer.row->goods_id))
		writeInQualityColor(form.node<Label>("ttfName"), goods->goods_name, goods->color);
	const int pieceCount = getPieceCount(offer);
	form.node<Label>("ttfInnerNumber").setText(pieceCount > 1 ? std::to_string(pieceCount) : "");

	form.node<Label>("ttfPrice").setText(std::to_string(offer.row->price));
	const bool costsGold = getCurrency(offer) == CurrencyType::eGold;
	auto &currencyPicture = form.node<Sprite>("sprCurrency");
	currencyPicture.setFrame(costsGold ? "commonnew_yuanbao.png" : "commonnew_zhanhun.png");
	currencyPicture.setScale(costsGold ? 1 : 0.8f);
}

void MysticMallUI::onClickCell(const Offer &offer)
{
	the<SoundManager>().playTabClickEffect();
	const GoodsRow *goods = the<GoodsCfg>().get(offer.row->goods_id);
	// The question needs the name and colour from the goods' row, so without a row there is no
	// alert.
	if(offer.soldOut || !goods)
		return;

	// Runs only after the confirmation, so the balance is checked as it is then. The merchant's
	// goods can be replaced while the alert is open. The copied offer still names the row that the
	// player saw, and the controller compares it with the cell's current goods.
	const auto buy = [offer] {
		if(checkBalance(getCurrency(offer), offer.row->price))
			the<MysticMallController>().buy(offer);
	};
	showAlert(AlertOKCancel{.content = "", .nodeContent = createQuestion(offer, *goods), .okCallback = buy});
}
