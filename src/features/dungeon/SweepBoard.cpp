#include "features/dungeon/SweepBoard.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Shapes.h"
#include "features/guild/GuildController.h"
#include "features/role/RoleController.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Icons.h"

namespace {
constexpr int RUN_ROWS = 2, SHADE = 155;
// In seconds. DOT: until the text "sweeping..." gets its next dot. RISES: how long a gained number floats up.
constexpr double DOT = 0.5, RISES = 1;
constexpr Size ICON{80, 80};
}

SweepBoard::SweepBoard(Layout &form, int columns)
	: form(form), goods(List<RewardItem>::createIn(form.node("nodeRewardShow"), {.repeat_x = columns,
																				 .repeat_y = RUN_ROWS,
																				 .direction = DIRECTION_VERTICAL,
																				 .enable_scroll = false,
																				 .enable_click = false}))
{
	goods.renderItemHandler = [this](ListItem &cell, const RewardItem &item) { renderGoods(cell, item); };
	form.node("nodeTotalGet").setVisible(false);
}

void SweepBoard::addToSums(Sums &sums, const RewardItem &item)
{
	if(const auto [sum, isFirst] = sums.emplace(item.goods_id ? item.goods_id : item.type, item); !isFirst)
		sum->second.num += item.num;
}

void SweepBoard::showPossibleGoods(std::vector<RewardItem> all)
{
	goods.set_data(std::move(all));
	goods.refresh();
}

void SweepBoard::renderGoods(ListItem &cell, const RewardItem &item) const
{
	showGoodTips({item}, cell);
	if(item.num == 0) {
		auto &shade = cell.addNew<Fill>(ICON, the<LayoutStyles>().color("ink"), SHADE);
		shade.setAnchor({0.5f, 0.5f});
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
	sweeps.stop();
	if(!isSweeping)
		return;
	const auto tell = [this](double) {
		dots = dots % 3 + 1;
		form.node<Label>("ttfSweepingTip").setText(text("dungeon.sweeping") + std::string(dots, '.'));
	};
	dots = 0;
	tell(0);
	sweeps = the<Timers>().every(DOT, tell);
}

void SweepBoard::onItemGained(const RewardItem &item, const Sums &sums)
{
	const auto total = sums.find(item.goods_id);
	if(!item.goods_id || total == sums.end())
		return;
	for(int index = 1; index <= goods.get_total_cell(); index++) {
		if(goods.get_data()[index - 1].goods_id != item.goods_id)
			continue;
		goods.refresh_item(index, total->second);
		if(ListItem *cell = goods.get_item(index))
			showGainedNumber(*cell, item.num);
	}
}

void SweepBoard::showGainedNumber(ListItem &cell, int count)
{
	auto &more = cell.addNew<Node>();
	more.passOpacityToChildren(true);
	auto &plus = more.addNew<Sprite>("common_zhandouli+.png");
	plus.setScale(0.8f);
	plus.setX(-15);
	const auto number = getArtNum("common_zhandouli", count);
	number->setScale(0.7f);
	number->passOpacityToChildren(true);
	more.add(number);
	more.run(parallel(moveBy(RISES, {0, 40}), sequence(fadeOut(RISES), call([&more] { more.remove(); }))));
}

void SweepBoard::showTotals(const Sums &sums)
{
	constexpr struct {
		int type, tech;
		const char *total, *guild;
	} SUMS[] = {{RewardType::eExp, UnionTechAddType::eExp, "ttfExp", "ttfExpAdd"},
				{RewardType::eExperience, UnionTechAddType::eExperience, "ttfExpier", "ttfExpierAdd"},
				{RewardType::eCoin, UnionTechAddType::eCoin, "ttfCoin", "ttfCoinAdd"}};
	const bool guild = the<RoleController>().is_function_open(FunctionIDS::Union);
	form.node("nodeTotalGet").setVisible(true);
	for(auto &sum : SUMS) {
		const auto it = sums.find(sum.type);
		form.node<Label>(sum.total).setText(format_currency_num(it == sums.end() ? 0 : it->second.num));
		form.node<Label>(sum.guild).setText(
			text("guild.tech_add", the<GuildController>().getCurTechPerByType(sum.tech)));
		form.node(sum.guild).setVisible(guild);
	}
}
