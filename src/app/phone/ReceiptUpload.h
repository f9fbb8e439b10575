#pragma once
#include <string>
#include <vector>

// Uploads the receipts of store purchases to the operator, one after another. The phone then deletes the accepted ones.
// Only iOS keeps receipts.
class ReceiptUpload {
public:
	void enable(); // call this when the hero has entered the game; starts an upload
	void sendClientSidePurchaseReceiptsToServer();

private:
	// sendingOnceMore: during an upload another one was requested. It starts when the first one has ended.
	enum State { idle, sending, sendingOnceMore };
	void fillQueue();
	void uploadNext();
	void uploadReceipt(const std::string &body);
	void onUploadAnswer(const std::string &answer);

	bool enabled = false;
	State state = idle;
	std::vector<std::string> queue;
	size_t position = 0; // number of the receipt that is being uploaded, from 1
};
