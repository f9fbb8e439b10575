#pragma once
#include "core/Event.h"
#include "hud/Hud.h"
#include <array>
#include <optional>

// Another joystick controls the hero from now on; null for none.
inline constexpr EventName<Joystick *> ON_JOYSTICK_CHANGE{"ON_JOYSTICK_CHANGE"};

// The time limit of a battle, and the callback for its end. The timer still has to be started.
struct TimeLimit {
	double seconds = 0; // 0 for no limit
	std::function<void()> onTimeout;
};

// Whether the HUDs get the gamepad's input. False while a dialog, alert, lesson or story is in front of them.
bool hudsReceiveGamepadInput();

// Creates and removes the HUDs and passes input and events on to them. Whenever a scene is entered, townMode or
// battleMode is called.
class Huds {
public:
	Huds();
	~Huds();

	// Registers a HUD. Called when its feature starts; a HUD that isn't registered is never shown.
	template <class T> void registerHud()
	{
		makers.at(int(T::KIND)) = [] { return std::make_shared<T>(); };
	}
	template <class T> T *get() const { return static_cast<T *>(at(T::KIND)); }
	Hud *at(HudKind kind) const { return slots.at(int(kind)).get(); }

	void nullMode(); // removes all HUDs, for a cutscene
	void townMode();
	// The time limit begins with a new HUD: in the first scene of a barrier, and on each floor of the tower. If the HUD
	// of the previous scene stays, so does its timer, and `limit` is ignored.
	void battleMode(int64_t sceneId, TimeLimit limit = {});

	void lisUI(const BattleEvent &event); // called for the battle events of all objects in the scene
	void updateView(double dt); // once a frame, unless the game is paused

	void setFightingUIVisible(bool on);
	void setInLoopMap(bool on);
	void setDisableButtons(bool on);

	Joystick *getJoystick() const { return steering; }
	// The hero has changed body for some seconds, or is back in its own body if `seconds` is empty. `onOver` is called
	// when the time is over.
	void mainRoleChangeBody(std::optional<double> seconds = {}, bool startsTimer = false,
							std::function<void()> onOver = {});
	void adjustTimerRelatedPosition(); // places the timer for the changed body beside the portrait

private:
	void createHud(HudKind kind); // replaces the current HUD of this kind
	void createHudIfMissing(HudKind kind);
	void removeHud(HudKind kind);
	void removeHudsOfLastBattle();
	void adaptFightingUIToScene(int64_t sceneId);
	void createTimeLimitTimer(TimeLimit limit);
	void showNewBody();
	Hud *findHudWithPortrait() const;
	void setSteeringJoystick(Joystick *joystick);

	std::array<std::function<std::shared_ptr<Hud>()>, int(HudKind::count)> makers;
	std::array<std::shared_ptr<Hud>, int(HudKind::count)> slots;
	int sceneType = 0;
	Joystick *steering = nullptr;
	Subscription townTouches;
};
