#include "features/main/MainUIEntry.h"
#include "core/Enums.h"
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
constexpr int SETTING = 0; // settings are always open, so they have no function id
constexpr int DUELS[] = {FunctionIDS::Arena, FunctionIDS::Ring, FunctionIDS::Pvp, FunctionIDS::Team3v3};
constexpr int TEN_DRAWS = 91280001; // id of the goods that pay for ten draws
constexpr float ICON_SCALE = 1.24f;
enum Column { LEFT, GRID, RIGHT };

bool hasAttemptsLeft(std::span<const int> functions)
{
	return std::any_of(functions.begin(), functions.end(), [](int it) { return the<Functions>().timesLeft(it) > 0; });
}

bool canDraw()
{
	const auto &functions = the<Functions>();
	return functions.timesLeft(FunctionIDS::Draw) > 0 ||
		   the<PackController>().get_good_num_by_base_good_id(TEN_DRAWS) > 0 ||
		   (functions.isOpen(FunctionIDS::DrawGolden) && functions.timesLeft(FunctionIDS::DrawGolden) > 0);
}

// The information that an icon's mark shows. Depending on the kind, the mark is a number, a notice mark or a glow.
enum MarkKind { NOTHING, HOW_MANY, SOME_LEFT, TO_DO, LIVE, OF_DUELS, OF_DRAWS, OF_ANSWERS };

void showMark(Node &icon, int function, MarkKind markKind)
{
	const auto &functions = the<Functions>();
	switch(markKind) {
	case HOW_MANY: return showNumber(icon, functions.timesLeft(function));
	case SOME_LEFT: return showNotice(icon, functions.timesLeft(function) > 0);
	case TO_DO: return showNotice(icon, functions.anythingToDo(function));
	case LIVE: return showGlow(icon, functions.hasLiveEvent(function));
	case OF_DUELS:
		showGlow(icon, functions.hasLiveEvent(FunctionIDS::Pvp) && functions.timesLeft(FunctionIDS::Pvp) > 0);
		return showNotice(icon, hasAttemptsLeft(DUELS));
	case OF_DRAWS: return showNotice(icon, canDraw());
	case OF_ANSWERS: return showNotice(icon, functions.isIconMarked(TownOffer::CustomerService));
	case NOTHING: return;
	}
}
}

struct MainUIEntry::Entry {
	Column column;
	const char *pictureWord;
	int function;
	MarkKind markKind = NOTHING;
	const char *screen = nullptr; // opened instead of the function's own screen
};

// In display order within each column.
constexpr MainUIEntry::Entry MainUIEntry::ENTRIES[] = {
	{LEFT, "xinfeng", FunctionIDS::Email, HOW_MANY},
	{LEFT, "haoyou", FunctionIDS::Friend, HOW_MANY},
	{LEFT, "shizhi", SETTING, OF_ANSWERS, "SettingUI"},
	{GRID, "guoguanzhanjiang", FunctionIDS::EliteDungeon, SOME_LEFT},
	{GRID, "shilianzhita", FunctionIDS::Tower, SOME_LEFT},
	{GRID, "qunyingpodi", FunctionIDS::TeamDungeon, HOW_MANY},
	{GRID, "yifudangguan", FunctionIDS::GuardBarrier, SOME_LEFT},
	{GRID, "jingji", FunctionIDS::Arena, OF_DUELS, "CombatEntry"},
	{GRID, "shilianfuben", FunctionIDS::TrialBarrier, HOW_MANY},
	{GRID, "jingyanfuben", FunctionIDS::ExpDungeon, HOW_MANY},
	{GRID, "baowangzhengba", FunctionIDS::EatingGame, LIVE},
	{GRID, "shijieboss", FunctionIDS::WorldBoss, LIVE},
	{GRID, "duochengzhan", FunctionIDS::GuildBattle, LIVE},
	{GRID, "1_qunxiongzhulu", FunctionIDS::Expedition},
	{GRID, "1_fujiatianxia", FunctionIDS::DailyTask, HOW_MANY},
	{GRID, "1_shenyuanzhaohuan", FunctionIDS::Abyss, TO_DO},
	{GRID, "1_zhanshensai", FunctionIDS::Mars, LIVE},
	{GRID, "duoqizhan", FunctionIDS::Team3v3, LIVE},
	{RIGHT, "choujiang", FunctionIDS::Draw, OF_DRAWS},
	{RIGHT, "xiaoxiong", FunctionIDS::Demon, HOW_MANY},
	{RIGHT, "paihangbang", FunctionIDS::Rank},
};

std::vector<const MainUIEntry::Entry *> MainUIEntry::listVisibleEntries(int column)
{
	const auto &functions = the<Functions>();
	std::vector<const Entry *> shown;
	for(auto &it : ENTRIES)
		if(it.column == column &&
		   (it.function == SETTING || (functions.isOpen(it.function) && functions.isInSeason(it.function))))
			shown.push_back(&it);
	return shown;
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
	icons.clear();
}

MainUIEntry::Entries &MainUIEntry::createIconList(const char *nodeName, int columns, int rows)
{
	auto &list = Entries::createIn(
		node(nodeName), {.repeat_x = columns, .repeat_y = rows, .enable_scroll = false, .enable_click = false});
	list.renderItemHandler = [this](ListItem &cell, const Entry *entry) { renderItem(cell, *entry); };
	return list;
}

void MainUIEntry::fillModeGrid()
{
	for(auto &it : ENTRIES)
		if(it.column == GRID)
			icons.erase(it.function);
	const auto shown = listVisibleEntries(GRID);
	node("ttfNothingYet").setVisible(shown.empty());
	grid->set_data(shown);
	grid->refresh();
}

void MainUIEntry::renderItem(ListItem &cell, const Entry &entry)
{
	auto &icon = cell.addNew<TownIcon>(entry.pictureWord, [this, &entry] { onIconTapped(entry); });
	icon.setScale(ICON_SCALE);
	icons[entry.function] = &icon;
	const auto isNew = [](int function) { return the<RoleController>().isNewOpenfunction(function); };
	if(entry.markKind == OF_DUELS ? std::any_of(std::begin(DUELS), std::end(DUELS), isNew) : isNew(entry.function))
		showNewMark(icon);
}

void MainUIEntry::onIconTapped(const Entry &entry)
{
	if(entry.screen)
		openFunctionFromTown(SETTING, entry.screen);
	else {
		stopHeroToOpenScreen();
		goToFunction(entry.function);
	}
	the<RoleController>().removeNewOpenfunction(entry.function);
}

void MainUIEntry::showNoticeMarks()
{
	for(auto &it : ENTRIES)
		if(const auto cell = icons.find(it.function); cell != icons.end())
			showMark(*cell->second, it.function, it.markKind);
}

// The battle for flags (Team3v3) can begin or end while the menu is open.
void MainUIEntry::onNoticesChanged()
{
	const auto shown = listVisibleEntries(GRID);
	const bool comes =
		std::any_of(shown.begin(), shown.end(), [](auto *it) { return it->function == FunctionIDS::Team3v3; });
	if(comes != icons.contains(FunctionIDS::Team3v3))
		fillModeGrid();
	showNoticeMarks();
}
