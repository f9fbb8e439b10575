/*
 * Checks what a frame turns into before a graphics card sees it: vertices, indices, batches and
 * the texture pages behind them. The tests write small picture sheets as files, register them, put
 * nodes on the stage, draw and then count vertices, four for a simple picture. Pictures are loaded
 * when drawing needs them, or in the background once threads are started, and the space of unused
 * ones is freed. Reading PNG files, whole and broken, is tested here too.
 */
#include "engine/Painter.h"
#include "engine/Armature.h"
#include "engine/EngineTest.h"
#include "engine/FileSystem.h"
#include "engine/Glyphs.h"
#include "engine/Label.h"
#include "engine/Pixels.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Textures.h"
#include <SDL.h>
#include <SDL_image.h>

namespace {
class PainterTest : public EngineTest {
protected:
	void draw()
	{
		painter.beginFrame(the<Theatre>().visibleSize());
		the<Theatre>().draw(painter);
	}
	// Writes a white picture and a sheet with a single frame named after it, so the sheet small
	// offers small_a.png.
	void makeSheet(const std::string &name, int width, int height, int scale = 1, bool fullResolution = false)
	{
		Pixels pixels(width, height);
		std::fill(pixels.rgba.begin(), pixels.rgba.end(), 0xFFFFFFFF);
		savePixels(files.path(name + ".png"), pixels);
		files.write(name + ".plist",
					"<plist><dict><key>texture</key><string>" + name + ".png</string><key>scale</key><string>" +
						std::to_string(scale) + "</string><key>frames</key><dict><key>" + name +
						"_a.png</key><string>2 2 60 60 0 0 0 60 60 20 20 20 20</string></dict></dict></plist>");
		// A failed ASSERT leaves just this helper, and the test that called it runs on.
		ASSERT_TRUE(the<Frames>().addSheet(name, fullResolution));
	}

	TestFiles files;
	Painter painter;
};
}

TEST_F(PainterTest, PicturesFromManySheetsNeedFewDrawCalls)
{
	for(int i = 0; i < 10; i++)
		makeSheet("sheet" + std::to_string(i), 768, 900);

	for(int i = 0; i < 100; i++) {
		const std::string frame = "sheet" + std::to_string(i % 10) + "_a.png";
		// Neighbours use different sheets, so without shared texture pages the drawing would
		// switch textures again and again. Item 37 is in column 7 and row 3, at (680, 230).
		const Vec2 position{float(50 + i % 10 * 90), float(50 + i / 10 * 60)};
		stage().addNew<Panel>(frame, Size{80, 50}).setPosition(position);
		stage().addNew<Sprite>(frame).setPosition(position);
		stage().addNew<Label>(std::to_string(i) + "级", TextStyle{.size = 14, .outline = 1}).setPosition(position);
		stage().addNew<Fill>(Size{10, 10}, Rgb{}).setPosition(position);
	}
	draw();
	EXPECT_GT(painter.vertices().size(), 4000u);
	EXPECT_LE(painter.batches().size(), 2u);
}

TEST_F(PainterTest, PicturesOnLightBonesUseAdditiveBlending)
{
	makeSheet("sheet", 64, 64);
	files.write("lamp.ExportJson", R"({"movements": [{"name": "run", "length": 1}], "bones": [
		{"name": "wick", "displays": [{"frame": "sheet_a.png"}]},
		{"name": "LightHalo", "displays": [{"frame": "sheet_a.png"}]}]})");
	ASSERT_TRUE(the<Armatures>().load("lamp"));
	stage().addNew<Armature>("lamp").play("run");

	draw();
	ASSERT_EQ(painter.vertices().size(), 8u);
	// Vertices 0 to 3 belong to the wick, 4 to 7 to the halo, whose bone name makes it a light.
	// Colours are already multiplied by their alpha, so an alpha of 0 adds them to the background
	// without dimming it.
	EXPECT_EQ(painter.vertices()[0].rgba[3], 255);
	EXPECT_EQ(painter.vertices()[4].rgba[3], 0);
}

TEST_F(PainterTest, TextIsAlignedInItsBoxWithItsOutlineBehind)
{
	const struct {
		Align horizontal, vertical;
		Vec2 expectedPlace; // the corner or middle of the box where the glyph is
	} cases[] = {{Align::start, Align::start, {10, 90}},
				 {Align::middle, Align::middle, {100, 50}},
				 {Align::end, Align::end, {190, 10}}};
	for(auto &testCase : cases) {
		stage().removeChildren();
		auto &label = stage().addNew<Label>("影", TextStyle{.size = 20, .outline = 2});
		label.setAnchor({0, 0});
		label.setFixedSize({200, 100}, testCase.horizontal, testCase.vertical);
		draw();

		const auto &vertices = painter.vertices(); // four for the outline, then four for the glyph
		ASSERT_EQ(vertices.size(), 8u);
		// Vertices 4 and 6 are opposite corners. The middle of a glyph of size 20 is about 10 from
		// the edges of the box, and the tolerance of 8 leaves room for its actual shape.
		const Vec2 glyphMiddle = (vertices[4].at + vertices[6].at) * 0.5f;
		EXPECT_LT(glyphMiddle.distance(testCase.expectedPlace), 8) << testCase.expectedPlace.x;

		const float outlineDiagonal = vertices[0].at.distance(vertices[2].at);
		const float glyphDiagonal = vertices[4].at.distance(vertices[6].at);
		EXPECT_GT(outlineDiagonal, glyphDiagonal);
		EXPECT_EQ((Rgb{vertices[0].rgba[0], vertices[0].rgba[1], vertices[0].rgba[2]}), INK);
	}
}

TEST_F(PainterTest, DrawingContinuesInANewBatchWhenOneIsFull)
{
	// Each fill takes four vertices and six indices. 80000 vertices are more than the 65536 that
	// 16-bit indices can reach, and the second batch counts from 0 again.
	for(int i = 0; i < 20000; i++)
		stage().addNew<Fill>(Size{1, 1}, Rgb{});
	draw();
	ASSERT_EQ(painter.batches().size(), 2u);
	EXPECT_EQ(painter.vertices().size(), 80000u);

	const auto &secondBatch = painter.batches()[1];
	EXPECT_EQ(painter.indices()[secondBatch.firstIndex], 0);
	EXPECT_EQ(secondBatch.firstIndex + secondBatch.indexCount, 120000u);
}

TEST_F(PainterTest, TextureIsFreedWhenNoneOfItsPicturesIsUsed)
{
	makeSheet("small", 100, 100);
	makeSheet("large", 1500, 100);
	auto &sprite = stage().addNew<Sprite>("small_a.png");
	stage().addNew<Sprite>("large_a.png").setPosition(100, 100);
	draw();

	// Returned as a weak pointer, so that the test itself doesn't keep the page alive. The small
	// sheet goes on a shared page, the large one gets a page as wide as itself.
	const auto pageOf = [](const char *frame) -> std::weak_ptr<TexturePage> {
		return the<Textures>().placeForFrame(*the<Frames>().find(frame)).page;
	};
	const std::weak_ptr<TexturePage> sharedPage = pageOf("small_a.png"), ownPage = pageOf("large_a.png");
	EXPECT_EQ(ownPage.lock()->width, 1500);
	the<Frames>().freeUnusedPictures(); // both textures are still in use
	EXPECT_FALSE(sharedPage.expired() || ownPage.expired());

	sprite.remove();
	the<Theatre>().tick(0.1);
	painter.beginFrame({});
	the<Frames>().freeUnusedPictures();
	EXPECT_TRUE(sharedPage.expired());
	EXPECT_FALSE(ownPage.expired());
}

TEST_F(PainterTest, TextureResolutionDependsOnTheWindow)
{
	const struct {
		const char *name;
		Size window;
		bool fullResolution;
		float scale;
	} cases[] = {{"small", {960, 640}, false, 1}, {"figure", {960, 640}, true, 2}, {"large", {1920, 1080}, false, 2}};
	for(auto &expected : cases) {
		makeSheet(expected.name, 128, 130, 2, expected.fullResolution);
		the<Theatre>().setWindowSize(expected.window);
		const auto frame = the<Frames>().find(std::string(expected.name) + "_a.png");
		const auto &place = the<Textures>().placeForFrame(*frame);
		EXPECT_EQ(frame->full, (Size{60, 60}));
		// At scale 2 the sheet's 130 pixels are 65 units. In the small window it is halved to 65
		// pixels unless it asks for full resolution, while the larger window keeps all 130.
		EXPECT_EQ(place.scale, expected.scale) << expected.name;
		EXPECT_EQ(place.height, 65 * place.scale);
	}
}

TEST_F(PainterTest, PictureAddedLaterAppearsOnceItsTextureHasLoaded)
{
	makeSheet("first", 64, 64);
	makeSheet("later", 700, 700);
	the<BackgroundTasks>().startThreads(1);
	stage().addNew<Sprite>("first_a.png");
	draw();
	EXPECT_EQ(painter.vertices().size(), 4u);

	stage().addNew<Sprite>("later_a.png");
	draw();
	// Drawing doesn't wait for the thread: the new picture is left out and the frame is marked as
	// incomplete.
	EXPECT_EQ(painter.vertices().size(), 4u);
	EXPECT_FALSE(the<Textures>().lastFrameHadAllPictures());

	// Draws in each round, because the flag tells about the last frame drawn. The limit of 5000
	// rounds ends the test if the picture never loads.
	for(int i = 0; i < 5000 && !the<Textures>().lastFrameHadAllPictures(); i++) {
		std::this_thread::sleep_for(std::chrono::milliseconds(1));
		draw();
	}
	EXPECT_EQ(painter.vertices().size(), 8u);
}

TEST_F(PainterTest, StageFadesInWithItsTexturesLoaded)
{
	makeSheet("later", 700, 700);
	the<BackgroundTasks>().startThreads(1);
	const auto nextStage = std::make_shared<Stage>();
	nextStage->addNew<Sprite>("later_a.png");
	the<Theatre>().fadeTo(nextStage, 0.4);

	for(const size_t vertexCount : {4, 8}) { // first only the dark cover of the fade, then also the stage behind it
		the<Theatre>().tick(0.1);
		draw();
		EXPECT_EQ(painter.vertices().size(), vertexCount);
	}
}

TEST_F(PainterTest, FreedSpaceOnATexturePageIsReused)
{
	auto &textures = the<Textures>();
	std::vector<std::shared_ptr<TexturePlace>> places;
	for(int i = 0; i < 16; i++)
		places.push_back(textures.reserveSharedSpace(512, 512));
	EXPECT_EQ(textures.pages().size(), 1u);

	places[5].reset();
	places[6].reset();
	// The two freed squares have to join into 1024 x 512 to hold this. What remains of them is too
	// small for the next 500 x 500, which opens a second page.
	places.push_back(textures.reserveSharedSpace(1000, 500));
	EXPECT_EQ(textures.pages().size(), 1u);

	places.push_back(textures.reserveSharedSpace(500, 500));
	EXPECT_EQ(textures.pages().size(), 2u);
}

TEST_F(PainterTest, UnusedGlyphsAreRemovedFromTheTextures)
{
	for(char32_t code = 0x4E00; code < 0x4E00 + 200; code++) { // 4 glyphs of this size fill a block
		the<Glyphs>().get(code, true, 200);
		the<Theatre>().tick(0.1);
	}

	const auto pages = the<Textures>().pages();
	EXPECT_EQ(pages.size(), 2u);
	EXPECT_LE(pages[0]->uploads.size() + pages[1]->uploads.size(), 110u);
	EXPECT_TRUE(the<Glyphs>().get(0x4E00, true, 200).place);
}

TEST_F(PainterTest, PalettePngIsReadWithItsTransparency)
{
	SDL_Surface *surface = SDL_CreateRGBSurfaceWithFormat(0, 4, 1, 8, SDL_PIXELFORMAT_INDEX8);
	const SDL_Color colors[] = {{0, 0, 0, 0}, {200, 100, 0, 128}, {255, 255, 255, 255}};
	SDL_SetPaletteColors(surface->format->palette, colors, 0, 3);
	const uint8_t indices[] = {0, 1, 2, 1};
	memcpy(surface->pixels, indices, 4);
	ASSERT_EQ(IMG_SavePNG(surface, files.path("palette.png").c_str()), 0);
	SDL_FreeSurface(surface);

	const auto pixels = loadPixels(files.path("palette.png"));
	ASSERT_TRUE(pixels);
	// Red is the lowest byte, and colours are multiplied by their alpha: 200 * 128 / 255 is 100,
	// or 0x64, and 100 becomes 50, or 0x32.
	EXPECT_EQ(pixels->rgba, (std::vector<uint32_t>{0, 0x80003264, 0xFFFFFFFF, 0x80003264}));
	EXPECT_FALSE(loadPixels(files.path("absent.png")));

	const std::string completeFile = readFile(files.path("palette.png")).value();
	for(const char *chunk : {"IEND", "tRNS"}) { // SDL_image would read endlessly if tRNS is cut off
		// Keeps the four letters of the chunk's name and one byte more. A file is refused even if
		// just its closing chunk is incomplete.
		files.write("cut.png", completeFile.substr(0, completeFile.find(chunk) + 5));
		ASSERT_FALSE(loadPixels(files.path("cut.png"))) << chunk;
	}
}

// An interlaced PNG with 16 bits each for grey and alpha.
TEST_F(PainterTest, InterlacedPngIsReadAtFullAndAtHalfSize)
{
	const std::string digits =
		"89504e470d0a1a0a0000000d4948445200000003000000031004000001dbb691e1000000244944415478da6350"
		"08fdff9f2101443800890608a381012804240c80440050a80048030094b511c4365beec80000000049454e44ae"
		"426082";
	std::string content;
	for(size_t i = 0; i < digits.size(); i += 2)
		content += char(std::stoi(digits.substr(i, 2), nullptr, 16));
	files.write("grey.png", content);

	const auto fullSize = loadPixels(files.path("grey.png"));
	ASSERT_TRUE(fullSize);
	EXPECT_EQ(fullSize->rgba, (std::vector<uint32_t>{0xFF202020, 0x80202020, 0xFF606060, 0x80181818, 0xFF505050,
													 0x80383838, 0xFF404040, 0x80303030, 0xFF808080}));

	const auto halfSize = loadPixels(files.path("grey.png"), [](int side) { return side == 3; });
	ASSERT_TRUE(halfSize);
	// Each pixel is the average of up to four: (0x20 + 0x20 + 0x18 + 0x50) / 4 = 0x2A. With an odd
	// side fewer are left at the edge, so 0x60 and 0x38 give 0x4C, and the last pixel stays as it
	// is.
	EXPECT_EQ(halfSize->rgba, (std::vector<uint32_t>{0xC02A2A2A, 0xC04C4C4C, 0xC0383838, 0xFF808080}));
}

TEST_F(PainterTest, MissingPictureIsReportedOnceAndTheSpriteStaysUnchanged)
{
	makeSheet("sheet", 64, 64);
	std::string reports;
	the<Frames>().onMissing = [&](const std::string &name) { reports += name + " "; };
	Sprite sprite("sheet_a.png");
	const FramePtr oldFrame = sprite.frame();

	for(const char *name : {"", "sheet_b.png", "ui/none.jpg", "sheet_b.png"})
		EXPECT_FALSE(sprite.setFrame(name)) << name;
	// Two tries with sheet_b.png make one report, and the empty name makes none.
	EXPECT_EQ(reports, "sheet_b.png ui/none.jpg ");
	EXPECT_TRUE(oldFrame && sprite.frame() == oldFrame);
}

TEST_F(PainterTest, APictureThatCantBeReadShowsNothing)
{
	makeSheet("broken", 100, 100);
	// Overwrites the picture after its sheet was added, so the failure comes up while drawing. The
	// second draw has to cope with it as well.
	files.write("broken.png", "no picture");
	stage().addNew<Sprite>("broken_a.png");
	draw();
	draw();
	EXPECT_TRUE(painter.vertices().empty());
}
