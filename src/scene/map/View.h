#pragma once
#include "core/Enums.h"
#include "engine/Node.h"

// One way to look at a map: where the camera stands, and how the ground passes below it. It takes along what it added
// to the game's layers.
//
// Places and sizes on the map are in its own units; the screen shows them `scale()` times as large.
class View {
public:
	virtual ~View() = default;
	virtual void follow(double dt) = 0; // one frame

protected:
	static constexpr int BACKGROUNDS = 5;

	static Node &gameLayer();
	static Node &layer(int depth); // LayerOrder
	static Node &background(int number); // from 1
	static Size screen();
	static float scale();
	static Size mapSize();
	static float backgroundWidth(int number);

	// Where the game layer stands when the screen shows this place in its middle, but nothing beyond the map's edges or
	// these.
	static Vec2 lookingAt(Vec2 place, float left, float right);
	static Vec2 focus(); // the hero, or what a story shows
	// Backgrounds pass the slower the narrower they are: their speed as a share of the ground's. One that isn't wider
	// than the screen doesn't pass.
	static float passes(int number);
	static float backgroundX(int number, float cameraX); // so that it passes at that speed
};

// The ground and the backgrounds leave the screen to the left, and rest when they are gone.
class Leaving {
public:
	void move(int which, Node &layer, float by, float width); // 0 for the ground, or a background's number
	bool gone(int which) const { return left & 1u << which; }

private:
	unsigned left = 0;
};

// Two of one width take turns behind what comes ahead of them: which has left the screen at `edge` jumps behind the other.
// Each is placed by what it follows. Moved by itself it would drift off, and a dark line show between them.
void passInTurn(Node &one, Node &other, const Node *ahead, float by, float edge);
