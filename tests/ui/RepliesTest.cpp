/*
 * Checks how a server's result code turns into feedback for the player, and that the reply rules
 * have texts to show.
 */
#include "ui/Replies.h"
#include "net/messages/pt_12.h"
#include "ui/AlertManager.h"
#include "ui/UiFiles.h"
#include "ui/WidgetTest.h"

namespace {
class RepliesTest : public WidgetTest {
protected:
	RepliesTest() { useGameFiles(); }
};
}

TEST_F(RepliesTest, FailureShowsAReasonOrWhereToGetMissingItems)
{
	EXPECT_TRUE(reportResult(BarrierSweepStarted{.ret = 0}));
	EXPECT_TRUE(stage().children().empty());
	EXPECT_FALSE(reportResult(BarrierSweepStarted{.ret = 1}));
	// The failure adds one node to the stage but no alert. Code 3 of TrialSwept below raises an
	// alert instead.
	EXPECT_EQ(stage().children().size(), 1);
	EXPECT_FALSE(isAlertActive());
	EXPECT_FALSE(reportResult(TrialSwept{.ret = 3}));
	EXPECT_TRUE(isAlertActive());
}

TEST_F(RepliesTest, EveryReplyRuleHasItsTexts)
{
	int rules = 0;
	for(int command = 10000; command < 60000; command++)
		if(const ReplyRule *rule = findReplyRule(command); rule && rule->textKey) {
			const std::string prefix = rule->textKey;
			// A rule needs either a text for code 1, under its key plus "1", or a common text
			// under the key alone.
			EXPECT_FALSE(text(prefix + "1").empty() && text(prefix).empty()) << command << ' ' << prefix;
			rules++;
		}
	// Keeps the test from passing merely because the loop found no rule.
	EXPECT_GT(rules, 0);
}
