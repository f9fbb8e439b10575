/*
 * Turns the counts and rewards of a batch decomposition into lines of markup and shows them as a
 * list in an alert. The lines come in a fixed order: successes with their rewards, returned
 * stones, then failures, and each part is left out if it has nothing to report.
 * describeDecomposeResult builds the text without touching the screen, and showDecomposeInfo draws
 * one cell for each line.
 */
#include "features/equip/DecomposeResult.h"
#include "config/tables/GoodsCfg.h"
#include "net/messages/pt_15.h"
#include "ui/AlertManager.h"
#include "ui/widgets/HtmlText.h"
#include "ui/widgets/List.h"

namespace {
constexpr int VISIBLE_LINES = 7, ITEMS_PER_LINE = 3;
constexpr float FONT_SIZE = 24;

Markup makeRed(int number)
{
	return colorByQuality(GoodQuality::RED, number);
}

void addItems(std::vector<Markup> &lines, const RewardItems &items)
{
	for(size_t i = 0; i < items.size(); i++) {
		// Seven items make lines of 3, 3 and 1, started by the indexes 0, 3 and 6. Index 0 always
		// starts a line, so the rewards never continue the heading and back() has a line to
		// return.
		const bool startsLine = i % ITEMS_PER_LINE == 0;
		if(startsLine)
			lines.emplace_back();
		else
			lines.back() += escapeTags("、");

		const GoodsRow *goods = the<GoodsCfg>().get(items[i].goods_id);
		// A reward that has no row in the goods table is shown in the golden colour.
		const int quality = goods ? goods->color : int(GoodQuality::GOLDEN);
		const std::string nameAndCount = translateRewardItemToString(items[i]) + "×" + std::to_string(items[i].num);
		lines.back() += colorByQuality(quality, nameAndCount);
	}
}

const char *getClosingTextKey(const DecomposeResult &result)
{
	// Fragments have a closing text of their own. For other replies it depends on whether rewards
	// follow.
	if(result.command == EquipmentFragmentsDecomposed::command.number)
		return "equip.decompose_success_2_80";
	return result.rewards.empty() ? "equip.decompose_success_2" : "equip.decompose_success_2_81";
}
}

// A short result begins with empty lines, so that it is lower on the screen.
std::vector<Markup> describeDecomposeResult(const DecomposeResult &result)
{
	std::vector<Markup> lines;
	// If every item failed, neither the heading nor the rewards are shown.
	if(result.done) {
		// Each missing part adds one line: two without failures and stones, one if either is
		// present, none with both.
		const int emptyLines = (result.failed == 0) + result.stones.empty();
		lines.resize(emptyLines);
		lines.push_back(markup("equip.decompose_success_1") + makeRed(result.done) + markup(getClosingTextKey(result)));
		addItems(lines, result.rewards);
	}

	if(!result.stones.empty()) {
		lines.emplace_back();
		lines.push_back(markup("equip.decompose_return_stone_1"));
		addItems(lines, result.stones);
		lines.push_back(markup("equip.decompose_return_stone_2"));
	}

	if(result.failed) {
		lines.emplace_back();
		lines.push_back(makeRed(result.failed) + markup("equip.decompose_failure"));
	}
	return lines;
}

void showDecomposeInfo(const DecomposeResult &result)
{
	const auto list = std::make_shared<List<Markup>>(ListOptions{.width = nodeListSize.width,
																 .height = nodeListSize.height,
																 .repeat_y = VISIBLE_LINES,
																 .direction = DIRECTION_VERTICAL,
																 .enable_click = false,
																 .extra_height = nodeListExtraHeight});

	list->renderItemHandler = [](ListItem &cell, const Markup &line) {
		auto &label = cell.addNew<HtmlText>(
			line, HtmlTextOptions{.line_size = {cell.width(), cell.height()}, .paper = true, .size = FONT_SIZE});
		// Moves the label by half its size from the cell's origin, so one of 200 by 30 goes to
		// (-100, 15).
		label.setPosition(-label.size().width / 2, label.size().height / 2);
	};

	list->set_data(describeDecomposeResult(result));
	showAlert(AlertOK{.okContent = "", .nodeListContent = list, .okBtnVisible = false});
}
