#pragma once
#include "engine/Controls.h"
#include "engine/Layout.h"
#include "features/login/HeroStage.h"
#include "net/ObjId.h"

// The screen on which the player chooses one of the account's roles, or a free slot for a new role.
class ChooseRoleUI : public Node {
public:
	static constexpr int SLOTS = 3;

	ChooseRoleUI();
	static bool isOpen();
	void resizeStage();

private:
	void showRoleSlot(int slot);
	void selectSlot(int slot, bool silent = false); // a free slot leads to the screen that creates a role
	void onClickEnterGamed();
	void enterGame();

	std::shared_ptr<Layout> layout;
	HeroStage *hero = nullptr;
	MenuItem *buttons[SLOTS + 1] = {}; // by slot, from 1
	MenuItem *enterButton = nullptr;
	// The effect that plays before the role enters the game. Until it ends, the player can still choose another role.
	std::weak_ptr<Node> enteringEffect;
	int selectedSlot = 0;
	ObjId selectedPlayer;
	std::vector<Subscription> subscriptions;
};
