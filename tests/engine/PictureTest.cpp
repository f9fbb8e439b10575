/*
 * Builds small stages, draws them and checks the resulting pixels, so layout, clipping, blending,
 * text and textures are tested through the real drawing path. The fixture loads the frame sheets
 * first, because the tests refer to pictures by frame name. A test then adds nodes and calls
 * drawStage(), which refreshes drawnPixels. colorAt() and boundsOfDrawing() read that last
 * drawing, so a changed node shows up only after another drawStage(). Positions count from the
 * lower left corner, and INK is the background that counts as nothing drawn.
 */
#include "TestFiles.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/EditBox.h"
#include "engine/Files.h"
#include "engine/Gauge.h"
#include "engine/Label.h"
#include "engine/OffscreenTest.h"
#include "engine/Shapes.h"
#include "engine/TileMap.h"

namespace {
constexpr Rgb RED{200, 0, 0}, BLUE{0, 0, 200}, GREEN{0, 200, 0}, WHITE{255, 255, 255};

class PictureTest : public OffscreenTest {
protected:
	PictureTest()
	{
		for(const char *sheet : {"ui/common", "ui/commonnew", "images/goodsIcon/goodIcons"})
			EXPECT_TRUE(the<Frames>().addSheet(sheet)) << sheet;
	}

	// The rectangle around all pixels that aren't background.
	Rect boundsOfDrawing() const
	{
		std::optional<Rect> bounds;
		for(int y = 0; y < drawnPixels.height; y++)
			for(int x = 0; x < drawnPixels.width; x++) {
				if(colorAt(x, y) == INK)
					continue;
				// A pixel counts as a 1 by 1 area, so the right and upper edges are exclusive:
				// pixels 100 to 199 give a width of 100.
				const Rect pixel{float(x), float(y), 1, 1};
				bounds = bounds ? bounds->unite(pixel) : pixel;
			}
		// If nothing was drawn, the width is 0. The edit box test relies on that.
		return bounds.value_or(Rect{});
	}
};
}

TEST_F(PictureTest, TextIsCentredOnItsPosition)
{
	// Two Chinese characters of size 40 make the label 80 wide. The drawn strokes are a little
	// narrower than that.
	auto &label = addNode<Label>({300, 200}, "田田", 40);
	EXPECT_EQ(label.size(), (Size{80, lineHeight(label.style())}));
	drawStage();

	const Rect drawnArea = boundsOfDrawing();
	EXPECT_NEAR(drawnArea.middle().x, 300, 1.5);
	EXPECT_NEAR(drawnArea.middle().y, 200, 2.5);
	EXPECT_GT(drawnArea.width, 65);
	EXPECT_LE(drawnArea.width, 80);
}

TEST_F(PictureTest, ScaledTextIsAsSharpAsTextOfThatSize)
{
	auto &label = addNode<Label>({300, 200}, "影战 Lv.12", TextStyle{.size = 20, .outline = 1});
	label.setScale(1.5f);
	drawStage();
	drawStage(); // text is redrawn sharply once its size stays the same
	// This must be a copy, as the next drawStage() replaces drawnPixels.
	const Pixels scaled = drawnPixels;

	label.setScale(1);
	// The same size on the screen as before: 20 * 1.5 = 30, and the outline grows alike from 1 to
	// 1.5.
	label.setStyle({.size = 30, .outline = 1.5f});
	drawStage();
	drawStage();
	EXPECT_TRUE(scaled.rgba == drawnPixels.rgba);
}

TEST_F(PictureTest, MissingGlyphsAndInvalidTextShowPlaceholders)
{
	auto &label = addNode<Label>({300, 200}, "", 40);
	for(const char *text : {"\U000F1234", "\xFF"}) { // no font contains the first character
		label.setText(text);
		drawStage();
		EXPECT_GT(boundsOfDrawing().width, 10) << text;
	}
}

TEST_F(PictureTest, PanelStretchesAllButItsCorners)
{
	// At its own size the panel is 120 by 50 and ends at pixel 121, 51. The stretched one starts
	// at 302, 2 and ends at 601, 201. Both must agree in a block of 24 by 18 pixels, counted
	// inwards from each of the two corners.
	addNode<Panel>({2, 2}, "common_btn_red.png").setAnchor({0, 0});
	addNode<Panel>({302, 2}, "common_btn_red.png", Size{300, 200}).setAnchor({0, 0});
	drawStage();

	for(int y = 0; y < 18; y++)
		for(int x = 0; x < 24; x++) {
			// ASSERT stops at the first wrong pixel instead of reporting hundreds of them.
			ASSERT_EQ(colorAt(302 + x, 2 + y), colorAt(2 + x, 2 + y)) << x << ' ' << y; // lower left
			ASSERT_EQ(colorAt(601 - x, 201 - y), colorAt(121 - x, 51 - y)) << x << ' ' << y; // upper right
		}
	// The middle of the stretched panel must be filled, too.
	EXPECT_NE(colorAt(452, 102), INK);
}

TEST_F(PictureTest, WindowPanelCastsAShadowAroundItself)
{
	constexpr Rgb PAPER{0xF4, 0xDF, 0xB4};
	addNode<Fill>({0, 0}, Size{960, 640}, PAPER);
	addNode<Panel>({480, 320}, "common_window.png", Size{400, 300});
	drawStage();
	// The window covers 280 to 680 by 170 to 470, so these points lie 2 to 6 pixels outside its
	// edges.
	for(Vec2 point : {Vec2{480, 164}, {274, 320}, {685, 320}, {480, 473}, {276, 168}}) // right beside the window
		EXPECT_LT(colorAt(point.x, point.y).r, PAPER.r) << point.x << ' ' << point.y;
	// 40 pixels below the window the shadow has ended.
	EXPECT_EQ(colorAt(480, 130), PAPER);
}

TEST_F(PictureTest, GaugesShowTheirPercentage)
{
	// The white bar is 200 by 12 pixels large, and its lower left corner is at 100, 100.
	struct Case {
		Gauge::FillDirection direction;
		// Values out of range are tested as well: 1000 must look like a full bar and NAN like an
		// empty one.
		float percent;
		// Points that must differ from the background, and points that must still show it. Most
		// lie close to the expected edge: 25 % of 200 pixels ends at 100 + 50 = 150, so 148 is
		// filled and 152 is empty.
		std::vector<Vec2> filled, empty;
	};
	// Outwards, 50 % fills 150 to 250 around the middle. Clockwise starts at the top, so 25 % is
	// the upper right quarter. The angle is measured as if the bar were stretched to a square:
	// 62.5 % is 225 degrees and ends at the lower left corner. That is why 190, 101 is filled,
	// although its true angle on the flat bar is about 244 degrees.
	const Case cases[] = {
		{Gauge::FillDirection::toRight, 25, {{102, 105}, {148, 105}}, {{152, 105}, {290, 105}}},
		{Gauge::FillDirection::toLeft, 25, {{252, 105}, {290, 105}}, {{110, 105}, {248, 105}}},
		{Gauge::FillDirection::toTop, 50, {{200, 102}, {200, 105}}, {{200, 107}, {200, 110}}},
		{Gauge::FillDirection::toBottom, 50, {{200, 107}, {200, 110}}, {{200, 102}, {200, 104}}},
		{Gauge::FillDirection::outwards, 50, {{152, 105}, {248, 105}}, {{148, 105}, {252, 105}}},
		{Gauge::FillDirection::clockwise, 25, {{202, 108}, {290, 108}}, {{190, 108}, {190, 104}, {210, 104}}},
		{Gauge::FillDirection::clockwise, 62.5f, {{290, 108}, {290, 104}, {190, 101}}, {{110, 104}, {190, 108}}},
		{Gauge::FillDirection::toRight, 1000, {{102, 105}, {297, 105}}, {}},
		{Gauge::FillDirection::clockwise, NAN, {}, {{190, 108}, {210, 108}}}};

	for(const Case &expected : cases) {
		// Otherwise the filled pixels of the previous gauge would show where this one must be
		// empty.
		stage().removeChildren();
		auto &gauge = addNode<Gauge>({100, 100}, "common_bar_white.png", expected.direction);
		gauge.setAnchor({0, 0});
		gauge.setPercent(expected.percent);
		drawStage();

		const std::string name = std::to_string(int(expected.direction)) + " at " + std::to_string(expected.percent);
		for(Vec2 point : expected.filled)
			EXPECT_NE(colorAt(point.x, point.y), INK) << name << ": " << point.x << ' ' << point.y;
		for(Vec2 point : expected.empty)
			EXPECT_EQ(colorAt(point.x, point.y), INK) << name << ": " << point.x << ' ' << point.y;
	}
}

TEST_F(PictureTest, ClipsCanBeNestedAndInverted)
{
	const auto makeFill = [](Rect area, Rgb color) {
		auto fill = std::make_shared<Fill>(Size{area.width, area.height}, color);
		fill->setPosition(area.x, area.y);
		return fill;
	};
	constexpr Rect SCREEN{0, 0, 960, 640};

	// The outer clip shows only 100 to 300 in both directions.
	auto &outer = addNode<Clip>({0, 0}, makeFill({100, 100, 200, 200}, WHITE));
	// The shape that clips is the first child of its clip. The tag lets the test find and move it
	// later.
	outer.children()[0]->tag = 7;
	outer.add(makeFill(SCREEN, RED));

	// Inverted, this clip shows its blue fill everywhere except in 150 to 450 by 150 to 200.
	// Within the outer clip, the red below it remains visible there.
	auto inner = std::make_shared<Clip>(makeFill({150, 150, 300, 50}, WHITE), true);
	inner->add(makeFill(SCREEN, BLUE));
	outer.add(inner);

	outer.add(makeFill({0, 250, 960, 20}, GREEN)); // the outer clip still applies after the inner one
	// Added to the stage and not to a clip, so this must appear although it is outside both
	// shapes.
	addNode<Fill>({400, 400}, Size{10, 10}, GREEN);

	drawStage();
	EXPECT_EQ(colorAt(99, 200), INK);
	EXPECT_EQ(colorAt(101, 101), BLUE);
	EXPECT_EQ(colorAt(200, 170), RED);
	// This point is in the hole of the inner clip but outside the outer one, so neither red nor
	// blue may appear.
	EXPECT_EQ(colorAt(310, 170), INK);
	EXPECT_EQ(colorAt(200, 260), GREEN);
	EXPECT_EQ(colorAt(310, 260), INK);
	EXPECT_EQ(colorAt(405, 405), GREEN);

	// The shape moves to 100 to 300 by 400 to 600 while the contents of the clip stay in place.
	// 200, 170 is then cut off, and 200, 500 becomes visible in blue.
	outer.findChild(7)->run(moveBy(0.1, {0, 300})); // move the shape that clips
	the<Theatre>().tick(0.1);
	drawStage();
	EXPECT_EQ(colorAt(200, 170), INK);
	EXPECT_EQ(colorAt(200, 500), BLUE);
}

TEST_F(PictureTest, RotatedBoxStillClips)
{
	auto &box = addNode<ClipBox>({100, 100}, Size{100, 100});
	auto &inner = box.addNew<ClipBox>(Size{500, 50});
	inner.addNew<Fill>(Size{500, 500}, RED);
	inner.addNew<Fill>(Size{500, 500}, BLUE).setDepth(-1);

	drawStage();
	// The inner box allows 500 by 50 and the outer one 100 by 100, so only their common part of
	// 100 by 50 is left of the large fills.
	EXPECT_EQ(boundsOfDrawing(), (Rect{100, 100, 100, 50}));

	box.setRotation(90);
	drawStage();
	// Positive angles turn clockwise, here around the lower left corner at 100, 100. The width of
	// 100 now points down to y = 0, and the height of 50 points right to x = 150.
	EXPECT_EQ(boundsOfDrawing(), (Rect{100, 0, 50, 100}));
}

TEST_F(PictureTest, GreyAndAdditiveAffectOnlyTheirSprite)
{
	addNode<Fill>({0, 0}, Size{960, 640}, Rgb{0, 0, 100});
	auto &coin = addNode<Sprite>({200, 200}, "gold.png");
	// This grey lies behind the bar. It is the 60 that additive drawing must add to each channel
	// of the bar.
	addNode<Fill>({400, 100}, Size{200, 200}, Rgb{60, 60, 60});
	auto &glowingBar = addNode<Sprite>({500, 200}, "common_bar_red.png");

	drawStage();
	const Rgb coinColor = colorAt(200, 200), barColor = colorAt(500, 200);
	// The coin must be clearly coloured at first, or the equal channels below would prove nothing.
	EXPECT_GT(coinColor.r, coinColor.b + 50);

	coin.setGrey(true);
	// The child starts at the coin's lower left corner, which is why it is looked for at 162, 162.
	coin.addNew<Fill>(Size{5, 5}, RED);
	glowingBar.setAdditive(true);
	drawStage();

	const Rgb greyCoinColor = colorAt(200, 200);
	EXPECT_EQ(greyCoinColor.r, greyCoinColor.g);
	EXPECT_EQ(greyCoinColor.g, greyCoinColor.b);
	EXPECT_EQ(colorAt(162, 162), RED); // the child isn't grey
	// Only red is limited to 255. Green and blue of the bar must not exceed 195 here, or the
	// conversion to uint8_t would wrap around.
	const Rgb sum{uint8_t(std::min(255, barColor.r + 60)), uint8_t(barColor.g + 60), uint8_t(barColor.b + 60)};
	EXPECT_EQ(colorAt(500, 200), sum);
}

TEST_F(PictureTest, OpacityFadesChildrenOnlyWhenPassedOn)
{
	auto &parent = addNode<Node>({0, 0});
	parent.addNew<Fill>(Size{10, 10}, WHITE);
	parent.setOpacity(0);
	drawStage();
	EXPECT_EQ(colorAt(5, 5), WHITE);

	parent.passOpacityToChildren(true);
	drawStage();
	EXPECT_EQ(colorAt(5, 5), INK);
}

TEST_F(PictureTest, AnEditBoxFadesWithItsText)
{
	auto &box = addNode<EditBox>({300, 200});
	box.setText("田田");
	// With the focus, anything the box draws besides its text has to fade as well.
	box.focus();
	drawStage();
	EXPECT_GT(boundsOfDrawing().width, 0);

	box.setOpacity(0);
	box.passOpacityToChildren(true);
	drawStage();
	EXPECT_EQ(boundsOfDrawing().width, 0);
}

TEST_F(PictureTest, StagesFadeThroughTheBackgroundColour)
{
	addNode<Fill>({0, 0}, Size{960, 640}, RED);
	auto nextStage = std::make_shared<Stage>();
	nextStage->addNew<Fill>(Size{960, 640}, BLUE);
	the<Theatre>().fadeTo(nextStage, 0.4);

	// Each call continues the same fade, so the four calls below see it after 0.1, 0.2, 0.3 and
	// 0.4 s.
	const auto colorAfter = [&](double seconds) {
		the<Theatre>().tick(seconds);
		drawStage();
		return colorAt(100, 100);
	};
	const Rgb fadingOut = colorAfter(0.1);
	EXPECT_GT(fadingOut.r, 80);
	EXPECT_LT(fadingOut.r, 180);
	// Half of the 0.4 s is over: the old stage has vanished and the next one hasn't begun to
	// appear.
	EXPECT_EQ(colorAfter(0.1), INK);
	EXPECT_GT(colorAfter(0.1).b, 80);
	EXPECT_EQ(colorAfter(0.1), BLUE);
}

TEST_F(PictureTest, LargePictureOfOddSizeKeepsItsBrightnessWhenShrunk)
{
	Pixels white(2251, 1455);
	std::ranges::fill(white.rgba, 0xFFFFFFFF);
	const TestFiles files;
	ASSERT_TRUE(savePixels(files.path("large.png"), white));

	// At 0.1, one drawn pixel stands for about 10 by 10 pixels of the picture. The comparison is
	// exact, so any darker value mixed in while shrinking makes it fail.
	for(const float scale : {0.4f, 0.2f, 0.1f}) {
		auto &large = addNode<Sprite>({480, 320}, "large.png");
		large.setScale(scale);
		for(int frames = 0; frames < 10; frames++) // the texture is loaded in parts
			drawStage();
		EXPECT_EQ(colorAt(480, 320), WHITE) << scale;
		// A larger white picture left from the previous scale would hide a dark one.
		large.remove();
	}
}

// Both pictures lie side by side on one texture.
TEST_F(PictureTest, NeighbourOnTheTextureDoesNotBleedIntoAPicture)
{
	Pixels bright(32, 32);
	// The white square leaves a margin of one pixel on each side.
	for(int y = 1; y < 31; y++)
		std::fill_n(&bright.at(1, y), 30, 0xFFFFFFFF);
	const TestFiles files;
	ASSERT_TRUE(savePixels(files.path("bright.png"), bright));
	ASSERT_TRUE(savePixels(files.path("clear.png"), Pixels(32, 32)));

	addNode<Sprite>({100, 100}, "bright.png");
	// The fractions give each picture another offset from the pixel grid, so their edges are
	// sampled at different places of the texture. At scale 0.4 they are 12.8 wide and lie between
	// 293 and 588, well within the area checked below.
	for(int i = 0; i < 8; i++)
		addNode<Sprite>({300 + i * 40.125f, 300 + i * 0.125f}, "clear.png").setScale(0.4f);
	drawStage();

	EXPECT_EQ(colorAt(100, 100), WHITE);
	for(int y = 280; y < 320; y++)
		for(int x = 280; x < 620; x++)
			ASSERT_EQ(colorAt(x, y), INK) << x << ", " << y;
}

TEST_F(PictureTest, PicturesComeBackAfterARestart)
{
	// Each pass has its own Runtime, which is destroyed at the end of the pass. Search paths,
	// window size, stage and sheet must therefore be set again, and the second pass has to load
	// the picture anew.
	for(int run = 0; run < 2; run++) {
		Runtime newRuntime;
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/"});
		the<Theatre>().setWindowSize(window->sizeInPixels());
		the<Theatre>().showStage(std::make_shared<Stage>());
		the<Frames>().addSheet("ui/common");
		addNode<Sprite>({200, 200}, "common_bar_red.png");
		drawStage();
		EXPECT_GT(colorAt(200, 200).r, 100) << run;
	}
}

TEST_F(PictureTest, FrameThatIsRotatedInItsSheetIsDrawnUpright)
{
	Pixels sheet(32, 32); // upright it is 20 by 10, red at the left and green at the right
	// The frame is stored turned clockwise, so its left end is at the top: rows 2 to 11 are red
	// and rows 12 to 21 green. The lowest byte of a pixel is red and the highest one is its
	// opacity.
	for(int y = 2; y < 22; y++)
		for(int x = 4; x < 14; x++)
			sheet.at(x, y) = y < 12 ? 0xFF0000FF : 0xFF00FF00;
	const TestFiles files;
	ASSERT_TRUE(savePixels(files.path("turned.png"), sheet));
	// The numbers of a frame: its position 4, 2 in the sheet, its upright size 20 by 10, 1 for
	// rotated, the offset 6, 3 within the whole frame, and the whole size 30 by 20. The offset
	// counts from the upper left, so the picture covers 6 to 26 by 7 to 17 from the lower left: 20
	// - 3 - 10 = 7.
	files.write("turned.plist", R"(<plist><dict><key>texture</key><string>turned.png</string><key>frames</key><dict>
		<key>flag.png</key><string>4 2 20 10 1 6 3 30 20</string></dict></dict></plist>)");
	ASSERT_TRUE(the<Frames>().addSheet("turned"));

	addNode<Fill>({0, 0}, Size{960, 640}, Rgb{0, 0, 255});
	addNode<Sprite>({100, 100}, "flag.png").setAnchor({0, 0});
	drawStage();

	const struct {
		int x, y; // in the whole frame, from its lower left corner
		Rgb color;
	} cases[] = {{8, 9, {255, 0, 0}},  {8, 15, {255, 0, 0}},  {24, 9, {0, 255, 0}}, {24, 15, {0, 255, 0}},
				 {3, 12, {0, 0, 255}}, {28, 12, {0, 0, 255}}, {12, 4, {0, 0, 255}}, {12, 18, {0, 0, 255}}};

	for(auto &expected : cases)
		EXPECT_EQ(colorAt(100 + expected.x, 100 + expected.y), expected.color) << expected.x << ", " << expected.y;
}

// The upper bits of a tile's number: 4 mirrors the tile horizontally, 2 vertically. 1 flips it along the diagonal
// before that.
TEST_F(PictureTest, TilesAreTurnedAndMirrored)
{
	constexpr uint32_t RED_PIXEL = 0xFF0000FF, GREEN_PIXEL = 0xFF00FF00, BLUE_PIXEL = 0xFFFF0000;
	Pixels tile(32, 32); // the upper left corner red, the upper right one green
	// With the lower half blue, the places of the red and the green corner tell all eight turns
	// apart.
	for(int y = 0; y < 32; y++)
		for(int x = 0; x < 32; x++) {
			if(y >= 16)
				tile.at(x, y) = BLUE_PIXEL;
			else
				tile.at(x, y) = x < 16 ? RED_PIXEL : GREEN_PIXEL;
		}
	const TestFiles files;
	ASSERT_TRUE(savePixels(files.path("tile.png"), tile));

	std::string numbers;
	// Tile 1 with the turn in its three highest bits: turn 0 gives 1, and turn 1 gives 536870913.
	// The list ends with a comma, which the reader has to accept.
	for(uint32_t turn = 0; turn < 8; turn++)
		numbers += std::to_string(turn << 29 | 1) + ",";
	files.write("turns.tmx", R"(<map width="8" height="1" tilewidth="32" tileheight="32">
		<tileset firstgid="1" tilewidth="32" tileheight="32" tilecount="1" columns="1"><image source="tile.png"/></tileset>
		<layer name="all"><data encoding="csv">)" +
								 numbers + "</data></layer></map>");

	stage().add(the<TileMaps>().load("turns.tmx")->createLayerNode("all"));
	drawStage();
	for(int turn = 0; turn < 8; turn++) {
		// The drawn color of this corner of the original tile. 0, 0 is the upper left one.
		const auto drawnCorner = [&](int x, int y) {
			// The swap must come before the mirroring. For turn 5, the upper right corner 1, 0
			// becomes 0, 1 and then 1, 1, the lower right one: a quarter turn clockwise.
			if(turn & 1)
				std::swap(x, y);
			if(turn & 4)
				x = 1 - x;
			if(turn & 2)
				y = 1 - y;
			// The middle of a quarter of the tile. Rows of the tile count downwards but those of
			// the drawing upwards, hence 24 - 16 * y.
			return colorAt(turn * 32 + 8 + 16 * x, 24 - 16 * y);
		};
		EXPECT_EQ(drawnCorner(0, 0), (Rgb{255, 0, 0})) << turn;
		EXPECT_EQ(drawnCorner(1, 0), (Rgb{0, 255, 0})) << turn;
	}
}

// The real art on one screen, to be looked at: build/check/screens/gallery.png.
TEST_F(PictureTest, Gallery)
{
	const Rgb soot{0x3A, 0x26, 0x1D}, glow{255, 243, 210};
	const auto addText = [&](const std::string &words, float size, Vec2 position, Rgb color,
							 float outline = 0) -> Label & {
		auto &label = addNode<Label>(position, words, TextStyle{.size = size, .outline = outline});
		label.setColor(color);
		return label;
	};

	addNode<Fill>({0, 0}, Size{960, 640}, Rgb{0x6E, 0x4A, 0x31});
	addNode<Panel>({480, 300}, "common_window.png", Size{820, 540});
	addNode<Panel>({480, 560}, "common_title.png", Size{330, 58});
	addText("装备锻造", 27, {480, 562}, glow, 2);
	addNode<Sprite>({880, 560}, "common_close.png");

	addNode<Panel>({280, 420}, "common_field.png", Size{340, 180});
	auto &story = addText(
		"影戏开场，灯火未灭。少年提枪（名曰“破军”）走过长街；The lantern-keeper watched him go，一言不发！\n——第一回",
		16, {125, 490}, soot);
	// Anchored at its upper left corner, the text grows downwards as it wraps. The field covers
	// 110 to 450, so 125 plus the wrap width of 310 leaves 15 pixels on both sides.
	story.setAnchor({0, 1});
	story.setWrapWidth(310);

	float x = 160;
	for(const char *color : {"red", "blue", "green", "gold"}) {
		addNode<Panel>({x, 290}, std::string("common_btn_") + color + ".png", Size{120, 50});
		addText("强化", 20, {x, 291}, glow, 2);
		x += 126;
	}

	const struct {
		const char *frame;
		Gauge::FillDirection direction;
		float percent;
	} bars[] = {{"common_bar_red.png", Gauge::FillDirection::toRight, 61},
				{"common_bar_blue.png", Gauge::FillDirection::toLeft, 30},
				{"common_bar_gold.png", Gauge::FillDirection::outwards, 50}};
	float y = 230;
	for(auto &bar : bars) {
		addNode<Panel>({240, y}, "common_bar.png", Size{216, 22});
		addNode<Gauge>({240, y}, bar.frame, bar.direction).setPercent(bar.percent);
		addText("6,120 / 9,999", 13, {240, y}, glow, 1.5f);
		y -= 30;
	}

	const char *icons[] = {"gold.png", "coin.png", "exp.png", "vitality.png"};
	for(int i = 0; i < 4; i++) {
		addNode<Sprite>({530.f + 90 * i, 460}, "common_tubiaokuang.png");
		auto &icon = addNode<Sprite>({530.f + 90 * i, 460}, icons[i]);
		// The first icon stays plain for comparison, and each of the others shows one effect.
		icon.setGrey(i == 1);
		icon.setMirrored(i == 2);
		icon.setAdditive(i == 3);
	}

	addNode<Gauge>({460, 170}, "common_qteanniu_Selected.png", Gauge::FillDirection::clockwise).setPercent(70);
	for(bool inverted : {false, true}) {
		auto ring = std::make_shared<Sprite>("common_yuanxingtubiaokuang.png");
		ring->setPosition(50, 50);
		addNode<Clip>({inverted ? 600.f : 720.f, 80}, ring, inverted)
			.addNew<Fill>(Size{100, 70}, Rgb{0x2F, 0x8A, 0x6C}, 200);
	}

	auto &list = addNode<ClipBox>({590, 220}, Size{200, 110});
	// The rows reach from -5 to 45, 47 to 97 and 99 to 149. The box, 110 high, cuts 5 pixels off
	// the first and leaves 11 of the third.
	for(int i = 0; i < 3; i++)
		list.addNew<Panel>("common_row.png", Size{190, 50}).setPosition(100, 20 + 52 * i);

	auto &drawing = addNode<Drawing>({780, 260});
	drawing.addLine({10, 0}, {80, 50}, 3, {{0xC6, 0x3A, 0x22}});
	drawing.addDisc({60, 10}, 12, {{0x2B, 0x51, 0x87}});
	drawing.addPolygon({{20, 60}, {50, 90}, {80, 62}}, {{0xDE, 0x9F, 0x30}}, 1.5f, {INK});

	addText("斜着的字 sloping", 18, {780, 385}, soot).setRotation(-12);
	auto &leaning = addNode<Panel>({560, 385}, "common_btn_small_red.png");
	leaning.setRotation(-12);
	leaning.setScale(1.3f);

	const Ease eases[] = {Ease::backOut, Ease::elasticOut, Ease::bounceOut, Ease::inOut};
	// Plots each curve as dots, 50 pixels wide and 40 high for values from 0 to 1. Curves that
	// overshoot rise above that.
	for(int i = 0; i < 4; i++)
		for(float progress = 0; progress <= 1; progress += 0.05f)
			addNode<Fill>({130.f + 70 * i + 50 * progress, 80 + 40 * easedProgress(eases[i], progress)}, Size{3, 3},
						  soot);

	the<Theatre>().showFrameRate = true;
	drawStage();
	// Nothing is compared here, so a wrong picture is noticed only by looking at it.
	savePicture("gallery");
}
