/*
 * Connects the question form and the ticket list with CustomerServiceController. The label, not
 * the input, holds the typed text: the input takes it over when typing begins, copies changes back
 * and is emptied at the end. Submitting clears the form at once, and a failed question returns
 * through an event or when the screen opens. Query responses refill the list.
 */
#include "features/customerservice/CustomerServiceUI.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "core/WallClock.h"
#include "engine/EditBox.h"
#include "engine/Input.h"
#include "features/customerservice/CustomerServiceController.h"
#include "ui/FloatingMsg.h"
#include "ui/UnwantedTaps.h"

namespace {
// No topic may have the number 0, which stands for no choice.
constexpr struct {
	int topic; // the number that the customer service uses
	const char *handler, *button, *light;
} TOPICS[] = {{1, "onMenuItemTypeRecharge", "menuItemTypeRecharge", "sprTypeRecharge"},
			  {2, "onMenuItemTypeAccount", "menuItemTypeAccount", "sprTypeAccount"},
			  {3, "onMenuItemTypeGame", "menuItemTypeGame", "sprTypeGame"},
			  {4, "onMenuItemTypeOther", "menuItemTypeOther", "sprTypeOther"}};

std::string formatDate(double seconds)
{
	const std::tm time = WallClock::localTime(seconds);
	// std::tm counts years from 1900 and months from 0, so March 2024 is stored as 124 and 2.
	return text("common.date_time", time.tm_year + 1900, time.tm_mon + 1, time.tm_mday, time.tm_hour, time.tm_min);
}

// Places the answer below the question, and shrinks the text of both if they are too long for the row.
void fitQuestionAndAnswer(Label &question, Label &answer)
{
	constexpr float GAP = 8, BOTTOM_MARGIN = 12, MIN_FONT_SIZE = 14;
	// Read before the loop moves the answer. Otherwise each smaller font would start from the
	// position of the previous attempt.
	const float usualY = answer.position().y;
	for(TextStyle style = question.style();; style.size--) {
		question.setStyle(style);
		answer.setStyle(style);
		// Both positions are upper edges, measured from the bottom of the row. With a question at
		// 150 that is 50 high, 92 remain below it. An answer 70 high needs 82, so a usual position
		// of 60 is raised to 82 and fits. An answer 90 high needs 102, so the font shrinks.
		const float neededHeight = answer.size().height + BOTTOM_MARGIN;
		const float heightBelowQuestion = question.position().y - question.size().height - GAP;
		answer.setY(std::min(std::max(usualY, neededHeight), heightBelowQuestion));
		if(neededHeight <= heightBelowQuestion)
			return;
		// Ends the loop at the smallest font. In the example, the answer is limited to a height of
		// 92 - 12 = 80.
		if(style.size <= MIN_FONT_SIZE)
			return answer.setFixedSize({answer.size().width, heightBelowQuestion - BOTTOM_MARGIN});
	}
}
}

void CustomerServiceUI::initUI()
{
	auto &controller = the<CustomerServiceController>();
	for(auto &row : TOPICS)
		onButton(row.handler, [this, topic = row.topic] { selectTopic(topic); });
	// Matches no row, so all topics start unselected.
	selectTopic(0);
	showTypedTextInLabel();
	onButton("onSubmit", [this, taps = DoubleTapFilter()] {
		if(taps.acceptTap()) // a second tap would send the question again
			onSubmit();
	});

	tickets =
		&List<Ticket>::createIn(node("nodeList"), {.repeat_y = 2, .direction = DIRECTION_VERTICAL, .extra_height = 30});
	// Set before showTickets gives the list its data.
	tickets->renderItemHandler = [this](ListItem &cell, const Ticket &ticket) { renderTicket(cell, ticket); };
	showTickets();

	constexpr int ANSWERS_TAB = 2;
	Tab({.items = nodes<MenuItem>({"btnSubmit", "btnQuery"}),
		 .labels = nodes<Label>({"ttfSubmit", "ttfQuery"}),
		 .views = nodes({"nodeSubmit", "nodeQuery"}),
		 .clickHandler = [&controller, this](int tab, int) {
			 if(tab != ANSWERS_TAB)
				 return;
			 // Saves a request when there is nothing to mark as read.
			 if(controller.checkNewReply())
				 controller.read_all();
			 // Hidden without waiting for the service. If marking fails, the tickets stay unread
			 // and the next showTickets shows the notice again.
			 node("sprNotice").setVisible(false);
		 }});

	keepSubscription(the<Event>().Register(ON_CUSTOMER_SERVICE_QUERY_RESPONSE, [this] { showTickets(); }));
	keepSubscription(the<Event>().Register(ON_CUSTOMER_SERVICE_SUBMIT_FAILED, [this] { restoreFailedQuestion(); }));
	// Handles a question that failed while the screen was closed. Later failures arrive through
	// the event.
	restoreFailedQuestion();
	controller.query_question();
}

void CustomerServiceUI::selectTopic(int topic)
{
	chosenTopic = topic;
	for(auto &row : TOPICS) {
		node<MenuItem>(row.button).setSelected(row.topic == topic);
		node(row.light).setVisible(row.topic == topic);
	}
}

// The player types into an invisible input of one line. A label shows the text on as many lines as it needs.
void CustomerServiceUI::showTypedTextInLabel()
{
	auto &input = node<EditBox>("edtContent");
	auto &label = node<Label>("ttfContent");
	input.setOpacity(0);
	input.passOpacityToChildren(true);
	input.onEvent = [&input, &label, this](EditBox::Event event) {
		// The input was emptied when typing last ended, so it gets the text back and the player
		// can continue it.
		if(event == EditBox::Event::began)
			input.setText(label.text());
		else
			// Also needed when typing ends: the label may still show composed text that didn't fit into the input.
			label.setText(input.text());
		// Must come after the label has taken over the text, or the text would be lost.
		if(event == EditBox::Event::ended)
			input.setText("");
		node("ttfHint").setVisible(label.text().empty() && !input.isFocused());
	};
	// Shows text that is still being composed behind the input's own: "ab" and a composed "c" give
	// "abc". The next input event replaces this with the input's text alone.
	keepSubscription(the<Input>().onComposing.connect([&input, &label](const std::string &composedText) {
		if(input.isFocused())
			label.setText(input.text() + composedText);
	}));
}

void CustomerServiceUI::onSubmit()
{
	auto &label = node<Label>("ttfContent");
	// Text that consists only of spaces becomes empty and is refused. A refusal leaves the form as
	// it is.
	const std::string question = trim(label.text());
	if(!chosenTopic)
		return showFailMsg(text("customer_service.submit_err_choose_type"));
	if(question.empty())
		return showFailMsg(text("customer_service.submit_err_empty_content"));

	// The form is cleared before the service has answered. The topic stays chosen for a further
	// question.
	the<CustomerServiceController>().submit(chosenTopic, question);
	node<EditBox>("edtContent").setText("");
	label.setText("");
	node("ttfHint").setVisible(true);
}

// Lets the player try again without typing the question again. If he is already writing another one, the old one
// returns when the screen is opened the next time.
void CustomerServiceUI::restoreFailedQuestion()
{
	// A reference, so that the exchange below empties the controller's field and the question
	// returns only once.
	std::string &question = the<CustomerServiceController>().failedQuestion;
	auto &label = node<Label>("ttfContent");
	if(question.empty() || !label.text().empty() || node<EditBox>("edtContent").isFocused())
		return;
	label.setText(std::exchange(question, {}));
	node("ttfHint").setVisible(false);
}

void CustomerServiceUI::showTickets()
{
	const auto &controller = the<CustomerServiceController>();
	tickets->set_data(controller.query_question_response);
	node("ttfNoQuestionTips").setVisible(controller.query_question_response.empty());
	node("sprNotice").setVisible(controller.checkNewReply());
}

void CustomerServiceUI::renderTicket(ListItem &cell, const Ticket &ticket)
{
	Layout &form = cell.load("ui/customer_service_item");
	const std::string topic = text("customer_service.type_str_" + std::to_string(ticket.type));
	const std::string title = text("customer_service.query_response_item.title", formatDate(ticket.submit_time), topic);
	form.node<Label>("ttfTitle").setText(std::to_string(cell.get_cell_id()) + ". " + title);

	auto &question = form.node<Label>("ttfQuestion"), &answer = form.node<Label>("ttfAnswer");
	question.setText(text("customer_service.query_response_item.content", ticket.content));
	if(ticket.reply.empty())
		answer.setText(text("customer_service.query_response_item.default_reply"));
	else
		answer.setText(text("customer_service.query_response_item.reply", ticket.reply));
	// Needs both texts to be set, because it measures their heights.
	fitQuestionAndAnswer(question, answer);
}
