#pragma once
#include "hud/Hud.h"
#include "hud/MiscArea.h"
#include "hud/ModuleRing.h"
#include "hud/OpenFunction.h"
#include "hud/SideIcons.h"
#include "ui/PadFocus.h"

// The HUD of the town: who the player is, where his task leads, and an icon for everything that he can do. It shows
// what the features answer and keeps nothing of it, so what it says is as fresh as the last event.
class MainUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::town;
	MainUI();

	Joystick *getJoystick() override { return mJoystick; }
	void updateGamepad(const std::set<std::string> &pressed) override;
	void mainRoleChanged(bool alsoItsHead) override;

	// Its blocks slide out of view under a dialog, and back.
	void fadeOut();
	void fadeIn();

	// For what is newly opened and flies to its place.
	Vec2 placeOf(IconGroup group, int icon) const; // in the world
	void redraw(IconGroup group); // with its marks

	// For the tutorial
	bool ringFolded() const { return ring.folded(); }
	void onMenuItemExpanseClickHandler() { ring.onExpanse(); }
	void set_icon_visible_for_guide(bool on);

protected:
	void cleaned() override;

private:
	struct Block {
		Node *node;
		Vec2 home, away;
	};

	void hearEvents();
	void hear(auto event, auto call) { subscriptions.push_back(the<Event>().Register(event, std::move(call))); }
	void takeHandlers();
	void redrawAll();
	void checkNotice(IconGroup group);
	Node &groupNode(IconGroup group) const;

	ModuleRing ring;
	MiscArea misc;
	SideIcons offers;
	std::vector<Block> blocks;
	Joystick *mJoystick = nullptr;
	std::set<std::string> mLastGamepadState;
	PadFocus focus;
	bool choosing = false; // the pad moves among the icons, not the hero
	std::vector<Node *> hiddenForGuide;
	std::vector<Subscription> subscriptions;
};
