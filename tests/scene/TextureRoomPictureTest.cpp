/*
 * Measures how much memory textures take in a fight, in town and after screens have closed, for
 * each window size of the suite. Each measurement first draws a frame, then adds up the texture
 * pages that are loaded.
 */
#include "WindowPictureTest.h"
#include "engine/Textures.h"
#include "scene/Game.h"
#include "scene/SceneController.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include "ui/Dialog.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
class TextureRoomPictureTest : public WindowPictureTest {
protected:
	// The memory of all textures and their mipmaps after a frame has been drawn.
	double textureMegabytes()
	{
		savePictureWithWidth("room");
		double bytes = 0;
		// Four bytes per pixel, plus a third for the mipmaps: 1024 x 1024 pixels count as about
		// 5.6 MB.
		for(auto &page : the<Textures>().pages())
			bytes += 4.0 * page->width * page->height * 4 / 3;
		return bytes / 1e6;
	}
};
INSTANTIATE_TEST_SUITE_P(Windows, TextureRoomPictureTest, testing::ValuesIn(windowSizes({{1600, 720}})));
}

TEST_P(TextureRoomPictureTest, TextureMemoryStaysLowInAFightAndBackInTown)
{
	const double maximum = GetParam().height > 640 ? 400 : 200;
	enterGame();
	enterBarrier(41000201);
	the<Game>().getMainRole()->brain->start();
	for(int i = 0; i < 5; i++) {
		tick(5);
		EXPECT_LT(textureMegabytes(), maximum);
	}
	the<SceneController>().leaveDungeon();
	ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
	tick(3);
	EXPECT_LT(textureMegabytes(), maximum);
}

TEST_P(TextureRoomPictureTest, ClosingAScreenInTownFreesItsTextures)
{
	enterGame();
	tick(2);
	const double oldMegabytes = textureMegabytes();
	for(const char *screen : {"CharacterUI", "TowerUI", "DrawUI"}) {
		the<Screens>().show(screen);
		tick(1);
		// The result is not needed: the call draws the open screen, so that its textures are in
		// use before it closes.
		textureMegabytes();
		for(Dialog *dialog : the<UIMgr>().getShowingDlgs())
			dialog->hide();
		tick(1);
	}
	EXPECT_LE(textureMegabytes(), oldMegabytes);
}
