/*
 * Tests the help desk, where players send questions and read replies over HTTP. The first tests
 * parse the site's answers, which are written as Lua tables. The others run the game against an
 * in-memory HTTP client that hands each request to an OperatorSite, so questions, replies and read
 * marks take the full way from the form to the site and back. Setting httpStatus to 0 makes the
 * requests fail from the client's point of view. Requests are sent while time passes, so a tick
 * comes before they are counted.
 */
#include "GameTest.h"
#include "MemoryHttp.h"
#include "Shown.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "engine/Input.h"
#include "engine/Label.h"
#include "engine/TextLayout.h"
#include "features/customerservice/CustomerServiceController.h"
#include "features/customerservice/CustomerServiceUI.h"
#include "gameserver/OperatorSite.h"
#include "net/messages/pt_13.h"
#include "ui/Functions.h"

TEST(Tickets, InvalidDataIsRejected)
{
	// A ticket is unread if it has a reply that nobody has read: the first has a reply_time and
	// read_state 0. The empty second ticket has no reply and so isn't unread.
	const auto tickets = parseTickets("return {{type=2, content=\"a\\nb\", read_state=0, reply_time=5}, {}}");
	ASSERT_TRUE(tickets);
	EXPECT_EQ(tickets->at(0).content, "a\nb");
	EXPECT_TRUE(tickets->at(0).unread);
	EXPECT_FALSE(tickets->at(1).unread);

	// Only plain data is accepted. A function call makes the parser fail instead of being run, and
	// so do a list of numbers and an unclosed table.
	for(const char *bad :
		{"", "<html>", "return 5", "return {1}", "return {a=1}", "return os.execute(\"x\")", "return {"})
		EXPECT_FALSE(parseTickets(bad)) << bad;
	EXPECT_EQ(parseContactInfo("return {phone_num=\"1\"}")->phone_num, "1");
	// Contact details without a phone number count as no answer.
	EXPECT_FALSE(parseContactInfo("return {}"));
}

TEST(Tickets, CarriageReturnsAreRemovedFromReplies)
{
	const auto tickets = parseTickets("return {{reply=\"已补发。\\r\\n祝愉快\"}}");
	ASSERT_TRUE(tickets);
	EXPECT_EQ(decodeUtf8(tickets->at(0).reply), U"已补发。\n祝愉快");
}

namespace {
const Shown answers([] {
	the<CustomerServiceController>().query_question_response = {{.type = 1}};
	CustomerServiceUI::showDlg();
});

// The base is a parameter so that plain and picture tests share the same HTTP setup. It must
// accept settings in its constructor. Its members are reached through this, as the compiler can't
// look them up in a dependent base.
template <class Base> class ServiceTest : public Base {
protected:
	ServiceTest() : Base({{"customer_service_url", "http://service/help.php?v=1"}})
	{
		// Has to be in place before the game is entered, since requests are already made then.
		// They are cleared at the end, so that tests count only their own.
		Runtime::current()->provide<Http>(http);
		http->respond = [this](const HttpRequest &request) {
			// The site handles the request even if httpStatus reports a failure, so only the
			// client believes that it was lost.
			const auto page = operatorSite.answer(request.url.substr(std::string("http://service").size()));
			return HttpAnswer{.status = httpStatus, .body = page.body};
		};
		this->enterGame();
		this->tick(0.5);
		http->requests.clear();
	}
	int countRequests(const std::string &action)
	{
		// The configured address already has a parameter, ?v=1, so the action is joined with &.
		return std::ranges::count_if(
			http->requests, [&](auto &request) { return request.url.find("&action=" + action) != std::string::npos; });
	}
	CustomerServiceController &service() { return the<CustomerServiceController>(); }

	const std::shared_ptr<MemoryHttp> http = std::make_shared<MemoryHttp>();
	OperatorSite operatorSite{0};
	int httpStatus = 200;
};
struct WithSettings : GameTest {
	explicit WithSettings(Settings settings) : GameTest(nullptr, std::move(settings)) {}
};
using CustomerServiceTest = ServiceTest<WithSettings>;
using CustomerServicePictureTest = ServiceTest<GamePictureTest>;
}

TEST_F(CustomerServiceTest, EachAcceptedQuestionIsSentOnlyOnce)
{
	std::string logged;
	the<Log>().debugBuild = true;
	the<Log>().onConsoleLine = [&](const std::string &line) { logged += line + "\n"; };
	service().submit(3, "a&b=c 密码");
	service().submit(1, "第二封");
	tick(0.4);
	// Questions are sent one after another with a pause, so two submitted together can't both be
	// out after 0.4 seconds.
	EXPECT_LE(countRequests("submit"), 1);

	tick(1.5);
	ASSERT_EQ(countRequests("submit"), 2);
	const std::string url = http->requests.front().url;
	// & and = within the question must be encoded, or they would split it into further parameters.
	EXPECT_TRUE(url.ends_with("&type=3&content=" + urlencode("a&b=c 密码"))) << url;
	EXPECT_EQ(http->requests.front().timeoutSeconds, 30);
	// The question may hold personal details, so it must not reach the console log, even with
	// debug output turned on.
	EXPECT_EQ(logged.find(urlencode("密码")), logged.npos);

	service().submit(3, "a&b=c 密码");
	tick(1);
	EXPECT_EQ(countRequests("submit"), 2) << "an accepted question isn't sent twice";

	httpStatus = 0;
	// The same question is submitted twice. Only an accepted one is remembered as sent, so the
	// count rises to 3 and then to 4.
	for(int times = 3; times <= 4; times++) {
		service().submit(4, "没人接");
		tick(1);
		EXPECT_EQ(countRequests("submit"), times) << "a question can be sent again after a failure";
	}
}

TEST_F(CustomerServiceTest, QuestionReturnsToTheFormIfItCannotBeSent)
{
	httpStatus = 0;
	const auto writeAndSubmit = [this] {
		CustomerServiceUI::showDlg();
		tick(0.5);
		tap("menuItemTypeGame");
		tap("edtContent");
		the<Input>().typeText("灯灭了");
		tap("onSubmit");
		EXPECT_EQ(readLabel("ttfContent"), "");
	};
	writeAndSubmit();
	tick(1);
	EXPECT_EQ(readLabel("ttfContent"), "灯灭了");
	CustomerServiceUI::closeDlg();
	tick(0.5);

	writeAndSubmit();
	// Closed before any time passes, so the failure arrives while there is no form. The text has
	// to be kept until the screen is opened again.
	CustomerServiceUI::closeDlg();
	tick(1);
	CustomerServiceUI::showDlg();
	tick(0.5);
	EXPECT_EQ(readLabel("ttfContent"), "灯灭了") << "also if the screen was closed meanwhile";
}

TEST_F(CustomerServiceTest, ReplyIsMarkedAsNewUntilItIsRead)
{
	server().onlinePlayers()[0]->push(CustomerServiceAnswered{});
	tick(0.3);
	// The push only says that there is an answer. The client then asks for the tickets itself,
	// once.
	EXPECT_EQ(countRequests("query_question"), 1);
	EXPECT_TRUE(service().checkNewReply());
	EXPECT_TRUE(the<Functions>().isIconMarked(TownOffer::CustomerService));

	CustomerServiceUI::showDlg();
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("sprNotice"));

	tap("btnQuery");
	tick(0.2);
	EXPECT_FALSE(findVisibleNode("sprNotice"));
	EXPECT_EQ(countRequests("read_all"), 1);

	// Asking again shows that the site has stored the read mark and that it wasn't just hidden on
	// the client.
	service().query_question();
	tick(0.2);
	EXPECT_FALSE(service().checkNewReply());

	service().submit(3, "灯\"灭\\了");
	tick(1);
	// The newest question comes first. Its quote and backslash must survive being written into the
	// Lua table and parsed again.
	EXPECT_EQ(service().query_question_response.at(0).content, "灯\"灭\\了");
}

TEST_F(CustomerServiceTest, LongQuestionsAndRepliesFitTheirRows)
{
	constexpr float WIDTH = 580;
	// With requests failing, the tickets set below aren't replaced when the screen opens.
	httpStatus = 0;
	std::string question;
	for(int i = 0; i < 100; i++) // as long as the field allows
		question += "字";
	service().query_question_response = {{.type = 3, .content = question, .reply = question + question},
										 {.type = 3, .content = "字", .reply = "您好！\n\n字\n\n字\n\n祝愉快"}};
	CustomerServiceUI::showDlg();
	tick(0.5);
	tap("btnQuery");
	tick(0.2);
	for(int rowNumber : {1, 2}) {
		SCOPED_TRACE(rowNumber);
		const ListItem &row = *findList("nodeList").get_item(rowNumber);
		// Heights grow upwards and a label's position is its top edge. The large start value lets
		// the first label pass. The second must begin no higher than the first ends, and the last
		// must end inside the row.
		float lowerEdge = 1e9; // of the label above
		for(const char *name : {"ttfQuestion", "ttfAnswer"}) {
			const Label &label = *row.find<Label>(name);
			const float textHeight =
				breakIntoLines(decodeUtf8(label.text()), label.style(), WIDTH).size() * lineHeight(label.style());
			EXPECT_LE(textHeight, label.size().height + 1) << name;
			EXPECT_LE(label.position().y, lowerEdge) << name;
			lowerEdge = label.position().y - label.size().height;
		}
		EXPECT_GE(lowerEdge, 0);
	}
}

TEST_F(CustomerServiceTest, InputMethodTextIsShownBeforeItIsConfirmed)
{
	CustomerServiceUI::showDlg();
	tick(0.5);
	tap("edtContent");
	the<Input>().typeText("我的");
	the<Input>().composeText("");
	// Unconfirmed input appears behind the typed text. An empty composition, before or after it,
	// must leave the typed text alone.
	the<Input>().composeText("you jian");
	tick(0.1);
	EXPECT_EQ(CustomerServiceUI::getInstance()->node<Label>("ttfContent").text(), "我的you jian");

	the<Input>().composeText("");
	tick(0.1);
	EXPECT_EQ(CustomerServiceUI::getInstance()->node<Label>("ttfContent").text(), "我的");

	// Two characters and 98 more fill the field to its limit of 100, so the text being composed
	// finds no room and must not show up.
	the<Input>().typeText(std::string(98, '!'));
	the<Input>().composeText("you jian"); // a question has at most 100 characters
	tap("btnSubmit");
	EXPECT_EQ(CustomerServiceUI::getInstance()->node<Label>("ttfContent").text(), "我的" + std::string(98, '!'));
}

TEST_F(CustomerServicePictureTest, QuestionFormAndReplies)
{
	CustomerServiceUI::showDlg();
	tick(0.5);
	tap("menuItemTypeGame");
	// The label is filled directly and not by typing, so the hint has to be hidden by hand.
	CustomerServiceUI::getInstance()
		->node<Label>("ttfContent")
		.setText("第一章黑风关打通之后，宝箱没有弹出来，退出重进也没有。请帮忙看看。");
	CustomerServiceUI::getInstance()->node("ttfHint").setVisible(false);
	tick(0.1);
	savePicture("help_ask");

	tap("btnQuery");
	tick(0.3);
	savePicture("help_answers");
}
