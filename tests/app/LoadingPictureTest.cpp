/*
 * Leads the loading screen through a failed version check, an interrupted download and the final
 * loading, and takes screenshots on the way. The steps build on each other: the test waits for an
 * alert, changes what the in-memory server offers, and taps OK to go on.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "MemoryHttp.h"
#include "Shown.h"
#include "app/GameMgr.h"
#include "app/LoadingLayer.h"
#include "app/UpdateOffer.h"
#include "core/MultiLang.h"
#include "engine/Sprite.h"
#include "ui/widgets/ProcessBar.h"

namespace {
const Shown loading([] { the<Theatre>().stage()->addNew<LoadingLayer>(); });

// The loading screen, connected to a version server in memory.
class LoadingPictureTest : public GamePictureTest {
protected:
	LoadingPictureTest() : GamePictureTest({{"versionServer", "http://server"}})
	{
		const auto http = std::make_shared<MemoryHttp>();
		http->respond = [this](const HttpRequest &request) { return offer.respondTo(request.url); };
		Runtime::current()->provide<Http>(http);
	}

	// Collects depth-first, each node before those below it. The search starts below `parent`,
	// which is never in the result itself.
	template <class T> static std::vector<T *> findNodes(Node &parent = *the<Theatre>().stage())
	{
		std::vector<T *> found;
		for(Node *child : parent.children()) {
			if(auto *wanted = dynamic_cast<T *>(child))
				found.push_back(wanted);
			for(T *below : findNodes<T>(*child))
				found.push_back(below);
		}
		return found;
	}
	static int countVisibleLabels(const std::string &text)
	{
		const auto labels = findNodes<Label>();
		return std::count_if(labels.begin(), labels.end(),
							 [&](Label *label) { return label->visibleInTree() && label->text() == text; });
	}
	static float progressLightX()
	{
		// A sprite without a frame is skipped, or it could match when the picture isn't found.
		for(Sprite *sprite : findNodes<Sprite>())
			if(sprite->frame() && sprite->frame() == the<Frames>().find("jiazai_guangdian.png"))
				return sprite->localToWorld({}).x;
		return 0;
	}

	UpdateOffer offer;
};
}

TEST_F(LoadingPictureTest, ShowsVersionCheckDownloadAndLoading)
{
	ASSERT_TRUE(wait([] { return countVisibleLabels(text("update.start_check_update")) == 1; }));
	savePicture("loading_check");
	// Nothing has been published yet, so the first check fails.
	ASSERT_TRUE(wait([] { return alertText() == text("update.get_version_err"); }));

	for(const char *name : {"a", "b", "c"})
		offer.addFile(std::string("res/new/") + name, std::string(100 << 10, name[0]));
	offer.publish("9.9.99999", "http://server");
	// Removed so that the download stops after two of three files. That leaves the progress at
	// 200KB of 300KB, which is 66 percent, rounded down.
	offer.pages.erase("/cdn/res/new/c");
	tap("btnOk");
	ASSERT_TRUE(wait([] { return alertText() == text("update.confirm_download", "300KB"); }));
	tick(0.5); // the alert ignores a quick second tap, which was meant for the previous alert
	tap("btnOk");
	ASSERT_TRUE(wait([] { return countVisibleLabels(text("update.overall_progress", 66, "200KB/300KB")) == 1; }));
	EXPECT_EQ(findNodes<ProcessBar>().size(), 1u);
	savePicture("loading_download");
	ASSERT_TRUE(wait([] { return alertText() == text("update.download_fail"); }));

	offer.publish("1.0.0", "http://server"); // older than the package, so there is nothing to update
	tap("btnOk");

	// Keeps the old stage alive after the game has left it. Otherwise a new stage could get the
	// same address, and the comparison at the end would miss the change.
	const auto loading = the<Theatre>().stage()->shared_from_this();
	ASSERT_TRUE(wait([] { return countVisibleLabels(text("loadingTips2")) == 1; }));
	ASSERT_EQ(findNodes<ProcessBar>().size(), 1u);
	const ProcessBar &bar = *findNodes<ProcessBar>()[0];

	const float start = progressLightX();
	float oldPercentage = 0;
	while(bar.getPercentage() < 100) {
		tick();
		const float percentage = bar.getPercentage();
		// The bar must advance in every tick, so the loop can't hang: it reaches 100 or the test
		// fails.
		ASSERT_GT(percentage, oldPercentage);
		EXPECT_EQ(countVisibleLabels(std::to_string(int(percentage)) + "%"), 1);
		if(percentage > 60 && percentage < 62)
			savePicture("loading_tables");
		oldPercentage = percentage;
	}
	// The light has to travel along with the bar, over at least 80 percent of its width.
	EXPECT_GT(progressLightX(), start + bar.size().width * 0.8f);
	savePicture("loading_done");
	EXPECT_TRUE(wait([&] { return the<Theatre>().stage() != loading.get(); }));
}
