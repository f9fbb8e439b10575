/*
 * Draws stones and shows what has been found. Single draws and the series share `draw()`, which
 * notes the request and sends it; the reply has to be passed to `onDrawn()`, which refreshes the
 * panel and schedules the next draw if a series is running. The waiting draw is a tagged action on
 * the list of found stones, so a new draw or the end of the series can cancel it.
 */
#include "features/weapon/StoneDrawPanel.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/WeaponCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/role/RoleController.h"
#include "features/weapon/WeaponController.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/Screen.h"
#include "ui/TipsManager.h"
#include "ui/widgets/Palette.h"

namespace {
// Has to match the 8 columns and 3 rows of the list that the constructor creates.
constexpr int FOUND_CELLS = 24;
constexpr int NEXT_DRAW_ACTION = 15042; // tag of the action that waits before the next draw of a series

void renderFoundStone(ListItem &cell, int goodsId)
{
	const IconLook look{.size = {54, 54}, .frame = GoodIconType::eRound};
	const auto icon = goodsId ? createGoodIcon(goodsId, look) : createEmptyIcon(look);
	icon->setY(8);
	cell.add(icon);

	const GoodsRow *goods = goodsId ? the<GoodsCfg>().get(goodsId) : nullptr;
	if(!goods)
		return;

	auto &name = cell.addNew<Label>(goods->goods_name, 13);
	name.setColor(colorOnDarkBackground(getRGBColorByQuality(goods->color)));
	name.setAnchor({0.5f, 0.5f});
	name.setY(-28);
}

// Returns the drawn stone and the currency, as far as there are any.
std::string describeGains(const WeaponStoneDrawn &reply)
{
	std::string gains = reply.goods_id > 0 ? getGoodName(reply.goods_id) : "";
	if(reply.fighting_spirit > 0) {
		// The separator is needed only if a stone was drawn as well as currency.
		if(!gains.empty())
			gains += "、";
		gains += text("currency_type_9");
	}
	return gains;
}
}

StoneDrawPanel::StoneDrawPanel(const DialogUI &screen)
	: screen(screen),
	  foundStones(List<int>::createIn(screen.node("nodeFound"), {.repeat_x = 8, .repeat_y = 3, .enable_scroll = false}))
{
	foundStones.renderItemHandler = renderFoundStone;
	foundStones.clickItemHandler = [](int goodsId, ListTap tap) {
		if(goodsId)
			the<TipsManager>().showTips(TipsType::eWeaponStoneNormal, TipWeaponStone{{.goods_id = goodsId}}, tap.cell);
	};
	screen.node<Label>("ttfBatch").setText(text("weapon.batch_draw"));
}

void StoneDrawPanel::updateDrawStoneInfo()
{
	constexpr int VIP_FOR_GOLD_DRAWS = 3;
	// All cells start as 0, which means empty. The bag counts from 1, so cell 1 goes to index 0
	// and cell 24 to index 23; other numbers are skipped, as they would fall outside the vector.
	std::vector<int> cells(FOUND_CELLS);
	for(auto &[cell, goodsId] : the<WeaponController>().getDrawInfo().tmp_bags)
		if(cell >= 1 && cell <= FOUND_CELLS)
			cells[cell - 1] = goodsId;
	foundStones.set_data(std::move(cells));

	showPlaces();
	screen.node("btnGoldDraw").setVisible(the<RoleController>().get_vip() >= VIP_FOR_GOLD_DRAWS);
}

// Shows the places where stones are drawn, each with its price. Only the current one is enabled.
void StoneDrawPanel::showPlaces()
{
	constexpr int PLACES = 5;
	for(int place = 1; place <= PLACES; place++) {
		const std::string number = std::to_string(place);
		const WeaponStoneDrawRow *row = the<WeaponCfg>().get_draw_stone_conf(place);
		// A place without a row in the table shows a price of 0.
		screen.node<Label>("ttfPlace" + number).setText(std::to_string(row ? row->coin : 0));

		const bool isCurrentPlace = place == the<WeaponController>().getDrawInfo().cur_place;
		auto &button = screen.node<MenuItem>("btnPlace" + number);
		button.setEnabled(isCurrentPlace);
		button.setSelected(isCurrentPlace);
	}
}

void StoneDrawPanel::drawForCoins()
{
	draw(false);
}

void StoneDrawPanel::drawForGold()
{
	draw(true);
}

void StoneDrawPanel::draw(bool forGold)
{
	the<SoundManager>().playButtonClickEffect();
	foundStones.stopActionsWithTag(NEXT_DRAW_ACTION); // The series continues after this draw's reply.
	// The request is noted before it is sent, so that `onDrawn()` finds it when the reply arrives.
	pendingDraws.addRequest(forGold);
	the<WeaponController>().draw_stone(forGold);
}

void StoneDrawPanel::onDrawn(const WeaponStoneDrawn &reply)
{
	// This has to happen for failed draws too. A request left behind would keep `isReplyPending()`
	// true, and a series would never continue.
	pendingDraws.takeAnsweredRequest();
	// Comes before the check for failure, so the cells and the current place are up to date in
	// both cases.
	updateDrawStoneInfo();
	if(reply.ret != 0) {
		showFailMsg(text("weapon.scmd15042_ret_" + std::to_string(reply.ret)));
		return stopSeries();
	}

	const std::string gains = describeGains(reply);
	if(!gains.empty())
		showMsg(text("weapon.batch_draw_get_stone") + gains);
	if(isSeriesRunning)
		continueSeries();
}

void StoneDrawPanel::toggleSeries()
{
	if(isSeriesRunning)
		return stopSeries();

	// Set before the first draw, because `onDrawn()` continues only while this is true.
	isSeriesRunning = true;
	showMsg(text("weapon.start_batch_draw"));
	screen.node<Label>("ttfBatch").setText(text("weapon.stop_batch_draw"));
	drawForCoins();
}

// Waits for all replies. Otherwise each draw that the player adds by hand would start another endless series.
void StoneDrawPanel::continueSeries()
{
	constexpr double PAUSE_SECONDS = 0.3;
	// If a draw by hand joins one of the series, two replies are pending: the first schedules
	// nothing, the second schedules a single draw. That draw is paid in coins, even if the one by
	// hand cost gold.
	if(!pendingDraws.isReplyPending())
		foundStones.run(sequence(wait(PAUSE_SECONDS), call([this] { drawForCoins(); })), NEXT_DRAW_ACTION);
}

void StoneDrawPanel::stopSeries()
{
	if(!isSeriesRunning)
		return;
	// This cancels only a draw that is still waiting. One that was already sent gets its reply as
	// usual, but `isSeriesRunning` is false by then and no other follows.
	foundStones.stopActionsWithTag(NEXT_DRAW_ACTION);
	isSeriesRunning = false;
	screen.node<Label>("ttfBatch").setText(text("weapon.batch_draw"));
}
