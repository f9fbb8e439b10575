#pragma once
#include "hud/JsEventIntf.h"
#include "scene/actors/AutoPath.h"
#include "scene/actors/Followers.h"
#include "scene/actors/Role.h"

class DropItem;

// The hero has finished an act, such as a walk: its state.
inline constexpr EventName<ObjState::Value> ACTION_COMPLETE{"ACTION_COMPLETE"};

// The player's hero. He hears stick and buttons, and does what they say in his next step that allows it.
class MainRole : public Role {
public:
	explicit MainRole(int resId);

	AutoPath path{*this};
	std::shared_ptr<Followers> followers = std::make_shared<Followers>(); // his other bodies share it

	void step(double dt) override;
	using Role::calcPlayerProp;
	void calcPlayerProp(); // fresh, from his record or his monster's

	// Whoever steers him. The stick of the HUD that stands does, unless another was given.
	void listenJoystick(JsEventIntf &joystick);
	void unlistenJoystick();
	void clearAtkInput(); // as if all buttons were let go
	bool isSteered() const { return jsInput || readAtkInput() != EventType::eAtkNoInput; } // his player does something
	bool mIgnoreJs = false; // the stick doesn't move him
	bool goesStraight = false; // a new player's first steps

	void updateSkillCD(int slot, double seconds) override;
	void showCoolDown(int slot, double seconds); // on its button
	void updateForceDisplay() override;
	void updateButtons(); // tells the HUD what weapon he holds

	ObjId mPendingPickItem; // the drop within his reach; 0 for none
	void collectPendingPickItem();

	ObjId mLastAtkMonInstID; // whom he hit last

	// For so many seconds he is a monster; else until he is told otherwise.
	void changeBody(int monsterId, std::optional<double> seconds = {});
	void unchangeBody();
	bool isBodyChanged() const { return mRealMainRole != nullptr; }
	MainRole &ownBody() { return mRealMainRole ? *mRealMainRole : *this; }

	std::string getHeadImg() const; // a picture's file; empty when there is none
	void setVisible(bool to) override;

protected:
	void did(const Act &act) override;
	void death() override;
	void leave() override;
	void takeBlow(const Blow &blow) override;
	void updateChangeWeaponDurability(int durability, int weapon) override;

private:
	void hear(const JsEvent &event);
	int readAtkInput() const;
	void act(int slot);
	void skill(int slot);
	bool strike(const SkillMoveLevelRow &move);
	void readJsInput(bool stateChanged);
	bool mayWalkByHimself() const;
	void walk(ObjOrientation::Value direction);
	DropItem *checkPickUpItem();
	void collectPendingPickItem(DropItem &item);
	void collect();
	void tell(EventType::Value type, double value = 0, int skill = 0);

	JsEventIntf *mJs = nullptr;
	Subscription mJsListner, sticks;
	std::map<int, double> atkInput; // when each button was pressed, by its event
	ObjOrientation::Value jsInput = ObjOrientation::eOrientNone, jsOutput = ObjOrientation::eOrientNone;
	ObjState::Value mStateLastFrame = ObjState::eNone;
	std::shared_ptr<MainRole> mRealMainRole; // when this is another body
};
