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
constexpr int PLAY = 1, PAGE = 5;
constexpr float BORDER = 15; // width of the frame around the large picture, on both sides together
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

bool isOpen(const PlayingMethodRow &mode)
{
	return the<RoleController>().is_function_open(mode.act_id);
}

std::string modeName(const PlayingMethodRow &mode)
{
	return mode.desc.substr(0, mode.desc.find(COLON));
}

std::string modeDescription(const PlayingMethodRow &mode)
{
	const size_t colon = mode.desc.find(COLON);
	return colon == mode.desc.npos ? mode.desc : mode.desc.substr(colon + std::string_view(COLON).size());
}

int timesLeft(const PlayingMethodRow &mode)
{
	return the<PlayingMethodController>().getTimesLeft(mode.act_id);
}

int secondsOfDay()
{
	const std::tm now = the<WallClock>().localTime();
	return now.tm_hour * 3600 + now.tm_min * 60;
}

// Whether the card has a notice mark. Elite barriers always have one, since they can always be fought.
bool hasNoticeMark(const PlayingMethodRow &mode)
{
	return mode.act_id == FunctionIDS::EliteDungeon ||
		   (mode.act_id == FunctionIDS::Arena && the<Functions>().anythingToDo(mode.act_id));
}

void renderCard(ListItem &cell, const PlayingMethodRow &mode)
{
	const bool open = isOpen(mode);
	Layout &form = cell.load("ui/playingmethod/wanfaItem");
	auto &picture =
		form.node("sprBg").addNew<Sprite>(fillPlaceholders("images/playingmethod/small/xiaotu_%d.jpg", {mode.act_id}));
	if(!open)
		picture.setColor(the<LayoutStyles>().color("soot"));
	form.node("nodeAble").setVisible(open);
	form.node("nodeUnable").setVisible(!open);
	form.node("nodeTimes").setVisible(mode.time_table.empty());
	form.node("sprNotice").setVisible(open && hasNoticeMark(mode));
	form.node<Label>("ttfOpenLv").setText(text("playingmethod.open_level", mode.need_level));
	form.node<Label>("ttfLeft").setText(std::to_string(timesLeft(mode)));
	form.node<Label>("ttfName").setText(modeName(mode));
	form.node<Label>("ttfOpenTime").setText(getOpeningTimeText(mode, secondsOfDay()));
}
}

std::string getOpeningTimeText(const PlayingMethodRow &mode, int timeOfDay)
{
	const auto &times = mode.time_table;
	if(times.empty())
		return mode.act_time;
	const auto next = std::find_if(times.begin(), times.end(), [&](int time) { return time > timeOfDay; });
	const int time = next == times.end() ? times.front() : *next;
	return fillPlaceholders("%02d:%02d%s", {time / 3600, time / 60 % 60, text("playingmethod.open_time")});
}

std::vector<int> PlayingMethod::onPullData()
{
	the<PlayingMethodController>().requestTimes();
	return replyCommandNumbers<SCMD13300>();
}

void PlayingMethod::initUI()
{
	onButton("onEnter", [this] { enterSelectedMode(); });
	on("onPre", [this] { turnPage(*modes, -1); });
	on("onNext", [this] { turnPage(*modes, 1); });
	const bool plays = the<PlayingMethodController>().getCurrentType() == PLAY;
	const auto &table = the<PlayingMethodCfg>();
	node<Label>("ttfTitle").setText(text(plays ? "playingmethod.type_1" : "playingmethod.type_2"));
	std::vector<const PlayingMethodRow *> all;
	for(auto &[function, mode] : plays ? table.getPlayItems() : table.getBattleItems())
		all.push_back(mode);
	std::ranges::stable_sort(all, {}, &PlayingMethodRow::need_level);
	modes = &List<const PlayingMethodRow *>::createIn(node("nodeWanfa"), {.repeat_x = PAGE, .align_page = true});
	autoDisablePageButtons(*modes, node<MenuItem>("btnPrev"), node<MenuItem>("btnNext"));
	modes->renderItemHandler = [](ListItem &cell, const PlayingMethodRow *mode) { renderCard(cell, *mode); };
	modes->clickItemHandler = [this](const PlayingMethodRow *mode, ListTap tap) { selectMode(*mode, tap.byCode); };
	modes->set_data(all);
	modes->click_item(1);
}

void PlayingMethod::selectMode(const PlayingMethodRow &mode, bool silent)
{
	if(!silent)
		the<SoundManager>().playButtonClickEffect();
	selectedFunction = mode.act_id;
	node<Label>("ttfName").setText(modeName(mode));
	node<Label>("ttfTime").setText(mode.act_time);
	node<Label>("ttfDesc").setText(modeDescription(mode));
	node<Label>("ttfReward").setText(mode.rewards);
	node<Label>("ttfCost").setText(std::to_string(timesLeft(mode)));
	node<MenuItem>("btnEnter").setEnabled(isOpen(mode));
	Node &glass = node("sprBigBg");
	glass.removeChildren();
	auto &picture = glass.addNew<Sprite>(fillPlaceholders("images/playingmethod/big/datu_%d.jpg", {selectedFunction}));
	picture.stretchTo({glass.size().width - BORDER, glass.size().height - BORDER});
	picture.setPosition(glass.size().width / 2, glass.size().height / 2);
}

void PlayingMethod::enterSelectedMode() const
{
	const auto door = std::find_if(std::begin(MODE_SCREENS), std::end(MODE_SCREENS),
								   [&](auto &it) { return it.function == selectedFunction; });
	if(door == std::end(MODE_SCREENS))
		return showFailMsg(text("playingmethod.no_method"));
	if(!the<RoleController>().is_function_open(selectedFunction))
		return showFailMsg(text("common.function_not_open"));
	if(door->screen)
		the<Screens>().show(door->screen);
}
