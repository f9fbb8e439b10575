/*
 * Tests the list of guilds: turning its pages, searching, selecting a row and applying for
 * membership. Counting the requests tells whether the client handled a tap alone or asked the
 * server. The test of the application limit pushes its own page of guilds and replaces the
 * server's answer, so it controls both.
 */
#include "Shown.h"
#include "TextsIn.h"
#include "core/MultiLang.h"
#include "engine/Theatre.h"
#include "features/guild/GuildTest.h"
#include "features/guild/UnionCreateUI.h"

namespace {
const Shown newGuild([] { UnionCreateUI::showDlg(); });
}

// The list of all guilds has two pages.
class GuildListTest : public GuildTest {
protected:
	// Taps the button. The list requests the page, unless there is none.
	void turnPage(const char *button, const char *expectedPage)
	{
		tap(button);
		// At either end the label shows the expected page already, so this passes at once. Only
		// the number of requests proves that nothing was turned.
		EXPECT_TRUE(wait([=, this] { return readLabel("ttfPage") == expectedPage; })) << readLabel("ttfPage");
	}
	void search(const char *name)
	{
		typeText("edtSearch", name);
		tap("btnSearch");
		tick(0.2);
	}
	int rowCount() { return findList("nodeList").get_total_cell(); }
};

TEST_F(GuildListTest, ListTurnsItsPagesButNotBeyondTheEnds)
{
	constexpr int ROWS_ON_LAST_PAGE = 5;
	showScreen("UnionListUI");
	// Counted after the screen is open, so that requests made by opening it don't matter.
	const int requestsBefore = countRequests<RequestGuildList>();
	turnPage("btnPrev", "1/2");
	EXPECT_EQ(countRequests<RequestGuildList>(), requestsBefore);

	turnPage("btnNext", "2/2");
	EXPECT_EQ(rowCount(), ROWS_ON_LAST_PAGE);
	turnPage("btnNext", "2/2");
	EXPECT_EQ(countRequests<RequestGuildList>(), requestsBefore + 1);

	turnPage("btnPrev", "1/2");
}

TEST_F(GuildListTest, SearchShowsMatchingGuildsUntilItIsCleared)
{
	showScreen("UnionListUI");
	turnPage("btnNext", "2/2");
	const int rowsBefore = rowCount();

	search("铁马");
	EXPECT_EQ(rowCount(), 1);
	EXPECT_EQ(readLabel("ttfChosen"), "") << "no guild is selected after a search";
	const int requestsBefore = countRequests<RequestGuildList>();
	tap("btnPrev");
	EXPECT_EQ(countRequests<RequestGuildList>(), requestsBefore) << "the result has no pages";

	// Clearing the search returns to page 2, where it began, and not to the first page.
	search("");
	EXPECT_EQ(readLabel("ttfPage"), "2/2");
	EXPECT_EQ(rowCount(), rowsBefore);
}

TEST_F(GuildListTest, MemberCannotApplyToAnotherGuild)
{
	showScreen("UnionListUI");
	tapRow("nodeList", 1);
	EXPECT_NE(readLabel("ttfChosen"), "");
	EXPECT_FALSE(isVisible("btnApply"));
}

TEST_F(GuildListTest, PlayerCanApplyToAtMostTenGuilds)
{
	constexpr int TENTH = 10, ELEVENTH = 11;
	GuildList page{1, 1};
	// Guilds 1 to 9 count as applied for, and 10 and 11 are still open. One more application
	// therefore reaches the limit of ten, and the eleventh must be refused.
	for(int rank = 1; rank <= ELEVENTH; rank++)
		page.guild_infos.push_back(
			{.rank = int16_t(rank),
			 .guild_id = ObjId(rank),
			 .num_limit = 30,
			 .apply_state = rank < TENTH ? GuildController::APPLIED : GuildController::MAY_APPLY});
	player().push(page);
	tick(0.1);
	server().answer<SendGuildApplication>([](Player &, const SendGuildApplication &request) {
		return GuildApplicationSent{0, request.guild_id, "<b>甲</b>"}; // the name isn't formatted
	});

	// The second call comes before any reply to the first, yet the tenth guild must get only one
	// request.
	const auto applyTwice = [](int guildId) {
		for(int tap = 0; tap < 2; tap++)
			guild().apply_join_guild(ObjId(guildId));
	};
	const auto waitForMessage = [this](const std::string &message) {
		return wait([&] { return collectTexts(*the<Theatre>().stage()).find(message) != std::string::npos; }, 2);
	};
	applyTwice(TENTH);
	// Once this message is shown, the reply has arrived, and the eleventh guild is tried with ten
	// applications made.
	EXPECT_TRUE(waitForMessage("已向<b>甲</b>递交入盟申请"));
	applyTwice(ELEVENTH);
	EXPECT_TRUE(waitForMessage(text("union.apply_max_num")));

	EXPECT_EQ(countRequests<SendGuildApplication>(), 1);
	EXPECT_EQ(guild().getUnionList().at(TENTH).apply_state, GuildController::APPLIED);
	EXPECT_EQ(guild().getUnionList().at(ELEVENTH).apply_state, GuildController::MAY_APPLY);
}
