#pragma once

// Without a display the game runs faster than the server answers. So a script waits after each tap until the server has
// answered everything: this class sends two heartbeats and waits for two replies. The first reply may belong to an
// earlier heartbeat.
class ServerAnswers {
public:
	// Call this after a tap. The heartbeats are sent by the next continueWaiting, because the game handles the tap only
	// after the script's turn.
	void startWaiting() { mustSendHeartbeats = true; }
	// Call this every frame. Returns false if the server has answered everything, or can't answer any more.
	bool continueWaiting();

private:
	void sendHeartbeats();

	bool mustSendHeartbeats = false, isSubscribed = false;
	int missingReplies = 0;
	int connectionNumber = 0; // of the connection on which the heartbeats were sent
};
