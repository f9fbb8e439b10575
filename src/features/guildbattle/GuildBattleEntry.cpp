/*
 * Lists the cities of the guild battle and leads to their details, or shows a countdown while the
 * battle is closed. showDlg() makes that choice from the controller's state, and the controller
 * calls it again when the battle opens while the countdown is on screen. The list requests fresh
 * data in onPullData(), builds its widget in initUI() and fills it in refresh(), so the widget
 * must exist before the first refresh. The screens keep no battle data of their own and read it
 * from GuildBattleController.
 */
#include "features/guildbattle/GuildBattleEntry.h"
#include "config/Registry.h"
#include "config/tables/GuildBattleCfg.h"
#include "core/Enums.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Label.h"
#include "features/guildbattle/GuildBattleCityUI.h"
#include "features/guildbattle/GuildBattleController.h"
#include "ui/Formats.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/Palette.h"

namespace {
using City = DATA_GUILD_BATTLE_CITY_ITEM;

std::string formatOpeningHours()
{
	// Missing settings count as hour 0. Hours 9 and 21 give "09:00 - 21:00".
	const int beginHour = the<Registry>().get("guildbattle.begin_hour", 0);
	const int endHour = the<Registry>().get("guildbattle.end_hour", 0);
	return fillPlaceholders("%02d:00 - %02d:00", {beginHour, endHour});
}

void showCity(ListItem &cell, const City &city)
{
	Layout &row = cell.load("ui/guildbattle_entry_item");
	// Compares with the controller's current overview, so the marking follows the data at the
	// moment the row is drawn.
	const bool isTodaysCity = city.level == the<GuildBattleController>().getCityOverview().open_city_level;
	for(const char *node : {"sprTodayCity", "box_today"})
		row.node(node).setVisible(isTodaysCity);
	row.node("box_other_day").setVisible(!isTodaysCity);

	const Rgb timeColor = colorOnDarkBackground(isTodaysCity ? Color::GREEN : Color::WHITE);
	row.node<Label>("ttfDayOfWeek").setText(text("common.day_of_week_" + std::to_string(city.open_day)));
	row.node<Label>("ttfDayOfWeek").setColor(timeColor);
	row.node<Label>("ttfTime").setText(formatOpeningHours());
	row.node<Label>("ttfTime").setColor(timeColor);

	const bool hasOwner = !city.owner_guild_name.empty();
	row.node<Label>("ttfGuildName").setText(hasOwner ? city.owner_guild_name : text("guildbattle.nobody"));
	// A level without a configuration row leaves the city name as the layout has it.
	if(const GuildBattleCityRow *cityRow = the<GuildBattleCfg>().get_conf(city.level))
		row.node<Label>("ttfCityName").setText(cityRow->city_name);
	row.node<Sprite>("sprLevel").setFrame(fillPlaceholders("common_num_yellow_%d.png", {city.level}));
	showCityPicture(row.node("sprCityIconBG"), city.level, 0.5f);
}

std::string formatTimeLeft(double seconds)
{
	// Less than a day is shown as a clock time, anything longer as days and hours only. For
	// example, 90000 seconds become 1 day and 1 hour.
	if(seconds < ONE_DAY_SECONDS)
		return format_time(seconds);
	const auto timeLeft = seconds_to_DHMS(seconds);
	return std::to_string(timeLeft.days) + text("common.day") + std::to_string(timeLeft.hours) + text("common.hour");
}
}

void GuildBattleEntry::showDlg()
{
	if(the<GuildBattleController>().isOpen())
		Screen::showDlg();
	else
		GuildBattleLockedUI::showDlg();
}

std::vector<int> GuildBattleEntry::onPullData()
{
	the<GuildBattleController>().request_city_list();
	return replyCommandNumbers<GuildBattleCities>();
}

void GuildBattleEntry::initUI()
{
	cityList = &List<City>::createIn(node("nodeCityList"), {.repeat_y = 3, .direction = DIRECTION_VERTICAL});
	cityList->renderItemHandler = showCity;
	cityList->clickItemHandler = [](const City &city, ListTap tap) {
		// The list also reports selections made by code, and those stay silent. The details open
		// in both cases.
		if(!tap.byCode)
			the<SoundManager>().playButtonClickEffect();
		GuildBattleCityDetailUI::showDlg(city.level);
	};
	onButton("onShowIntroduction", [] { GuildBattleIntroductionUI::showDlg(); });
}

void GuildBattleEntry::refresh()
{
	const auto &overview = the<GuildBattleController>().getCityOverview();
	// A copy, because the controller's list is const and must keep its own order.
	auto cities = overview.city_list;
	std::ranges::sort(cities, {}, [&](const City &city) {
		// false sorts before true, hence the negation. With levels 1, 2, 3 and city 3 open, the
		// keys are (true, 1), (true, 2), (false, 3), and the order becomes 3, 1, 2.
		const bool isTodaysCity = city.level == overview.open_city_level;
		return std::pair(!isTodaysCity, city.level); // today's city comes first
	});
	cityList->set_data(std::move(cities));
}

void GuildBattleLockedUI::initUI()
{
	// The display runs one second ahead of the real time and stops at 0: 60 seconds left appear as
	// 59, and half a second as 0.
	countDown(node<Label>("ttfRemainTime"), the<GuildBattleController>().getTimeToOpening(),
			  [](double seconds) { return formatTimeLeft(std::max(0.0, seconds - 1)); });
}
