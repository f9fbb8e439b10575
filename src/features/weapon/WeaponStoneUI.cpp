/*
 * Shows the stone bag and the weapon's slots in two modes: the normal one, and the upgrade of a
 * stone while `upgrade` holds a value. A tap on a stone opens a tip in the first mode and marks
 * the stone to be swallowed in the second. Marks stay on this screen until the player saves, and
 * the upgrade ends when the server confirms it. The lists hold copies of the stones, so events and
 * replies make the screen read them from the controller again. `selectedSlot` counts from 1, and
 * `stoneInSlot` is a copy of the stone there.
 */
#include "features/weapon/WeaponStoneUI.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "features/weapon/WeaponController.h"
#include "features/weapon/WeaponEvents.h"
#include "features/weapon/WeaponUI.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/TipsManager.h"

namespace {
constexpr int BAG_CELLS = 160;
// A page has 16 cells, so the 160 cells of the bag make 10 pages.
constexpr int ROWS = 4, COLUMNS = 4, CELLS_PER_PAGE = ROWS * COLUMNS;
}

std::vector<int> WeaponStoneUI::onPullData()
{
	the<WeaponController>().query_stone_bag();
	return replyCommandNumbers<WeaponStoneBag>();
}

void WeaponStoneUI::initUI()
{
	onButton("onUpgradeStoneClick", [this] {
		// Saving doesn't leave the upgrade. That happens below when the reply reports success, so
		// after a refusal the marks are still there.
		if(upgrade)
			the<WeaponController>().upgrade_stone(upgrade->getResult().id, upgrade->getMarkedIds());
		else if(stoneInSlot)
			enter_upgrade_mode(*stoneInSlot);
	});
	onButton("onUnloadStoneClick", [this] {
		if(upgrade)
			reset_upgrade();
		else if(const Stone *stone = the<WeaponController>().get_load_stone_by_cell(selectedSlot))
			the<WeaponController>().unload_stone(stone->id);
	});

	onButton("onOneKeySwallowClick", [this] { markStonesOnPage(); });
	onButton("onPackBagClick", [] { the<WeaponController>().pack_stone_bag(); });
	onButton("onPrevStoneClick", [this] { selectNeighbour(-1); });
	onButton("onNextStoneClick", [this] { selectNeighbour(1); });

	onButton("onGotoDraw", [] {
		closeDlg();
		WeaponUI::switch_to_draw_page();
	});

	// The lists and the details must exist before the subscriptions, whose handlers use them.
	createLists();
	details.emplace(*this);
	keepSubscription(the<Event>().Register(ON_WEAPON_LOAD_STONE_CHANGE, [this] { refreshLoadStone(); }));
	keepSubscription(the<Event>().Register(ON_WEAPON_STONE_BAG_CHANGE, [this] { refreshBag(); }));
	// The new lock state is read from the controller, so the controller must have handled this
	// reply before. After a refusal the cell is drawn with its old state.
	keepSubscription(the<GameSocket>().subscribeTo<WeaponStoneLockSet>([this](const WeaponStoneLockSet &reply) {
		const auto &stones = the<WeaponController>().getStoneBags();
		const auto stone = stones.find(reply.stone_id);
		if(stone != stones.end())
			refresh_on_scmd15046(stone->second);
	}));
	keepSubscription(the<GameSocket>().subscribeTo<WeaponStoneFed>([this](const WeaponStoneFed &reply) {
		if(reply.ret == 0)
			enter_normal_mode();
	}));
	showMode();
}

void WeaponStoneUI::createLists()
{
	bag = &List<MaybeStone>::createIn(node("nodeStones"),
									  {.repeat_x = COLUMNS, .repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	bag->renderItemHandler = [this](ListItem &cell, const MaybeStone &stone) { renderStone(cell, stone); };
	bag->clickItemHandler = [this](const MaybeStone &stone, ListTap tap) { onStoneTapped(stone, tap.cell); };

	slots = &List<WeaponSlot>::createIn(node("nodeSlots"), {.repeat_y = 5, .direction = DIRECTION_VERTICAL});
	slots->renderItemHandler = renderWeaponSlot;
	slots->clickItemHandler = [this](const WeaponSlot &, ListTap tap) { selectSlot(tap.cell.get_cell_id()); };
}

void WeaponStoneUI::refresh()
{
	refreshBag();
	refreshLoadStone();
}

// Two buttons have another meaning during an upgrade: they reset and save it.
void WeaponStoneUI::showMode()
{
	const bool isUpgrading = upgrade.has_value();
	node("nodeSlots").setVisible(!isUpgrading);
	node("btnSwallow").setVisible(isUpgrading);
	node("btnGotoDraw").setVisible(!isUpgrading);
	node<Label>("ttfUnload").setText(text(isUpgrading ? "weapon.reset" : "weapon.unload"));
	node<Label>("ttfUpgrade").setText(text(isUpgrading ? "weapon.save" : "weapon.upgrade"));
}

void WeaponStoneUI::updateStoneDetailInfo()
{
	// During an upgrade, the details show the stone as it will be with all marks, not as it is
	// now.
	const MaybeStone shownStone = upgrade ? upgrade->getResult() : stoneInSlot;
	for(const char *button : {"btnUnload", "btnUpgrade"})
		node(button).setVisible(shownStone.has_value());
	details->show(shownStone);
}

// ---------------------------------------------------------------- the weapon's slots

void WeaponStoneUI::refreshLoadStone()
{
	slots->set_data(listWeaponSlots());
	slots->set_selected_item(selectedSlot);
	// During an upgrade, selectSlot would replace the stone being upgraded with the one in this
	// slot, which is wrong if that stone came from the bag. enter_normal_mode calls this again
	// later, and then the slot is selected.
	if(!upgrade)
		selectSlot(selectedSlot);
}

// During an upgrade, the stone in this slot replaces the stone that was to be upgraded.
void WeaponStoneUI::selectSlot(int slot)
{
	const auto allSlots = listWeaponSlots();
	// Slot 3 is at index 2. Numbers outside the list are ignored, and selectNeighbour relies on
	// this at both ends.
	if(slot < 1 || slot > std::ssize(allSlots))
		return;
	const MaybeStone &newStone = allSlots[slot - 1].stone;
	if(upgrade && !newStone) // the player held an empty slot while another finger started the upgrade
		return;

	selectedSlot = slot;
	slots->set_selected_item(slot);
	stoneInSlot = newStone;
	if(upgrade) {
		// The marks are kept and counted for the new stone. The bag is drawn again, because which
		// stones can be swallowed depends on the stone being upgraded.
		upgrade->setStone(*newStone);
		bag->refresh();
	} else {
		node<Label>("ttfTitle").setText(text("weapon.hole_name") + std::to_string(slot));
	}
	updateStoneDetailInfo();
}

// An upgrade skips slots without a stone.
void WeaponStoneUI::selectNeighbour(int step)
{
	const auto allSlots = listWeaponSlots();
	int slot = selectedSlot + step;
	// The range is checked before the list is read. From slot 1 with stones only in 1 and 4, a
	// step of 1 passes 2 and 3 and stops at 4. If no stone follows, the number leaves the list and
	// selectSlot ignores it.
	while(upgrade && slot >= 1 && slot <= std::ssize(allSlots) && !allSlots[slot - 1].stone)
		slot += step;
	selectSlot(slot);
}

// ---------------------------------------------------------------- the bag

void WeaponStoneUI::refreshBag()
{
	// One entry for each cell, so that gaps between stones stay visible. A stone with cell 1 goes
	// to index 0, and one with a cell outside 1 to 160 isn't shown.
	std::vector<MaybeStone> cells(BAG_CELLS);
	for(auto &[id, stone] : the<WeaponController>().getStoneBags())
		if(stone.cell >= 1 && stone.cell <= BAG_CELLS)
			cells[stone.cell - 1] = stone;
	bag->set_data(std::move(cells));
}

void WeaponStoneUI::refresh_on_scmd15046(const Stone &stone)
{
	// The list has a copy of its own, so it gets the changed stone along with the cell.
	bag->refresh_item(stone.cell, stone);
}

void WeaponStoneUI::renderStone(ListItem &cell, const MaybeStone &stone)
{
	constexpr int MARKED_OPACITY = 100;
	const IconLook look{.size = {70, 70}, .frame = GoodIconType::eRound};
	const auto icon = stone ? createGoodIcon(stone->goods_id, look) : createEmptyIcon(look);
	icon->setY(10);
	icon->passOpacityToChildren(true);
	cell.add(icon);
	cell.name = stone ? "stone" + std::to_string(stone->goods_id) : "";
	if(!stone)
		return;

	auto &name = cell.addNew<Label>(getGoodName(stone->goods_id), 14);
	name.setColor(getStoneColor(stone->goods_id));
	name.setAnchor({0.5f, 0.5f});
	name.setY(-35);
	if(stone->is_locked)
		cell.addNew<Sprite>("common_xiaosuoto.png").setPosition(24, -8);

	// Marked stones are faint and those that can still be chosen blink. The mark must be checked
	// first, because canSwallow is also true for marked stones. Locked stones and the upgraded
	// stone itself do neither.
	if(upgrade && upgrade->isMarked(stone->id))
		icon->setOpacity(MARKED_OPACITY);
	else if(upgrade && upgrade->canSwallow(*stone))
		icon->run(forever(sequence(fadeOut(1), fadeIn(1))));
}

void WeaponStoneUI::onStoneTapped(const MaybeStone &stone, ListItem &cell)
{
	if(!stone)
		return;
	if(upgrade)
		simulateSwallowStone(*stone);
	else
		showStoneTip(*stone, cell);
}

void WeaponStoneUI::showStoneTip(const Stone &stone, ListItem &cell)
{
	TipWeaponStone tip{stone};
	// Such stones get a tip without handlers: they can be neither upgraded nor inserted, and the
	// tip offers no lock.
	if(isStoneOnlyForSwallowing(stone.goods_id)) {
		the<TipsManager>().showTips(TipsType::eWeaponStoneNormal, tip, cell);
		return;
	}

	// These two handlers use the screen, so whileAlive ties them to its bag list. The lock handler
	// below needs only its copied values and the controller.
	tip.upgradeHandler = whileAlive(*bag, [this, stone] { enter_upgrade_mode(stone); });
	// The slot is read when the handler runs, not when the tip opens.
	tip.loadHandler = whileAlive(*bag, [this, id = stone.id] { the<WeaponController>().load_stone(id, selectedSlot); });
	tip.lockUnlockHandler = [id = stone.id, willBeLocked = !stone.is_locked] {
		the<WeaponController>().set_stone_lock_state(id, willBeLocked);
	};
	const bool hasSuit = get_suit_conf(stone.goods_id);
	const auto tipsType = hasSuit ? TipsType::eWeaponStoneUpgrade : TipsType::eWeaponStoneUpgradeNosuit;
	the<TipsManager>().showTips(tipsType, tip, cell);
}

// ---------------------------------------------------------------- the upgrade of a stone

void WeaponStoneUI::enter_upgrade_mode(const Stone &stone)
{
	// Must come first, because showMode, the details and the bag all look at `upgrade`. Marks from
	// an earlier upgrade are dropped.
	upgrade.emplace(stone);
	showMode();
	node<Label>("ttfTitle").setText(text("weapon.title_upgrade_stone"));
	updateStoneDetailInfo();
	bag->refresh();
}

void WeaponStoneUI::enter_normal_mode()
{
	// Must be empty before refresh, which then selects the slot again and so restores its title
	// and details.
	upgrade.reset();
	showMode();
	refresh();
}

void WeaponStoneUI::reset_upgrade()
{
	// The player stays in the upgrade, with the same stone and no marks. `upgrade` must hold a
	// value here.
	upgrade->unmarkAll();
	updateStoneDetailInfo();
	bag->refresh();
}

// Marks a stone to be swallowed, and shows the result.
void WeaponStoneUI::simulateSwallowStone(const Stone &stone)
{
	if(!upgrade->canMark(stone))
		return;
	// Checked when a stone is marked, so that the saved list contains only ids that the message
	// can hold.
	if(!WeaponController::fitsUpgradeMessage(stone.id)) {
		ccerr("the id of stone %s is too long for a message to the server", std::to_string(stone.id.value()));
		return showFailMsg(text("weapon.scmd15047_ret_5"));
	}

	upgrade->mark(stone);
	// Drawn after mark, so that the cell shows the stone as marked. One more mark changes only
	// this cell and the level, so the rest isn't drawn again.
	bag->refresh_item(stone.cell);
	details->showLevel(upgrade->getResult());
}

void WeaponStoneUI::markStonesOnPage()
{
	const int page = std::max(1, bag->get_cur_page());
	// A copy, because marking a stone refreshes its cell in the list while this loop is running.
	const std::vector<MaybeStone> cells(bag->get_data().begin(), bag->get_data().end());
	// Page 3 covers the indexes 32 to 47. The end is cut to the number of cells.
	const int firstIndex = CELLS_PER_PAGE * (page - 1);
	const int endIndex = std::min<int>(firstIndex + CELLS_PER_PAGE, cells.size());
	for(int i = firstIndex; i < endIndex; i++)
		if(cells[i])
			simulateSwallowStone(*cells[i]);
}

// The server sorts the stone bag, so that it is tidy when the player opens this screen again.
void WeaponStoneUI::destroy(bool)
{
	the<WeaponController>().pack_stone_bag();
}
