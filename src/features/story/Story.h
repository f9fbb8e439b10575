#pragma once
#include "config/tables/StoryCfg.h"
#include "engine/Node.h"
#include "net/ObjId.h"
#include <map>
#include <optional>

class MainRole;
class Obj;

// A running story. It plays its steps in turn, and knows the actors and what the camera looks at. Destroying it cancels
// everything that its steps still wait for.
class Story : public std::enable_shared_from_this<Story> {
public:
	Story(std::vector<int> steps, std::function<void()> onEnded);
	~Story();

	void play();
	void playWhenHeroIsIdle(); // waits until the hero has finished the current action

	// Returns a callback that ends the current step, for steps that wait for something. Only its first call counts.
	std::function<void()> getStepEndCallback();
	void endStepAfter(double seconds);
	Node &getTimerNode() { return *timerNode; } // Actions on this node end with the story.
	// Shows a panel over the scene, or in `layer`. It is removed when the story ends.
	void showPanel(std::shared_ptr<Node> panel, double depth, Node *layer = nullptr);

	// Whether the hero takes part. A story between fights begins with the hero. In other stories, a step has to bring
	// the hero in.
	bool isHeroActing = false;
	Obj *findActor(int id) const; // id 0 is the hero; null if the actor isn't there
	// Returns an actor that was created when the story began, or null for an unknown id.
	std::shared_ptr<Obj> findPreparedActor(int id) const;

	// What the camera looks at: this object, else this point, else the hero.
	ObjId followedObj;
	std::optional<Vec2> fixedCamera;
	Vec2 getCameraPosition() const;

private:
	void prepareActors(const StoryStepRow &step);
	void startStep();

	const std::vector<int> steps;
	const std::function<void()> onEnded;
	size_t currentStep = 0;
	bool isPlaying = false;
	std::map<int, std::shared_ptr<Obj>> preparedActors;
	std::shared_ptr<Node> shownPanel;
	const std::shared_ptr<Node> timerNode = std::make_shared<Node>();
};
