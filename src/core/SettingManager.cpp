#include "core/SettingManager.h"
#include "engine/KeyValueStore.h"
#include "engine/Runtime.h"

namespace {
struct Setting {
	int key;
	const char *name;
	enum Kind { real, flag } kind;
	double standard;
};

constexpr Setting SETTINGS[] = {
	{SETTING_KEY_MUSIC_VOLUME, "game_setting_music_volume", Setting::real, 0.5},
	{SETTING_KEY_EFFECT_VOLUME, "game_setting_effect_volume", Setting::real, 1},
	{SETTING_KEY_HIDE_OTHERS, "game_setting_hide_others", Setting::flag, 0},
	{SETTING_KEY_DEMON_AUTOBUY_HEROCARD, "game_setting_demon_autobuy_herocard", Setting::flag, 0},
};

const Setting *findSetting(int key)
{
	const auto it = std::find_if(std::begin(SETTINGS), std::end(SETTINGS), [&](auto &its) { return its.key == key; });
	return it == std::end(SETTINGS) ? nullptr : it;
}
}

std::optional<double> SettingManager::getSettingByKey(int key) const
{
	const Setting *setting = findSetting(key);
	if(!setting)
		return {};
	auto &store = the<KeyValueStore>();
	return setting->kind == Setting::flag ? store.getBool(setting->name, setting->standard != 0)
										  : store.getFloat(setting->name, setting->standard);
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
	for(auto &setting : SETTINGS)
		changeSetting(setting.key, setting.standard);
}
