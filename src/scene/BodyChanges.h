#pragma once
#include "net/ObjId.h"
#include <deque>
#include <memory>
#include <optional>

class MainRole;
class Obj;

// Gives the hero and other players new bodies, for example that of a monster. Changes are requested while objects act,
// and carried out once all objects have acted.
class BodyChanges {
public:
	// Between two scenes, the hero's body changes at once. After `seconds`, he gets his own body back.
	void mainRoleChangeBody(std::shared_ptr<MainRole> newBody, std::optional<double> seconds = {});
	void otherRoleChangeBody(Obj &last, std::shared_ptr<Obj> newBody);
	void apply(); // call after all objects have acted; changes the body of at most one other player

private:
	struct HeroBody {
		std::shared_ptr<MainRole> body;
		std::optional<double> seconds; // until the hero gets his own body back
	};
	struct OtherBody {
		ObjId id;
		std::shared_ptr<Obj> body;
	};
	static void changeHeroBody(const HeroBody &next);
	static void changeOtherBody(const OtherBody &next);

	std::optional<HeroBody> nextHeroBody;
	std::deque<OtherBody> nextOtherBodies;
};
