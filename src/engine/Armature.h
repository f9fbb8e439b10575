#pragma once
#include "engine/ArmatureData.h"
#include "engine/Node.h"

// A figure of bones that plays its movements. One whose file is missing has no bones and no movements, yet whatever it
// plays completes, so that nobody waits for ever.
class Armature : public Node {
public:
	explicit Armature(const std::string &name, int nesting = 0); // its file must be loaded, see Armatures
	~Armature() override;
	void renew(); // as newly made: nothing of its last user stays
	void letGo(); // of all that hangs on it, and of whom it tells; `renew` makes it whole again

	const std::string &armatureName() const { return data->name; }
	std::vector<std::string> movements() const;
	bool hasMovement(const std::string &movement) const { return data->movement(movement) >= 0; }

	// From the start, at the movement's own length and loop. What the figure lacks completes once after a moment.
	void play(const std::string &movement, bool forceLoop = false);
	void play(int place); // from 0
	const std::string &playing() const { return current; }
	double length(const std::string &movement) const; // in seconds
	void pause() { paused = true; }
	void resume() { paused = false; }
	void setSpeed(float to) { speed = to; }
	float speedScale() const { return speed; }
	void goTo(double seconds); // within the movement that plays; shows it at once

	// Both may be replaced, play the next movement or remove the figure. Loops never complete.
	std::function<void(const std::string &movement)> onComplete;
	std::function<void(const std::string &event)> onFrameEvent;

	bool hasBone(const std::string &bone) const { return data->bone(bone) >= 0; }
	Vec2 boneAt(const std::string &bone) const; // in the figure's space
	// Puts a node into a bone as its display 0, in place of what is there, and shows it at once. A node that hangs
	// elsewhere moves over with everything running.
	bool setDisplay(const std::string &bone, std::shared_ptr<Node> display);
	void removeDisplay(const std::string &bone); // display 0
	void showDisplay(const std::string &bone, int place); // from now on, whatever the movements say; -1 for none
	Node *display(const std::string &bone) const; // the node at place 0, if it is one

	Rect pictureBox() const; // round all that shows, in the parent's space
	std::vector<std::vector<Vec2>> outline() const; // of each picture, in the figure's space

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
	const int nesting; // how many figures it hangs in by their files
	std::vector<BoneState> states;
	std::vector<int> drawOrder;
	bool reordered = false;
	int movement = -1;
	std::string current;
	double time = 0, blended = 0, told = 0; // the frame events up to then are told
	float speed = 1;
	bool paused = false, loops = false, over = true, started = false;
	bool seen = false; // since it came here: its next movement goes on from this pose
	uint64_t plays = 0; // counts them, so that a handler's new one is noticed
	std::vector<ArmatureData::Pose> before; // where blending comes from
};
