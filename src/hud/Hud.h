#pragma once
#include "engine/Layout.h"
#include "hud/HudKind.h"
#include <set>

class Joystick;
struct BattleEvent;

constexpr float LEVEL_GAP = 8; // between a name and the level behind it
constexpr Size HEAD_SIZE{84, 84};

// What stands over the scene and shows the town's or the battle's state. A HUD decides nothing.
//
//	class DuelUI : public Hud
//	{
//	public:
//		static constexpr HudKind KIND = HudKind::duel;
class Hud : public Node {
public:
	explicit Hud(const std::string &layout, Layout::Handlers handlers = {});

	// For what is loaded: see Layout.
	template <class T = Node> T &node(const std::string &name) const { return form->node<T>(name); }
	template <class T = Node> T *find(const std::string &name) const { return form->find<T>(name); }
	Node &block(int tag) const { return form->root()->part(tag); } // 1000, 2000 ...
	Node *findBlock(int tag) const { return form->root()->child(tag); }

	virtual Joystick *getJoystick() { return nullptr; }
	virtual void battleEventListener(const BattleEvent &) {}
	virtual void updateView(double /*dt*/) {}
	virtual void updateGamepad(const std::set<std::string> & /*pressed*/) {} // each frame; also for its joystick
	virtual void setInLoopMap(bool) {}
	virtual void setDisableButtons(bool) {} // auto battle can't be pressed meanwhile
	virtual void mainRoleChanged(bool /*alsoItsHead*/) {} // the hero took another body

protected:
	void updateMainRoleHeadImg(); // in its "nodeRoleHead"

private:
	const std::shared_ptr<Layout> form;
};
