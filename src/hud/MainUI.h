#pragma once
#include "engine/Controls.h"
#include "hud/Hud.h"
#include "hud/MiscArea.h"
#include "hud/ModuleRing.h"
#include "hud/OpenFunction.h"
#include "hud/SideIcons.h"
#include "ui/PadFocus.h"

// The HUD of the town: the player's status, the current task, and icons for all functions. It stores nothing about the
// features, but asks them again after each event.
class MainUI : public Hud {
public:
	static constexpr HudKind KIND = HudKind::town;
	MainUI();

	Joystick *getJoystick() override { return mJoystick; }
	void updateGamepad(const std::set<std::string> &pressed) override;
	void onHeroBodyChanged(bool changesPortrait) override;

	// Slide all blocks out of view when a dialog opens, and back when it closes.
	void fadeOut();
	void fadeIn();

	// For new functions, whose icons fly to their places.
	Vec2 iconPosition(IconGroup group, int icon) const; // in world coordinates
	void redrawIcons(IconGroup group); // also updates the marks of the icons

	// For the tutorial
	bool isModuleRingFolded() const { return ring.isFolded(); }
	void onMenuItemExpanseClickHandler() { ring.foldOrUnfold(); }
	void set_icon_visible_for_guide(bool on);

protected:
	void onRemoved() override;

private:
	struct Block {
		Node *node;
		Vec2 visiblePosition, hiddenPosition;
	};

	void subscribeToEvents();
	void subscribeTo(auto event, auto callback)
	{
		subscriptions.push_back(the<Event>().Register(event, std::move(callback)));
	}
	void setButtonHandlers();
	void onTaskTouched(PushButton::TouchStage stage);
	void redrawAllIcons();
	void updateNoticeMarks(IconGroup group);
	Node &groupNode(IconGroup group) const;

	ModuleRing ring;
	MiscArea misc;
	SideIcons offers;
	std::vector<Block> blocks;
	Joystick *mJoystick = nullptr;
	std::set<std::string> mLastGamepadState;
	PadFocus focus;
	bool isSelectingIcons = false; // the gamepad selects icons instead of moving the hero
	std::vector<Node *> hiddenForGuide;
	std::vector<Subscription> subscriptions;
};
