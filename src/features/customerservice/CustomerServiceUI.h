#pragma once
#include "features/customerservice/Tickets.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

// A form for a question to the customer service, and a list of earlier questions with their answers.
class CustomerServiceUI : public Screen<CustomerServiceUI> {
public:
	static constexpr const char *NAME = "CustomerServiceUI";
	void initUI() override;

private:
	void selectTopic(int topic);
	void showTypedTextInLabel();
	void onSubmit();
	void restoreFailedQuestion();
	void showTickets();
	void renderTicket(ListItem &cell, const Ticket &ticket);

	List<Ticket> *tickets = nullptr;
	int chosenTopic = 0; // topic of the question; 0 while none is chosen
};
