#pragma once
#include "core/Enums.h"
#include "engine/Input.h"
#include "engine/Node.h"
#include "hud/Hud.h"
#include "hud/Huds.h"
#include <memory>
#include <set>

// An input device: it steers the hero and holds the buttons of the fighting HUD, which are named by their events.
class Hands {
public:
	virtual ~Hands() = default;
	virtual void steer(Vec2 way) = 0; // a zero vector releases the stick
	virtual void hold(EventType::Value button, bool on) = 0;
};

// Fingers on the screen. A mouse acts as a single finger.
class Fingers : public Hands {
public:
	explicit Fingers(bool mouse = false) : mouse(mouse) {}
	void steer(Vec2 way) override
	{
		const Vec2 stick = part(3000, 3100);
		touch(STICK, stick, way != Vec2());
		if(way != Vec2())
			the<Input>().touchMoved(numberOf(STICK), stick + way * (80 / std::max(way.length(), 1.f)));
	}
	void hold(EventType::Value button, bool on) override
	{
		touch(button, part(4000, button == EventType::eDropWeapon ? 1000 : 1000 + button), on);
	}

private:
	static constexpr int STICK = 100;
	static Vec2 part(int block, int tag)
	{
		return the<Huds>().at(HudKind::fighting)->block(block).findChild(tag)->localToWorld({});
	}
	int numberOf(int what) const { return mouse ? 0 : 1 + what; }
	void touch(int what, Vec2 at, bool on)
	{
		if(on && mouse && !down.contains(what) && !down.empty())
			touch(*down.begin(), at, false);
		if(on ? down.insert(what).second : down.erase(what) > 0)
			on ? the<Input>().touchBegan(numberOf(what), at) : the<Input>().touchEnded(numberOf(what), at);
	}
	const bool mouse;
	std::set<int> down;
};

// A keyboard or a gamepad. Neither has a button for the general's skill or for dropping a weapon.
class Keys : public Hands {
public:
	explicit Keys(bool pad) : pad(pad) {}
	void steer(Vec2 way) override
	{
		press(pad ? "left" : "a", way.x < -20);
		press(pad ? "right" : "d", way.x > 20);
		press(pad ? "down" : "s", way.y < -15);
		press(pad ? "up" : "w", way.y > 15);
	}
	void hold(EventType::Value button, bool on) override
	{
		constexpr const char *KEYS[] = {"j", "k", "l", "u", "i", "o"};
		constexpr const char *BUTTONS[] = {"buttonB", "buttonA", "buttonY", "buttonX", "rightTrigger", "rightShoulder"};
		press((pad ? BUTTONS : KEYS)[button - EventType::eAttack], on);
	}

private:
	void press(const std::string &key, bool on)
	{
		if(on ? !held.insert(key).second : !held.erase(key))
			return;
		auto &input = the<Input>();
		if(pad)
			on ? input.padDown(key) : input.padUp(key);
		else
			on ? input.keyDown(key) : input.keyUp(key);
	}
	const bool pad;
	std::set<std::string> held;
};
