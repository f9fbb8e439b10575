/*
 * Lets the player choose a course, look at its rewards and start a run. The buttons pass their
 * requests to `ParkourController`, and the display follows its state. From the tokens and the
 * cooldown, `refresh()` derives one of three states: the player has to buy a token, has to wait,
 * or can start. The chosen course is kept in `selectedCourse`, which both the reward list and the
 * start of the run use.
 */
#include "features/parkour/ParkourEntrance.h"
#include "app/update/UpdateController.h"
#include "config/tables/ParkourCfg.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/mount/MountController.h"
#include "features/mount/MountFigure.h"
#include "features/parkour/ParkourController.h"
#include "features/role/RoleController.h"
#include "features/trial/TrialBarrierController.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Palette.h"

namespace {
ParkourController &getController()
{
	return the<ParkourController>();
}

void renderCourse(ListItem &cell, const ParkourBarrierRow &course)
{
	Layout &form = cell.load("ui/parkour/entrance_item");
	// The picture goes by the number of the cell, not by the id of the course. If it can't be
	// loaded, the first picture is used.
	const std::string picture = fillPlaceholders("ui/pk_25_%d.jpg", {cell.get_cell_id()});
	form.node("nodeView").addNew<Sprite>(the<Frames>().loadPicture(picture) ? picture : "ui/pk_25_1.jpg");

	const int requiredLevel = course.id; // courses are numbered by the hero's level that they require
	// This only decides the colour of the text; the cell is built the same way for a closed
	// course.
	const bool isOpen = the<RoleController>().get_lv() >= requiredLevel;
	auto &level = form.node<Label>("ttfLevel");
	level.setText(text("parkour.entry_lv", requiredLevel));
	level.setColor(colorOnDarkBackground(isOpen ? Color::GREEN : Color::RED));
}
}

std::vector<int> ParkourEntrance::onPullData()
{
	getController().query_info();
	the<MountController>().query_info();
	// These are the replies to the two requests above, so the list has to change together with
	// them.
	return replyCommandNumbers<RunnerState, MountState>();
}

void ParkourEntrance::initUI()
{
	// Both replies change values that `refresh()` shows: the tokens and their price, or the
	// cooldown.
	refreshOnReplies<RunnerTokenBought, RunnerCooldownCleared>();
	onButton("onStart", [this] { startRun(); });
	on("onBuyToken", [] { askToBuyToken(); });
	onButton("onCleanCD", [] {
		// The price depends on the time that is left, so it is worked out at the click and not
		// when the screen opens.
		const auto price = getCooldownPrice(getController().getCooldown());
		showAlert(AlertOKCancel{.content = text("parkour.confirm_clean_cd", price),
								.okCallback = [] { getController().clean_cd(); }});
	});
	createCourseList();
}

void ParkourEntrance::createCourseList()
{
	constexpr int MAX_COURSES = 3;
	std::vector<const ParkourBarrierRow *> courses;
	// The list holds pointers to the rows of the table, not copies, so the rows must stay in place
	// while the screen is open.
	for(auto &[id, course] : the<ParkourCfg>().get_barriers())
		courses.push_back(&course);

	// Two courses give two columns, and five give three. An empty table still gives one, since a
	// list needs a column.
	const int columns = std::clamp<int>(courses.size(), 1, MAX_COURSES);
	auto &list = List<const ParkourBarrierRow *>::createIn(node("nodeBarrierList"),
														   {.repeat_x = columns, .enable_scroll = false});
	list.renderItemHandler = [](ListItem &cell, const ParkourBarrierRow *course) { renderCourse(cell, *course); };
	list.clickItemHandler = [this](const ParkourBarrierRow *course, ListTap) { selectCourse(*course); };
	list.set_data(courses);
	// Selects a course without a tap of the player, so that rewards are visible from the
	// beginning. The click handler has to be set before this.
	list.click_item(1);
}

// Shows the rewards of all chests, the best first.
void ParkourEntrance::selectCourse(const ParkourBarrierRow &newCourse)
{
	selectedCourse = &newCourse;
	RewardItems rewards;
	if(const auto *chests = the<ParkourCfg>().getScoreRewardsByLevel(selectedCourse->id))
		for(auto &chest : *chests)
			for(auto &item : chest.reward)
				rewards.push_back(item);
	// Remove the icons of the previous course, or the new ones would be added to them.
	node("nodeRewardList").removeChildren();
	showGoodTips(rewards, node("nodeRewardList"), {.gap = 10, .align = Align::start});
}

void ParkourEntrance::refresh()
{
	const auto &info = getController().getParkourInfo();
	const int tokens = info ? info->token : 0;
	const TimeLeft cooldown = getController().getCooldown();
	const bool mustBuyToken = tokens <= 0;
	// A missing token comes before the cooldown: with 0 tokens and 30 seconds left, the screen
	// offers the purchase and shows no timer.
	const bool mustWait = !mustBuyToken && cooldown.seconds() > 0;

	node<Label>("ttfToken").setText(std::to_string(tokens));
	node<Label>("ttfPrice").setText(std::to_string(info ? info->buy_token_cost : 0));
	node("btnBuyToken").setVisible(mustBuyToken);
	node("nodePrice").setVisible(mustBuyToken);
	node("btnStartGame").setVisible(!mustBuyToken && !mustWait);
	node("nodeRest").setVisible(mustWait);
	node("ttfBtnLabel").setVisible(!mustWait);
	node<Label>("ttfBtnLabel").setText(text(mustBuyToken ? "parkour.button_label_buy" : "parkour.button_label_start"));

	// When the time is up, the last callback runs `refresh()` again, which replaces the timer with
	// the start button.
	if(mustWait) // the displayed time doesn't include the current second
		countDown(
			node<Label>("ttfCD"), cooldown, [](double seconds) { return format_time1(std::max(0.0, seconds - 1)); },
			[this] { refresh(); });
	node<MenuItem>("btnStartGame").setEnabled(the<MountController>().getMountInfo().train_lv > 0);
	showMount();
}

void ParkourEntrance::showMount()
{
	const auto &mounts = the<MountController>().getMountInfo();
	int mountId = mounts.cur_mount;
	// If no mount is in use, the first unlocked one is shown.
	if(!mountId && !mounts.unlocked_mounts.empty())
		mountId = mounts.unlocked_mounts[0];
	// `refresh()` also runs after purchases, and this keeps it from rebuilding the same figure. As
	// `shownMount` starts at 0, a player without a mount gets no figure at all.
	if(shownMount == mountId)
		return;
	shownMount = mountId;

	constexpr bool WITH_RIDER = true;
	node("nodeMount").removeChildren();
	node("nodeMount").addNew<MountFigure>(mountId, WITH_RIDER);
}

void ParkourEntrance::startRun() const
{
	// Nothing is selected if the table has no courses.
	if(!selectedCourse)
		return;
	// The callback takes the id by value, so it doesn't depend on this screen if it runs later.
	const int level = selectedCourse->id;
	the<UpdateController>().check_res_by_scene(selectedCourse->scene_id, [level] { getController().enter(level); });
}

void ParkourEntrance::askToBuyToken()
{
	// Wait for the reply to the previous purchase, since it may change the price.
	if(the<GameSocket>().isReplyPending(RunnerTokenBought::command))
		return;
	const auto &info = getController().getParkourInfo();
	if(!info || info->buy_remain_times == 0)
		return showFailMsg(text("parkour.scmd12534_ret_1"));
	showUseGoldAlert({.goldNum = info->buy_token_cost,
					  .content = text("parkour.on_buy_token_alert", info->buy_token_cost),
					  .buy = [] { getController().buy_token(); }});
}
