/*
 * Keeps the player's settings in the key-value store, driven by one table that gives a key its
 * stored name, kind and default. Reading and changing look the key up there first, and the kind
 * decides between bool and float, while callers deal in doubles. A key without a row reads as
 * nothing, and its changes are dropped.
 */
#include "core/SettingManager.h"
#include "engine/KeyValueStore.h"
#include "engine/Runtime.h"

namespace {
struct Setting {
	int key;
	const char *name;
	enum Kind { real, flag } kind;
	double defaultValue;
};

constexpr Setting SETTINGS[] = {
	{SETTING_KEY_MUSIC_VOLUME, "game_setting_music_volume", Setting::real, 0.5},
	{SETTING_KEY_EFFECT_VOLUME, "game_setting_effect_volume", Setting::real, 1},
	{SETTING_KEY_HIDE_OTHERS, "game_setting_hide_others", Setting::flag, 0},
	{SETTING_KEY_DEMON_AUTOBUY_HEROCARD, "game_setting_demon_autobuy_herocard", Setting::flag, 0},
};

const Setting *findSetting(int key)
{
	for(const Setting &setting : SETTINGS)
		if(setting.key == key)
			return &setting;
	return nullptr;
}
}

std::optional<double> SettingManager::getSettingByKey(int key) const
{
	const Setting *setting = findSetting(key);
	if(!setting)
		return {};
	auto &store = the<KeyValueStore>();
	if(setting->kind == Setting::flag)
		return store.getBool(setting->name, setting->defaultValue != 0);
	return store.getFloat(setting->name, setting->defaultValue);
}

void SettingManager::changeSetting(int key, double value)
{
	const Setting *setting = findSetting(key);
	if(!setting)
		return;
	if(setting->kind == Setting::flag)
		the<KeyValueStore>().setBool(setting->name, value != 0);
	else
		the<KeyValueStore>().setFloat(setting->name, value);
}

void SettingManager::reset()
{
	// Stores the defaults as values, so they stay in force even if the table's defaults change
	// later.
	for(auto &setting : SETTINGS)
		changeSetting(setting.key, setting.defaultValue);
}
