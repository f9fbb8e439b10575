/*
 * Puts the game's widgets on one offscreen stage with sample data and saves the result as a
 * picture. The fixture's constructor loads the sprite sheets before the draw methods refer to
 * pictures by frame name. Each draw method adds its nodes to the same stage at fixed coordinates,
 * so moving one group can make it cover another. The test lays the background, calls the draw
 * methods, adds the damage ranking, lets time pass, then draws and saves. The only expectation
 * written here is that the sheets load; the layout itself has to be judged by eye.
 */
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "engine/Label.h"
#include "engine/OffscreenTest.h"
#include "engine/Shapes.h"
#include "ui/Formats.h"
#include "ui/widgets/Button.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/HtmlText.h"
#include "ui/widgets/HurtRank.h"
#include "ui/widgets/LinearLayout.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Palette.h"
#include "ui/widgets/ProcessBar.h"
#include "ui/widgets/ScrollBar.h"
#include "ui/widgets/SpriteButton.h"
#include "ui/widgets/Tab.h"
#include "ui/widgets/TextPanel.h"

namespace {
constexpr Rgb GLOW{0xFF, 0xF3, 0xD2}, DIM{0xC9, 0x9A, 0x5C};

class WidgetPictureTest : public OffscreenTest {
protected:
	WidgetPictureTest()
	{
		// EXPECT rather than ASSERT, because ASSERT returns from the function and can't be used in
		// a constructor. A sheet that fails to load is named in the message and the loop goes on
		// to the next one.
		for(const char *sheet :
			{"ui/common", "ui/commonnew", "ui/common_num", "ui/jiazai", "images/goodsIcon/goodIcons"})
			EXPECT_TRUE(the<Frames>().addSheet(sheet)) << sheet;
		the<MultiLang>().load();
	}
	// The anchor makes the given point the middle of the text's left edge, so texts of different
	// lengths line up on the left and grow to the right.
	static Label &addText(Node &parent, const std::string &text, Vec2 at, float size, Rgb color, float outline = 0)
	{
		auto &label = parent.addNew<Label>(text, TextStyle{.size = size, .outline = outline});
		label.setPosition(at);
		label.setAnchor({0, 0.5f});
		label.setColor(color);
		return label;
	}
	Node &area(Vec2 at, Size size)
	{
		Node &node = addNode<Node>(at);
		node.setSize(size);
		return node;
	}
	template <class T, class... Args> T &addAt(Node &parent, Vec2 at, Args &&...args)
	{
		T &node = parent.addNew<T>(std::forward<Args>(args)...);
		node.setPosition(at);
		return node;
	}
	void drawDialog();
	void drawEquipment();
	void drawTabs();
	void drawGrid();
	void drawTexts();
	void drawBars();
};

// One row of the equipment list. The quality picks the colour of the name; stars counts the lit
// ones out of five, so a value above five would simply light them all.
struct Weapon {
	std::string name, icon, frame;
	int quality, stars, power;
};

void WidgetPictureTest::drawDialog()
{
	addNode<Panel>({345, 310}, "common_window.png", Size{430, 540});
	addNode<Panel>({345, 572}, "common_title.png", Size{330, 58});
	addText(stage(), "兵器谱", {304, 574}, 27, GLOW, 2);
	Button::init(addNode<Sprite>({552, 566}, "common_close.png"), "common_close.png", "common_close.png");
}

// A list that was dragged a little, with its second row chosen.
void WidgetPictureTest::drawEquipment()
{
	auto &list = List<Weapon>::createIn(area({170, 176}, {330, 312}),
										{.repeat_y = 4, .direction = DIRECTION_VERTICAL, .extra_height = 40});
	list.renderItemHandler = [&](ListItem &cell, const Weapon &weapon) {
		addAt<Panel>(cell, {0, 0}, "common_row.png", Size{326, 74});
		cell.selectedBox = &addAt<Panel>(cell, {0, 0}, "common_row_on.png", Size{326, 74});
		addAt<Sprite>(cell, {-122, 0}, weapon.frame).stretchTo({62, 62});
		addAt<Sprite>(cell, {-122, 0}, weapon.icon).stretchTo({58, 58});
		addText(cell, weapon.name, {-78, 14}, 18, colorOnDarkBackground(getRGBColorByQuality(weapon.quality)));
		addText(cell, "战力", {70, 14}, 13, DIM);
		addText(cell, std::to_string(weapon.power), {102, 14}, 16, GLOW);
		// Stars stand 19 apart, from x = -68 to x = 8. With stars = 3, the first three use the
		// first picture and the last two the other.
		for(int star = 0; star < 5; star++)
			addAt<Sprite>(cell, {-68.f + 19 * star, -15},
						  star < weapon.stars ? "common_xingxingliang.png" : "common_xingxinghui.png")
				.setScale(0.6f);
	};

	const struct {
		const char *name, *icon, *frame;
	} kinds[] = {{"点钢枪", "1.png", "red.png"},
				 {"青霜剑", "3.png", "orange.png"},
				 {"流云扇", "5.png", "purple.png"},
				 {"虎贲甲", "10.png", "blue.png"},
				 {"踏雪靴", "15.png", "green.png"}};
	std::vector<Weapon> rows;
	// Kinds repeat every five rows, with quality and stars falling from 5 to 1 alongside. Row i =
	// 7 is the third kind with quality 3 and power 4144; the last row, i = 499, still has a
	// positive power of 208.
	for(int i = 0; i < 500; i++) {
		const auto &kind = kinds[i % 5];
		rows.push_back({kind.name, kind.icon, kind.frame, 5 - i % 5, 5 - i % 5, 4200 - 8 * i});
	}
	list.set_data(rows);
	list.click_item(2);

	auto &bar = addNode<ScrollBar>({514, 352}, Size{10, 352}, Size{10, 1600}, DIRECTION_VERTICAL);
	// Set before the offset changes below, so that it is in place for that scroll. It moves the
	// bar to a fixed 0.8, whatever the list's real offset is.
	list.scrollHandler = [&] { bar.slideTo(0.8f); };
	list.setOffset(list.offset() + Vec2{0, 30});
}

void WidgetPictureTest::drawTabs()
{
	std::vector<MenuItem *> items;
	float y = 480;
	for(const char *name : {"强化", "镶嵌", "洗练"}) {
		auto &item = addNode<MenuItem>({76, y}, "common_tab.png", "common_tab_on.png");
		auto &title = item.addNew<Label>(name, 20);
		title.name = "title";
		title.setPosition(item.size().width / 2, item.size().height / 2);
		items.push_back(&item);
		y -= 68;
	}
	Tab({.items = items});
}

// Pages of icons, showing the second page.
void WidgetPictureTest::drawGrid()
{
	addNode<Panel>({765, 515}, "common_plate.png", Size{356, 196});
	auto &list = List<int>::createIn(area({597, 428}, {336, 174}), {.repeat_x = 4, .repeat_y = 2, .align_page = true});
	list.renderItemHandler = [&](ListItem &cell, int count) {
		// Multiples of three show a cell without an icon. The others take icon count + 15, so 11
		// shows 26.png.
		addAt<Sprite>(cell, {0, 0}, count % 3 ? "blue.png" : "common_tubiaokuang.png").stretchTo({72, 72});
		if(count % 3)
			addAt<Sprite>(cell, {0, 0}, std::to_string(count + 15) + ".png").stretchTo({64, 64});
		addAt<Sprite>(cell, {0, 0}, "common_tubiaoxuanzhongkuang.png").stretchTo({84, 84});
		// Takes the child added last, so the selection frame must stay the final sprite added to
		// the cell.
		cell.selectedBox = cell.children().back();
	};
	// With 4 × 2 cells to a page, the second page starts at 9 and its last cell has no entry.
	list.set_data(std::vector<int>{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15});
	list.set_page(2);
	list.click_item(11);
}

void WidgetPictureTest::drawTexts()
{
	addNode<Panel>({765, 390}, "common_toast.png", Size{420, 40});
	auto &rewardText = addNode<HtmlText>(
		{0, 0}, Markup("获得 ") + colorByQuality(4, "青霜剑") + Markup(" ×1 和 ") + colorByQuality(1, "灵丹 <3>"),
		HtmlTextOptions{.alignment = ALIGNMENT_BOTTOM_LEFT});
	// Centred on x = 765 like the panel behind it. This takes a second step because the width is
	// known only once the text exists.
	rewardText.setPosition(765 - rewardText.size().width / 2, 378);

	addNode<HtmlText>({172, 166},
					  Markup("强化有成，攻击") + colorByQuality(1, "大增") +
						  Markup("；若不成，<font color=\"red\">等级不降</font>。可用") + colorByQuality(3, "护符") +
						  Markup("保底，每日<font color=\"golden\">三枚</font>。<br>灯火之下，人人皆可为将。"),
					  HtmlTextOptions{.line_size = {340, 24}, .paper = true});

	addNode<Panel>({672, 88}, "common_plate.png", Size{170, 96});
	auto &chat = addNode<TextPanel>({597, 48}, Size{150, 80}, 14);
	for(const char *line : {"阿青：走不走？", "老陈：再打一局", "阿青：好 <br>", "老陈：枪来！", "阿青：看剑"})
		chat.addContent(line);

	auto &column = addNode<LinearLayout>({772, 40});
	for(const char *line : {"攻击 +148", "暴击 +29", "气血 +310"}) {
		auto label = std::make_shared<Label>(line, 16);
		label->setColor(GLOW);
		column.addNode(label);
	}
}

void WidgetPictureTest::drawBars()
{
	auto &bar = addNode<ProcessBar>({345, 18});
	bar.setPercentage(62);

	std::vector<Sprite *> digits;
	for(int i = 0; i < 4; i++)
		digits.push_back(&addNode<Sprite>({112.f - 24 * i - (i > 1 ? 8 : 0), 240}));
	CountDown("common_num_yellow_", digits).update_display(754);

	addNode<SpriteButton>({40, 180}, Size{36, 36}, "common_minus.png");
	addNode<SpriteButton>({100, 180}, Size{36, 36}, "common_plus.png", "common_plus_on.png").setSelected(true);
}
}

// Draws all widgets into one picture for people to look at: build/check/screens/widgets.png.
TEST_F(WidgetPictureTest, AllWidgets)
{
	// Added first so that it lies behind everything else.
	addNode<Fill>({0, 0}, Size{960, 640}, Rgb{0x6E, 0x4A, 0x31});
	drawDialog();
	drawTabs();
	drawEquipment();
	drawGrid();
	drawTexts();
	drawBars();

	// The ranking's type has no name, so the widget can only take it through a template; the field
	// names here must match those it reads.
	struct Row {
		int rank;
		std::string player_name;
		int hurt, hurt_rate;
	};
	struct {
		int rank = 4, hurt = 8812000, hurt_rate = 812;
		std::vector<Row> rank_list{{1, "陆小楼", 318000, 3180}, {2, "白衣飘飘剑客行", 240000, 2400},
								   {3, "花木", 121000, 1210},	{4, "我", 81200, 812},
								   {5, "老陈", 9000, 90},		{6, "阿青", 100, 1}};
	} ranking;

	auto &ranks = addNode<HurtRank>({578, 262});
	ranks.updateHurtRankList(ranking);
	ranks.showRankView();

	tick(0.4);
	drawStage();
	savePicture("widgets");
}
