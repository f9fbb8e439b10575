/*
 * Connects the settings screen to the managers that store and apply the settings. Volumes and the
 * hiding of other players take effect and are stored at each change. Reminders are only switched
 * in the items of PushController while the screen is open, and destroy() saves them. The contact
 * of the customer service is shown from the last answer and refreshed when a new one arrives.
 */
#include "features/system/SettingUI.h"
#include "app/GameMgr.h"
#include "app/PlatformSdk.h"
#include "config/GameCfg.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/customerservice/CustomerServiceController.h"
#include "features/system/PushController.h"
#include "scene/SceneController.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

namespace {
constexpr float MAX_VOLUME = 100, DEFAULT_VOLUME = 50;

// Whether the game runs inside another app, which shows no reminders.
bool isMiniGame()
{
	return the<GameCfg>().platform == "minigame";
}

bool areOthersHidden()
{
	return the<SettingManager>().getSettingByKey(SETTING_KEY_HIDE_OTHERS) != 0;
}
}

void SettingUI::initUI()
{
	Tab tabs({.items = nodes<MenuItem>({"btnBasic", "btnPush", "btnCustomerService"}),
			  .labels = nodes<Label>({"ttfBasic", "ttfPush", "ttfCustomerService"}),
			  .views = nodes({"nodeBasic", "nodePush", "nodeCustomerService"})});
	initBasicSettings();

	constexpr int REMINDERS_TAB = 2;
	if(isMiniGame())
		tabs.set_tab_visible(REMINDERS_TAB, false);
	else
		initReminders();

	on("onContactCustomerService", [] { the<Screens>().show("CustomerServiceUI"); });
	// The handler uses this screen, so its subscription is kept with the screen.
	keepSubscription(
		the<Event>().Register(ON_CUSTOMER_SERVICE_QUERY_RESPONSE, [this] { refreshCustomerServiceContact(); }));
	// Shows what an earlier query has brought, until the new answer comes. The query is sent last,
	// when the handler is already in place.
	refreshCustomerServiceContact();
	the<CustomerServiceController>().query_contact_info();
}

void SettingUI::destroy(bool)
{
	// The switches change only the items in memory, so closing the screen is what writes them to
	// the file and the store.
	if(!isMiniGame())
		the<PushController>().save_conf();
}

void SettingUI::initBasicSettings()
{
	soundSetting();
	onButton("onDefaultSetting", [this] { onDefaultSetting(); });
	onButton("onReback", [] { the<GameMgr>().reset(); });
	// Toggles by the stored setting, not by the state of the button.
	on("menuItemShowHideOthers", [this] { setOtherPlayersHidden(!areOthersHidden()); });
	on("onClickEgg", [this] { onClickEgg(); });
	node<MenuItem>("btnShowHide").setSelected(areOthersHidden());

	const bool hasUserCenter = the<GameCfg>().showUserCenterBtn;
	node("btnUserCenter").setVisible(hasUserCenter);
	onButton("onUserCenter", [hasUserCenter] {
		if(hasUserCenter)
			the<PlatformSdk>().enterUserCenter();
	});
	if(!hasUserCenter) // Move the next button into the gap.
		node("btnRelogin").setX(node("btnUserCenter").position().x);
}

// ---------------------------------------------------------------- sound and other players

void SettingUI::soundSetting()
{
	// Dragging the slider causes many changes, and a sample for each would be noise. So each
	// change starts a timer, and only the timer of the last change plays the sound.
	constexpr double SAMPLE_DELAY = 0.3; // seconds without a change until a sample sound plays
	auto &sounds = the<SoundManager>();
	music = &initVolumeSlider("nodeMusic", "ttfMusic", SETTING_KEY_MUSIC_VOLUME,
							  [&sounds](float volume) { sounds.setMusicVolume(volume); });
	effects = &initVolumeSlider("nodeEffect", "ttfEffect", SETTING_KEY_EFFECT_VOLUME, [&sounds, this](float volume) {
		sounds.setEffectsVolume(volume);
		(*effectChanges)++;
		// Each timer remembers the count at its start. With changes at 0 and 0.2 seconds, the
		// first timer finds 2 instead of 1 at 0.3 seconds and stays silent; the second finds 2 at
		// 0.5 seconds and plays. The lambda doesn't capture this screen, which may be closed by
		// then.
		the<Timers>().after(SAMPLE_DELAY, [&sounds, oldChanges = *effectChanges, changes = effectChanges] {
			const bool hasMovedSince = *changes != oldChanges;
			if(!hasMovedSince)
				sounds.playButtonClickEffect();
		});
	});
}

Slider &SettingUI::initVolumeSlider(const char *nodeName, const char *labelName, SettingKey key,
									std::function<void(float)> apply)
{
	auto &slider = node<Slider>(nodeName);
	auto &number = node<Label>(labelName);
	slider.setRange(0, MAX_VOLUME);
	slider.setValue(MAX_VOLUME * the<SettingManager>().getSettingByKey(key).value_or(0));
	number.setText(std::to_string(std::lround(slider.value())));
	// Set only after the initial setValue(), so that opening the screen neither stores a volume
	// nor plays a sample.
	slider.onChange = [key, &number, apply = std::move(apply)](float value) {
		number.setText(std::to_string(std::lround(value)));
		the<SettingManager>().changeSetting(key, value / MAX_VOLUME);
		apply(value / MAX_VOLUME);
	};
	return slider;
}

void SettingUI::onDefaultSetting()
{
	// Must come first, because the lines below overwrite the volumes and read the default for
	// hiding players.
	the<SettingManager>().reset();
	for(Slider *slider : {music, effects}) // this also stores the volumes, in place of the defaults of SettingManager
		slider->setValue(DEFAULT_VOLUME);
	// The reset changes only the stored value; this brings the scene and the button in line with
	// it.
	setOtherPlayersHidden(areOthersHidden());
	showMsg(text("set.default_tip"));
}

// Scene, setting and button change together here. Changing one alone would make the next toggle go
// the wrong way, since it starts from the setting.
void SettingUI::setOtherPlayersHidden(bool hidden)
{
	the<SceneController>().setOtherRoleVisible(!hidden);
	the<SettingManager>().changeSetting(SETTING_KEY_HIDE_OTHERS, hidden);
	node<MenuItem>("btnShowHide").setSelected(hidden);
}

void SettingUI::onClickEgg()
{
	constexpr int TAPS_BEFORE_CREDITS = 20;
	eggTaps++;
	// The credits appear at the 21st tap and at each later one, as the count isn't set back.
	if(eggTaps > TAPS_BEFORE_CREDITS)
		showAlert(AlertOK{.content = text("set.credits")});
}

// ---------------------------------------------------------------- reminders

void SettingUI::initReminders()
{
	using Item = PushController::Item;
	// Shows 2 * 4 = 8 cells without scrolling. The cells themselves take no clicks; the check
	// button in each of them does.
	auto &list = List<Item *>::createIn(
		node("nodePushListBg"),
		{.repeat_x = 2, .repeat_y = 4, .direction = DIRECTION_VERTICAL, .enable_scroll = false, .enable_click = false});
	list.renderItemHandler = [](ListItem &cell, Item *item) {
		// Writes straight into the controller's item, through the pointer that the list holds.
		const auto toggle = [item](int, Node &button) {
			the<SoundManager>().playButtonClickEffect();
			item->selected = !item->selected;
			static_cast<MenuItem &>(button).setSelected(item->selected);
		};
		Layout &form = cell.load("ui/shezhi_push", {{"onCheck", toggle}});
		form.node<Label>("ttfName").setText(item->name);
		form.node<MenuItem>("btnCheck").setSelected(item->selected);
	};

	std::vector<Item *> items;
	// Must go by reference: pointers to copies would dangle, and the switches would not reach the
	// controller.
	for(Item &item : the<PushController>().display_items)
		items.push_back(&item);
	list.set_data(std::move(items));
}

// ---------------------------------------------------------------- customer service

void SettingUI::refreshCustomerServiceContact()
{
	const auto &service = the<CustomerServiceController>();
	// Until an answer has arrived, the labels keep their text.
	if(const auto &contact = service.query_contact_info_response) {
		node<Label>("ttfCustomerServicePhoneNum").setText(contact->phone_num);
		node<Label>("ttfCustomerServiceQQNum").setText(contact->qq_num);
		node<Label>("ttfCustomerServiceQQGroup").setText(contact->qq_group);
	}
	for(const char *mark : {"sprNotice", "sprNoticeTab"})
		node(mark).setVisible(service.checkNewReply());
}
