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
#include "ui/widgets/List.h"
#include "ui/widgets/Palette.h"

namespace {
using City = DATA_GUILD_BATTLE_CITY_ITEM;

std::string openingHours()
{
	const auto at = [](const char *key) { return int(the<Registry>().get(key, 0)); };
	return fillPlaceholders("%02d:00 - %02d:00", {at("guildbattle.begin_hour"), at("guildbattle.end_hour")});
}

void showCity(ListItem &cell, const City &city)
{
	Layout &row = cell.load("ui/guildbattle_entry_item");
	const bool today = city.level == the<GuildBattleController>().getCityOverview().open_city_level;
	const auto write = [&](const char *label, const std::string &words) -> Label & {
		auto &its = row.node<Label>(label);
		its.setText(words);
		return its;
	};
	for(const char *node : {"sprTodayCity", "box_today"})
		row.node(node).setVisible(today);
	row.node("box_other_day").setVisible(!today);
	const Rgb color = colorOnDarkBackground(today ? Color::GREEN : Color::WHITE);
	write("ttfDayOfWeek", text("common.day_of_week_" + std::to_string(city.open_day))).setColor(color);
	write("ttfTime", openingHours()).setColor(color);
	write("ttfGuildName", city.owner_guild_name.empty() ? text("guildbattle.nobody") : city.owner_guild_name);
	if(const GuildBattleCityRow *conf = the<GuildBattleCfg>().get_conf(city.level))
		write("ttfCityName", conf->city_name);
	row.node<Sprite>("sprLevel").setFrame(fillPlaceholders("common_num_yellow_%d.png", {city.level}));
	showCityPicture(row.node("sprCityIconBG"), city.level, 0.5f);
}

std::string timeText(double seconds)
{
	if(seconds < ONE_DAY_SECONDS)
		return format_time(seconds);
	const auto left = seconds_to_DHMS(seconds);
	return std::to_string(left.days) + text("common.day") + std::to_string(left.hours) + text("common.hour");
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
	return replyCommandNumbers<SCMD40221>();
}

void GuildBattleEntry::initUI()
{
	auto &cities = List<City>::createIn(node("nodeCityList"), {.repeat_y = 3, .direction = DIRECTION_VERTICAL});
	cities.renderItemHandler = showCity;
	cities.clickItemHandler = [](const City &city, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playButtonClickEffect();
		GuildBattleCityDetailUI::showDlg(city.level);
	};
	onButton("onShowIntroduction", [] { GuildBattleIntroductionUI::showDlg(); });
}

void GuildBattleEntry::refresh()
{
	const auto &told = the<GuildBattleController>().getCityOverview();
	auto cities = told.city_list;
	std::ranges::sort(cities, {},
					  [&](const City &city) { return std::pair(city.level != told.open_city_level, city.level); });
	static_cast<List<City> *>(node("nodeCityList").children().front())->set_data(std::move(cities));
}

void GuildBattleLockedUI::initUI()
{
	countDown(node<Label>("ttfRemainTime"), the<GuildBattleController>().getTimeToOpening(),
			  [](double left) { return timeText(std::max(0.0, left - 1)); });
}
