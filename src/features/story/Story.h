#pragma once
#include "config/tables/StoryCfg.h"
#include "engine/Node.h"
#include "net/ObjId.h"
#include <map>
#include <optional>

class MainRole;
class Obj;

// A story that plays: its steps one after another, who acts in it, and what the camera looks at. Whatever its steps
// still wait for ends with it.
class Story : public std::enable_shared_from_this<Story> {
public:
	Story(std::vector<int> steps, std::function<void()> over);
	~Story();

	void play();
	void playWhenHeroRests(); // once he has ended what he does

	// Ends the present step, once. For steps that wait for something.
	std::function<void()> whenDone();
	void endStepIn(double seconds);
	Node &timer() { return *clock; } // its actions end with the story
	// Over the scene, or in a layer. It doesn't outlast the story.
	void show(std::shared_ptr<Node> panel, double depth, Node *layer = nullptr);

	// Who acts. The hero does once a step has brought him onto the stage, or from the start.
	bool heroActs = false;
	Obj *actor(int id) const; // 0 is the hero, when he acts
	std::shared_ptr<Obj> cast(int id) const; // made when the story began; null when there is none

	// What the camera looks at; the hero when there is neither.
	ObjId followed;
	std::optional<Vec2> fixedCamera;
	Vec2 cameraPosition() const;

private:
	void makeCast(const StoryStepRow &step);
	void begin();

	const std::vector<int> steps;
	const std::function<void()> over;
	size_t place = 0;
	bool playing = false;
	std::map<int, std::shared_ptr<Obj>> made;
	std::shared_ptr<Node> shown;
	const std::shared_ptr<Node> clock = std::make_shared<Node>();
};
