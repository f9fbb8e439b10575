/*
 * Keeps the player's choice of reminders and writes the schedule that the device reads. init()
 * builds one item per time from the configuration and the stored choices, and the settings screen
 * switches these items on and off. save_conf() then turns them back into a file for the device and
 * into stored choices. The stamina's reminder takes a path of its own, because its time is
 * calculated when saving.
 */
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
constexpr const char *STAMINA = "phy_strength"; // key of the reminder that the stamina is full
constexpr const char *NONE_SELECTED = "NO_DATA"; // stored if the player has switched off all times of a reminder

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
	std::string escaped;
	for(const char c : text) {
		switch(c) {
		case '&': escaped += "&amp;"; break;
		case '<': escaped += "&lt;"; break;
		case '>': escaped += "&gt;"; break;
		case '"': escaped += "&quot;"; break;
		// An apostrophe can stay, since save_conf() puts its attributes in double quotes.
		default: escaped += c;
		}
	}
	return escaped;
}

// The stamina's reminder has a single item. Its time depends on the player, so "true" takes the place of the schedule.
PushController::Item createStaminaItem(const PushRow &row)
{
	const std::string time = "true";
	const std::string choice = the<KeyValueStore>().getString(storeKey(row.key), time);
	return {
		.selected = choice != NONE_SELECTED, .key = row.key, .name = row.name, .display_time = time, .push_time = time};
}

std::vector<PushController::Item> createItems(const PushRow &row)
{
	if(row.key == STAMINA)
		return {createStaminaItem(row)};

	// The choice is a list of display times separated by spaces. If nothing is stored, the whole
	// schedule serves as the choice, so all times start switched on.
	const std::string choice = the<KeyValueStore>().getString(storeKey(row.key), row.display_schedule);
	const auto selectedTimes = split(choice, " ");
	const auto displayTimes = split(row.display_schedule, " ");
	auto pushTimes = split(row.push_schedule, " ");
	// A row with fewer push times than display times gets empty ones, so that the index below
	// stays in range.
	pushTimes.resize(displayTimes.size());

	std::vector<PushController::Item> items;
	for(size_t i = 0; i < displayTimes.size(); i++) {
		const std::string &time = displayTimes[i];
		// Times are compared as text. With the schedule "12:00 18:00" and the choice "18:00", only
		// the second item is selected. A stored time that has left the schedule is ignored.
		const bool isSelected = std::find(selectedTimes.begin(), selectedTimes.end(), time) != selectedTimes.end();
		items.push_back({.selected = choice != NONE_SELECTED && isSelected,
						 .key = row.key,
						 .name = time + " " + row.name,
						 .display_time = time,
						 .push_time = pushTimes[i]});
	}
	return items;
}
}

void PushController::init()
{
	// Keeps a repeated init() from doubling the items.
	display_items.clear();
	for(auto &[id, row] : the<PushCfg>().get_all_items()) {
		for(auto &item : createItems(row))
			display_items.push_back(std::move(item));
	}
	// Gives the device a schedule on the first run. It must follow the loop, since save_conf()
	// reads the items.
	if(!pathExists(confPath()))
		save_conf();
}

void PushController::save_conf()
{
	const bool isLoggedIn = static_cast<bool>(the<RoleController>().getRoleID());
	std::string conf = R"(<?xml version="1.0" encoding="UTF-8" standalone="yes"?><root>)";
	std::vector<std::pair<std::string, std::string>> choices; // the selected times by the reminder's key
	for(auto &[id, row] : the<PushCfg>().get_all_items()) {
		const bool isStamina = row.key == STAMINA;
		std::string pushTimes, displayTimes;
		for(auto &item : display_items) {
			if(item.key != row.key || !item.selected)
				continue;
			if(isStamina) {
				// The item's own push_time is only "true", so the real time is put in here.
				pushTimes = calcPhyStrengthRecoverTimeString();
				displayTimes = pushTimes;
			} else {
				pushTimes += " " + item.push_time;
				displayTimes += " " + item.display_time;
			}
		}

		// Before the login, the stamina's reminder may be on without having a time.
		const bool isOff = displayTimes.empty() && (!isStamina || isLoggedIn);
		// createStaminaItem() takes every stored text but this marker as switched on, so an empty
		// choice wouldn't tell that the reminder is off.
		if(isOff)
			displayTimes = NONE_SELECTED;
		choices.emplace_back(row.key, displayTimes);
		// A reminder without selected times still gets its element, with an empty schedule.
		conf += fillPlaceholders(
			R"(<notification ticker_text="%s" content_title="%s" content_text="%s" schedule="%s" />)",
			{escapeXml(row.ticker_text), escapeXml(row.content_title), escapeXml(row.content_text), pushTimes});
	}
	conf += "</root>";

	const bool isWritten = writeFile(confPath(), conf);
	if(!isWritten) // The old file is still complete, so keep the old choices, too.
		return ccwarn("the schedule of reminders can't be written");
	for(auto &[key, choice] : choices)
		the<KeyValueStore>().setString(storeKey(key), choice);
	// Comes last, when the new file is complete.
	the<PlatformSdk>().reload_push_conf();
}

std::string PushController::calcPhyStrengthRecoverTimeString() const
{
	constexpr int MINUTES_PER_POINT = 6, EXTRA_MINUTES = 30;
	const auto &role = the<RoleController>();
	// Without a role there is no stamina to calculate with, so the time from an earlier save is
	// used.
	if(!role.getRoleID())
		return the<KeyValueStore>().getString(storeKey(STAMINA));

	// Stamina above the limit counts as full. With 80 of 100 points, 20 are missing, which gives
	// 20 * 6 + 30 = 150 minutes from now.
	const int missingPoints = std::max(0, role.get_ps_lim() - role.get_ps());
	const int minutes = missingPoints * MINUTES_PER_POINT + EXTRA_MINUTES;
	const std::tm reminderTime = WallClock::localTime(the<WallClock>().now() + minutes * 60);
	return fillPlaceholders("%d:%d", {reminderTime.tm_hour, reminderTime.tm_min});
}
