/*
 * Builds the stage of a figure viewer. Names from a list file fill the left menu; tapping one
 * loads a figure, gives it an id and opens a right menu with its movements and operations. Menu
 * tags carry list positions, ids or operation numbers, and the tap callbacks look the figure up in
 * loaded by its id. Each figure is both a child of the armatures node and a record in loaded, so
 * adding or removing one has to change both.
 */
#include "harness/TestLayer.h"
#include "battle/show/Graph.h"
#include "core/Enums.h"
#include "core/Scheduler.h"
#include "core/Texts.h"
#include "engine/Action.h"
#include "engine/Files.h"
#include "engine/Input.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "ui/widgets/Palette.h"

namespace {
// Counted from 1, because a menu tag is ARMATURE_OP_MENU_BASE plus this value and selectArmature
// takes only tags above the base for operations. toFront, for example, has the tag 10003.
enum Operation { separator = 1, playTogether, toFront, toStart, mirror, slowOrNormal, removeIt };
constexpr std::pair<Operation, const char *> OPERATIONS[] = {
	{separator, "--------"}, {playTogether, "同步播放"},	{toFront, "最上"}, {toStart, "回原点"},
	{mirror, "X镜像"},		 {slowOrNormal, "慢/正常速度"}, {removeIt, "删除"}};
}

std::shared_ptr<Stage> TestLayer::create()
{
	auto stage = std::make_shared<Stage>();
	stage->addNew<Fill>(stage->size(), Rgb{0xF4, 0xDF, 0xB4});
	stage->addNew<TestLayer>();
	return stage;
}

// The size has to be set and the names read before the menus are created, since makeMenu places
// its lines by the layer's height.
TestLayer::TestLayer()
{
	const Size window = the<Theatre>().visibleSize();
	setSize(window);
	auto &background = addNew<Sprite>();
	background.setFrame(the<Frames>().loadPicture("testBg.jpg")); // an optional file of the developer
	background.setPosition(window.width / 2, window.height / 2);

	auto &title = addNew<Label>("按1切换左侧菜单（可加载/已加载）", 20);
	title.setColor(INK);
	title.setAnchor({0.5f, 1});
	title.setPosition(window.width / 2, window.height);

	armatures = &addNew<Node>();
	// Keeps what stands before the first dot: "wolf.a.b" becomes "wolf". Entries without a dot are
	// dropped, and without the file the menu stays empty.
	for(auto &line : split(the<Files>().read("armatures.filelist").value_or(""), "\r\n\t"))
		if(line.find('.') != line.npos)
			names.push_back(line.substr(0, line.find('.')));
	createMainMenu();
	createSearchBar();

	// The menu is chosen anew at each movement by where the finger is then, so a drag that crosses
	// x = 400 goes on with the other menu.
	const auto scrollTouchedMenu = [this](const Touch &touch) {
		const bool isOnLeftMenu = touch.at.x > 0 && touch.at.x < MENU_LEFT_WIDTH;
		scroll(isOnLeftMenu ? mainMenu.get() : subMenu.get(), touch.movement().y);
	};
	addTouchListener({.began = [](const Touch &) { return true; }, .moved = scrollTouchedMenu});
	listenForKeys();
}

void TestLayer::listenForKeys()
{
	keys = the<Input>().onKeyReleased.connect([this](const std::string &key) {
		if(the<Input>().isTyping())
			return; // the key belongs to the search text
		if(key == "1")
			switchMainMenu();

		if(key == "`") {
			// The contours are drawn or removed at once, then redrawn each frame while they are
			// on, because the figures move. When they are off, an empty function takes the place
			// of the drawing one.
			showsContours = !showsContours;
			drawContours();
			std::function<void(double)> drawEachFrame;
			if(showsContours)
				drawEachFrame = [this](double) { drawContours(); };
			armatures->everyFrame(std::move(drawEachFrame));
		}

		// One line less than the window's height, so that a line of the previous page stays in
		// view.
		const float page = size().height - LINE_SPACE;
		if(key == "keypad pageup" || key == "keypad 9")
			scroll(mainMenu.get(), -page);
		if(key == "keypad pagedown" || key == "keypad 3")
			scroll(mainMenu.get(), page);
	});
}

// ---------------------------------------------------------------- menus

std::shared_ptr<Node> TestLayer::makeMenu(const std::vector<std::pair<int, std::string>> &lines, float x, float anchor,
										  const Tap &onTap)
{
	constexpr float MIN_WIDTH = 80; // a name may be a single digit, which would be hard to tap
	auto menu = std::make_shared<Node>();
	for(size_t i = 0; i < lines.size(); i++) {
		auto label = std::make_shared<Label>(lines[i].second, 20);
		label->setColor(INK);
		auto &item = menu->addNew<MenuItem>(label);
		item.tag = lines[i].first;
		// The item gets its size first, because the label's place is derived from the item's
		// width.
		item.setSize({std::max(MIN_WIDTH, label->size().width), LINE_SPACE});
		label->setAnchor({anchor, 0.5f});
		label->setPosition(item.size().width * anchor, LINE_SPACE / 2);
		// With anchor 0 a line extends to the right of x, with anchor 1 it ends at x. The centre
		// of the first line is 40 below the top edge, that of the second 80.
		item.setAnchor({anchor, 0.5f});
		item.setPosition(x, size().height - LINE_SPACE * (i + 1));
		item.onTap = [onTap](int tag, MenuItem &) { onTap(tag); };
	}
	return menu;
}

// Shows another menu on the left. The menu of loadable armatures is only hidden, the others are removed.
void TestLayer::showMenu(std::shared_ptr<Node> menu)
{
	// Needs loadable to be set already, so createMainMenu assigns it before its first call.
	// mainMenu is still null then.
	if(mainMenu && mainMenu != loadable)
		mainMenu->remove();
	mainMenu = std::move(menu);
	loadable->setVisible(mainMenu == loadable);
	// The hidden menu of loadable armatures keeps its parent, so it is added only once.
	if(!mainMenu->parent())
		add(mainMenu, 0, MAINMENU_TAG);
}

void TestLayer::createMainMenu()
{
	std::vector<std::pair<int, std::string>> lines;
	for(size_t i = 0; i < names.size(); i++)
		lines.emplace_back(i + 1, names[i]);
	// Tags count from 1, hence the subtraction to get back to the index in names.
	loadable = makeMenu(lines, 10, 0, [this](int tag) { addArmature(names[tag - 1]); });
	showMenu(loadable);
}

void TestLayer::createAmaturesMenu()
{
	std::vector<std::pair<int, std::string>> lines;
	// Follows the order of the node's children rather than that of loaded. A child without a
	// record, such as the contour drawing with its tag -1, is skipped.
	for(Node *figure : armatures->children())
		if(const Loaded *armature = findLoadedArmature(figure->tag))
			lines.emplace_back(armature->id, armature->figure->armatureName() + "_" + std::to_string(armature->id));
	showMenu(makeMenu(lines, 10, 0, [this](int tag) { selectArmature(tag); }));
}

void TestLayer::switchMainMenu()
{
	if(mainMenu == loadable)
		createAmaturesMenu();
	else
		showMenu(loadable);
}

void TestLayer::refreshArmatureMenu()
{
	if(mainMenu != loadable)
		createAmaturesMenu();
}

void TestLayer::scroll(Node *menu, float distance)
{
	if(!menu)
		return;
	// With 20 lines and a window height of 640, the menu counts as 21 * 40 = 840 high and can move
	// up by 0 to 200. With 10 lines it is 440 high and stays at 0. The lower limit of 0 for
	// maxPosition also keeps the bounds of std::clamp in order.
	const float menuHeight = (menu->children().size() + 1) * LINE_SPACE;
	const float maxPosition = std::max(0.0f, menuHeight - size().height);
	menu->setY(std::clamp(menu->position().y + distance, 0.0f, maxPosition));
}

// ---------------------------------------------------------------- search

void TestLayer::createSearchBar()
{
	constexpr Size FIELD_SIZE{220, 40};
	the<Frames>().addSheet("ui/common");
	auto &bar = addNew<Node>();
	bar.setPosition(size().width / 2, size().height - 60);

	auto &background = bar.addNew<Panel>("common_qshuzidi.png", FIELD_SIZE);
	search = &bar.addNew<EditBox>(Size{FIELD_SIZE.width - 20, FIELD_SIZE.height});
	auto &button = bar.addNew<PushButton>("common_btn_red.png", "Search");
	// A button without a width couldn't be tapped, so it gets a fixed size.
	if(button.size().width <= 0)
		button.setSize({90, FIELD_SIZE.height});
	alignInRow({&background, &button}, 10);
	// Has to follow alignInRow, which places the background that the text field lies on.
	search->setPosition(background.position());
	search->setColors(colorOnDarkBackground(Color::WHITE), colorOnDarkBackground(Color::WHITE));

	button.onTouchStage = [this](PushButton::TouchStage stage) {
		if(stage == PushButton::TouchStage::upInside)
			onSearch();
	};
}

void TestLayer::onSearch()
{
	const std::string searchText = search->text();
	if(searchText.empty())
		return showNotFoundTips("empty content");
	// Matches only the beginning of a name and respects case. The first match in the order of the
	// list wins.
	const auto startsWithText = [&](const std::string &name) { return name.starts_with(searchText); };
	const auto foundName = std::find_if(names.begin(), names.end(), startsWithText);
	if(foundName == names.end())
		return showNotFoundTips(searchText);

	// The name at index 12 gives 12 * 40 = 480, which lifts its line to where the first one was.
	// Unlike in scroll, the position isn't limited here, so names near the end get to the top as
	// well.
	const float menuPosition = (foundName - names.begin()) * LINE_SPACE; // shows the name at the top
	// Ends the movement of an earlier search, which would otherwise compete for the same position.
	loadable->stopActions();
	loadable->run(ease(Ease::inOut, moveTo(0.5, {0, menuPosition}), 3));
}

void TestLayer::showNotFoundTips(const std::string &searchText)
{
	auto &bar = addNew<Fill>(Size{360, 40}, INK, 200);
	bar.setAnchor({0.5f, 0.5f});
	bar.setPosition(size().width / 2, 60);

	auto &row = bar.addNew<Node>();
	// The middle of the 360 by 40 bar.
	row.setPosition(180, 20);
	auto &beginning = row.addNew<Label>("can't find", 20), &textLabel = row.addNew<Label>(searchText, 20);
	textLabel.setColor({255, 0, 0});
	alignInRow({&beginning, &textLabel}, 6);
	bar.run(sequence(wait(1), removeSelf()));
}

// ---------------------------------------------------------------- figures

TestLayer::Loaded *TestLayer::findLoadedArmature(int id)
{
	// The result points into the vector, so it doesn't survive adding or removing a figure.
	// Callbacks therefore keep the id and search again.
	const auto armature = std::ranges::find(loaded, id, &Loaded::id);
	return armature == loaded.end() ? nullptr : &*armature;
}

void TestLayer::addArmature(const std::string &name)
{
	// The right menu goes before loading is tried, so after a failure none is open.
	if(subMenu)
		subMenu->remove();
	subMenu = nullptr;
	if(!the<Armatures>().load(name))
		return;

	auto &figure = armatures->addNew<Armature>(name);
	const int id = nextId;
	nextId++;
	// The tag links the node to its record; createAmaturesMenu finds the record by it. Ids only
	// count up, so a removed figure's id isn't given out again.
	figure.tag = id;
	figure.setPosition(size().width / 2, 100);
	Graph::handleChildBonesFeature(figure);
	figure.play(0);

	// Comes after play, to record the movement that has just started, and before selectArmature,
	// which does nothing for an id without a record.
	loaded.push_back({id, &figure, figure.currentMovement()});
	makeDraggable(figure, id);
	selectArmature(id);
}

void TestLayer::makeDraggable(Armature &figure, int id)
{
	// Shared, because both callbacks are separate objects that need the same offset: one writes
	// it, the other reads it.
	const auto offsetFromFinger = std::make_shared<Vec2>();
	const auto began = [=, this, &figure](const Touch &touch) {
		// Finger and figure are compared in the coordinates of the armatures node. A figure at
		// (500, 100) touched at (520, 150) has the offset (-20, -50), so a finger at (600, 150)
		// puts it at (580, 100) and the figure doesn't jump to the finger.
		const Vec2 finger = armatures->worldToLocal(touch.at);
		if(!figure.visibleBounds().contains(finger))
			return false;
		*offsetFromFinger = figure.position() - finger;
		selectArmature(id);
		return true;
	};
	const auto moved = [=, this, &figure](const Touch &touch) {
		figure.setPosition(armatures->worldToLocal(touch.at) + *offsetFromFinger);
	};
	figure.addTouchListener({.began = began, .moved = moved});
}

void TestLayer::selectArmature(int id)
{
	const Loaded *armature = findLoadedArmature(id);
	if(!armature)
		return;

	// The menu lists the movements, counted from 1, and below them the operations.
	std::vector<std::pair<int, std::string>> lines;
	// The first movement gets tag 1 and is played as index 0. Movement tags must not exceed
	// ARMATURE_OP_MENU_BASE, or they would be taken for operations.
	for(auto &movement : armature->figure->movementNames())
		lines.emplace_back(lines.size() + 1, movement);
	for(auto &[operation, operationName] : OPERATIONS)
		lines.emplace_back(ARMATURE_OP_MENU_BASE + operation, operationName);

	if(subMenu)
		subMenu->remove();
	subMenu = makeMenu(lines, size().width - 10, 1, [this, id](int tag) {
		Loaded *armature = findLoadedArmature(id);
		if(tag > ARMATURE_OP_MENU_BASE)
			return runOperation(id, tag - ARMATURE_OP_MENU_BASE);
		armature->figure->play(tag - 1);
		// Remembered so that playTogether can start the same movement again.
		armature->movement = armature->figure->currentMovement();
	});
	// The result of findChild is used unchecked, so OPERATIONS must contain the separator.
	static_cast<MenuItem *>(subMenu->findChild(ARMATURE_OP_MENU_BASE + separator))->setEnabled(false);
	add(subMenu, 0, SUBMENU_TAG);
}

void TestLayer::runOperation(int armatureId, int operation)
{
	Armature &figure = *findLoadedArmature(armatureId)->figure;
	switch(operation) {
	case playTogether:
		// Restarts each figure with its own recorded movement, so that all begin at the same
		// moment.
		for(auto &armature : loaded)
			armature.figure->play(armature.movement);
		return;
	case toFront:
		figure.setDepth(figure.depth());
		// The rebuilt menu takes its order from the node's children. The callback uses this layer,
		// which may be gone after the delay, hence whileAlive.
		return the<Scheduler>().delayCall(whileAlive(*this, [this] { refreshArmatureMenu(); }), 0.1);
	case toStart: return figure.setPosition(size().width / 2, 100);
	case mirror: return figure.setScale(-figure.scaleX(), figure.scaleY());
	// Switches between 1 and 0.2; any speed other than 1 goes back to 1.
	case slowOrNormal: return figure.setSpeed(figure.speedScale() == 1 ? 0.2f : 1);
	case removeIt: return removeArmature(armatureId);
	}
}

void TestLayer::removeArmature(int id)
{
	// The figure is reached through its record, so the record can only be erased afterwards. The
	// right menu belongs to this figure and goes too, and the left one is rebuilt last, from the
	// remaining children.
	findLoadedArmature(id)->figure->remove();
	std::erase_if(loaded, [&](auto &it) { return it.id == id; });
	subMenu->remove();
	subMenu = nullptr;
	refreshArmatureMenu();
}

void TestLayer::drawContours()
{
	// Can't be the id of a figure, since those start at 100.
	constexpr int CONTOUR_TAG = -1;
	constexpr float LINE_RADIUS = 0.7f;
	constexpr Rgb LINE_COLOR{255, 0, 0};
	// Each call starts afresh. With the contours switched off, removing the old drawing is all
	// that happens.
	if(Node *oldContours = armatures->findChild(CONTOUR_TAG))
		oldContours->remove();
	if(!showsContours)
		return;

	auto &contours = armatures->addNew<Drawing>();
	contours.tag = CONTOUR_TAG;
	for(auto &armature : loaded) {
		// The drawing is a sibling of the figures, so their corners have to be converted to the
		// parent's coordinates.
		const Transform transform = armature.figure->transformToParent();
		for(auto &corners : armature.figure->pictureCorners())
			for(size_t i = 0; i < corners.size(); i++) {
				// The remainder closes the outline: with four corners, the last one (3) is joined
				// to (3 + 1) % 4 = 0.
				const Vec2 corner = corners[i], nextCorner = corners[(i + 1) % corners.size()];
				contours.addLine(transform.apply(corner), transform.apply(nextCorner), LINE_RADIUS, {LINE_COLOR});
			}
	}
}
