#pragma once
#include "core/Event.h"
#include "engine/Geometry.h"
#include "harness/BattleRun.h"
#include <functional>
#include <memory>

class Role;

// Repeats battles between fighters from a table to compare them. Each round has a new scene.
class Simulator : public BattleRun {
protected:
	static constexpr double UNTIL_JOINED = 3, UNTIL_FIGHT = 5; // seconds since the start of a round

	void beginSimulation(const std::string &kind, const std::string &header);
	void startRound(int64_t scene); // the hero enters the scene one second later
	// Calls the function after this time, unless the round has ended by then.
	void delayCallWithinRound(double seconds, const std::function<void()> &callback);
	bool endRound(); // returns false if the round had already ended
	virtual std::string title() const; // shown when a round begins

	static std::shared_ptr<Role> addRoleToScene(int64_t id, const std::string &name, const CaseFighter &values,
												Vec2 position);
	// the numbers in the setting `simulator_parameter`; 0 for parts that aren't numbers
	static std::vector<int> readParameters();

	int roundCounter = 1;

private:
	int startedRounds = 0;
	bool isRoundRunning = false;
	Subscription sceneEntered, lifeChanged;
};
