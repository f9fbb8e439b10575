/*
 * Lets the player choose books from the bag and use them to raise a general's level. A tap on a
 * stack opens GeneralMaterialNumUI; its answer returns as an event and is stored in `chosen`, from
 * which the cells, the preview and upgrade() read it. `chosen` knows a stack only by its place in
 * the list, so the list is filled anew only while nothing is chosen. The screen works on its own
 * copy of the general's record, which an event keeps up to date.
 */
#include "features/general/GeneralUpgradeUI.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Gauge.h"
#include "features/general/GeneralMaterialNumUI.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "hud/NoticeEvents.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Growth.h"

namespace {
// Goods without a table row get a default effect, so callers needn't check for null.
GeneralExpBook getBookEffect(int goodsId)
{
	const GoodsRow *goods = the<GoodsCfg>().get(goodsId);
	return goods ? parseGeneralExpBookOtherData(goods->other_data) : GeneralExpBook();
}

// Returns 0 for a level without a row, which showGeneral() takes as the sign that the top level
// has been reached.
int64_t getRequiredExp(int level)
{
	const GeneralUpgradeRow *row = the<GeneralCfg>().get_base_upgrade(level);
	return row ? row->exp_required : 0;
}
}

void GeneralUpgradeUI::initUI()
{
	books = &List<DATA_GOODS_BRIEF>::createIn(
		node("nodeMaterialList"),
		{.repeat_x = 3, .repeat_y = 3, .direction = DIRECTION_VERTICAL, .enable_scroll = false});
	books->renderItemHandler = [this](ListItem &cell, const DATA_GOODS_BRIEF &stack) { renderBook(cell, stack); };
	books->clickItemHandler = [](const DATA_GOODS_BRIEF &stack, ListTap tap) {
		the<SoundManager>().playButtonClickEffect();
		// The cell's id counts from 1 and comes back with the event as the stack's position.
		GeneralMaterialNumUI::showDlg(tap.cell.get_cell_id(), stack);
	};
	fillBooks();

	constexpr float FIGURE_SCALE = 1.5f;
	// The stage is a temporary object. The stand and the figure belong to the container node and
	// stay there when it is gone.
	if(const GeneralRow *general = the<GeneralCfg>().get(info.base_id))
		GeneralStage(node("roleContainer"), FIGURE_SCALE).show(*general);
	onButton("menuItemUpgrade", [this] { upgrade(); });
	showGeneral();
	showUpgradePreview();

	keepSubscription(the<Event>().Register(ON_GENERAL_MATERIAL_NUM_CHANGE,
										   [this](int position, int count) { setBookCount(position, count); }));
	keepSubscription(the<Event>().Register(ON_GENERAL_UPGRADE_SUCCESS, [this] {
		GeneralMaterialNumUI::closeDlg(); // another stack may be at the chosen place now
		// Goes before fillBooks(), because renderBook() marks cells by `chosen` and would
		// otherwise mark whichever stacks are now at the old places.
		chosen.clear();
		fillBooks();
		showUpgradePreview();
		ignoreImpatientTap(*dialog()); // a late second tap would only report that no book is chosen
	}));
	keepSubscription(the<Event>().Register(ON_CHECK_NOTICE_UPDATE, [this] {
		if(chosen.empty() && !GeneralMaterialNumUI::getInstance()) // a new list would mix up the places of chosen books
			fillBooks();
	}));
	keepSubscription(the<Event>().Register(ON_GENERAL_INFO_UPDATE, [this] {
		// If the controller has no record of the general, the screen keeps the one it has.
		if(const GeneralInfo *newInfo = the<GeneralController>().get_general_info(info.base_id))
			info = *newInfo;
		showGeneral();
	}));
}

void GeneralUpgradeUI::fillBooks()
{
	// The list gets copies of the stacks, so its contents stay the same until the next
	// fillBooks(), even when the bag changes.
	std::vector<DATA_GOODS_BRIEF> stacks;
	for(auto *stack : the<PackController>().getGoodsListByType(GoodType::eGeneralGoods)) {
		const GoodsRow *goods = the<GoodsCfg>().get(stack->goods_id);
		if(goods && goods->subtype == GeneralGoods::BOOK)
			stacks.push_back(*stack);
	}
	books->set_data(std::move(stacks));
}

void GeneralUpgradeUI::renderBook(ListItem &cell, const DATA_GOODS_BRIEF &stack)
{
	const auto icon = createGoodIcon(stack.goods_id);
	cell.add(icon);

	std::string number = std::to_string(stack.num);
	// A chosen stack is marked and shows the chosen number before its size: 3 of 20 gives "3/20".
	const auto chosenBooks = chosen.find(cell.get_cell_id());
	if(chosenBooks != chosen.end()) {
		icon->addPicture("common_bantoumingdi.png", 1);
		cell.addNew<Sprite>("common_gou.png");
		number = std::to_string(chosenBooks->second) + "/" + number;
	}
	auto &label = cell.addNew<Label>(number, TextStyle{.size = 15, .outline = 1.6f});
	// With the anchor at the right edge, a longer number grows to the left.
	label.setAnchor({1, 0});
	label.setPosition(36, -38);
}

void GeneralUpgradeUI::setBookCount(int position, int count)
{
	// An entry with 0 books is never stored, so chosen.empty() tells whether anything is chosen.
	if(count > 0)
		chosen[position] = count;
	else
		chosen.erase(position);
	// Redraws the cells without new data, so the positions in `chosen` remain valid.
	books->refresh();
	showUpgradePreview();
}

void GeneralUpgradeUI::showGeneral()
{
	const GeneralRow *general = the<GeneralCfg>().get(info.base_id);
	node<Label>("ttfName").setText(general ? general->name : "");
	render_general_starlv(node("nodeStars"), info.star_lv);
	showCombatPower(node("nodeGeneralPower"), info.power);
	node<Label>("ttfLv").setText(levelText(info.lv));

	// The row of a level contains the experience that leads to it from the level below, so the
	// progress is measured against the row of the next level.
	const int64_t requiredExp = getRequiredExp(info.lv + 1);
	const bool isTopLevel = requiredExp <= 0;
	if(isTopLevel) {
		node<Gauge>("nodeExpProgress").setPercent(100);
		node<Label>("ttfExpProgress").setText(text("equip.stren_top_lv"));
	} else {
		// requiredExp is above 0 in this branch and can be the divisor. The percentage is capped
		// in case the general has more experience than the level needs.
		node<Gauge>("nodeExpProgress").setPercent(std::min(100.f, info.upgrade_exp * 100.f / requiredExp));
		node<Label>("ttfExpProgress").setText(fillPlaceholders("%d/%d", {info.upgrade_exp, requiredExp}));
	}
}

// A level only counts if the books give more experience than it needs; exactly as much isn't enough.
void GeneralUpgradeUI::showUpgradePreview()
{
	int64_t exp = 0, coin = 0;
	const auto stacks = books->get_data();
	// Positions start at 1, hence the - 1 in the index. A position past the end of the list is
	// skipped, here and in upgrade().
	for(auto &[position, count] : chosen)
		if(position <= std::ssize(stacks)) {
			const GeneralExpBook book = getBookEffect(stacks[position - 1].goods_id);
			// The cast comes before the multiplication, so the product is calculated in 64 bits.
			exp += int64_t(book.exp) * count;
			coin += int64_t(book.coin) * count;
		}

	// The preview stops at the lower of the role's own level and the last level in the table.
	const int maxLevel = std::min(the<RoleController>().get_lv(), the<GeneralCfg>().get_max_upgrade_lv());
	int64_t neededExp = -info.upgrade_exp; // from the general's current experience to `level`
	int gainedLevels = 0;
	// Runs up to maxLevel even when the books don't reach that far, because the excess below is
	// measured from there. Example: level 4 with 30 experience, 100 needed for level 5, 200 for
	// level 6, and 6 as the limit. neededExp goes from -30 to 70 and 270. Books with 150 gain one
	// level, with 270 still one, and with 300 two, with an excess of 30.
	for(int level = info.lv + 1; level <= maxLevel; level++) {
		neededExp += getRequiredExp(level);
		if(neededExp < exp)
			gainedLevels++;
	}

	const int64_t excessExp = exp - neededExp;
	// Just one of the next two labels has text: the warning about the excess takes the place of
	// the price.
	const bool isTooMuch = excessExp > 0;
	node<Label>("ttfExpOutOfRange").setText(isTooMuch ? text("general.exp_out_of_range", excessExp) : "");
	node<Label>("ttfRequiredCoin").setText(isTooMuch ? "" : text("general.upgrade_required_coin", coin));
	node<Label>("ttfUpLv").setText(gainedLevels ? "↑" + levelText(info.lv + gainedLevels) : "");
}

void GeneralUpgradeUI::upgrade()
{
	std::vector<DATA_REWARD_ITEM> materials;
	const auto stacks = books->get_data();
	for(auto &[position, count] : chosen)
		if(position <= std::ssize(stacks))
			materials.push_back({RewardType::eGoods, count, stacks[position - 1].goods_id});

	// An empty bag and a missing choice need different answers: without any goods of this type the
	// player learns what is lacking, otherwise they are only reminded to choose.
	if(materials.empty()) {
		if(the<PackController>().getGoodsListByType(GoodType::eGeneralGoods).empty())
			return showLackOfResAlert(GoodType::eGeneralGoods);
		return showMsg(text("general.select_material_first"));
	}

	// `chosen` isn't touched here. It is cleared when the success event arrives, so the choice is
	// still there if the upgrade fails.
	the<GeneralController>().general_upgrade(info.id, materials);
}
