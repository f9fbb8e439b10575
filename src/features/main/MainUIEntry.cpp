/*
 * Builds the menu's three icon columns from the table ENTRIES and keeps their marks current.
 * listVisibleEntries() picks the entries to show, the lists hand them to renderItem(), and that
 * stores each icon in `icons`, where showNoticeMarks() finds it by function id. So filling has to
 * come before marking. The side columns are filled once in initUI(), while the grid is filled
 * again when the icon of the flag battle has to come or go.
 */
#include "features/main/MainUIEntry.h"
#include "core/Enums.h"
#include "features/main/CombatEntry.h"
#include "features/main/PlayingMethodController.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "hud/IconMarks.h"
#include "hud/NoticeEvents.h"
#include "hud/TownIcon.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Functions.h"
#include "ui/Navigation.h"
#include "ui/widgets/List.h"

namespace {
constexpr int NO_FUNCTION = 0; // for the settings, which are always open
constexpr int TEN_DRAWS_TICKET = 91280001; // id of the goods that pay for ten draws
constexpr float ICON_SCALE = 1.24f;
enum Column { LEFT, GRID, RIGHT };

bool hasAttemptsLeft(std::span<const int> functions)
{
	return std::any_of(functions.begin(), functions.end(),
					   [](int function) { return the<Functions>().timesLeft(function) > 0; });
}

// One of three things is enough: a draw that is left, a ticket for ten draws in the pack, or a
// golden draw, which must also be open.
bool canDraw()
{
	const auto &functions = the<Functions>();
	if(functions.timesLeft(FunctionIDS::Draw) > 0)
		return true;
	if(the<PackController>().get_good_num_by_base_good_id(TEN_DRAWS_TICKET) > 0)
		return true;
	return functions.isOpen(FunctionIDS::DrawGolden) && functions.timesLeft(FunctionIDS::DrawGolden) > 0;
}

// What an icon's mark shows.
enum MarkKind {
	NO_MARK,
	TIMES_LEFT,
	NOTICE_IF_TIMES_LEFT,
	NOTICE_IF_TO_DO,
	GLOW_IF_LIVE,
	DUELS_MARK,
	DRAWS_MARK,
	ANSWERS_MARK
};

// Called again on each notice update, so a condition is passed on even when it is false and the
// mark no longer applies. DUELS_MARK and DRAWS_MARK look beyond `function`, as their icons stand
// for several functions.
void showMark(Node &icon, int function, MarkKind markKind)
{
	const auto &functions = the<Functions>();
	switch(markKind) {
	case TIMES_LEFT: return showNumber(icon, functions.timesLeft(function));
	case NOTICE_IF_TIMES_LEFT: return showNotice(icon, functions.timesLeft(function) > 0);
	case NOTICE_IF_TO_DO: return showNotice(icon, functions.anythingToDo(function));
	case GLOW_IF_LIVE: return showGlow(icon, functions.hasLiveEvent(function));
	case DUELS_MARK:
		showGlow(icon, functions.hasLiveEvent(FunctionIDS::Pvp) && functions.timesLeft(FunctionIDS::Pvp) > 0);
		return showNotice(icon, hasAttemptsLeft(CombatEntry::MODES));
	case DRAWS_MARK: return showNotice(icon, canDraw());
	case ANSWERS_MARK: return showNotice(icon, functions.isIconMarked(TownOffer::CustomerService));
	case NO_MARK: return;
	}
}
}

// The function id is also the key in `icons`, so no two entries may share one, not even
// NO_FUNCTION: the later icon would replace the earlier one in the map, and the earlier one would
// get no marks.
struct MainUIEntry::Entry {
	Column column;
	const char *pictureWord;
	int function;
	MarkKind markKind = NO_MARK;
	const char *screen = nullptr; // opened instead of the function's own screen
};

// In display order within each column.
constexpr MainUIEntry::Entry MainUIEntry::ENTRIES[] = {
	{LEFT, "xinfeng", FunctionIDS::Email, TIMES_LEFT},
	{LEFT, "haoyou", FunctionIDS::Friend, TIMES_LEFT},
	{LEFT, "shizhi", NO_FUNCTION, ANSWERS_MARK, "SettingUI"},
	{GRID, "guoguanzhanjiang", FunctionIDS::EliteDungeon, NOTICE_IF_TIMES_LEFT},
	{GRID, "shilianzhita", FunctionIDS::Tower, NOTICE_IF_TIMES_LEFT},
	{GRID, "qunyingpodi", FunctionIDS::TeamDungeon, TIMES_LEFT},
	{GRID, "yifudangguan", FunctionIDS::GuardBarrier, NOTICE_IF_TIMES_LEFT},
	{GRID, "jingji", FunctionIDS::Arena, DUELS_MARK, "CombatEntry"},
	{GRID, "shilianfuben", FunctionIDS::TrialBarrier, TIMES_LEFT},
	{GRID, "jingyanfuben", FunctionIDS::ExpDungeon, TIMES_LEFT},
	{GRID, "baowangzhengba", FunctionIDS::EatingGame, GLOW_IF_LIVE},
	{GRID, "shijieboss", FunctionIDS::WorldBoss, GLOW_IF_LIVE},
	{GRID, "duochengzhan", FunctionIDS::GuildBattle, GLOW_IF_LIVE},
	{GRID, "1_qunxiongzhulu", FunctionIDS::Expedition},
	{GRID, "1_fujiatianxia", FunctionIDS::DailyTask, TIMES_LEFT},
	{GRID, "1_shenyuanzhaohuan", FunctionIDS::Abyss, NOTICE_IF_TO_DO},
	{GRID, "1_zhanshensai", FunctionIDS::Mars, GLOW_IF_LIVE},
	{GRID, "duoqizhan", FunctionIDS::Team3v3, GLOW_IF_LIVE},
	{RIGHT, "choujiang", FunctionIDS::Draw, DRAWS_MARK},
	{RIGHT, "xiaoxiong", FunctionIDS::Demon, TIMES_LEFT},
	{RIGHT, "paihangbang", FunctionIDS::Rank},
};

std::vector<const MainUIEntry::Entry *> MainUIEntry::listVisibleEntries(int column)
{
	const auto &functions = the<Functions>();
	// NO_FUNCTION is tested first, so the settings appear without a question about function 0.
	const auto isVisible = [&](int function) {
		return function == NO_FUNCTION || (functions.isOpen(function) && functions.isInSeason(function));
	};

	// The pointers lead into the static table, so they stay valid for as long as a list holds
	// them.
	std::vector<const Entry *> visibleEntries;
	for(auto &entry : ENTRIES)
		if(entry.column == column && isVisible(entry.function))
			visibleEntries.push_back(&entry);
	return visibleEntries;
}

void MainUIEntry::initUI()
{
	the<SacredWeaponController>().erase_return_info();
	if(MainRole *hero = the<Game>().getMainRole())
		hero->stand();

	on("menuItemcloseDlg", [this] { hideDlg(); });
	createIconList("nodeList_1", 1, 3).set_data(listVisibleEntries(LEFT));
	createIconList("nodeList_3", 1, 3).set_data(listVisibleEntries(RIGHT));
	grid = &createIconList("nodeList_2", 4, 4);
	fillModeGrid();
	showNoticeMarks();

	keepSubscription(the<Event>().Register(ON_CHECK_FUNCTION_NOTICE_UPDATE, [this] { onNoticesChanged(); }));
	the<PlayingMethodController>().requestTimes(); // the numbers may have changed since the last request
}

void MainUIEntry::destroy(bool)
{
	// These are bare pointers to nodes of the screen, so they mustn't be kept beyond it.
	icons.clear();
}

MainUIEntry::Entries &MainUIEntry::createIconList(const char *nodeName, int columns, int rows)
{
	// With scrolling off, a column must fit its cells: three entries in each side column, and at
	// most fifteen in the sixteen cells of the grid. The icons get their own tap handler in
	// renderItem(), so the list's clicks are off.
	auto &list = Entries::createIn(
		node(nodeName), {.repeat_x = columns, .repeat_y = rows, .enable_scroll = false, .enable_click = false});
	list.renderItemHandler = [this](ListItem &cell, const Entry *entry) { renderItem(cell, *entry); };
	return list;
}

// A mode that isn't rendered again would leave a pointer to its old icon in the map, and
// showNoticeMarks() would use it. That is why the entries are erased before the refill.
void MainUIEntry::fillModeGrid()
{
	// The icons in the grid are about to be replaced.
	for(auto &entry : ENTRIES)
		if(entry.column == GRID)
			icons.erase(entry.function);

	const auto visibleEntries = listVisibleEntries(GRID);
	node("ttfNothingYet").setVisible(visibleEntries.empty());
	grid->set_data(visibleEntries);
	grid->refresh();
}

void MainUIEntry::renderItem(ListItem &cell, const Entry &entry)
{
	auto &icon = cell.addNew<TownIcon>(entry.pictureWord, [this, &entry] { onIconTapped(entry); });
	icon.setScale(ICON_SCALE);
	icons[entry.function] = &icon;

	const auto isNew = [](int function) { return the<RoleController>().isNewOpenfunction(function); };
	const bool leadsToAllDuels = entry.function == FunctionIDS::Arena; // it opens CombatEntry
	// The Arena icon counts as new while any of the duel modes is new.
	const bool showsNewMark = leadsToAllDuels ? std::ranges::any_of(CombatEntry::MODES, isNew) : isNew(entry.function);
	if(showsNewMark)
		showNewMark(icon);
}

void MainUIEntry::onIconTapped(const Entry &entry)
{
	// An entry with its own screen passes NO_FUNCTION instead of its id: a tap on the Arena icon
	// opens the menu of duels, not the arena itself.
	if(entry.screen) {
		openFunctionFromTown(NO_FUNCTION, entry.screen);
	} else {
		stopHeroToOpenScreen();
		goToFunction(entry.function);
	}
	// For the Arena icon this clears only Arena's new mark; the other duel modes lose theirs when
	// they are entered from CombatEntry.
	the<RoleController>().removeNewOpenfunction(entry.function);
}

void MainUIEntry::showNoticeMarks()
{
	for(auto &entry : ENTRIES) {
		const auto icon = icons.find(entry.function);
		if(icon != icons.end())
			showMark(*icon->second, entry.function, entry.markKind);
	}
}

// The battle for flags (Team3v3) can begin or end while the menu is open.
void MainUIEntry::onNoticesChanged()
{
	const auto visibleEntries = listVisibleEntries(GRID);
	const bool isFlagBattleOn = std::any_of(visibleEntries.begin(), visibleEntries.end(),
											[](auto *entry) { return entry->function == FunctionIDS::Team3v3; });
	// The map tells what the grid shows now. When the battle begins, the entry is visible but has
	// no icon yet, so the grid is refilled. If both agree, only the marks are updated.
	const bool hasFlagBattleIcon = icons.contains(FunctionIDS::Team3v3);
	if(isFlagBattleOn != hasFlagBattleIcon)
		fillModeGrid();
	showNoticeMarks();
}
