/*
 * Loads the settings of a particle system from a plist and plays it. `load` turns the file's keys
 * into a ParticleStyle. After that, `update` creates the particles that are due, moves those in
 * flight and removes the expired ones, while `draw` mixes their size, colour and opacity by age.
 * Both work on `flying`, and `draw` relies on `update` having removed the expired particles.
 */
#include "engine/Particles.h"
#include "engine/Files.h"
#include "engine/Layout.h"
#include "engine/Painter.h"
#include "engine/Runtime.h"
#include "engine/Signal.h"
#include <cstdlib>
#include <pugixml.hpp>
#include <random>

namespace {
constexpr size_t MAX_PARTICLES = 2000;
constexpr float MIN_LIFE = 0.05f; // seconds

// Particles have their own random numbers, so they don't change those of the game.
struct ParticleChance {
	std::minstd_rand engine;
	float around(float middle, float spread)
	{
		return middle + spread * std::uniform_real_distribution<float>(-1, 1)(engine);
	}
};
}

Particles::Particles(ParticleStyle style) : style(std::move(style))
{
	enableUpdates(true);
}

std::shared_ptr<Particles> Particles::load(const std::string &file)
{
	const std::string path = the<Files>().findPath(file);
	pugi::xml_document document;
	if(path.empty() || !document.load_file(path.c_str()))
		return nullptr;

	// In a plist, a key's value is the element right after it, so keys and values are siblings.
	std::map<std::string, std::string> values;
	for(pugi::xml_node key : document.child("plist").child("dict").children("key"))
		values[key.text().get()] = key.next_sibling().text().get();
	// If the file has no size either, both texts stay empty and readNumber keeps the defaults.
	values.try_emplace("endSize", values["size"]); // by default the size doesn't change
	values.try_emplace("endColor", values["color"]);

	ParticleStyle style;
	// Leaves the default value if the file has no valid number for the key.
	const auto readNumber = [&](const char *key, float &setting) {
		const float number = std::strtof(values[key].c_str(), nullptr);
		if(!values[key].empty() && std::isfinite(number))
			setting = number;
	};
	const std::pair<const char *, float *> numbers[] = {{"rate", &style.rate},
														{"life", &style.life},
														{"lifeSpread", &style.lifeSpread},
														{"speed", &style.speed},
														{"speedSpread", &style.speedSpread},
														{"angle", &style.angle},
														{"angleSpread", &style.angleSpread},
														{"areaX", &style.area.x},
														{"areaY", &style.area.y},
														{"gravityX", &style.gravity.x},
														{"gravityY", &style.gravity.y},
														{"size", &style.size},
														{"endSize", &style.endSize},
														{"duration", &style.duration}};
	for(auto &[key, setting] : numbers)
		readNumber(key, *setting);

	float opacity = style.opacity, endOpacity = style.endOpacity, light = 0;
	readNumber("opacity", opacity);
	readNumber("endOpacity", endOpacity);
	readNumber("light", light);
	// Clamped while still a float: the fields are integers, and converting a number that doesn't
	// fit is undefined.
	style.opacity = std::clamp(opacity, 0.0f, 255.0f);
	style.endOpacity = std::clamp(endOpacity, 0.0f, 255.0f);
	style.additive = light != 0;

	style.color = the<LayoutStyles>().color(values["color"]);
	style.endColor = the<LayoutStyles>().color(values["endColor"]);
	style.picture = the<Frames>().findOrLoad(values["picture"]);
	return std::make_shared<Particles>(std::move(style));
}

void Particles::addParticle()
{
	auto &chance = the<ParticleChance>();
	// Angles run clockwise but y points up, hence the minus: an angle of 90 gives a sine of -1, so
	// the particle flies down.
	const float radians = -chance.around(style.angle, style.angleSpread) * 3.14159265f / 180;
	const float speed = chance.around(style.speed, style.speedSpread);
	// The minimum life keeps `draw` from dividing by zero when the spread is as large as the life.
	flying.push_back({.at = {chance.around(0, style.area.x), chance.around(0, style.area.y)},
					  .speed = {std::cos(radians) * speed, std::sin(radians) * speed},
					  .age = 0,
					  .life = std::max(MIN_LIFE, chance.around(style.life, style.lifeSpread))});
}

void Particles::update(double dt)
{
	time += dt;

	const bool isEmitting = style.duration < 0 || time < style.duration;
	if(isEmitting)
		pendingParticles += dt * style.rate;
	// After a long frame, at most MAX_PARTICLES are due at once.
	pendingParticles = std::min<double>(pendingParticles, MAX_PARTICLES);
	// At a rate of 100, a frame of 0.016 seconds adds 1.6: one particle appears and 0.6 is kept.
	// While `flying` is full, due particles are dropped, not saved up.
	while(pendingParticles >= 1) {
		if(flying.size() < MAX_PARTICLES)
			addParticle();
		pendingParticles--;
	}

	for(auto &particle : flying) {
		particle.age += dt;
		particle.speed = particle.speed + style.gravity * dt;
		particle.at = particle.at + particle.speed * dt;
	}
	std::erase_if(flying, [](auto &it) { return it.age >= it.life; });

	if(isEmitting || !flying.empty())
		return;
	// Updates are switched off first, so the end is reported once and not in every frame.
	enableUpdates(false);
	callIfSet(onEnd);
}

void Particles::draw(Painter &painter, const Transform &world)
{
	if(!style.picture)
		return;
	for(auto &particle : flying) {
		// From 0 to 1, since `update` removes particles that reach their life. The mixed colours
		// therefore fit into a byte.
		const float ageShare = particle.age / particle.life;
		const auto mix = [&](float from, float to) { return from + (to - from) * ageShare; };
		const float size = mix(style.size, style.endSize);
		const Rgb color{uint8_t(mix(style.color.r, style.endColor.r)), uint8_t(mix(style.color.g, style.endColor.g)),
						uint8_t(mix(style.color.b, style.endColor.b))};
		const int opacity = effectiveOpacity() * mix(style.opacity, style.endOpacity) / 255;
		painter.drawPicture(*style.picture, {particle.at.x - size / 2, particle.at.y - size / 2, size, size}, world,
							{.color = color, .opacity = opacity, .additive = style.additive});
	}
}
