/*
 * Looks up the schema for a record's command number, decodes the body into a message of that type
 * and passes it to the listeners for that command. An unknown number is logged and skipped.
 */
#include "server/ServerSocket.h"
#include "core/Log.h"
#include "engine/Errors.h"
#include "net/SchemaCatalogue.h"

void ServerSocket::handleSocketData(const std::vector<HostRecord> &records)
{
	for(auto &record : records)
		callSafely([&] { handleMessage(record); });
}

void ServerSocket::handleMessage(const HostRecord &record)
{
	cclog("[Protocol] message %d len %d", record.cmd, record.len);
	const Schema *schema = the<SchemaCatalogue>().findClientSchema(record.cmd);
	if(!schema)
		return ccerr("unrecognized cmd %d", record.cmd);
	const MessagePtr message = schema->make();
	decode(*schema, record.data, message.get());

	// A listener may add another one, which only receives later messages.
	auto &messageListeners = listeners[record.cmd];
	const size_t currentCount = messageListeners.size();
	// Adding to a deque doesn't move its elements, so a listener that adds another one stays in
	// place while it runs.
	for(size_t i = 0; i < currentCount; i++)
		callSafely([&] { messageListeners[i](message.get()); });
}

void ServerSocket::send(const Schema &schema, const void *message)
{
	std::string frame;
	encode(schema, message, frame);
	if(send_socket_data)
		send_socket_data(frame);
}
