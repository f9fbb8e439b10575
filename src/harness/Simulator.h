#pragma once
#include "core/Event.h"
#include "engine/Geometry.h"
#include "harness/BattleRun.h"
#include <functional>
#include <memory>

class Role;

// A battle of fighters from a table, again and again, to see how they compare. Each round has a scene of its own.
class Simulator : public BattleRun {
protected:
	static constexpr double UNTIL_JOINED = 3, UNTIL_FIGHT = 5; // seconds of a round

	void begin(const std::string &kind, const std::string &header);
	void openRound(int64_t scene); // let in a second from now
	void after(double seconds, const std::function<void()> &call); // not when the round has ended by then
	bool closeRound(); // false when it had ended already
	virtual std::string title() const; // shown when a round begins

	static std::shared_ptr<Role> joinRole(int64_t id, const std::string &name, const CaseFighter &as, Vec2 at);
	static std::vector<int> parameters(); // of the settings; what is no number is 0

	int roundCounter = 1;

private:
	int opened = 0;
	bool fighting = false;
	Subscription sceneEntered, lifeChanged;
};
