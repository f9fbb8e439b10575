#pragma once
#include "core/SettingManager.h"
#include "ui/Screen.h"

class Slider;

// The player's settings: sound, hiding other players, reminders, and the contact of the customer service.
class SettingUI : public Screen<SettingUI> {
public:
	static constexpr const char *NAME = "SettingUI";

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	void initBasicSettings();
	void initReminders();
	void soundSetting();
	Slider &initVolumeSlider(const char *nodeName, const char *labelName, SettingKey key,
							 std::function<void(float)> apply);
	void onDefaultSetting();
	void setOtherPlayersHidden(bool hidden);
	void onClickEgg();
	void refreshCustomerServiceContact();

	Slider *music = nullptr, *effects = nullptr;
	int eggTaps = 0;
	// Counts the changes of the effects' volume. Shared with timers that may outlive the screen.
	const std::shared_ptr<int> effectChanges = std::make_shared<int>();
};
