/*
 * Shows the game modes of one kind, competitions or adventures, as a row of cards with the details
 * of the selected one. The controller's current type picks the kind, so it must be set before
 * initUI() runs. A tap on a card reaches selectMode(), which stores the mode's id and fills in the
 * details; enterSelectedMode() later looks that id up in MODE_SCREENS. The attempts left come from
 * the controller, which onPullData() tells to request them.
 */
#include "features/main/PlayingMethod.h"
#include "config/tables/PlayingMethodCfg.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "core/WallClock.h"
#include "engine/Controls.h"
#include "features/main/PlayingMethodController.h"
#include "features/role/RoleController.h"
#include "net/messages/pt_13.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/widgets/PageList.h"

namespace {
constexpr int COMPETITIONS = 1; // the other list contains adventures
constexpr int MODES_PER_PAGE = 5;
constexpr float FRAME_WIDTH = 15; // around the large picture, on both sides together
constexpr const char *COLON = "："; // separates a mode's name from its description

// The screen of each mode; some modes have none.
constexpr struct {
	int function;
	const char *screen = nullptr;
} MODE_SCREENS[] = {
	{FunctionIDS::Arena, "ArenaUI"},
	{FunctionIDS::Hunt, "HuntEntrance"},
	{FunctionIDS::EliteDungeon, "EliteDungeonUI"},
	{FunctionIDS::EatingGame, "EatingGameUI"},
	{FunctionIDS::KillDragon},
	{FunctionIDS::BattleField},
	{FunctionIDS::TeamDungeon, "MultiCopyUI"},
	{FunctionIDS::GuardBarrier, "GuardBarrierEntry"},
	{FunctionIDS::WeaponBarrier},
	{FunctionIDS::Demon},
	{FunctionIDS::WorldBoss, "WorldBossUI"},
	{FunctionIDS::DailyTask, "DailyTaskUI"},
	{FunctionIDS::Parkour, "ParkourEntrance"},
	{FunctionIDS::Tower, "TowerUI"},
	{FunctionIDS::Pvp, "PvpEntry"},
};

bool isModeOpen(const PlayingMethodRow &mode)
{
	return the<RoleController>().is_function_open(mode.act_id);
}

// Without a colon, find() returns npos and substr() yields the whole text.
std::string getModeName(const PlayingMethodRow &mode)
{
	return mode.desc.substr(0, mode.desc.find(COLON));
}

std::string getModeDescription(const PlayingMethodRow &mode)
{
	const size_t colon = mode.desc.find(COLON);
	// Skips all bytes of the full-width colon, three in UTF-8; skipping just one would leave a
	// broken character. "Arena：Fight" gives "Fight".
	return colon == mode.desc.npos ? mode.desc : mode.desc.substr(colon + std::string_view(COLON).size());
}

int getTimesLeft(const PlayingMethodRow &mode)
{
	return the<PlayingMethodController>().getTimesLeft(mode.act_id);
}

// Seconds are dropped: 18:30:45 gives 18 * 3600 + 30 * 60 = 66600. A mode that opens at 18:30
// therefore counts as past from the start of that minute, and getOpeningTimeText() names the next
// time.
int getSecondsOfDay()
{
	const std::tm now = the<WallClock>().localTime();
	return now.tm_hour * 3600 + now.tm_min * 60;
}

// Whether the card has a notice mark. Elite barriers always have one, since they can always be fought.
bool hasNoticeMark(const PlayingMethodRow &mode)
{
	if(mode.act_id == FunctionIDS::EliteDungeon)
		return true;
	return mode.act_id == FunctionIDS::Arena && the<Functions>().anythingToDo(mode.act_id);
}

void renderCard(ListItem &cell, const PlayingMethodRow &mode)
{
	const bool isOpen = isModeOpen(mode);
	Layout &form = cell.load("ui/playingmethod/wanfaItem");
	auto &picture =
		form.node("sprBg").addNew<Sprite>(fillPlaceholders("images/playingmethod/small/xiaotu_%d.jpg", {mode.act_id}));
	if(!isOpen)
		picture.setColor(the<LayoutStyles>().color("soot"));
	form.node("nodeAble").setVisible(isOpen);
	form.node("nodeUnable").setVisible(!isOpen);
	// A mode with fixed opening times shows no number of attempts.
	form.node("nodeTimes").setVisible(mode.time_table.empty());
	form.node("sprNotice").setVisible(isOpen && hasNoticeMark(mode));

	form.node<Label>("ttfOpenLv").setText(text("playingmethod.open_level", mode.need_level));
	form.node<Label>("ttfLeft").setText(std::to_string(getTimesLeft(mode)));
	form.node<Label>("ttfName").setText(getModeName(mode));
	form.node<Label>("ttfOpenTime").setText(getOpeningTimeText(mode, getSecondsOfDay()));
}
}

// Expects the times in ascending order, in seconds since midnight. With 43200 and 66600, a time of
// day of 50000 picks 66600: hour 18, minute 1110 % 60 = 30, so 18:30. At 70000 none is later, so
// the first one, 12:00, is named. A mode without such times has a ready text instead.
std::string getOpeningTimeText(const PlayingMethodRow &mode, int timeOfDay)
{
	const auto &openingTimes = mode.time_table;
	if(openingTimes.empty())
		return mode.act_time;

	const auto next =
		std::find_if(openingTimes.begin(), openingTimes.end(), [&](int time) { return time > timeOfDay; });
	const int time = next == openingTimes.end() ? openingTimes.front() : *next; // otherwise it opens tomorrow
	const int hour = time / 3600, minute = time / 60 % 60;
	return fillPlaceholders("%02d:%02d%s", {hour, minute, text("playingmethod.open_time")});
}

std::vector<int> PlayingMethod::onPullData()
{
	the<PlayingMethodController>().requestTimes();
	return replyCommandNumbers<RemainingModeEntries>();
}

void PlayingMethod::initUI()
{
	onButton("onEnter", [this] { enterSelectedMode(); });
	on("onPre", [this] { turnPage(*modes, -1); });
	on("onNext", [this] { turnPage(*modes, 1); });

	const bool showsCompetitions = the<PlayingMethodController>().getCurrentType() == COMPETITIONS;
	node<Label>("ttfTitle").setText(text(showsCompetitions ? "playingmethod.type_1" : "playingmethod.type_2"));
	const auto &table = the<PlayingMethodCfg>();
	std::vector<const PlayingMethodRow *> shownModes;
	for(auto &[function, mode] : showsCompetitions ? table.getPlayItems() : table.getBattleItems())
		shownModes.push_back(mode);
	// Modes with the same level keep the table's order.
	std::ranges::stable_sort(shownModes, {}, &PlayingMethodRow::need_level);

	modes =
		&List<const PlayingMethodRow *>::createIn(node("nodeWanfa"), {.repeat_x = MODES_PER_PAGE, .align_page = true});
	autoDisablePageButtons(*modes, node<MenuItem>("btnPrev"), node<MenuItem>("btnNext"));
	modes->renderItemHandler = [](ListItem &cell, const PlayingMethodRow *mode) { renderCard(cell, *mode); };
	modes->clickItemHandler = [this](const PlayingMethodRow *mode, ListTap tap) { selectMode(*mode, tap.byCode); };
	modes->set_data(shownModes);
	// Comes last, since the click needs the rows and the handler set above. It selects the first
	// mode, so that the details are never empty while there is a mode to show.
	modes->click_item(1);
}

void PlayingMethod::selectMode(const PlayingMethodRow &mode, bool silent)
{
	if(!silent)
		the<SoundManager>().playButtonClickEffect();
	selectedFunction = mode.act_id;
	node<Label>("ttfName").setText(getModeName(mode));
	node<Label>("ttfTime").setText(mode.act_time);
	node<Label>("ttfDesc").setText(getModeDescription(mode));
	node<Label>("ttfReward").setText(mode.rewards);
	node<Label>("ttfCost").setText(std::to_string(getTimesLeft(mode)));
	node<MenuItem>("btnEnter").setEnabled(isModeOpen(mode));

	Node &frame = node("sprBigBg");
	// The picture of the mode selected before would otherwise stay beneath the new one.
	frame.removeChildren();
	auto &picture = frame.addNew<Sprite>(fillPlaceholders("images/playingmethod/big/datu_%d.jpg", {selectedFunction}));
	// FRAME_WIDTH counts both sides together, so the centred picture leaves 15 / 2 = 7.5 free on
	// each side.
	picture.stretchTo({frame.size().width - FRAME_WIDTH, frame.size().height - FRAME_WIDTH});
	picture.setPosition(frame.size().width / 2, frame.size().height / 2);
}

// Shows a message if the mode isn't in MODE_SCREENS or is closed, and does nothing if its entry
// has no screen. The search result must be compared with the end before it is read.
void PlayingMethod::enterSelectedMode() const
{
	const auto modeScreen = std::find_if(std::begin(MODE_SCREENS), std::end(MODE_SCREENS),
										 [&](auto &entry) { return entry.function == selectedFunction; });
	if(modeScreen == std::end(MODE_SCREENS))
		return showFailMsg(text("playingmethod.no_method"));
	// The button was enabled or disabled when the mode was selected, so this asks for the current
	// state.
	if(!the<RoleController>().is_function_open(selectedFunction))
		return showFailMsg(text("common.function_not_open"));
	if(modeScreen->screen)
		the<Screens>().show(modeScreen->screen);
}
