#include "features/customerservice/CustomerServiceUI.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "core/WallClock.h"
#include "engine/EditBox.h"
#include "engine/Input.h"
#include "features/customerservice/CustomerServiceController.h"
#include "ui/FloatingMsg.h"
#include "ui/SecondTap.h"

namespace {
constexpr int ANSWERS = 2, MOST_TYPES = 4;
constexpr float EXTRA = 30;

// The topics. The customer service numbers them in this order, from 1.
constexpr struct {
	const char *handler, *button, *light;
} TYPES[MOST_TYPES] = {{"onMenuItemTypeRecharge", "menuItemTypeRecharge", "sprTypeRecharge"},
					   {"onMenuItemTypeAccount", "menuItemTypeAccount", "sprTypeAccount"},
					   {"onMenuItemTypeGame", "menuItemTypeGame", "sprTypeGame"},
					   {"onMenuItemTypeOther", "menuItemTypeOther", "sprTypeOther"}};

std::string formatDate(double seconds)
{
	const std::tm time = WallClock::localTime(seconds);
	return text("common.date_time", time.tm_year + 1900, time.tm_mon + 1, time.tm_mday, time.tm_hour, time.tm_min);
}

// Places the answer below the question, and shrinks the text of both if they are too long for the row.
void fitQuestionAndAnswer(Label &question, Label &answer)
{
	constexpr float GAP = 8, FOOT = 12, SMALLEST = 14;
	const float top = answer.position().y;
	for(TextStyle style = question.style();; style.size--) {
		question.setStyle(style);
		answer.setStyle(style);
		const float below = question.position().y - question.size().height - GAP, needs = answer.size().height + FOOT;
		answer.setY(std::min(std::max(top, needs), below));
		if(needs <= below)
			return;
		if(style.size <= SMALLEST)
			return answer.setFixedSize({answer.size().width, below - FOOT});
	}
}
}

void CustomerServiceUI::initUI()
{
	auto &controller = the<CustomerServiceController>();
	for(int type = 1; type <= MOST_TYPES; type++)
		onButton(TYPES[type - 1].handler, [this, type] { selectTopic(type); });
	selectTopic(0);
	showTypedTextInLabel();
	onButton("onSubmit", [this, taps = SecondTap()] {
		if(!taps.isSecondTap()) // a second tap would send the question again
			onSubmit();
	});
	tickets = &List<Ticket>::createIn(node("nodeList"),
									  {.repeat_y = 2, .direction = DIRECTION_VERTICAL, .extra_height = EXTRA});
	tickets->renderItemHandler = [this](ListItem &cell, const Ticket &ticket) { renderTicket(cell, ticket); };
	showTickets();
	Tab({.items = nodes<MenuItem>({"btnSubmit", "btnQuery"}),
		 .labels = nodes<Label>({"ttfSubmit", "ttfQuery"}),
		 .views = nodes({"nodeSubmit", "nodeQuery"}),
		 .clickHandler = [&controller, this](int tab, int) {
			 if(tab != ANSWERS)
				 return;
			 if(controller.checkNewReply())
				 controller.read_all();
			 node("sprNotice").setVisible(false);
		 }});
	keepSubscription(the<Event>().Register(ON_CUSTOMER_SERVICE_QUERY_RESPONSE, [this] { showTickets(); }));
	controller.query_question();
}

void CustomerServiceUI::selectTopic(int topic)
{
	chosenTopic = topic;
	for(int i = 1; i <= MOST_TYPES; i++) {
		node<MenuItem>(TYPES[i - 1].button).setSelected(i == topic);
		node(TYPES[i - 1].light).setVisible(i == topic);
	}
}

// The player types into an invisible input of one line. A label shows the text on as many lines as it needs.
void CustomerServiceUI::showTypedTextInLabel()
{
	auto &input = node<EditBox>("edtContent");
	auto &letter = node<Label>("ttfContent");
	input.setOpacity(0);
	input.passOpacityToChildren(true);
	input.onEvent = [&input, &letter, this](EditBox::Event event) {
		if(event == EditBox::Event::began)
			input.setText(letter.text());
		else
			// Also needed when typing ends: the label may still show composed text that didn't fit into the input.
			letter.setText(input.text());
		if(event == EditBox::Event::ended)
			input.setText("");
		node("ttfHint").setVisible(letter.text().empty() && !input.isFocused());
	};
	keepSubscription(the<Input>().onComposing.connect([&input, &letter](const std::string &unfinished) {
		if(input.isFocused())
			letter.setText(input.text() + unfinished);
	}));
}

void CustomerServiceUI::onSubmit()
{
	auto &letter = node<Label>("ttfContent");
	const std::string question = trim(letter.text());
	if(!chosenTopic)
		return showFailMsg(text("customer_service.submit_err_choose_type"));
	if(question.empty())
		return showFailMsg(text("customer_service.submit_err_empty_content"));
	the<CustomerServiceController>().submit(chosenTopic, question);
	node<EditBox>("edtContent").setText("");
	letter.setText("");
	node("ttfHint").setVisible(true);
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
	const std::string item = "customer_service.query_response_item.";
	Layout &form = cell.load("ui/customer_service_item");
	form.node<Label>("ttfTitle")
		.setText(std::to_string(cell.get_cell_id()) + ". " +
				 text(item + "title", formatDate(ticket.submit_time),
					  text("customer_service.type_str_" + std::to_string(ticket.type))));
	auto &question = form.node<Label>("ttfQuestion"), &answer = form.node<Label>("ttfAnswer");
	question.setText(text(item + "content", ticket.content));
	answer.setText(ticket.reply.empty() ? text(item + "default_reply") : text(item + "reply", ticket.reply));
	fitQuestionAndAnswer(question, answer);
}
