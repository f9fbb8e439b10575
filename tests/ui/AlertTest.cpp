/*
 * Tests alert windows, the panel with sources of missing resources, reward texts and floating
 * messages. One alert is active at a time; tests open it, tap its buttons, and judge the outcome
 * by the recorded calls, isAlertActive and the nodes on the stage. Requests that wait for server
 * data lock the screen, and their alert opens when the reply comes while the lock still holds.
 * Tables and the role's data must be set before the calls that read them.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "config/tables/AlertCfg.h"
#include "config/tables/GeneralCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/ResCfg.h"
#include "config/tables/SacredWeaponCfg.h"
#include "engine/Controls.h"
#include "features/pack/PackController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/sacredweapon/SacredWeaponRules.h"
#include "net/messages/pt_13.h"
#include "ui/FloatingMsg.h"
#include "ui/LackOfRes.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/SourceFinder.h"
#include "ui/UiFiles.h"
#include "ui/WidgetTest.h"

namespace {
const Shown notice([] { showAlert(AlertOK{.content = "?"}); });
const Shown ownContent([] { showAlert(AlertOK{.nodeListContent = std::make_shared<Node>()}); });
const Shown question([] { showAlert(AlertOKCancel{.content = "?"}); });
const Shown sources([] { showLackOfResCfgAlert(LackOfResType::eCoin); });

class AlertTest : public WidgetTest {
protected:
	AlertTest() { useGameFiles(); }

	std::string calls; // what the callbacks have written, in the order of their calls
	std::function<void()> recordCall(const std::string &name)
	{
		// Copies the name, because the callback runs after the argument of recordCall is gone.
		return [=, this] { calls += name; };
	}
};
}

TEST_F(AlertTest, NewAlertReplacesTheOldWithoutItsCallbacks)
{
	const auto first = showAlert(AlertOK{.content = "1", .okCallback = recordCall("a")});
	showAlert(AlertOKCancel{.content = "2", .okCallback = recordCall("b"), .cancelCallback = recordCall("c")});
	EXPECT_FALSE(first->isOnStage());
	EXPECT_EQ(alertText(), "2");
	tapAlertButton("btnCancel");
	// Neither "a" nor "b" was called: replacing an alert doesn't count as an answer to it.
	EXPECT_EQ(calls, "c");
	EXPECT_FALSE(isAlertActive());
	// The alert is inactive at once, but its node needs a moment to leave the stage.
	tick(0.5);
	EXPECT_TRUE(stage().children().empty());
}

TEST_F(AlertTest, AlertClosesBeforeItsCallbackRuns)
{
	// If the alert closed after its callback, it would take the new alert down with it.
	showAlert(AlertOK{.okCallback = [] { showAlert(AlertOK{.content = "next"}); }});
	tapAlertButton("btnOk");
	EXPECT_EQ(alertText(), "next");
}

TEST_F(AlertTest, BlocksTouchesBelowWhileOpen)
{
	auto &below = stage().addNew<MenuItem>();
	// Large enough to cover the stage, so any touch that gets through is counted.
	below.setSize({2000, 2000});
	below.onTap = [this](int, MenuItem &) { calls += "x"; };
	const auto alert = showAlert(AlertOK{});
	tap({10, 10});
	EXPECT_EQ(calls, "");
	// Hiding an alert from code frees the touches at once, unlike a tap on its button, which the
	// next test covers.
	hideAlert(alert);
	tap({10, 10});
	EXPECT_EQ(calls, "x");
}

TEST_F(AlertTest, DoubleTapOnAnAlertButtonHitsNothingBelow)
{
	auto &below = stage().addNew<MenuItem>();
	below.setSize({2000, 2000});
	below.onTap = [this](int, MenuItem &) { calls += "x"; };
	showAlert(AlertOK{});
	tapAlertButton("btnOk");
	// The second tap lands where the button was and is swallowed while the alert is going; half a
	// second later the same spot reaches the node below.
	tap(the<Input>().lastTouch().at);
	EXPECT_EQ(calls, "");
	tick(0.5);
	tap(the<Input>().lastTouch().at);
	EXPECT_EQ(calls, "x");
}

TEST_F(AlertTest, CloseButtonCallsBackOnlyWithoutACancelButton)
{
	// Without a closeCallback, the close button of an AlertOK acts as OK ("a"); with one, it calls
	// that instead ("c"). On an AlertOKCancel it calls neither callback, since closing is no
	// answer to the question.
	showAlert(AlertOK{.okCallback = recordCall("a")});
	tapAlertButton("btnClose");
	showAlert(AlertOK{.okCallback = recordCall("b"), .closeCallback = recordCall("c")});
	tapAlertButton("btnClose");
	showAlert(AlertOKCancel{.okCallback = recordCall("d"), .cancelCallback = recordCall("e"), .btnCloseVisible = true});
	tapAlertButton("btnClose");
	EXPECT_EQ(calls, "ac");
}

TEST_F(AlertTest, HidingAReplacedAlertAlsoDeactivatesTheNewOne)
{
	const auto replacedAlert = showAlert(AlertOK{});
	const auto newAlert = showAlert(AlertOK{});
	hideAlert(replacedAlert);
	EXPECT_FALSE(isAlertActive());
	EXPECT_TRUE(newAlert->isOnStage());
}

TEST_F(AlertTest, AlertClosesWithItsScene)
{
	showAlert(AlertOK{});
	// Nobody hides the alert here; the change of stage alone must end it.
	the<Theatre>().showStage(std::make_shared<Stage>());
	EXPECT_FALSE(isAlertActive());
}

TEST_F(AlertTest, AlertWithAListHasNoOkButton)
{
	const auto alert = showAlert(AlertOK{.nodeListContent = std::make_shared<Node>()});
	EXPECT_FALSE(alert->find("btnOk"));
	// The node has this size even though the content given is empty.
	EXPECT_EQ(alert->find("nodeList")->size(), nodeListSize);
}

TEST_F(AlertTest, GoldIsCheckedWhenThePlayerConfirms)
{
	bool skipsQuestion = false;
	const auto buy = [&] {
		showUseGoldAlert({.goldNum = 50, .content = "buy?", .buy = recordCall("bought "), .notPrompt = &skipsQuestion});
	};

	buy();
	// Set after the alert has opened, so the purchase succeeds only if the gold is compared on
	// confirming. Exactly the price is enough.
	the<RoleController>().getRoleInfo().gold = 50;
	tapAlertButton("btnNotPrompt");
	EXPECT_TRUE(skipsQuestion);
	tap(stage().find("btnNotPrompt")->localToWorld({100, 12})); // on the label beside the checkbox
	EXPECT_FALSE(skipsQuestion);

	tapAlertButton("btnOk");
	EXPECT_EQ(calls, "bought ");

	// One short of the price: confirming leads to the question about recharging, and buy isn't
	// called.
	the<RoleController>().getRoleInfo().gold = 49;
	buy();
	tapAlertButton("btnOk");
	EXPECT_EQ(alertText(), text("recharge.go_recharge"));
	hideAlert();

	// With the question turned off, buying happens at once and no alert opens.
	skipsQuestion = true;
	the<RoleController>().getRoleInfo().gold = 1000;
	buy();
	EXPECT_EQ(calls, "bought bought ");
	EXPECT_FALSE(isAlertActive());
}

// ---------------------------------------------------------------- sources of missing resources

TEST_F(AlertTest, PriorityDecidesWhetherAnItemSourceIsAnIconOrALink)
{
	// Joins the ids without a separator, which is clear as long as they have one digit.
	const auto idsOf = [](const SourceFinder::Sources &sources) {
		std::string ids;
		for(auto *row : sources)
			ids += std::to_string(row->id);
		return ids;
	};
	struct Case {
		std::vector<int> priorities; // by id
		const char *icons, *links; // ids
	};
	// Lower priorities come first, zero comes after the positive ones, and -1 is left out. Icons
	// and links hold at most three each. In the second case 2, 1 and 4 become icons, and 3 and 0
	// links. In the third, the priority 7 makes a link even though there are no icons, and of the
	// four zeros just ids 1 and 2 still fit.
	const Case cases[] = {{{1, 1, 1, 1, 1, 0}, "012", "345"},
						  {{5, 2, 1, 3, 2}, "214", "30"},
						  {{-1, 0, 0, 0, 0, 7}, "", "512"},
						  {{-1}, "", ""}};
	for(const Case &expected : cases) {
		std::vector<LackOfResRow> rows(expected.priorities.size());
		SourceFinder::Sources openSources;
		for(size_t id = 0; id < rows.size(); id++) {
			rows[id].id = id;
			rows[id].priority = expected.priorities[id];
			// Inserted at the front, so the sources arrive in reverse and equal priorities must be
			// put in order of id by the code under test.
			openSources.insert(openSources.begin(), &rows[id]);
		}
		const auto choice = SourceFinder::chooseForPanel(openSources);
		EXPECT_EQ(idsOf(choice.icons), expected.icons);
		EXPECT_EQ(idsOf(choice.links), expected.links);
	}
}

TEST_F(AlertTest, ItemSourceWithoutAnIconIsALink)
{
	the<AlertCfg>().load();
	showLackOfResCfgAlert(LackOfResType::eGold); // the only source is buying it, which is always possible
	ASSERT_TRUE(isAlertActive());
	EXPECT_TRUE(stage().find("nodeMenuImage")->children().empty());
	EXPECT_TRUE(stage().find("nodeMenuLabel")->visible());
}

TEST_F(AlertTest, GoodsForGeneralsAndSacredWeaponsHaveSources)
{
	const auto &sources = the<AlertCfg>();
	the<AlertCfg>().load();
	the<GeneralCfg>().load();
	the<SacredWeaponCfg>().load();
	// Goes through whole tables, so a general or weapon added without a source fails here under
	// its name.
	for(auto &[id, general] : the<GeneralCfg>().all())
		EXPECT_TRUE(sources.getLackOfResCfg(general.spirit_id)) << general.name;
	for(auto &[id, weapon] : the<SacredWeaponCfg>().all())
		EXPECT_TRUE(sources.getLackOfResCfg(getStarSpiritId(id))) << weapon.name;
}

TEST_F(AlertTest, ItemSourcesAppearAfterTheServersReplyAboutTrials)
{
	the<AlertCfg>().load();
	// With the trials open, the coin sources depend on data from the server, so the alert has to
	// wait for the reply.
	the<RoleController>().setOpenFunctions({FunctionIDS::TrialBarrier});
	showLackOfResAlert(LackOfResType::eCoin);
	the<ScreenLock>().unlockScreen();
	the<Screens>().finishPullCmd(12570); // too late: this reply is for a screen of the trials
	EXPECT_FALSE(isAlertActive());

	showLackOfResAlert(LackOfResType::eCoin);
	EXPECT_FALSE(isAlertActive());
	// The lock marks the request as pending; the reply below ends it and opens the panel.
	EXPECT_TRUE(the<ScreenLock>().isLocked());

	the<Screens>().finishPullCmd(12570);
	EXPECT_FALSE(the<ScreenLock>().isLocked());
	ASSERT_TRUE(isAlertActive());
	const Node *panel = stage().children().back();
	// A repeated reply finds no pending request and must leave the same panel on top.
	the<Screens>().finishPullCmd(12570);
	EXPECT_EQ(stage().children().back(), panel);
}

TEST_F(AlertTest, StaminaGoodsInTheBagAreOfferedFirst)
{
	auto &bag = the<PackController>().getGoodsList();
	bag[1] = {.goods_id = 85100401, .num = 3};
	showLackOfPsAlert();
	EXPECT_EQ(alertText(), text("alert.lack_of_ps") + "，" + text("alert.ask_if_use_ps_goods"));
	// False leaves out the sentence about lacking stamina and keeps the question.
	showLackOfPsAlert(false);
	EXPECT_EQ(alertText(), text("alert.ask_if_use_ps_goods"));

	hideAlert();
	// Without such goods the sources are needed, so the screen is locked until the stamina data
	// arrives.
	bag.clear();
	showLackOfPsAlert();
	EXPECT_FALSE(isAlertActive());
	EXPECT_TRUE(the<ScreenLock>().isLocked());
}

// A reply that arrives after the lock has ended must have been requested by another screen.
TEST_F(AlertTest, LateStaminaReplyOpensNothing)
{
	the<AlertCfg>().load();
	the<RoleController>().setOpenFunctions({FunctionIDS::Mall});
	showLackOfPsAlert();
	the<ScreenLock>().unlockScreen();
	the<Event>().Trigger(FINISH_PULL_PS_DATA, {});
	EXPECT_FALSE(isAlertActive());

	// The same event as before, but now the lock still holds, so it opens the alert and ends the
	// lock.
	showLackOfPsAlert();
	the<Event>().Trigger(FINISH_PULL_PS_DATA, {});
	EXPECT_TRUE(isAlertActive());
	EXPECT_FALSE(the<ScreenLock>().isLocked());
}

// ---------------------------------------------------------------- rewards as text

class RewardTextTest : public AlertTest {
protected:
	RewardTextTest() { the<GoodsCfg>().load(); }
};

TEST_F(RewardTextTest, RewardsDependOnTheCareer)
{
	// A fourth number ties a reward to a career. While the career is unknown, both coin rewards
	// are dropped; for the spear the 200 of career 2 remain, and the goods id changes from
	// 81300101 to 81310101.
	const std::string rewards = "{3,2,81300101}{2,100,0,1}{2,200,0,2}";
	EXPECT_EQ(rewardsStrToRewardItems(rewards), (RewardItems{{3, 2, 81300101}})); // the role's career isn't known yet
	the<RoleController>().getRoleInfo().career = Career::eSpear;
	EXPECT_EQ(rewardsStrToRewardItems(rewards, 2), (RewardItems{{3, 2, 81310101}, {2, 200}}));
	// An id that already fits the career stays as it is.
	EXPECT_EQ(adaptToPlayerCareer({3, 1, 81310101}).goods_id, 81310101);
	// Equal kinds are summed, 100 + 50 = 150, and the goods keep their own entry.
	EXPECT_EQ(merge_rewards({{{2, 100}}, {{2, 50}, {3, 1, 82010101}}}), (RewardItems{{2, 150}, {3, 1, 82010101}}));
}

TEST_F(RewardTextTest, EachRewardHasItsOwnLine)
{
	const RewardItems rewards{{RewardType::eCoin, 300}, {RewardType::eGoods, 1, 81300101}};
	the<RoleController>().getRoleInfo().career = Career::eSpear;
	const std::string prefix = text("reward.get_reward");
	const std::string coins = prefix + text("html.color_4", "铜钱X300"),
					  coat = prefix + text("html.color_1", "皮札甲X1");

	EXPECT_EQ(formatRewardLines(rewards).source(), coins + "<br>" + coat);
	EXPECT_EQ(formatRewardLines(rewards, {.suffix = escapeTags("!")}).source(), coins + "!<br>" + coat + "!");
	EXPECT_EQ(formatRewardLines(rewards, {.suffix = escapeTags("!"), .suffixFor = RewardType::eCoin}).source(),
			  coins + "!<br>" + coat);
	// suffixFor takes a reward type or a goods id. The id is the one after adaptation to the
	// career, not the 81300101 in the list.
	EXPECT_EQ(formatRewardLines(rewards, {.suffix = escapeTags("!"), .suffixFor = 81310101}).source(),
			  coins + "<br>" + coat + "!");
	// The header brings its own line break, even when no reward follows.
	EXPECT_EQ(formatRewardLines({}, {.header = escapeTags("won")}).source(), "won<br>");
}

TEST_F(RewardTextTest, UnknownRewardsHaveAPlaceholderName)
{
	const std::string unknown = text("common.unknow_reward");
	EXPECT_EQ(translateRewardItemToString({99, 1}), unknown);
	EXPECT_EQ(getGoodNameHtml(1, 1).source(), unknown);
	// This variant puts the amount before the name, where the reward lines put it after an X.
	EXPECT_EQ(translateRewardItemToHtmlText1({RewardType::eCoin, 300}).source(), text("html.color_4", "300铜钱"));
}

// ---------------------------------------------------------------- floating messages

TEST_F(AlertTest, MarkupInAPlayersNameIsShownAsText)
{
	the<ResCfg>().load();
	// Holds a tag and an ampersand, both of which would change the label's text if they were read
	// as markup.
	const std::string name = "<br>A&B";
	showMsg(markup("html.color_1", name));
	showMsg(name);
	showFailMsg(name);
	tick(0.3);

	std::vector<std::string> lines;
	// The lambda receives itself as an argument, since it can't refer to itself by name while it
	// is being defined.
	const auto collect = [&](auto &self, Node &node) -> void {
		if(auto *label = dynamic_cast<Label *>(&node))
			lines.push_back(label->text());
		for(Node *child : node.children())
			self(self, *child);
	};
	collect(collect, stage());
	// One exact match is expected for each of the three ways to show the name.
	EXPECT_EQ(std::count(lines.begin(), lines.end(), name), 3) << testing::PrintToString(lines);
}

TEST_F(AlertTest, FloatingMessageDisappearsAfterAWhile)
{
	// A null node is accepted and adds nothing.
	showMsg2(nullptr);
	EXPECT_TRUE(stage().children().empty());
	// The 0.2 isn't the whole lifetime: the message is still there after 0.6 seconds and gone
	// after 0.8.
	showMsg2(std::make_shared<Label>("won"), 0.2);
	tick(0.6);
	EXPECT_FALSE(stage().children().empty());
	tick(0.2);
	EXPECT_TRUE(stage().children().empty());
}
