#pragma once
#include <string>
#include <vector>

// Sends the receipts of the store's purchases to the operator, one after the other, and tells the phone which of them
// were taken, so that it can forget those. Only iOS keeps any.
class ReceiptUpload {
public:
	void enable(); // the role has arrived; and asks for an upload
	void sendClientSidePurchaseReceiptsToServer();

private:
	enum State { idle, sending, sendingOnceMore }; // asked meanwhile, however often: one more pass follows
	void fillQueue();
	void next();
	void post(const std::string &body);
	void handleAnswer(const std::string &answer);

	bool enabled = false;
	State state = idle;
	std::vector<std::string> queue;
	size_t position = 0; // of the body sent last, from 1
};
