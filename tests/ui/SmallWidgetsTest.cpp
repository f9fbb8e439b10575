/*
 * Drives small widgets through their public calls and checks what their nodes then hold: sprite
 * frames, label texts, positions and sizes. Animations and sprite countdowns move with tick, while
 * label countdowns measure the wall clock, so their test advances both, the clock first. Callbacks
 * add to counters, often with different amounts, so that a sum tells which of them ran. The
 * fixture loads the sprite sheets beforehand, because digits are recognised by comparing frames.
 */
#include "Shown.h"
#include "engine/Files.h"
#include "engine/Frames.h"
#include "engine/Label.h"
#include "net/messages/pt_52.h"
#include "ui/Formats.h"
#include "ui/WidgetTest.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/HurtRank.h"
#include "ui/widgets/LinearLayout.h"
#include "ui/widgets/ProcessBar.h"
#include "ui/widgets/ScrollBar.h"
#include "ui/widgets/TextPanel.h"

namespace {
// The function looks up the stage when it runs, not when this static object is constructed.
const Shown hurtRanks([] {
	auto &ranks = the<Theatre>().stage()->addNew<HurtRank>();
	ranks.setPosition(0, 300);
	ranks.updateHurtRankList(WorldBossDamageRanking{.rank_list = {{.player_name = "?"}}});
	ranks.showRankView();
});

class SmallWidgetsTest : public WidgetTest {
protected:
	SmallWidgetsTest()
	{
		the<Files>().setSearchPaths({SOURCE_ROOT "/res/", SOURCE_ROOT "/res/ui/"});
		// EXPECT and not ASSERT, because ASSERT returns from the function, which a constructor
		// doesn't allow.
		for(const char *sheet : {"ui/common", "ui/common_num", "ui/jiazai"})
			EXPECT_TRUE(the<Frames>().addSheet(sheet)) << sheet;
	}
	std::vector<Sprite *> addDigits(int count)
	{
		std::vector<Sprite *> sprites;
		for(int i = 0; i < count; i++)
			sprites.push_back(&stage().addNew<Sprite>());
		return sprites;
	}
	// The digits that the sprites show, the most significant first.
	static std::string shownDigits(const std::vector<Sprite *> &digits)
	{
		std::string text;
		for(Sprite *sprite : digits)
			for(int digit = 0; digit < 10; digit++) {
				const std::string name = std::to_string(digit);
				// The first check keeps a sprite without a frame from matching a name that isn't
				// found. The sprites run from the least significant digit up, so each digit goes
				// in front: 5, 0, 2, 0 becomes "0205".
				if(sprite->frame() && sprite->frame() == the<Frames>().find("common_num_yellow_" + name + ".png"))
					text.insert(0, name);
			}
		return text;
	}
};
}

TEST_F(SmallWidgetsTest, CountdownShowsAsManyDigitsAsItHasSprites)
{
	struct Case {
		int digitCount;
		double seconds;
		CountDown::Mode mode;
		std::string shown;
	};
	// 3725 s are 1 h 2 min 5 s: six sprites show 010205, and four drop the hours. In hundredths,
	// 61.25 s are 01 min, 01 s and 25. Fractions of a second are cut off, not rounded, and
	// negative or NAN times show zeros.
	const Case cases[] = {{4, 3725, CountDown::SECONDS, "0205"},  {6, 3725, CountDown::SECONDS, "010205"},
						  {2, -5, CountDown::SECONDS, "00"},	  {6, 61.25, CountDown::HUNDREDTHS, "010125"},
						  {4, 59.99, CountDown::SECONDS, "0059"}, {2, NAN, CountDown::HUNDREDTHS, "00"}};

	for(const Case &expected : cases) {
		const auto sprites = addDigits(expected.digitCount);
		CountDown("common_num_yellow_", sprites).start(expected.seconds, {}, expected.mode);
		EXPECT_EQ(shownDigits(sprites), expected.shown) << expected.seconds;
	}
}

TEST_F(SmallWidgetsTest, CountdownCallsBackOnceEvenIfItsObjectIsGone)
{
	int ends = 0;
	const auto sprites = addDigits(4);
	// The CountDown is a temporary that is destroyed at the end of this statement. The count must
	// go on without it.
	CountDown("common_num_yellow_", sprites).start(2, [&] { ends++; });
	tick(1.5);
	EXPECT_EQ(shownDigits(sprites), "0001");
	tick(3);
	EXPECT_EQ(ends, 1);

	CountDown countDown("common_num_yellow_", sprites);
	// Even a count of zero seconds ends in a later tick and not inside start, so ends is still 1
	// below. The callback then restarts the same object, which adds the third end.
	countDown.start(0, [&] {
		ends++;
		countDown.start(1, [&] { ends++; });
	});
	EXPECT_EQ(ends, 1);
	tick(2.5);
	EXPECT_EQ(ends, 3);

	countDown.start(
		0.2, [&] { ends++; }, CountDown::HUNDREDTHS);
	tick(0.1);
	countDown.stop();
	tick(1);
	EXPECT_EQ(ends, 3);
	// Stopping keeps the remaining time, 0.2 - 0.1 s, and drops the callback. The tolerance allows
	// for the length of a frame.
	EXPECT_NEAR(countDown.get_remain_time(), 0.1, 0.04);
}

TEST_F(SmallWidgetsTest, LabelCountsDownByTheWallClock)
{
	auto &label = stage().addNew<Label>("", 20);
	the<WallClock>().setTime(1000);
	const TimeLeft left(3662);
	the<WallClock>().advance(3660); // no label has shown the time yet

	int ends = 0;
	// The next call replaces this countdown on the same label. If this callback still ran, ends
	// would be 11 and not 1.
	countDown(label, TimeLeft(1), format_time, [&] { ends += 10; });
	countDown(label, left, format_time, [&] { ends++; });

	std::string texts = label.text();
	for(int second = 0; second < 4; second++) {
		the<WallClock>().advance(1.01);
		tick(1.01);
		texts += " " + label.text();
	}
	EXPECT_EQ(texts, "00:00:02 00:00:01 00:00:00 00:00:00 00:00:00");
	EXPECT_EQ(ends, 1);

	countDown(label, left, format_time, [&] { ends++; });
	countDown(label, TimeLeft(1), format_time, [&] { ends++; });
	// Setting another text cancels the countdown, so it neither overwrites the text nor calls
	// back.
	label.setText("for ever");
	the<WallClock>().advance(2);
	tick(2);
	EXPECT_EQ(label.text(), "for ever");
	EXPECT_EQ(ends, 1);

	const TimeLeft fraction(1.3);
	// The steps leave 0.3 s, 0.1 s and then nothing. The label already reads 00:00:00 at 0.3 s, so
	// a callback that relied on the text would run too early and add 10.
	countDown(label, fraction, format_time, [&] { ends += fraction.seconds() > 0 ? 10 : 1; });
	for(const double seconds : {1.0, 0.2, 0.2}) {
		the<WallClock>().advance(seconds);
		tick(seconds);
		EXPECT_EQ(label.text(), "00:00:00");
	}
	EXPECT_EQ(ends, 2) << "the callback runs once, when no time is left";
}

TEST_F(SmallWidgetsTest, ProgressBarContinuesFromTheTargetOfTheLastAnimation)
{
	auto &bar = stage().addNew<ProcessBar>();
	int endSum = 0;

	bar.progressToPercentage(1, 40, [&] { endSum++; });
	tick(0.5);
	EXPECT_NEAR(bar.getPercentage(), 20, 2);

	// The new animation starts at the old target, 40, and not at the 20 reached so far. The
	// interrupted animation's callback is dropped, so endSum becomes 10 and not 11.
	bar.progressToPercentage(1, 80, [&] { endSum += 10; });
	EXPECT_EQ(bar.getPercentage(), 40);
	tick(1.1);
	EXPECT_EQ(bar.getPercentage(), 80);
	EXPECT_EQ(endSum, 10);
}

TEST_F(SmallWidgetsTest, ScrollBarShrinksBeyondTheEndsAndHidesWhenIdle)
{
	auto &bar = stage().addNew<ScrollBar>(Size{50, 200}, Size{50, 400}, DIRECTION_VERTICAL);
	EXPECT_FALSE(bar.visible());

	struct Case {
		float scrolledShare;
		float middle, length; // of the slider
	};
	// Half of the content fits, so the slider is 200 * 200 / 400 = 100 long and its middle moves
	// from -50 to 50. Beyond an end it shrinks against that end: a share of 1.2 takes off 0.2 *
	// 100, which leaves 80 with the middle at 100 - 40 = 60. The length stops at 0, and NAN counts
	// as 0.
	for(const Case &expected :
		{Case{0, -50, 100}, {1, 50, 100}, {1.2f, 60, 80}, {-0.5f, -75, 50}, {7, 100, 0}, {NAN, -50, 100}}) {
		bar.slideTo(expected.scrolledShare);
		const Node &slider = *bar.children().back();
		EXPECT_NEAR(slider.position().y, expected.middle, 0.01) << expected.scrolledShare;
		EXPECT_NEAR(slider.size().height, expected.length, 0.01) << expected.scrolledShare;
	}

	tick(0.4);
	// Sliding again restarts the idle time: the bar is still visible 0.8 s after the first slide,
	// but hidden 0.6 s after this one.
	bar.slideTo(0);
	tick(0.4);
	EXPECT_TRUE(bar.visible());
	tick(0.2);
	EXPECT_FALSE(bar.visible());

	// With empty sizes the ratio of view to content would be 0 / 0, yet the slider's length must
	// be 0.
	bar.changeSize({}, {});
	bar.slideTo(0.5f);
	EXPECT_EQ(bar.children().back()->size().height, 0);
}

TEST_F(SmallWidgetsTest, TextPanelKeepsTheLastThirtyLines)
{
	auto &panel = stage().addNew<TextPanel>(Size{200, 100}, 16);
	for(int line = 1; line <= 31; line++)
		panel.addContent(std::to_string(line));

	const auto lines = panel.container().children();
	// An ASSERT, because front and back below need a list that isn't empty.
	ASSERT_EQ(lines.size(), 30u);
	EXPECT_EQ(dynamic_cast<Label *>(lines.front())->text(), "31");
	EXPECT_EQ(lines.front()->position(), (Vec2{0, 0}));
	EXPECT_EQ(dynamic_cast<Label *>(lines.back())->text(), "2");
}

TEST_F(SmallWidgetsTest, LinearLayoutStacksUpwards)
{
	auto &column = stage().addNew<LinearLayout>();
	const auto makeBox = [](Size size) {
		auto node = std::make_shared<Sprite>();
		node->setSize(size);
		return node;
	};

	const auto first = makeBox({100, 20}), second = makeBox({60, 30});
	column.addNode(first);
	column.addNode(nullptr);
	column.addNode(second);

	// A margin of 10 surrounds the boxes: 100 + 20 wide and 20 + 30 + 20 high. The second box
	// fills 10 to 40 and the first 40 to 60, so their middles are at 25 and 50. The null node
	// takes no space.
	EXPECT_EQ(column.size(), (Size{120, 70}));
	EXPECT_EQ(first->position(), (Vec2{60, 50}));
	EXPECT_EQ(second->position(), (Vec2{40, 25}));
}

TEST_F(SmallWidgetsTest, DamageRankingShowsSharesInPercent)
{
	struct Row {
		uint8_t rank;
		std::string player_name;
		int hurt, hurt_rate;
	};
	struct {
		// Rates are in hundredths of a percent: 1234 shows as 12.34%, and 1200 as 12% without the
		// zeros.
		int rank = 12, hurt = 5000, hurt_rate = 1234;
		std::vector<Row> rank_list{{1, "甲<br>", 90000, 1200}, {2, "乙", 800, 5}};
	} message;

	auto &panel = stage().addNew<HurtRank>();
	panel.updateHurtRankList(message);
	EXPECT_EQ(panel.find<Label>("ttfMyHurtRate")->text(), "(12.34%)");
	EXPECT_EQ(panel.find<Label>("ttfHarmRate")->text(), "(12%)");
	EXPECT_EQ(panel.find<Label>("ttfName")->text(), "甲<br>");

	const float hiddenX = panel.children().front()->position().x;
	panel.showRankView();
	tick(0.3);
	EXPECT_NE(panel.children().front()->position().x, hiddenX);
	EXPECT_FALSE(panel.find("btnShow")->visible());

	// The click reverses showRankView, and the panel must return to exactly the position where it
	// started.
	panel.onShowHideRankViewClick();
	tick(0.3);
	EXPECT_EQ(panel.children().front()->position().x, hiddenX);
}

TEST_F(SmallWidgetsTest, LongGuildNameDoesNotOverlapItsDamage)
{
	const HurtRank::Line guild{1, "WanderingSwordsman", 12345678, {}}; // eighteen letters
	auto &panel = stage().addNew<HurtRank>();
	panel.updateHurtRankList(guild, {guild});
	tick(0.1);

	const auto expectNoOverlap = [&](const char *nameLabel, const char *damageLabel) {
		// The two rectangles can be compared only because each name label has the same parent as
		// its damage label.
		const Rect name = panel.find(nameLabel)->boundsInParent(), damage = panel.find(damageLabel)->boundsInParent();
		EXPECT_LT(name.right(), damage.x) << nameLabel;
	};
	expectNoOverlap("ttfMyName", "ttfMyHurt");
	expectNoOverlap("ttfName", "ttfHarm");
}
