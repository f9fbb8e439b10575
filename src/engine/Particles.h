#pragma once
#include "engine/Frames.h"
#include "engine/Node.h"

// What a system of particles does, from `particles/NAME.plist`. Spreads are added or taken off at random.
struct ParticleStyle {
	FramePtr picture;
	float rate = 10; // born a second
	float life = 1, lifeSpread = 0; // seconds
	float speed = 0, speedSpread = 0; // units a second
	float angle = 0, angleSpread = 0; // degrees, clockwise from the right
	Vec2 area; // half the width and height of where they are born
	Vec2 gravity; // units a second, a second
	float size = 16, endSize = 16;
	Rgb color, endColor;
	int opacity = 255, endOpacity = 0;
	float duration = -1; // seconds that it goes on; less than 0: for ever
	bool additive = false;
};

// Small pictures that are born, fly and fade. They move with the node.
class Particles : public Node {
public:
	explicit Particles(ParticleStyle style);
	static std::shared_ptr<Particles> load(const std::string &file); // null when there is none

	ParticleStyle style; // may be changed at any time
	size_t alive() const { return flying.size(); }
	std::function<void()> onEnd; // the last one is gone

protected:
	void update(double dt) override;
	void draw(Painter &painter, const Transform &world) override;

private:
	struct Particle {
		Vec2 at, speed;
		float age, life;
	};
	void bear();

	std::vector<Particle> flying;
	double time = 0, owed = 0;
};
