#pragma once
#include "hud/JsEventIntf.h"
#include "scene/actors/AutoPath.h"
#include "scene/actors/Followers.h"
#include "scene/actors/Role.h"

class DropItem;

// The hero has finished an act, such as a walk. The parameter is the state of that act.
inline constexpr EventName<ObjState::Value> ACTION_COMPLETE{"ACTION_COMPLETE"};

// The player's hero. Input from joystick and buttons is stored, and carried out in the next step that allows it.
class MainRole : public Role {
public:
	explicit MainRole(int resId);

	AutoPath path{*this};
	std::shared_ptr<Followers> followers = std::make_shared<Followers>(); // shared with the hero's other bodies

	void step(double dt) override;
	using Role::calcPlayerProp;
	// Sets the attributes to those of the player's role, or of the monster whose body the hero has.
	void calcPlayerProp();

	// Sets the joystick that controls the hero. By default it is the one of the current HUD.
	void listenJoystick(JsEventIntf &joystick);
	void unlistenJoystick();
	void clearAtkInput(); // forgets all pressed buttons, as if they were released
	bool isControlledByPlayer() const { return jsInput || readAtkInput() != EventType::eAtkNoInput; }
	bool mIgnoreJs = false; // the joystick doesn't move the hero
	// The joystick only moves the hero left and right, for the first steps of a new player.
	bool walksOnlySideways = false;

	void updateSkillCD(int slot, double seconds) override;
	void showCoolDown(int slot, double seconds); // shows the cooldown on the button of this skill slot
	void updateForceDisplay() override;
	void updateButtons(); // tells the HUD which weapon the hero holds

	ObjId mPendingPickItem; // id of the item that the hero can pick up here; 0 for none

	ObjId mLastAtkMonInstID; // the monster that the hero has hit last

	// Turns the hero into a monster for some seconds, or until `unchangeBody`.
	void changeBody(int monsterId, std::optional<double> seconds = {});
	void unchangeBody();
	bool isBodyChanged() const { return mRealMainRole != nullptr; }
	MainRole &getOriginalBody() { return mRealMainRole ? *mRealMainRole : *this; }

	std::string getPortraitFile() const; // picture file of the portrait; empty if there is none
	void setVisible(bool isVisible) override;

protected:
	void onActCompleted(const Act &act) override;
	void death() override;
	void onLeaveScene() override;
	void takeBlow(const Blow &blow) override;
	void updateChangeWeaponDurability(int durability, int weapon) override;

private:
	void onJoystickEvent(const JsEvent &event);
	int readAtkInput() const;
	void performButtonAction(int slot);
	void useSkill(int slot);
	bool attackWith(const SkillMoveLevelRow &move);
	void readJsInput(bool stateChanged);
	bool mayWalkWithoutJoystick() const;
	void walk(ObjOrientation::Value direction);
	DropItem *checkPickUpItem();
	void collectPendingPickItem(DropItem &item);
	void collect();
	void sendBattleEvent(EventType::Value type, double value = 0, int skill = 0);

	JsEventIntf *mJs = nullptr;
	Subscription mJsListner, joystickChanges;
	std::map<int, double> atkInput; // times when buttons were pressed, by EventType; 0 if released
	ObjOrientation::Value jsInput = ObjOrientation::eOrientNone, jsOutput = ObjOrientation::eOrientNone;
	ObjState::Value mStateLastFrame = ObjState::eNone;
	std::shared_ptr<MainRole> mRealMainRole; // the hero's own body, if this object is a temporary one
};
