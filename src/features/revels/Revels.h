#pragma once
#include "engine/Geometry.h"
#include "ui/widgets/Markup.h"
#include <functional>
#include <memory>
#include <vector>

class Node;

// Shared by the screens of all event games.

// Shows the latest prizes, the newest first, as a text that scrolls within the given node.
void showPrizeRecords(Node &parent, const std::vector<Markup> &records);

// Shows the result of a game: a word that crosses the screen around this point. Calls `onDone` at the end, even if the
// game's screen has closed meanwhile.
void playResultWord(const std::string &wordPicture, Vec2 middle, std::function<void()> onDone = {});

// Moves the node back and forth for as long as it exists. Each way takes `seconds`.
void startSwaying(Node &node, Vec2 distance, double seconds);

// Plays the click of a pointer that passes a field, unless the previous click was only a moment ago. An action of the
// node measures that pause, so the node must have no other actions.
void playTickSound(Node &pauseNode);

// A game's lock on the whole screen. The destructor releases it.
class GameLock {
public:
	~GameLock() { unlockScreen(); }
	void lockScreenUntilReply(); // locks for at most ten seconds
	void lockScreenForAnimation();
	void unlockScreen();

private:
	std::weak_ptr<Node> lock;
};
