#pragma once

// The camera, and how the ground passes under it. It looks at one place only yet.
class MapView {
public:
	void follow(double /*dt*/) {} // each frame, where the hero goes
	void jump() {}				  // to where he is, at once
	void awaitLoop(int /*loop*/) {} // the endless stretch that begins as soon as he stands in it
	bool isNormal() const { return true; }
};
