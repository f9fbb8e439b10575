/*
 * Shows what a sweep can bring and what it has brought. The caller gathers gains in a Sums map
 * through addToSums and passes that map to onItemGained and showTotals, which only read it. The
 * goods list must be filled by showPossibleGoods first, because onItemGained looks for the cells
 * there. The dot timer drives the waiting text and also records whether a sweep is being shown.
 */
#include "features/dungeon/SweepBoard.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "features/guild/GuildController.h"
#include "features/role/RoleController.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Icons.h"

namespace {
List<RewardItem> &createGoodsList(Node &parent, int columns)
{
	const ListOptions options{.repeat_x = columns,
							  .repeat_y = 2,
							  .direction = DIRECTION_VERTICAL,
							  .enable_scroll = false,
							  .enable_click = false};
	return List<RewardItem>::createIn(parent, options);
}
}

SweepBoard::SweepBoard(Layout &form, int columns)
	: form(form), goods(createGoodsList(form.node("nodeRewardShow"), columns))
{
	goods.renderItemHandler = [this](ListItem &cell, const RewardItem &item) { renderGoods(cell, item); };
	form.node("nodeTotalGet").setVisible(false);
}

void SweepBoard::addToSums(Sums &sums, const RewardItem &item)
{
	// Rewards without a goods id are filed under their type, which is where showTotals looks them
	// up: coins with goods_id 0 end up under RewardType::eCoin.
	const int key = item.goods_id ? item.goods_id : item.type;
	// emplace leaves an existing entry untouched, so only repeated gains are added here. Gains of
	// 3 and then 2 give 5.
	const auto [sum, isFirst] = sums.emplace(key, item);
	if(!isFirst)
		sum->second.num += item.num;
}

void SweepBoard::showPossibleGoods(std::vector<RewardItem> possibleGoods)
{
	goods.set_data(std::move(possibleGoods));
	goods.refresh();
}

void SweepBoard::renderGoods(ListItem &cell, const RewardItem &item) const
{
	constexpr int SHADE_OPACITY = 155;
	showGoodTips({item}, cell);
	if(item.num == 0) {
		auto &shade = cell.addNew<Sprite>("common_tubiaokuang.png"); // has the notched corners of the icons
		shade.setColor(the<LayoutStyles>().color("ink"));
		shade.setOpacity(SHADE_OPACITY);
	}
	if(addDetails)
		addDetails(cell, item);
}

void SweepBoard::showSweeping(bool isSweeping)
{
	form.node<Label>("ttfState")
		.setText(text(isSweeping ? "dungeon.sweep.btn.cancelsweep" : "dungeon.sweep.btn.startsweep"));
	form.node("nodeSweeping").setVisible(isSweeping);
	form.node("nodeUnsweeping").setVisible(!isSweeping);

	// Stop the timer before the early return, because isShowingSweep() reads its state.
	dotTimer.stop();
	if(!isSweeping)
		return;
	constexpr double DOT_INTERVAL = 0.5; // seconds until the text "sweeping..." gets its next dot
	const auto addDot = [this](double) {
		// Counts 1, 2, 3, 1 and so on. Starting from 0, the first call gives one dot.
		dots = dots % 3 + 1;
		form.node<Label>("ttfSweepingTip").setText(text("dungeon.sweeping") + std::string(dots, '.'));
	};
	dots = 0;
	// Call it once directly, or the text would lack its first dot until the timer fires.
	addDot(0);
	dotTimer = the<Timers>().every(DOT_INTERVAL, addDot);
}

void SweepBoard::onItemGained(const RewardItem &item, const Sums &sums)
{
	// The gain must already be in `sums`, or nothing is updated. Currencies have no goods id and
	// are left to showTotals.
	const auto total = sums.find(item.goods_id);
	if(!item.goods_id || total == sums.end())
		return;
	// Positions count from 1, the data from 0. The loop goes on after a match, so goods listed
	// twice are updated in both cells.
	for(int position = 1; position <= goods.get_total_cell(); position++) {
		if(goods.get_data()[position - 1].goods_id != item.goods_id)
			continue;
		goods.refresh_item(position, total->second);
		if(ListItem *cell = goods.get_item(position))
			showGainedNumber(*cell, item.num);
	}
}

void SweepBoard::showGainedNumber(ListItem &cell, int count)
{
	constexpr double SECONDS = 1; // how long the number floats up
	auto &gain = cell.addNew<Node>();
	gain.passOpacityToChildren(true);
	auto &plus = gain.addNew<Sprite>("common_zhandouli+.png");
	plus.setScale(0.8f);
	plus.setX(-15);
	const auto number = getArtNum("common_zhandouli", count);
	number->setScale(0.7f);
	number->passOpacityToChildren(true);
	gain.add(number);
	// Moving and fading take the same second. Then the node removes itself, so repeated gains
	// don't pile up in the cell.
	gain.run(parallel(moveBy(SECONDS, {0, 40}), sequence(fadeOut(SECONDS), call([&gain] { gain.remove(); }))));
}

void SweepBoard::showTotals(const Sums &sums)
{
	constexpr struct {
		int rewardType, techType;
		const char *totalLabel, *bonusLabel;
	} SUMS[] = {{RewardType::eExp, UnionTechAddType::eExp, "ttfExp", "ttfExpAdd"},
				{RewardType::eExperience, UnionTechAddType::eExperience, "ttfExpier", "ttfExpierAdd"},
				{RewardType::eCoin, UnionTechAddType::eCoin, "ttfCoin", "ttfCoinAdd"}};

	const bool hasGuild = the<RoleController>().is_function_open(FunctionIDS::Union);
	form.node("nodeTotalGet").setVisible(true);
	for(auto &row : SUMS) {
		const auto sum = sums.find(row.rewardType);
		// A currency that no run has brought is missing from the map and shows as 0.
		form.node<Label>(row.totalLabel).setText(format_currency_num(sum == sums.end() ? 0 : sum->second.num));
		const int bonusPercent = the<GuildController>().getCurTechPerByType(row.techType);
		form.node<Label>(row.bonusLabel).setText(text("guild.tech_add", bonusPercent));
		form.node(row.bonusLabel).setVisible(hasGuild);
	}
}
