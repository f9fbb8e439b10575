#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/OffscreenTest.h"
#include "engine/Shapes.h"

using PictureTest = OffscreenTest;

// Everything the engine draws on one screen, to be looked at.
TEST_F(PictureTest, AGalleryOfTheRealArt)
{
	for(const char *sheet : {"ui/common", "ui/common_1", "ui/commonnew", "images/goodsIcon/goodIcons"})
		ASSERT_TRUE(the<Frames>().addSheet(sheet)) << sheet;
	const Rgb ink{0x3A, 0x26, 0x1D};
	const auto put = [&](std::shared_ptr<Node> node, float x, float y) -> Node & {
		node->setPosition(x, y);
		stage().add(node);
		return *node;
	};
	const auto text = [&](const std::string &words, float size, float x, float y, Rgb color, float outline = 0) -> Label & {
		auto label = std::make_shared<Label>(words, TextStyle{.size = size, .outline = outline});
		label->setColor(color);
		put(label, x, y);
		return *label;
	};
	stage().make<Fill>(Size{960, 640}, Rgb{0x6E, 0x4A, 0x31});
	put(std::make_shared<Panel>("common_window.png", Size{820, 540}), 480, 300);
	put(std::make_shared<Panel>("common_title.png", Size{330, 58}), 480, 560);
	text("装备锻造", 27, 480, 562, {255, 243, 210}, 2);
	put(std::make_shared<Sprite>("common_close.png"), 880, 560);

	put(std::make_shared<Panel>("common_field.png", Size{340, 180}), 280, 420);
	Label &story = text("影戏开场，灯火未灭。少年提枪（名曰“破军”）走过长街；The lantern-keeper watched him go，一言不发！", 16, 125, 490, ink);
	story.setAnchor({0, 1});
	story.setWrap(310);
	int x = 160;
	for(const char *color : {"red", "blue", "green", "gold"}) {
		put(std::make_shared<Panel>(std::string("common_btn_") + color + ".png", Size{120, 50}), x, 290);
		text("强化", 20, x, 291, {255, 243, 210}, 2);
		x += 126;
	}
	const auto bar = [&](const char *fill, Gauge::Way way, float percent, float x, float y) {
		put(std::make_shared<Panel>("common_bar.png", Size{216, 22}), x, y);
		auto gauge = std::make_shared<Gauge>(fill, way);
		gauge->setPercent(percent);
		put(gauge, x, y);
		text("6,120 / 9,999", 13, x, y, {255, 243, 210}, 1.5f);
	};
	bar("common_bar_red.png", Gauge::Way::toRight, 61, 240, 230);
	bar("common_bar_blue.png", Gauge::Way::toLeft, 30, 240, 200);
	bar("common_bar_gold.png", Gauge::Way::outwards, 50, 240, 170);

	const char *icons[] = {"gold.png", "coin.png", "exp.png", "vitality.png"};
	for(int i = 0; i < 4; i++) {
		put(std::make_shared<Sprite>("common_tubiaokuang.png"), 530 + 90 * i, 460);
		auto icon = std::make_shared<Sprite>(icons[i]);
		icon->setGrey(i == 1);
		icon->setAdditive(i == 3);
		icon->mirror(i == 2);
		put(icon, 530 + 90 * i, 460);
	}
	auto clock = std::make_shared<Gauge>("common_qteanniu_Selected.png", Gauge::Way::clockwise);
	clock->setPercent(70);
	put(clock, 480, 180);

	auto ring = std::make_shared<Sprite>("common_yuanxingtubiaokuang.png");
	auto hole = std::make_shared<Clip>(ring, true);
	hole->add(std::make_shared<Fill>(Size{100, 100}, Rgb{30, 19, 16}, 200));
	ring->setPosition(50, 50);
	put(hole, 580, 120);
	auto round = std::make_shared<Sprite>("common_yuanxingtubiaokuang.png");
	round->setPosition(50, 50);
	auto clip = std::make_shared<Clip>(round);
	clip->add(std::make_shared<Fill>(Size{100, 60}, Rgb{0x2F, 0x8A, 0x6C}));
	put(clip, 700, 120);
	auto list = std::make_shared<ClipBox>(Size{200, 90});
	for(int i = 0; i < 4; i++) {
		auto row = std::make_shared<Panel>("common_row.png", Size{190, 50});
		row->setPosition(100, 20 + 45 * i);
		list->add(row);
	}
	put(list, 560, 260);
	auto drawing = std::make_shared<Drawing>();
	drawing->segment({0, 0}, {80, 50}, 3, {{0xC6, 0x3A, 0x22}});
	drawing->disc({100, 50}, 12, {{0x2B, 0x51, 0x87}});
	drawing->polygon({{20, 60}, {50, 90}, {80, 62}}, {{0xDE, 0x9F, 0x30}}, 1.5f, {{30, 19, 16}});
	put(drawing, 780, 260);
	Node &lean = text("斜着的字 sloping", 18, 800, 400, ink);
	lean.setRotation(-12);

	look();
	keep("gallery");
}
