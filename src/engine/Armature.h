#pragma once
#include "engine/ArmatureData.h"
#include "engine/Node.h"

// A figure with skeletal animations, which are called movements. If its file is missing, the figure has neither bones
// nor movements. Even then, onComplete is called for each movement that is played, so that nothing waits for it
// forever.
class Armature : public Node {
public:
	explicit Armature(const std::string &name, int nesting = 0); // its file must be loaded, see Armatures
	~Armature() override;
	void renew(); // resets everything, so that a pooled figure is like a new one
	void letGo(); // drops all attached nodes and callbacks; call `renew` before using the figure again

	const std::string &armatureName() const { return data->name; }
	std::vector<std::string> movements() const;
	bool hasMovement(const std::string &movement) const { return data->movement(movement) >= 0; }

	// Plays a movement from its start. It loops if its file says so, or with forceLoop. A movement that the figure
	// lacks completes after a moment.
	void play(const std::string &movement, bool forceLoop = false);
	void play(int place); // by index
	const std::string &playing() const { return current; }
	double length(const std::string &movement) const; // in seconds
	void pause() { paused = true; }
	void resume() { paused = false; }
	void setSpeed(float to) { speed = to; }
	float speedScale() const { return speed; }
	void goTo(double seconds); // jumps within the current movement; updates the pose at once

	// Both callbacks may replace themselves, play another movement or remove the figure. Looping movements never
	// complete.
	std::function<void(const std::string &movement)> onComplete;
	std::function<void(const std::string &event)> onFrameEvent;

	bool hasBone(const std::string &bone) const { return data->bone(bone) >= 0; }
	Vec2 boneAt(const std::string &bone) const; // in the figure's space
	// Attaches a node to a bone as its display 0, replacing the old one, and shows it at once. If the node has another
	// parent, it is moved here and its actions keep running.
	bool setDisplay(const std::string &bone, std::shared_ptr<Node> display);
	void removeDisplay(const std::string &bone); // display 0
	void showDisplay(const std::string &bone, int place); // overrides all movements from now on; -1 for none
	Node *display(const std::string &bone) const; // the node attached as display 0, or null

	Rect pictureBox() const; // bounding box of the visible pictures, in the parent's space
	std::vector<std::vector<Vec2>> outline() const; // the corners of each visible picture, in the figure's space

protected:
	void left() override { seen = false; }
	void update(double dt) override;
	void draw(Painter &painter, const Transform &world) override;

private:
	static constexpr int AS_PLAYED = -2;
	struct Slot {
		const ArmatureData::Display *picture = nullptr;
		std::shared_ptr<Node> node;
	};
	struct BoneState {
		std::vector<Slot> slots;
		int chosen = AS_PLAYED;
		ArmatureData::Pose pose;
		Transform place;
		int showing() const { return chosen == AS_PLAYED ? pose.show : chosen; }
		const Slot *shown() const
		{
			const int it = showing();
			return it >= 0 && it < static_cast<int>(slots.size()) ? &slots[it] : nullptr;
		}
	};

	void restoreBones();
	void start(int movement, const std::string &name, bool forceLoop);
	void takePoses(float blendShare);
	void placeBones();
	void tellEvents(double upTo, uint64_t play);
	bool goesOn(uint64_t play) const { return play == plays && running(); }
	void finish(uint64_t play);
	void holdNode(Slot &slot, std::shared_ptr<Node> node);
	void dropNode(Slot &slot);

	const ArmatureDataPtr data;
	const int nesting; // nesting depth, since a figure may contain others
	std::vector<BoneState> states;
	std::vector<int> drawOrder;
	bool reordered = false;
	int movement = -1;
	std::string current;
	double time = 0, blended = 0, told = 0; // `told`: frame events up to this time were reported
	float speed = 1;
	bool paused = false, loops = false, over = true, started = false;
	bool seen = false; // whether the player has seen a pose; the next movement then blends from it
	uint64_t plays = 0; // counts calls of `play`, to notice one within a callback
	std::vector<ArmatureData::Pose> before; // the poses from which the current movement blends
};
