/*
 * Uploads purchase receipts one at a time. A request fills the queue, then uploadNext and
 * uploadReceipt alternate through the HTTP callback and a short pause until the queue is used up.
 * `state` makes sure that only one such run is active.
 */
#include "app/phone/ReceiptUpload.h"
#include "app/PlatformSdk.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "engine/Http.h"
#include <utility>

namespace {
std::string idText(const Literal &value) // an id may come as a number
{
	return value.kind() == Literal::Kind::number ? numberToText(value.num()) : value.text();
}
}

void ReceiptUpload::enable()
{
	enabled = true;
	sendClientSidePurchaseReceiptsToServer();
}

void ReceiptUpload::sendClientSidePurchaseReceiptsToServer()
{
	if(!enabled)
		return;
	if(state != idle) {
		// However many requests come in during a run, they lead to one more run. It reads the
		// receipts afresh, so it also finds those that were added after fillQueue.
		state = sendingOnceMore;
		return;
	}
	state = sending;
	fillQueue();
	uploadNext();
}

void ReceiptUpload::fillQueue()
{
	const Literal receipts = the<PlatformSdk>().get_all_purchase_receipts();
	// The key of each entry is the receipt itself. Entries without a server or player id are left
	// out.
	for(auto &[receipt, ids] : receipts.namedEntries())
		if(ids["serverId"] && ids["playerId"])
			queue.push_back(fillPlaceholders(
				"serverId=%s&playerId=%s&transactionId=%s&receipt=%s",
				{idText(ids["serverId"]), idText(ids["playerId"]), idText(ids["transactionId"]), receipt}));
}

void ReceiptUpload::uploadNext()
{
	// With two receipts, positions 1 and 2 upload and position 3 ends the run. An empty queue ends
	// it at once.
	position++;
	if(position <= queue.size())
		return uploadReceipt(queue[position - 1]);

	queue.clear();
	position = 0;
	// Must be read before the state is reset, and the state must be idle before the next call,
	// which would otherwise only note another request.
	const bool mustSendOnceMore = state == sendingOnceMore;
	state = idle;
	if(mustSendOnceMore)
		sendClientSidePurchaseReceiptsToServer();
}

void ReceiptUpload::uploadReceipt(const std::string &body)
{
	constexpr int TIMEOUT_SECONDS = 15;
	constexpr double PAUSE_SECONDS = 0.01; // between two uploads
	const std::string &url = the<GameCfg>().purchaseNotificationURL;
	cclog("handleOneReceipt url=%s", url);
	const auto onComplete = [this](const HttpAnswer &answer) {
		if(answer.status == 200)
			onUploadAnswer(answer.body);
		else
			cclog("handleOneReceipt error");
		// The next receipt follows after a failure, too, so one bad answer doesn't stop the rest.
		the<Scheduler>().delayCall([this] { uploadNext(); }, PAUSE_SECONDS);
	};
	the<Http>().perform({.url = url, .post = body, .timeoutSeconds = TIMEOUT_SECONDS, .complete = onComplete});
}

void ReceiptUpload::onUploadAnswer(const std::string &answer)
{
	const auto handledIds = parseReturnStatement(answer);
	if(!handledIds)
		return cclog("handleOneReceipt parse error");
	for(const Literal &id : handledIds->list()) {
		if(!id)
			return;
		if(id.kind() == Literal::Kind::text || id.kind() == Literal::Kind::number)
			the<PlatformSdk>().purchase_receipts_handled(idText(id));
	}
}
