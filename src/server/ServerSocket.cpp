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
	auto &calls = listeners[record.cmd];
	// A listener may add another one, which only receives later messages.
	for(size_t i = 0, known = calls.size(); i < known; i++)
		callSafely([&] { calls[i](message.get()); });
}

void ServerSocket::send(const Schema &schema, const void *message)
{
	std::string frame;
	encode(schema, message, frame);
	if(send_socket_data)
		send_socket_data(frame);
}
