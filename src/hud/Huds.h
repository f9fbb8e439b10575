#pragma once
#include "core/Event.h"
#include "hud/Hud.h"
#include <array>
#include <optional>

// Whose stick steers the hero from now on; null for nobody's.
inline constexpr EventName<Joystick *> ON_JOYSTICK_CHANGE{"ON_JOYSTICK_CHANGE"};

// The time in which a battle must be won, and what follows when it is out. The timer waits to be started.
struct TimeLimit {
	double seconds = 0; // 0 for none
	std::function<void()> out;
};

// Whether the gamepad's buttons are meant for the HUDs: nothing stands before them that the player has to deal with.
bool padReachesHuds();

// Which HUDs stand over the scene, and what reaches them. The runner of the game sets the mode at every scene's entry.
class Huds {
public:
	Huds();
	~Huds();

	template <class T> void enter() // when its feature starts; a HUD without an entry just isn't there
	{
		makers.at(int(T::KIND)) = [] { return std::make_shared<T>(); };
	}
	template <class T> T *get() const { return static_cast<T *>(at(T::KIND)); }
	Hud *at(HudKind kind) const { return slots.at(int(kind)).get(); }

	void nullMode(); // none, for a cutscene
	void townMode();
	void battleMode(int64_t sceneId, TimeLimit limit = {}); // of a barrier's first scene, or a floor of the tower

	void lisUI(const BattleEvent &event); // hears every object of the scene
	void updateView(double dt); // once a frame, unless the game is paused

	void setFightingUIVisible(bool on);
	void setInLoopMap(bool on);
	void setDisableButtons(bool on);

	Joystick *getJoystick() const { return steering; }
	// The hero has another body, or its own again when no time is given. Called back when the time is out.
	void mainRoleChangeBody(std::optional<double> seconds = {}, bool start = false, std::function<void()> over = {});
	void adjustTimerRelatedPosition(); // puts the time of the other body beside the HUD's portrait

private:
	void put(HudKind kind); // in place of the one before
	void keep(HudKind kind);
	void drop(HudKind kind);
	void dropOverlays();
	void arrangeFightingUI(int64_t sceneId);
	void limitTime(TimeLimit limit);
	Hud *withPortrait() const; // of the hero
	void steerBy(Joystick *stick);

	std::array<std::function<std::shared_ptr<Hud>()>, int(HudKind::count)> makers;
	std::array<std::shared_ptr<Hud>, int(HudKind::count)> slots;
	int sceneType = 0;
	Joystick *steering = nullptr;
	Subscription townTouches;
};
