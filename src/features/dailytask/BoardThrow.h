#pragma once

class Node;

// The throw on the board's screen. It begins with the request to the server and ends after the event of the reached
// cell. Meanwhile the dice buttons are hidden, and DailyTaskController holds back the announcements of new levels.
class BoardThrow {
public:
	// `piece` is the player's piece on the board.
	BoardThrow(Node &diceButtons, Node &piece) : diceButtons(diceButtons), piece(piece) {}

	void beginWithTimeout(); // for a request: the throw ends by itself if the server doesn't reply
	void begin(); // without a timeout; also stops the timeout of a throw that has already begun
	void end();

private:
	Node &diceButtons; // also runs the timeout
	Node &piece;
};
