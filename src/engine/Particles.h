#pragma once
#include "engine/Frames.h"
#include "engine/Node.h"

// The settings of a particle system, from `particles/NAME.plist`. Values with a spread are random: they differ from the
// given value by up to the spread.
struct ParticleStyle {
	FramePtr picture;
	float rate = 10; // new particles per second
	float life = 1, lifeSpread = 0; // seconds
	float speed = 0, speedSpread = 0; // units a second
	float angle = 0, angleSpread = 0; // degrees, clockwise from the right
	Vec2 area; // half the width and height of the area where particles appear
	Vec2 gravity; // units per second squared
	float size = 16, endSize = 16;
	Rgb color, endColor;
	int opacity = 255, endOpacity = 0;
	float duration = -1; // seconds; less than 0 for no end
	bool additive = false;
};

// A particle system: small pictures that appear, fly and fade. They move with the node.
class Particles : public Node {
public:
	explicit Particles(ParticleStyle style);
	static std::shared_ptr<Particles> load(const std::string &file); // null if the file is missing or invalid

	ParticleStyle style; // may be changed at any time
	size_t particleCount() const { return flying.size(); }
	std::function<void()> onEnd; // called when the last particle is gone

protected:
	void update(double dt) override;
	void draw(Painter &painter, const Transform &world) override;

private:
	struct Particle {
		Vec2 at, speed;
		float age, life;
	};
	void addParticle();

	std::vector<Particle> flying;
	double time = 0; // seconds since the start
	double pendingParticles = 0; // particles that are due; the fraction is kept for the next frame
};
