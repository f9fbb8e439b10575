#pragma once
#include "core/Enums.h"
#include "engine/Geometry.h"
#include <map>
#include <optional>
#include <string>

class Monster;
class SkillEffect;
enum class Ended;

// What the map's object, or the server, says of a monster's beginning: its properties, all as text.
using SceneConfig = std::map<std::string, std::string>;

// Where somebody jumps in from, and to.
struct JumpWay {
	Vec2 from, to;
};

// How a monster comes into the fight. Some stand there; others wait, seen or hidden, until they see whom they go for,
// and then walk, jump or fall in.
class Entrance {
public:
	explicit Entrance(Monster &me) : me(me) {}

	void prepare(int state, const std::string &param); // where it stands now
	void again(); // once it lives again
	MonsterInitState::Value getKind() const { return kind; }
	std::optional<Vec2> getPlace() const { return place; } // where the map put it
	bool facedLeftAtFirst() const { return facedLeft; }
	bool ignoresVision() const { return needsBlow; } // only a blow wakes it

	bool waits = false;
	void walkToMainRole(); // from where it was called, and until then nobody harms it
	bool onWayToMainRole();
	bool comes(const Rect &area); // it has seen its target: whether it is still on its way in

	// At once, or after a moment in which it gathers itself. Without a way it comes from the edge of the screen.
	void jumpIn(const std::optional<JumpWay> &way = {});
	void pendingJumpIn(const std::optional<JumpWay> &way = {});
	void pendingFallIn(const std::optional<JumpWay> &way = {});

private:
	void wake(const Rect &area);
	void setWalkInPos();
	JumpWay fromTheSide();
	JumpWay fromAbove();
	void fallIn(const std::optional<JumpWay> &way);
	void arrived(Ended how);

	Monster &me;
	MonsterInitState::Value kind = MonsterInitState::eNormal;
	std::optional<Vec2> place;
	bool facedLeft = false, needsBlow = false, fromAnySide = false;
	int fallEffect = 0;
	std::shared_ptr<SkillEffect> fallMark; // on the ground, where it will land
};
