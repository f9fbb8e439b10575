#include "features/system/PushController.h"
#include "app/PlatformSdk.h"
#include "config/tables/PushCfg.h"
#include "core/Log.h"
#include "core/Texts.h"
#include "core/WallClock.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/KeyValueStore.h"
#include "features/role/RoleController.h"

namespace {
constexpr const char *STAMINA = "phy_strength", *NONE = "NO_DATA";
// MINUTES_EACH: minutes to recover a point of stamina. GRACE: minutes added after the last point.
constexpr int MINUTES_EACH = 6, GRACE = 30;

std::string confPath()
{
	return the<Files>().writablePath() + "notification.conf";
}

std::string storeKey(const std::string &key)
{
	return "push_" + key;
}

std::string escapeXml(const std::string &text) // replaces the characters that an XML attribute can't contain
{
	std::string out;
	for(const char c : text)
		out += c == '&' ? "&amp;" : c == '<' ? "&lt;" : c == '>' ? "&gt;" : c == '"' ? "&quot;" : std::string(1, c);
	return out;
}

std::vector<PushController::Item> createItems(const PushRow &row)
{
	const bool stamina = row.key == STAMINA;
	const std::string times = stamina ? "true" : row.display_schedule;
	const std::string chosen = the<KeyValueStore>().getString(storeKey(row.key), times);
	const auto shown = split(times, " "), on = split(chosen, " ");
	auto pushed = split(stamina ? times : row.push_schedule, " ");
	pushed.resize(shown.size());
	std::vector<PushController::Item> items;
	for(size_t i = 0; i < shown.size(); i++)
		items.push_back(
			{.selected = chosen != NONE && (stamina || std::find(on.begin(), on.end(), shown[i]) != on.end()),
			 .key = row.key,
			 .name = stamina ? row.name : shown[i] + " " + row.name,
			 .display_time = shown[i],
			 .push_time = pushed[i]});
	return items;
}
}

void PushController::init()
{
	display_items.clear();
	for(auto &[id, row] : the<PushCfg>().get_all_items())
		for(auto &item : createItems(row))
			display_items.push_back(std::move(item));
	if(!pathExists(confPath()))
		save_conf();
}

void PushController::save_conf()
{
	const bool loggedIn = static_cast<bool>(the<RoleController>().getRoleID());
	std::string conf = R"(<?xml version="1.0" encoding="UTF-8" standalone="yes"?><root>)";
	std::vector<std::pair<std::string, std::string>> choices;
	for(auto &[id, row] : the<PushCfg>().get_all_items()) {
		std::string pushed, shown;
		for(auto &item : display_items) {
			if(item.key != row.key || !item.selected)
				continue;
			pushed += " " + item.push_time;
			shown += " " + item.display_time;
			if(row.key == STAMINA)
				pushed = shown = calcPhyStrengthRecoverTimeString();
		}
		if(shown.empty() && (row.key != STAMINA || loggedIn))
			shown = NONE;
		choices.emplace_back(row.key, shown);
		conf += fillPlaceholders(
			R"(<notification ticker_text="%s" content_title="%s" content_text="%s" schedule="%s" />)",
			{escapeXml(row.ticker_text), escapeXml(row.content_title), escapeXml(row.content_text), pushed});
	}
	if(!writeFile(confPath(), conf + "</root>")) // The old file is still complete then, so keep the old choices, too.
		return ccwarn("the schedule of reminders can't be written");
	for(auto &[key, choice] : choices)
		the<KeyValueStore>().setString(storeKey(key), choice);
	the<PlatformSdk>().reload_push_conf();
}

std::string PushController::calcPhyStrengthRecoverTimeString() const
{
	const auto &role = the<RoleController>();
	if(!role.getRoleID())
		return the<KeyValueStore>().getString(storeKey(STAMINA));
	const int minutes = std::max(0, role.get_ps_lim() - role.get_ps()) * MINUTES_EACH + GRACE;
	const std::tm then = WallClock::localTime(the<WallClock>().now() + minutes * 60);
	return fillPlaceholders("%d:%d", {then.tm_hour, then.tm_min});
}
