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
	virtual void steer(Vec2 direction) = 0; // a zero vector releases the stick
	virtual void setButtonHeld(EventType::Value button, bool held) = 0;
};

// Fingers on the screen. A mouse acts as a single finger.
class Fingers : public Hands {
public:
	explicit Fingers(bool mouse = false) : mouse(mouse) {}
	void steer(Vec2 direction) override
	{
		const Vec2 stick = controlPosition(3000, 3100);
		setTouching(STICK, stick, direction != Vec2());
		if(direction != Vec2())
			the<Input>().touchMoved(fingerFor(STICK), stick + direction * (80 / std::max(direction.length(), 1.f)));
	}
	void setButtonHeld(EventType::Value button, bool held) override
	{
		setTouching(button, controlPosition(4000, button == EventType::eDropWeapon ? 1000 : 1000 + button), held);
	}

private:
	static constexpr int STICK = 100;
	static Vec2 controlPosition(int block, int tag)
	{
		return the<Huds>().at(HudKind::fighting)->blockWithTag(block).findChild(tag)->localToWorld({});
	}
	int fingerFor(int control) const { return mouse ? 0 : 1 + control; }
	void setTouching(int control, Vec2 at, bool touching)
	{
		const bool wasTouching = touchedControls.contains(control);
		if(touching && mouse && !wasTouching && !touchedControls.empty())
			setTouching(*touchedControls.begin(), at, false); // the mouse can only press one control
		if(touching == wasTouching)
			return;

		if(touching) {
			touchedControls.insert(control);
			the<Input>().touchBegan(fingerFor(control), at);
		} else {
			touchedControls.erase(control);
			the<Input>().touchEnded(fingerFor(control), at);
		}
	}
	const bool mouse;
	std::set<int> touchedControls;
};

// A keyboard or a gamepad. Neither has a button for the general's skill or for dropping a weapon.
class Keys : public Hands {
public:
	explicit Keys(bool pad) : pad(pad) {}
	void steer(Vec2 direction) override
	{
		setKeyPressed(pad ? "left" : "a", direction.x < -20);
		setKeyPressed(pad ? "right" : "d", direction.x > 20);
		setKeyPressed(pad ? "down" : "s", direction.y < -15);
		setKeyPressed(pad ? "up" : "w", direction.y > 15);
	}
	void setButtonHeld(EventType::Value button, bool held) override
	{
		constexpr const char *KEYS[] = {"j", "k", "l", "u", "i", "o"};
		constexpr const char *BUTTONS[] = {"buttonB", "buttonA", "buttonY", "buttonX", "rightTrigger", "rightShoulder"};
		setKeyPressed((pad ? BUTTONS : KEYS)[button - EventType::eAttack], held);
	}

private:
	void setKeyPressed(const std::string &key, bool pressed)
	{
		const bool wasPressed = pressedKeys.contains(key);
		if(pressed == wasPressed)
			return;

		auto &input = the<Input>();
		if(pressed) {
			pressedKeys.insert(key);
			pad ? input.padDown(key) : input.keyDown(key);
		} else {
			pressedKeys.erase(key);
			pad ? input.padUp(key) : input.keyUp(key);
		}
	}
	const bool pad;
	std::set<std::string> pressedKeys;
};
