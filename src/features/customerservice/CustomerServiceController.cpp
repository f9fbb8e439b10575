/*
 * Exchanges questions and answers with a web service through URLs. Submitted questions wait in a
 * queue that a timer empties one at a time. Queries parse their answers into public fields, which
 * the screen reads when an event announces them. An accepted question starts a new query, so that
 * the tickets include it. One pending flag for each kind of request keeps a second one from
 * starting meanwhile.
 */
#include "features/customerservice/CustomerServiceController.h"
#include "app/PlatformSdk.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "engine/Http.h"
#include "features/customerservice/CustomerServiceUI.h"
#include "features/role/RoleController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"

namespace {
// A new Action needs its name at the same position, or requests go out under the wrong name.
constexpr const char *ACTION_NAMES[] = {"submit", "query_contact_info", "query_question", "read_all"}; // by Action
constexpr int HTTP_OK = 200;

std::string getOwnId()
{
	return std::to_string(the<RoleController>().getRoleID().value());
}
}

void CustomerServiceController::start()
{
	the<Screens>().registerScreen<CustomerServiceUI>();
	the<Functions>().registerCallbacks(TownOffer::CustomerService,
									   {.anythingToDo = [this] { return checkNewReply(); }});
	constexpr double QUEUE_INTERVAL = 0.5; // seconds between two checks of the queue
	submitTimer = the<Timers>().every(QUEUE_INTERVAL, [this](double) { submit_loop(); });
	the<GameSocket>().on<CustomerServiceAnswered>([this] { query_question(); });
	// The query contains the role's id, so it waits for the role's data.
	the<EventDispatcher>().addListener("ON_ROLE_INFO", [this] { query_question(); });
}

std::string CustomerServiceController::buildUrl(Action action, const std::vector<Field> &fields)
{
	// The configured URL must already contain a "?" and a parameter, because everything here is
	// appended with "&". Values are encoded so that a question like "a&b" stays one value,
	// "a%26b".
	std::string url = the<GameCfg>().customer_service_url + "&action=" + ACTION_NAMES[action];
	for(auto &[key, value] : fields)
		url += std::string("&") + key + "=" + urlencode(value);
	return url;
}

// The log doesn't show the URL, which contains the player's text.
void CustomerServiceController::sendRequest(Action action, const std::string &url,
											std::function<void(const HttpAnswer &)> onAnswer)
{
	// Checks the setting because the given URL is never empty: it contains at least the action.
	// The callback runs before this method returns, and the pending flag stays unchanged.
	if(the<GameCfg>().customer_service_url.empty()) // this build has no customer service
		return onAnswer({});

	constexpr int TIMEOUT_SECONDS = 30;
	const auto complete = [this, action, onAnswer = std::move(onAnswer)](const HttpAnswer &answer) {
		// Cleared after failures too, otherwise one failed request would block its kind for good.
		isPending[action] = false;
		onAnswer(answer);
	};
	// Set before the request starts, so that even an immediate answer leaves the flag cleared.
	isPending[action] = true;
	ccinfo("customer service: %s, %d bytes", ACTION_NAMES[action], url.size());
	the<Http>().perform({.url = url, .maxRedirects = 1, .timeoutSeconds = TIMEOUT_SECONDS, .complete = complete});
}

// ---------------------------------------------------------------- questions

void CustomerServiceController::submit(int type, const std::string &content)
{
	const auto &role = the<RoleController>();
	auto &device = the<PlatformSdk>();
	std::string url = buildUrl(submitting, {{"player_id", getOwnId()},
											{"player_sn", std::to_string(role.get_player_sn())},
											{"server_sn", std::to_string(role.get_server_num())},
											{"account_id", role.get_account_name()},
											{"platform", the<GameCfg>().platform},
											{"device_model", device.get_device_model()},
											{"device_os", device.get_device_os()},
											{"type", std::to_string(type)},
											{"content", content}});
	// The URL contains all fields, so the same text under another type counts as a new question.
	// Failed questions aren't in the log and can be sent again.
	if(submitLog.contains(url))
		return showFailMsg(text("customer_service.submit_err_duplicate"));
	submitQueue.push_back({std::move(url), content});
}

void CustomerServiceController::submit_loop()
{
	if(submitQueue.empty() || isPending[submitting])
		return;
	// Taken out before pop_front destroys the element. The callback keeps its own copy, since the
	// answer can come after this method has returned.
	const Question next = std::move(submitQueue.front());
	submitQueue.pop_front();
	sendRequest(submitting, next.url,
				[this, next](const HttpAnswer &answer) { onQuestionSubmitted(next, answer.status == HTTP_OK); });
}

void CustomerServiceController::onQuestionSubmitted(const Question &sentQuestion, bool accepted)
{
	if(!accepted) {
		ccinfo("CustomerServiceController submit error");
		// Stored before the event, because the screen reads it in its handler.
		failedQuestion = sentQuestion.content;
		the<Event>().Trigger(ON_CUSTOMER_SERVICE_SUBMIT_FAILED);
		return showFailMsg(text("customer_service.submit_err_curl"));
	}
	submitLog.insert(sentQuestion.url);
	query_question();
	showMsg(text("customer_service.submit_success"));
}

// ---------------------------------------------------------------- answers

template <class Response, class Kept>
void CustomerServiceController::queryAndStore(Action action, const std::vector<Field> &fields,
											  Response (*parse)(const std::string &), Kept &target)
{
	if(isPending[action])
		return;
	// The target is captured by reference and must outlive the request. The callers pass members
	// of this controller.
	sendRequest(action, buildUrl(action, fields), [=, &target](const HttpAnswer &answer) {
		// After a failed request or an unreadable answer, the earlier data stays and no event is
		// triggered.
		if(answer.status != HTTP_OK)
			return ccinfo("CustomerServiceController query error 1");
		auto response = parse(answer.body);
		if(!response)
			return ccinfo("CustomerServiceController query error 2");

		target = std::move(*response);
		the<Event>().Trigger(ON_CUSTOMER_SERVICE_QUERY_RESPONSE);
		if(action == question)
			the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
}

void CustomerServiceController::query_contact_info()
{
	queryAndStore(contact, {{"platform", the<GameCfg>().platform}}, parseContactInfo, query_contact_info_response);
}

void CustomerServiceController::query_question()
{
	queryAndStore(question, {{"player_id", getOwnId()}}, parseTickets, query_question_response);
}

void CustomerServiceController::read_all()
{
	if(isPending[reading])
		return;
	sendRequest(reading, buildUrl(reading, {{"player_id", getOwnId()}}), [this](const HttpAnswer &answer) {
		if(answer.status != HTTP_OK)
			return ccinfo("CustomerServiceController read_all error");
		ccinfo("CustomerServiceController read_all ok");
		// Changed only after the service has confirmed. After a failure the answers stay unread,
		// and opening the answers tab tries again.
		for(auto &ticket : query_question_response)
			ticket.unread = false;
	});
}

bool CustomerServiceController::checkNewReply() const
{
	// A ticket without an answer has the reply time 0 and doesn't count, even if it is marked as
	// unread.
	return std::any_of(query_question_response.begin(), query_question_response.end(),
					   [](auto &ticket) { return ticket.unread && ticket.reply_time > 0; });
}
