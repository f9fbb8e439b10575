/*
 * Checks the loading screen: its progress bar, the layout of its tip and whether its textures are
 * there in the first frame that needs them. For the layout, showTip() writes a table with a single
 * prompt, loads it and reopens the screen, so the labels can be compared with a known text.
 */
#include "scene/PreloadUI.h"
#include "GameTest.h"
#include "Shown.h"
#include "config/tables/UserPromptsCfg.h"
#include "engine/Files.h"
#include "engine/Label.h"
#include "engine/Painter.h"
#include "engine/Sprite.h"
#include "engine/Textures.h"
#include "engine/Theatre.h"
#include "features/role/RoleController.h"
#include "ui/ScreenLock.h"

namespace {
const Shown preload([] {
	the<ScreenLock>().hidePreloadUI();
	the<ScreenLock>().showPreloadUI();
});
}

class PreloadUITest : public GameTest {
protected:
	// Shows the screen with this text as the only tip.
	PreloadUI &showTip(const std::string &tip)
	{
		files.write("ini/base_user_prompts.ini", "[1]\nmin_lv=0\nmax_lv=99\ncontent=" + tip + "\n");
		// The test's directory comes before the resources, so the table written above is found
		// first.
		the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/"});
		the<UserPromptsCfg>().load();
		the<ScreenLock>().hidePreloadUI();
		return the<ScreenLock>().showPreloadUI();
	}
	static std::vector<Label *> tipLabels(const Node &in)
	{
		std::vector<Label *> labels;
		for(Node *child : in.find("nodeLabel")->children()[0]->children())
			labels.push_back(dynamic_cast<Label *>(child));
		return labels;
	}
};

TEST_F(PreloadUITest, ProgressBarIgnoresImpossibleValues)
{
	auto &screen = showTip("x");
	screen.setCurrent(1); // no total is set yet
	EXPECT_EQ(screen.getPercentage(), 0);
	screen.setTotal(10);
	screen.setCurrent(3);
	// 3 of 5 makes 60. A total of 2 would be less than the current 3, and a current value of 6
	// more than the total of 5, so both are ignored.
	screen.setTotal(5);
	EXPECT_FLOAT_EQ(screen.getPercentage(), 60);
	screen.setTotal(2);
	screen.setCurrent(6);
	EXPECT_FLOAT_EQ(screen.getPercentage(), 60);
}

TEST_F(PreloadUITest, LongTipsWrapAndShortTipsAreCentred)
{
	std::string words;
	for(int i = 0; i < 30; i++)
		words += "影";
	const auto &wide = showTip("前<" + words + words + ">后");
	std::string all;
	const auto pieces = tipLabels(wide);
	for(Label *piece : pieces) {
		all += piece->text();
		// Each character here has three bytes in UTF-8, so a remainder would mean that wrapping
		// has cut one apart.
		EXPECT_EQ(piece->text().size() % 3, 0u);
		EXPECT_LE(piece->position().x + piece->size().width, wide.find("labelExample")->size().width);
	}
	EXPECT_EQ(all, "前" + words + words + "后");
	// Wrapped lines go downwards from 0, so the last piece must lie below the first line.
	EXPECT_LT(pieces.back()->position().y, 0);

	const auto &narrow = showTip("灯<亮>");
	const Node &title = *narrow.find("ttfTitle"), &tip = *narrow.find("nodeLabel");
	const Label &last = *tipLabels(narrow).back();
	// The title starts as far left of 0 as the tip ends to the right of it, which centres the two
	// as a unit.
	EXPECT_NEAR(title.position().x, -(tip.position().x + last.position().x + last.size().width), 0.1);
}

TEST_F(PreloadUITest, TexturesAreLoadedWhenTheLoadingScreenOpensAndCloses)
{
	the<BackgroundTasks>().startThreads(1);
	const auto isWhole = [] {
		Painter painter;
		painter.beginFrame(the<Theatre>().visibleSize());
		the<Theatre>().draw(painter);
		return the<Textures>().lastFrameHadAllPictures();
	};
	isWhole(); // loads the textures of the old scene
	the<ScreenLock>().showPreloadUI();
	EXPECT_TRUE(isWhole());
	the<ScreenLock>().hidePreloadUI();
	the<Theatre>().stage()->addNew<Sprite>("images/powerSlash/bg.jpg");
	EXPECT_TRUE(isWhole());
}

class PreloadPictureTest : public GamePictureTest {};

TEST_F(PreloadPictureTest, ShowsProgressAndATip)
{
	enterGame();
	the<RoleController>().getRoleInfo().lv = 8;
	auto &screen = the<ScreenLock>().showPreloadUI();
	screen.setTotal(10);
	screen.setCurrent(7);
	tick(0.2);
	savePicture("preload");
}
