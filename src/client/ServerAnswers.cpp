/*
 * The first poll after a tap sends two heartbeats, and each reply lowers missingReplies. Waiting
 * ends when none are missing or the connection is lost or replaced.
 */
#include "client/ServerAnswers.h"
#include "net/GameSocket.h"
#include "net/messages/pt_10.h"
#include "scene/Game.h"

bool ServerAnswers::continueWaiting()
{
	if(mustSendHeartbeats) {
		mustSendHeartbeats = false;
		sendHeartbeats();
	}
	const auto &socket = the<GameSocket>();
	const bool isSameConnection = connectionNumber == socket.connectionNumber();
	// Replies to other heartbeats can push the counter below zero, so it is compared with > 0.
	return missingReplies > 0 && isSameConnection && socket.get_socket_state() == Connection::connected;
}

void ServerAnswers::sendHeartbeats()
{
	constexpr int HEARTBEATS = 2;
	auto &socket = the<GameSocket>();
	if(socket.get_socket_state() != Connection::connected || !the<Game>().getMainRole())
		return;
	if(!isSubscribed) {
		isSubscribed = true;
		socket.on<HeartbeatAnswered>([this] { missingReplies--; });
	}
	connectionNumber = socket.connectionNumber();
	missingReplies = HEARTBEATS;
	for(int i = 0; i < HEARTBEATS; i++)
		socket.send(SendHeartbeat{});
}
