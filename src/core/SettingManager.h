#pragma once
#include <optional>

enum SettingKey : int {
	SETTING_KEY_MUSIC_VOLUME = 1,
	SETTING_KEY_EFFECT_VOLUME = 2,
	SETTING_KEY_HIDE_OTHERS = 3, // hides other players in shared scenes
	SETTING_KEY_DEMON_AUTOBUY_HEROCARD = 4,
};

// The player's settings. They are stored on the device and apply to all heroes of the player.
class SettingManager {
public:
	// Settings that are on or off return 1 or 0. Unknown keys return nothing.
	std::optional<double> getSettingByKey(int key) const;
	void changeSetting(int key, double value);
	void reset(); // sets everything back to its default
};
