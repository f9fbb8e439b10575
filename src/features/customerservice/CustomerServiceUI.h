#pragma once
#include "features/customerservice/Tickets.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Tab.h"

// A letter to the customer service, and the answers to earlier ones.
class CustomerServiceUI : public Screen<CustomerServiceUI> {
public:
	static constexpr const char *NAME = "CustomerServiceUI";
	void initUI() override;

private:
	void choose(int type);
	void listenToInput();
	void onSubmit();
	void showAnswers();
	void renderTicket(ListItem &cell, const Ticket &ticket);

	List<Ticket> *tickets = nullptr;
	int chosen = 0; // what the question is about; 0 for nothing yet
};
