#pragma once
#include <optional>

enum SettingKey : int {
	SETTING_KEY_MUSIC_VOLUME = 1,
	SETTING_KEY_EFFECT_VOLUME = 2,
	SETTING_KEY_HIDE_OTHERS = 3, // other players in shared scenes
	SETTING_KEY_DEMON_AUTOBUY_HEROCARD = 4,
};

// The player's settings, kept on the device for all roles.
class SettingManager {
public:
	// A flag counts 0 or 1; nothing for an unknown key.
	std::optional<double> getSettingByKey(int key) const;
	void changeSetting(int key, double value);
	void reset(); // stores every default
};
