#pragma once
#include "engine/Armature.h"
#include "engine/Controls.h"
#include "engine/EditBox.h"
#include "engine/Signal.h"
#include "engine/Stage.h"

// The armature viewer: loads skeletal animations from a list, shows them side by side and plays their movements.
class TestLayer : public Node {
public:
	static constexpr float LINE_SPACE = 40; // height of one menu line
	static constexpr float MENU_LEFT_WIDTH = 400; // drags in this part of the window scroll the left menu
	static constexpr int ARMATURE_TAG = 100; // the first figure's id
	static constexpr int SUBMENU_TAG = 99, MAINMENU_TAG = 98;
	static constexpr int ARMATURE_OP_MENU_BASE = 10000;

	static std::shared_ptr<Stage> create();
	TestLayer();

	void createMainMenu(); // menu of the loadable armatures
	void createAmaturesMenu(); // menu of the loaded armatures
	void createSearchBar();
	void onSearch();
	void showNotFoundTips(const std::string &searchText);
	void switchMainMenu();
	void refreshArmatureMenu(); // does nothing unless the menu of the loaded armatures is open
	void selectArmature(int id);
	void addArmature(const std::string &name);

private:
	struct Loaded {
		int id;
		Armature *figure;
		std::string movement;
	};
	using Tap = std::function<void(int tag)>;

	void listenForKeys();
	std::shared_ptr<Node> makeMenu(const std::vector<std::pair<int, std::string>> &lines, float x, float anchor,
								   const Tap &onTap);
	void showMenu(std::shared_ptr<Node> menu);
	void scroll(Node *menu, float distance);
	void makeDraggable(Armature &figure, int id);
	void runOperation(int armatureId, int operation);
	void removeArmature(int id);
	void drawContours();
	Loaded *findLoadedArmature(int id);

	std::vector<std::string> names;
	std::vector<Loaded> loaded;
	std::shared_ptr<Node> loadable, mainMenu, subMenu;
	Node *armatures = nullptr;
	EditBox *search = nullptr;
	int nextId = ARMATURE_TAG;
	bool showsContours = false;
	Subscription keys;
};
