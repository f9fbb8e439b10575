#pragma once
#include "core/Event.h"
#include "engine/Timers.h"
#include "features/customerservice/Tickets.h"
#include <deque>
#include <set>

struct HttpAnswer;

inline constexpr EventName<> ON_CUSTOMER_SERVICE_QUERY_RESPONSE{"ON_CUSTOMER_SERVICE_QUERY_RESPONSE"};
inline constexpr EventName<> ON_CUSTOMER_SERVICE_SUBMIT_FAILED{"ON_CUSTOMER_SERVICE_SUBMIT_FAILED"};

// Sends the player's questions to the customer service, a separate web service, and fetches its answers.
class CustomerServiceController {
public:
	void start();

	void submit(int type, const std::string &content); // puts the question into a queue
	void query_contact_info();
	void query_question();
	void read_all(); // marks all answers as read
	bool checkNewReply() const;

	std::vector<Ticket> query_question_response;
	std::optional<ContactInfo> query_contact_info_response;
	std::string failedQuestion; // the last one that couldn't be sent, until the screen has put it back into its form

private:
	enum Action { submitting, contact, question, reading, ACTIONS };
	using Field = std::pair<const char *, std::string>;

	struct Question {
		std::string url, content;
	};

	static std::string buildUrl(Action action, const std::vector<Field> &fields);
	void sendRequest(Action action, const std::string &url, std::function<void(const HttpAnswer &)> onAnswer);
	void submit_loop();
	void onQuestionSubmitted(const Question &sentQuestion, bool accepted);
	template <class Response, class Kept>
	void queryAndStore(Action action, const std::vector<Field> &fields, Response (*parse)(const std::string &),
					   Kept &target);

	std::deque<Question> submitQueue;
	std::set<std::string> submitLog; // URLs of accepted questions, which can't be sent a second time
	bool isPending[ACTIONS] = {}; // whether a request of this kind is waiting for its answer
	Timer submitTimer;
};
