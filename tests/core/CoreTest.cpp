/*
 * Tests the basic services of the game: events, logging, texts, loot and settings. Tests that use
 * the<...>() first create a Runtime, and some end one early to see what outlives it. Callbacks
 * append to local strings, so a single comparison covers both which calls happened and their
 * order. The event and log tests deliberately call back into the service that is calling them,
 * since handlers in the game may do the same.
 */
#include "TestFiles.h"
#include "core/Drops.h"
#include "core/Event.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SettingManager.h"
#include "core/Texts.h"
#include "engine/Errors.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Theatre.h"

namespace {
// The template arguments fix what a receiver is given. Through the int reference it can change a
// variable of the caller.
inline constexpr EventName<int &, const std::string &> ON_PROBE{"ON_PROBE"};
inline constexpr EventName<> ON_EMPTY{"ON_EMPTY"};
}

TEST(Event, ReceiversCanBeAddedAndRemovedDuringATrigger)
{
	Runtime run;
	auto &event = the<Event>();
	std::string events;
	Subscription first, second, third;

	event.Trigger(ON_EMPTY);

	// During the first trigger, this receiver cancels the second before its turn, adds a third
	// that must wait for the next trigger, and cancels itself while running. That gives "1a", and
	// the second trigger reaches only the third receiver, which adds "3".
	first = event.Register(ON_PROBE, [&](int &count, const std::string &word) {
		events += "1" + word;
		count++;
		second.cancel();
		third = event.Register(ON_PROBE, [&](int &, const std::string &) { events += "3"; });
		first.cancel();
	});
	second = event.Register(ON_PROBE, [&](int &, const std::string &) { events += "2"; });

	int count = 0;
	event.Trigger(ON_PROBE, count, "a");
	event.Trigger(ON_PROBE, count, "b");

	EXPECT_EQ(events, "1a3");
	EXPECT_EQ(count, 1);
}

TEST(Event, NestedTriggerReachesEveryReceiver)
{
	Runtime run;
	auto &event = the<Event>();
	std::string events;
	Subscription receivers[4];
	// This receiver is gone when the nested trigger starts. If its place were removed from the
	// list at that moment, the others would move up and the outer trigger would skip one of them.
	receivers[0] = event.Register(ON_EMPTY, [&] { receivers[0].cancel(); });
	receivers[1] = event.Register(ON_EMPTY, [&] {
		if(events.empty()) {
			events += "(";
			// The nested call adds "23" between the parentheses, as this receiver does nothing
			// once events is filled. The outer call then goes on with its own "23".
			event.Trigger(ON_EMPTY);
			events += ")";
		}
	});
	receivers[2] = event.Register(ON_EMPTY, [&] { events += "2"; });
	receivers[3] = event.Register(ON_EMPTY, [&] { events += "3"; });

	event.Trigger(ON_EMPTY);
	EXPECT_EQ(events, "(23)23");
}

TEST(Event, DispatcherCallsListenersByName)
{
	EventDispatcher dispatcher;
	int received = 0;
	// An empty name is refused with 0, so valid listener numbers start at 1.
	EXPECT_EQ(dispatcher.addListener("", [] { FAIL(); }), 0);
	EXPECT_EQ(dispatcher.addListener("ON_ROLE_INFO", [&] { received++; }), 1);
	EXPECT_EQ(dispatcher.addListener("ON_OTHER", [] { FAIL(); }), 2);
	dispatcher.dispatchEvent("ON_ROLE_INFO");
	dispatcher.dispatchEvent("ON_NOTHING");
	EXPECT_EQ(received, 1);
}

TEST(Event, SubscriptionCanOutliveTheRuntime)
{
	// Declared outside the block so that it is destroyed after the Event it belongs to. The end of
	// the Runtime must make it inactive, and cancelling it then must do nothing.
	Subscription outliving;
	{
		Runtime run;
		outliving = the<Event>().Register(ON_EMPTY, [] { FAIL(); });
	}
	EXPECT_FALSE(outliving.isActive());
	outliving.cancel();
}

TEST(Log, ReportsErrorsButPrintsOnlyInDebugBuilds)
{
	Runtime run;
	std::string console, errors, debugLines;
	auto &log = the<Log>();
	log.onConsoleLine = [&](const std::string &line) { console += line + "\n"; };
	log.notifyException = [&](const std::string &line) {
		errors += line + "\n";
		ccerr("while reporting"); // must not lead to endless reports
	};
	log.notifyDebugLog = [&](const std::string &line) { debugLines += line; };

	ccwarn("unheard %d", 7);
	// Without further arguments the text is taken literally, so a percent sign in it does no harm.
	// Errors reach notifyException even when debugBuild is off, unlike the warning above.
	ccerr("100%s");
	EXPECT_EQ(console + debugLines, "");
	EXPECT_NE(errors.find("[E][CoreTest.cpp:"), errors.npos);
	EXPECT_NE(errors.find("100%s"), errors.npos);

	log.debugBuild = true;
	// A placeholder without a value, here the last %s, stays in the text.
	ccinfo("%d of %s%%, %.2f, %s", 7, "ten", 0.5);
	EXPECT_NE(debugLines.find("] 7 of ten%, 0.50, %s"), debugLines.npos);
	EXPECT_NE(console.find(")[I][CoreTest.cpp:"), console.npos);
}

TEST(Log, FileContainsAllLevelsEvenIfTheErrorReporterThrows)
{
	Runtime run;
	const TestFiles files;
	auto &log = the<Log>();
	std::string caught;
	// An exception from the error reporter ends up here instead of reaching the code that logged
	// the error.
	the<Errors>().onError = [&](const std::string &message) { caught = message; };
	log.notifyException = [](const std::string &) { throw std::runtime_error("no connection"); };
	log.openFile(files.path("log"));

	// debugBuild is off here, yet the file receives this line too.
	ccinfo("seven %d", 7);
	ccerr("eight");
	EXPECT_EQ(caught, "no connection");

	const std::string fileContent = readFile(files.path("log")).value();
	EXPECT_NE(fileContent.find("[I][CoreTest.cpp:"), fileContent.npos);
	EXPECT_NE(fileContent.find("] seven 7\n"), fileContent.npos);
	EXPECT_NE(fileContent.find("] eight\n"), fileContent.npos);
}

TEST(Texts, AreReadFromTheTableAndFilledWithValues)
{
	Runtime run;
	const TestFiles files;
	// The file contains a backslash and an n, which become a line break on loading. Lines starting
	// with # and lines without an equals sign are ignored.
	files.write("texts", "# a=b\nmail.days=还有%d天\\n%s=%s\nbroken\n");
	the<MultiLang>().load("texts");
	EXPECT_EQ(text("mail.days", 3, "x"), "还有3天\nx=%s");
	for(const char *key : {"# a", "broken", "mail"})
		EXPECT_EQ(text(key), "") << key;
}

TEST(Texts, CanBeSplitAndUrlEncoded)
{
	// split() drops empty parts and split_2() keeps them, so code that relies on the position of a
	// part needs split_2().
	EXPECT_EQ(split(",a,,b,", ","), (std::vector<std::string>{"a", "b"}));
	EXPECT_EQ(split_2(",a,,b,", ","), (std::vector<std::string>{"", "a", "", "b", ""}));
	EXPECT_EQ(split_2("x<br>y", "<br>").size(), 2u);
	EXPECT_EQ(split_2("x", "").size(), 0u);
	// A line break is encoded as %0D%0A and decoded back to a single one. Invalid escapes such as
	// %zz pass through the decoder unchanged.
	EXPECT_EQ(urlencode("a b/c_d.e-f\n中"), "a+b%2Fc%5Fd.e-f%0D%0A%E4%B8%AD");
	EXPECT_EQ(urldecode("a+b%2Fc%5Fd%0D%0A%zz%"), "a b/c_d\n%zz%");
	EXPECT_EQ(table_to_url_string({{"a", "1"}, {"b", ""}}), "a=1&b=");
	EXPECT_EQ(dirname("a/b/c"), "a/b");
	EXPECT_EQ(dirname("c"), ".");
	EXPECT_EQ(dirname("a/b/"), "a/b");
	EXPECT_EQ(dirname("/c"), ".");
	EXPECT_EQ(UTF8WordCount("影战x"), 3);
}

TEST(Drops, MonsterDropsLootOncePerHealthThreshold)
{
	RandomSource random;
	// The keys 50 and 0 are percentages of the full health, 1000 here. The last number of a row is
	// its weight, and the one after the rows is their sum.
	const DropTable normal{{50, {{{2, 0, 10, 30}}, 30}}, {0, {{{3, 7, 1, 5}}, 5}}};
	// These rows are each drawn on their own: 10000 always drops, 0 never does.
	const DropTable independent{{50, {{{1, 0, 1, 10000}, {1, 0, 2, 0}}, 0}}};
	DropState state;
	const auto dropsOfHit = [&](double oldHp, double newHp) { // the number of items in each drop
		std::vector<int> counts;
		for(auto &row : calcDropItemWithHp(oldHp, newHp, 1000, normal, independent, state, random))
			counts.push_back(row.num);
		return counts;
	};
	// The first hit passes 50 percent and brings one drop from each table. The second passes it
	// again, from 70 to 45, but state remembers the threshold. The last one goes below 0 and still
	// triggers the threshold at 0.
	EXPECT_EQ(dropsOfHit(1000, 400), (std::vector<int>{10, 1}));
	EXPECT_EQ(dropsOfHit(700, 450), std::vector<int>{});
	EXPECT_EQ(dropsOfHit(400, -20), std::vector<int>{1});
}

TEST(Drops, ItemsAreChosenByTheirWeights)
{
	RandomSource random;
	// Out of 100, 30 and 20 go to the rows and the remaining 50 to no item.
	const std::vector<DropRow> rows{{1, 0, 1, 30}, {1, 0, 2, 20}};
	std::map<int, int> drawsByItemCount; // the two rows have different counts; 0 stands for no item
	for(int i = 0; i < 10000; i++) {
		const DropRow *row = calcDropItem(rows, 100, random);
		drawsByItemCount[row ? row->num : 0]++;
		EXPECT_EQ(pickIndexByWeight({0, 3, 0}, random), 1);
	}
	// The standard deviation of these counts is at most 50, so a tolerance of 250 rarely fails by
	// chance.
	EXPECT_NEAR(drawsByItemCount[1], 3000, 250);
	EXPECT_NEAR(drawsByItemCount[2], 2000, 250);
	EXPECT_NEAR(drawsByItemCount[0], 5000, 250);
	EXPECT_EQ(pickIndexByWeight({0, 0}, random), -1);
}

TEST(Settings, HaveDefaultsAndSurviveARestart)
{
	Runtime outer;
	const TestFiles files;
	// Each call stands for one start of the game. The files live in the outer scope, so the second
	// start finds what the first one saved.
	const auto withNewRuntime = [&](auto useSettings) {
		Runtime run;
		the<Files>().setWritableFolder(files.path(""));
		useSettings(the<SettingManager>());
		// Runs after the changes and before the Runtime ends; whatever is not stored by then is
		// lost to the next start.
		the<Theatre>().tick(0.1);
	};
	withNewRuntime([](SettingManager &settings) {
		EXPECT_EQ(settings.getSettingByKey(SETTING_KEY_MUSIC_VOLUME), 0.5);
		EXPECT_EQ(settings.getSettingByKey(SETTING_KEY_HIDE_OTHERS), 0);
		EXPECT_EQ(settings.getSettingByKey(5), std::nullopt);
		settings.changeSetting(SETTING_KEY_MUSIC_VOLUME, 1);
		settings.changeSetting(SETTING_KEY_HIDE_OTHERS, 1);
	});
	withNewRuntime([](SettingManager &settings) {
		EXPECT_EQ(settings.getSettingByKey(SETTING_KEY_MUSIC_VOLUME), 1);
		EXPECT_EQ(settings.getSettingByKey(SETTING_KEY_HIDE_OTHERS), 1);
		settings.reset();
		EXPECT_EQ(settings.getSettingByKey(SETTING_KEY_MUSIC_VOLUME), 0.5);
	});
}
