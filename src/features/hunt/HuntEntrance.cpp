/*
 * Lets the player choose a hunting ground and start a hunt, or pay to end the cooldown. The list
 * selects the last ground open at the player's level, and refresh shows either the start button or
 * the remaining cooldown. When the countdown ends, it calls refresh again, which brings the button
 * back. Starting goes through a check of the animals' resources before the request is sent.
 */
#include "features/hunt/HuntEntrance.h"
#include "app/update/UpdateController.h"
#include "config/tables/HuntCfg.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/hunt/HuntController.h"
#include "features/role/RoleController.h"
#include "ui/AlertManager.h"
#include "ui/Formats.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Palette.h"
#include <cmath>

namespace {
bool isGroundOpen(const HuntGroundRow &ground)
{
	return the<RoleController>().get_lv() >= ground.lv;
}

// The clock of the cooldown shows one second less than the time left, so that it ends at 0.
double getShownSeconds(double secondsLeft)
{
	return std::max(0.0, secondsLeft - 1);
}

void renderGround(ListItem &cell, const HuntGroundRow &ground)
{
	Layout &form = cell.load("ui/hunt/entrance_item");
	constexpr Size PICTURE_SIZE{392, 280};
	// The picture is chosen by the cell's number, not by the ground's id: cell 2 shows
	// images/hunt/2.jpg.
	form.node("nodeView")
		.addNew<Sprite>(fillPlaceholders("images/hunt/%d.jpg", {cell.get_cell_id()}))
		.stretchTo(PICTURE_SIZE);

	form.node<Label>("ttfName").setText(ground.name);
	auto &level = form.node<Label>("ttfLevel");
	level.setText(text("hunt.enter_level", ground.lv));
	level.setColor(colorOnDarkBackground(isGroundOpen(ground) ? Color::GREEN : Color::RED));
}
}

std::vector<int> HuntEntrance::onPullData()
{
	the<HuntController>().query_info();
	return replyCommandNumbers<HuntState>();
}

void HuntEntrance::initUI()
{
	// A cleared cooldown changes which buttons are visible, so that reply has to refresh the
	// screen too.
	refreshOnReplies<HuntCooldownCleared>();
	onButton("onStartGame", [this] { startHunt(); });
	onButton("onCleanCD", [] {
		const double shownSeconds = getShownSeconds(the<HuntController>().getCooldown().seconds());
		// Rounded up from the seconds shown: 62 seconds left show as 61 and count as 2 minutes, 61
		// show as 60 and count as 1. The minimum of 1 avoids a text with 0 minutes.
		const int minutes = std::max(1.0, std::ceil(shownSeconds / 60));
		showAlert(AlertOKCancel{.content = text("hunt.confirm_clean_cd", minutes, HuntController::COOLDOWN_PRICE),
								.okCallback = [] { the<HuntController>().clean_cd(); }});
	});

	createGroundList();
}

void HuntEntrance::createGroundList()
{
	std::vector<const HuntGroundRow *> grounds;
	// A position in the list, counted from 1, not an id. If the grounds need levels 10, 20 and 30,
	// a player at level 25 gets 2. If none is open, the first is selected.
	int lastOpenGround = 1;
	for(auto &[id, row] : the<HuntCfg>().get_grounds()) {
		grounds.push_back(&row);
		if(isGroundOpen(row))
			lastOpenGround = grounds.size();
	}

	auto &list = List<const HuntGroundRow *>::createIn(node("nodeBG"), {.repeat_x = 2});
	list.renderItemHandler = [](ListItem &cell, const HuntGroundRow *row) { renderGround(cell, *row); };
	// Closed grounds can be selected too.
	list.clickItemHandler = [this](const HuntGroundRow *row, ListTap) { selectedGround = row; };
	list.set_data(grounds);
	// Must come last: the click selects the ground through the handler above, which needs the rows
	// in the list.
	list.click_item(lastOpenGround);
}

void HuntEntrance::refresh()
{
	// One copy serves both the check and the countdown, so they agree on the time left.
	const TimeLeft cooldown = the<HuntController>().getCooldown();
	const bool isCoolingDown = cooldown.seconds() > 0;
	node<Label>("ttfRemainTimes")
		.setText(std::to_string(the<HuntController>().getTimesLeftAndHighScore().remain_times));
	node("btnStartHunt").setVisible(!isCoolingDown);
	node("ttfStartHunt").setVisible(!isCoolingDown);
	node("nodeCD").setVisible(isCoolingDown);
	if(!isCoolingDown)
		return;

	const auto formatTimeLeft = [](double seconds) { return format_time1(getShownSeconds(seconds)); };
	countDown(node<Label>("ttfCD"), cooldown, formatTimeLeft, [this] { refresh(); });
}

// Doesn't check the player's level and remaining hunts, because the server does.
void HuntEntrance::startHunt() const
{
	if(!selectedGround)
		return;

	// Collects the animals of all grounds, not just the selected one. An animal that lives in
	// several grounds is listed more than once.
	std::vector<int> animals;
	for(auto &[id, row] : the<HuntCfg>().get_grounds())
		for(const HuntAnimalRow *animal : the<HuntCfg>().get_animals(id))
			animals.push_back(animal->id);
	// The id is copied, so the request doesn't depend on this screen or its selection if the
	// callback runs later.
	const auto requestHunt = [id = selectedGround->id] { the<HuntController>().start_game(id); };
	the<UpdateController>().check_res_by_mon_id_list(animals, requestHunt);
}
