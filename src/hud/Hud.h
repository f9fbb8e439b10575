#pragma once
#include "engine/Layout.h"
#include "hud/HudKind.h"
#include <set>

class Joystick;
struct BattleEvent;

constexpr float LEVEL_GAP = 8; // between a name and the level after it
constexpr Size HEAD_SIZE{84, 84};
constexpr int HERO_BLOCK = 1000, ENEMY_BLOCK = 2000; // tags of the blocks in the upper corners of the battle's HUD

// The base class of HUDs, which show the state of the town or the battle over the scene. A HUD contains no game rules.
// Each derived class has a kind of its own:
//
//	static constexpr HudKind KIND = HudKind::duel;
class Hud : public Node {
public:
	explicit Hud(const std::string &layout, Layout::Handlers handlers = {});

	// Find nodes in the layout; see Layout.
	template <class T = Node> T &node(const std::string &name) const { return form->node<T>(name); }
	template <class T = Node> T *find(const std::string &name) const { return form->find<T>(name); }
	// The blocks of the layout have the tags 1000, 2000 ...
	Node &blockWithTag(int tag) const { return form->root()->requireChild(tag); }
	Node *findBlock(int tag) const { return form->root()->findChild(tag); }

	virtual Joystick *getJoystick() { return nullptr; }
	virtual void battleEventListener(const BattleEvent &) {}
	virtual void updateView(double /*dt*/) {}
	// Called each frame with the pressed keys and buttons. A HUD with a joystick has to pass them on to it.
	virtual void updateGamepad(const std::set<std::string> & /*pressed*/) {}
	virtual void setInLoopMap(bool) {}
	// Disables the button for auto battle. If it is disabled, also closes the question whether to leave the battle.
	virtual void setDisableButtons(bool /*disabled*/) {}
	virtual void onHeroBodyChanged(bool /*changesPortrait*/) {}

protected:
	void updateMainRoleHeadImg(); // shows the hero's portrait in the node "nodeRoleHead"

private:
	const std::shared_ptr<Layout> form;
};
