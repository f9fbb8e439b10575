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
enum Operation { separator = 1, playTogether, toFront, toStart, mirror, slowOrNormal, removeIt };
constexpr const char *OPERATIONS[] = {"--------", "同步播放", "最上", "回原点", "X镜像", "慢/正常速度", "删除"};
constexpr float FINGER = 80; // minimum width of a menu line, since a name may be a single digit
}

std::shared_ptr<Stage> TestLayer::create()
{
	auto stage = std::make_shared<Stage>();
	stage->addNew<Fill>(stage->size(), Rgb{0xF4, 0xDF, 0xB4});
	stage->addNew<TestLayer>();
	return stage;
}

TestLayer::TestLayer()
{
	const Size window = the<Theatre>().visibleSize();
	setSize(window);
	auto &backdrop = addNew<Sprite>();
	backdrop.setFrame(the<Frames>().loadPicture("testBg.jpg")); // an optional file of the developer
	backdrop.setPosition(window.width / 2, window.height / 2);
	auto &title = addNew<Label>("按1切换左侧菜单（可加载/已加载）", 20);
	title.setColor(INK);
	title.setAnchor({0.5f, 1});
	title.setPosition(window.width / 2, window.height);
	armatures = &addNew<Node>();
	for(auto &line : split(the<Files>().read("armatures.filelist").value_or(""), "\r\n\t"))
		if(line.find('.') != line.npos)
			names.push_back(line.substr(0, line.find('.')));
	createMainMenu();
	createSearchBar();
	addTouchListener({.began = [](const Touch &) { return true; },
					  .moved =
						  [this](const Touch &touch) {
							  const bool left = touch.at.x > 0 && touch.at.x < MENU_LEFT_WIDTH;
							  scroll(left ? mainMenu.get() : subMenu.get(), touch.movement().y);
						  }});
	listenForKeys();
}

void TestLayer::listenForKeys()
{
	keys = the<Input>().onKeyReleased.connect([this](const std::string &key) {
		if(the<Input>().isTyping())
			return; // the key belongs to the search text
		const float page = size().height - LINE_SPACE;
		if(key == "1")
			switchMainMenu();
		if(key == "`") {
			contour = !contour;
			drawContours();
			armatures->everyFrame(contour ? [this](double) { drawContours(); } : std::function<void(double)>());
		}
		if(key == "keypad pageup" || key == "keypad 9")
			scroll(mainMenu.get(), -page);
		if(key == "keypad pagedown" || key == "keypad 3")
			scroll(mainMenu.get(), page);
	});
}

// ---------------------------------------------------------------- menus

std::shared_ptr<Node> TestLayer::makeMenu(const std::vector<std::pair<int, std::string>> &lines, float x, float anchor,
										  const Tap &tap)
{
	auto menu = std::make_shared<Node>();
	for(size_t i = 0; i < lines.size(); i++) {
		auto label = std::make_shared<Label>(lines[i].second, 20);
		label->setColor(INK);
		auto &item = menu->addNew<MenuItem>(label);
		item.tag = lines[i].first;
		item.setSize({std::max(FINGER, label->size().width), LINE_SPACE});
		label->setAnchor({anchor, 0.5f});
		label->setPosition(item.size().width * anchor, LINE_SPACE / 2);
		item.setAnchor({anchor, 0.5f});
		item.setPosition(x, size().height - LINE_SPACE * (i + 1));
		item.onTap = [tap](int tag, MenuItem &) { tap(tag); };
	}
	return menu;
}

// Shows another menu on the left. The menu of loadable armatures is only hidden, the others are removed.
void TestLayer::showMenu(std::shared_ptr<Node> menu)
{
	if(mainMenu && mainMenu != loadable)
		mainMenu->remove();
	mainMenu = std::move(menu);
	loadable->setVisible(mainMenu == loadable);
	if(!mainMenu->parent())
		add(mainMenu, 0, MAINMENU_TAG);
}

void TestLayer::createMainMenu()
{
	std::vector<std::pair<int, std::string>> lines;
	for(size_t i = 0; i < names.size(); i++)
		lines.emplace_back(i + 1, names[i]);
	loadable = makeMenu(lines, 10, 0, [this](int tag) { addArmature(names[tag - 1]); });
	showMenu(loadable);
}

void TestLayer::createAmaturesMenu()
{
	std::vector<std::pair<int, std::string>> lines;
	for(Node *figure : armatures->children())
		if(const Loaded *it = findLoadedArmature(figure->tag))
			lines.emplace_back(it->id, it->figure->armatureName() + "_" + std::to_string(it->id));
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

void TestLayer::scroll(Node *menu, float by)
{
	if(!menu)
		return;
	const float longest = (menu->children().size() + 1) * LINE_SPACE - size().height;
	menu->setY(std::clamp(menu->position().y + by, 0.0f, std::max(0.0f, longest)));
}

// ---------------------------------------------------------------- search

void TestLayer::createSearchBar()
{
	the<Frames>().addSheet("ui/common");
	auto &bar = addNew<Node>();
	bar.setPosition(size().width / 2, size().height - 60);
	const Size field{220, 40};
	auto &ground = bar.addNew<Panel>("common_qshuzidi.png", field);
	search = &bar.addNew<EditBox>(Size{field.width - 20, field.height});
	auto &button = bar.addNew<PushButton>("common_btn_red.png", "Search");
	if(button.size().width <= 0)
		button.setSize({90, field.height});
	alignInRow({&ground, &button}, 10);
	search->setPosition(ground.position());
	search->setColors(colorOnDarkBackground(Color::WHITE), colorOnDarkBackground(Color::WHITE));
	button.onTouchStage = [this](PushButton::TouchStage what) {
		if(what == PushButton::TouchStage::upInside)
			onSearch();
	};
}

void TestLayer::onSearch()
{
	const std::string wanted = search->text();
	if(wanted.empty())
		return showNotFoundTips("empty content");
	const auto it = std::find_if(names.begin(), names.end(), [&](auto &name) { return name.starts_with(wanted); });
	if(it == names.end())
		return showNotFoundTips(wanted);
	loadable->stopActions();
	loadable->run(ease(Ease::inOut, moveTo(0.5, {0, (it - names.begin()) * LINE_SPACE}), 3));
}

void TestLayer::showNotFoundTips(const std::string &what)
{
	auto &bar = addNew<Fill>(Size{360, 40}, INK, 200);
	bar.setAnchor({0.5f, 0.5f});
	bar.setPosition(size().width / 2, 60);
	auto &row = bar.addNew<Node>();
	row.setPosition(180, 20);
	auto &start = row.addNew<Label>("can't find", 20), &wanted = row.addNew<Label>(what, 20);
	wanted.setColor({255, 0, 0});
	alignInRow({&start, &wanted}, 6);
	bar.run(sequence(wait(1), removeSelf()));
}

// ---------------------------------------------------------------- figures

TestLayer::Loaded *TestLayer::findLoadedArmature(int id)
{
	const auto it = std::find_if(loaded.begin(), loaded.end(), [&](auto &entry) { return entry.id == id; });
	return it == loaded.end() ? nullptr : &*it;
}

void TestLayer::addArmature(const std::string &name)
{
	if(subMenu)
		subMenu->remove();
	subMenu = nullptr;
	if(!the<Armatures>().load(name))
		return;
	auto &figure = armatures->addNew<Armature>(name);
	const int id = nextId++;
	figure.tag = id;
	figure.setPosition(size().width / 2, 100);
	Graph::handleChildBonesFeature(figure);
	figure.play(0);
	loaded.push_back({id, &figure, figure.currentMovement()});
	placeArmature(figure, id);
	selectArmature(id);
}

void TestLayer::placeArmature(Armature &figure, int id)
{
	const auto grip = std::make_shared<Vec2>(); // offset from the finger to the figure
	figure.addTouchListener(
		{.began =
			 [&figure, id, grip, this](const Touch &touch) {
				 const Vec2 here = armatures->worldToLocal(touch.at);
				 if(!figure.visibleBounds().contains(here))
					 return false;
				 *grip = figure.position() - here;
				 selectArmature(id);
				 return true;
			 },
		 .moved = [&figure, grip,
				   this](const Touch &touch) { figure.setPosition(armatures->worldToLocal(touch.at) + *grip); }});
}

void TestLayer::selectArmature(int id)
{
	const Loaded *it = findLoadedArmature(id);
	if(!it)
		return;
	std::vector<std::pair<int, std::string>> lines;
	for(auto &movement : it->figure->movementNames())
		lines.emplace_back(lines.size() + 1, movement);
	for(const char *operation : OPERATIONS)
		lines.emplace_back(ARMATURE_OP_MENU_BASE + 1 + lines.size() - it->figure->movementNames().size(), operation);
	if(subMenu)
		subMenu->remove();
	subMenu = makeMenu(lines, size().width - 10, 1, [this, id](int tag) {
		Loaded *its = findLoadedArmature(id);
		if(tag > ARMATURE_OP_MENU_BASE)
			return runOperation(id, tag - ARMATURE_OP_MENU_BASE);
		its->figure->play(tag - 1);
		its->movement = its->figure->currentMovement();
	});
	static_cast<MenuItem *>(subMenu->findChild(ARMATURE_OP_MENU_BASE + separator))->setEnabled(false);
	add(subMenu, 0, SUBMENU_TAG);
}

void TestLayer::runOperation(int armatureId, int operation)
{
	Armature &figure = *findLoadedArmature(armatureId)->figure;
	switch(operation) {
	case playTogether:
		for(auto &it : loaded)
			it.figure->play(it.movement);
		return;
	case toFront:
		figure.setDepth(figure.depth());
		return the<Scheduler>().delayCall(whileAlive(*this, [this] { refreshArmatureMenu(); }), 0.1);
	case toStart: return figure.setPosition(size().width / 2, 100);
	case mirror: return figure.setScale(-figure.scaleX(), figure.scaleY());
	case slowOrNormal: return figure.setSpeed(figure.speedScale() == 1 ? 0.2f : 1);
	case removeIt: return removeArmature(armatureId);
	}
}

void TestLayer::removeArmature(int id)
{
	findLoadedArmature(id)->figure->remove();
	std::erase_if(loaded, [&](auto &it) { return it.id == id; });
	subMenu->remove();
	subMenu = nullptr;
	refreshArmatureMenu();
}

void TestLayer::drawContours()
{
	constexpr int CONTOUR_TAG = -1;
	if(Node *old = armatures->findChild(CONTOUR_TAG))
		old->remove();
	if(!contour)
		return;
	auto &lines = armatures->addNew<Drawing>();
	lines.tag = CONTOUR_TAG;
	for(auto &it : loaded) {
		const Transform place = it.figure->transformToParent();
		for(auto &shape : it.figure->pictureCorners())
			for(size_t i = 0; i < shape.size(); i++)
				lines.addLine(place.apply(shape[i]), place.apply(shape[(i + 1) % shape.size()]), 0.7f, {{255, 0, 0}});
	}
}
