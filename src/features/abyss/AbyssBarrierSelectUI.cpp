/*
 * Lets the player pick one barrier of a series and open a room for it. initUI connects the buttons
 * and the list, then clicks the first cell from code, so that the first barrier starts out chosen.
 * selectBarrier remembers the row and shows its ticket cost, setRewardMultiplier remembers 1 or 5,
 * and challenge hands both to AbyssController, which creates the room.
 */
#include "features/abyss/AbyssBarrierSelectUI.h"
#include "config/tables/AbyssCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/abyss/AbyssController.h"
#include "features/abyss/AbyssGoods.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "ui/Dialog.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int VISIBLE_BARRIERS = 3;
constexpr int FIVE_TIMES = 5;
constexpr float STEP_HEIGHT = 52; // how much lower each barrier is shown than the one before
constexpr Rgb STEP_COLORS[] = {{255, 255, 255}, {196, 180, 196}, {140, 124, 140}}; // darker with each step
constexpr Size PICTURE_SIZE{264, 158};

void renderBarrier(ListItem &cell, const AbyssBarrierRow *barrier)
{
	// Cell numbers start at 1. Cell 3 gets colour index 2 and a landing at y = -104. A fifth cell
	// would keep index 2, because the minimum stops at the last colour, but its landing would
	// still move down to -208.
	const size_t stepIndex = std::min<size_t>(cell.get_cell_id(), std::size(STEP_COLORS)) - 1;
	Layout &form = cell.load("ui/abyss_barrier_select_item");
	form.node("nodeLanding").setY(-STEP_HEIGHT * (cell.get_cell_id() - 1));
	form.node("sprStep").setColor(STEP_COLORS[stepIndex]);

	form.node<Sprite>("sprHard").setFrame(abyssDifficultyFrame(*barrier));
	form.node<Label>("ttfName").setText(barrier->name);
	form.node<Label>("ttfLevel").setText(text("abyss.open_abyss_barrier_level", barrier->open_lv));
	auto &picture = form.node<Sprite>("nodeIcon");
	picture.setFrame("images/barrierThumb/" + barrier->icon + ".jpg");
	picture.stretchTo(PICTURE_SIZE);
}
}

std::string abyssDifficultyFrame(const AbyssBarrierRow &barrier)
{
	switch(barrier.difficulty) {
	case 1: return "syzh_putong.png";
	case 2: return "syzh_kunnan.png";
	// Any difficulty other than 1 or 2 gets the third picture, so the frame name is never empty.
	default: return "syzh_emeng.png";
	}
}

void AbyssBarrierSelectUI::finishAnimation()
{
	ignoreImpatientTap(*dialog()); // a second tap on the gate would land here and open a room
}

void AbyssBarrierSelectUI::initUI()
{
	onButton("onNormalSelect", [this] { setRewardMultiplier(1); });
	onButton("onFiveTimesSelect", [this] { setRewardMultiplier(FIVE_TIMES); });
	onButton("onChallenge", [this] { challenge(); });
	node<Label>("ttfTitle").setText(series.name);

	auto &barrierList = List<const AbyssBarrierRow *>::createIn(node("nodeBarrier"),
																{.repeat_x = VISIBLE_BARRIERS, .enable_scroll = false});
	barrierList.renderItemHandler = renderBarrier;
	barrierList.clickItemHandler = [this](const AbyssBarrierRow *row, ListTap tap) {
		// The click that initUI makes from code stays silent.
		if(!tap.byCode)
			the<SoundManager>().playButtonClickEffect();
		selectBarrier(*row);
	};
	barrierList.set_data(the<AbyssCfg>().getBarriersFromSeriesID(series.id));
	barrierList.click_item(1);

	setRewardMultiplier(1);
}

void AbyssBarrierSelectUI::selectBarrier(const AbyssBarrierRow &row)
{
	constexpr float GAP = 4;
	// Set before the goods lookup, so challenge can use the barrier even if its ticket has no
	// goods row and the labels are left alone.
	barrier = &row;
	const auto [ticket, neededCount] = row.ticket;
	const GoodsRow *goods = the<GoodsCfg>().get(ticket);
	if(!goods)
		return;

	// This runs on every selection, so without the removal the ticket icons would pile up.
	node("nodeTicket").removeChildren();
	node("nodeTicket").add(createGoodIcon(ticket, {.size = {70, 70}}));
	node<Label>("labelRequiredTicket1").setText(text("abyss.required_ticket", neededCount, goods->goods_name));

	const int ownedCount = the<PackController>().get_good_num_by_base_good_id(ticket);
	auto &ownedLabel = node<Label>("labelRequiredTicket2");
	ownedLabel.setText(std::to_string(ownedCount));
	// Owning exactly the needed number already counts as enough.
	ownedLabel.setColor(colorOnDarkBackground(ownedCount >= neededCount ? Color::GREEN : Color::RED));
	// The width depends on the text, so this must follow setText. With the count at x = 100 and 30
	// wide, the third label moves to 134.
	node("labelRequiredTicket3").setX(ownedLabel.position().x + ownedLabel.size().width + GAP);
}

void AbyssBarrierSelectUI::setRewardMultiplier(int multiplier)
{
	rewardMultiplier = multiplier;
	node<MenuItem>("btnNormalSelect").setSelected(multiplier == 1);
	node<MenuItem>("btnFiveTimesSelect").setSelected(multiplier == FIVE_TIMES);
}

void AbyssBarrierSelectUI::challenge() const
{
	if(!barrier)
		return;
	// Only the level is checked here. If the server refuses the room for lack of tickets,
	// AbyssController::handleRefusal answers with the barrier chosen on this screen.
	if(the<RoleController>().get_lv() < barrier->open_lv)
		return showFailMsg(text("abyss.not_enought_lv"));
	the<AbyssController>().leaveOldTeam();
	the<AbyssController>().createRoom(barrier->id, false, rewardMultiplier);
}
