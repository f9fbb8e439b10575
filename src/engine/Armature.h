#pragma once
#include "engine/ArmatureData.h"
#include "engine/Node.h"
#include <optional>

// A figure with skeletal animations, which are called movements. A bone can have several displays, which are pictures
// or nodes, and shows one of them at a time.
//
// If the figure's file is missing, it has neither bones nor movements. Even then, onComplete is called for each
// movement that is played, since other code may wait for it.
class Armature : public Node {
public:
	explicit Armature(const std::string &name, int nestingDepth = 0); // load its file first, see Armatures
	~Armature() override;
	void resetForReuse(); // for a figure from the pool: restores the state of a new figure
	void dropNodesAndCallbacks(); // for a figure that returns to the pool, so that it keeps no other objects alive

	const std::string &armatureName() const { return data->name; }
	std::vector<std::string> movementNames() const;
	bool hasMovement(const std::string &movement) const { return data->findMovement(movement) != nullptr; }

	// Plays a movement from its start. The movement loops if the file says so, or with forceLoop. If the figure doesn't
	// have it, onComplete is called after a moment.
	void play(const std::string &movement, bool forceLoop = false);
	void play(int movementIndex);
	const std::string &currentMovement() const { return currentName; }
	double movementSeconds(const std::string &movement) const;
	void pause() { isPaused = true; }
	void resume() { isPaused = false; }
	void setSpeed(float scale) { speed = scale; }
	float speedScale() const { return speed; }
	void jumpToTime(double seconds); // within the current movement

	// Both callbacks may replace themselves, play another movement or remove the figure. Looping movements never
	// complete.
	std::function<void(const std::string &movement)> onComplete;
	std::function<void(const std::string &event)> onFrameEvent;

	bool hasBone(const std::string &bone) const { return data->boneIndex(bone) >= 0; }
	Vec2 bonePosition(const std::string &bone) const; // in the figure's space
	// Attaches a node to a bone, in place of the bone's display 0, and shows it at once. If the node has another
	// parent, it moves to this figure, and its actions keep running. Returns false if there is no such bone.
	bool attachNode(const std::string &bone, std::shared_ptr<Node> node);
	void removeFirstDisplay(const std::string &bone); // removes display 0
	// Shows this display from now on, instead of those that the movements choose. -1 hides the bone.
	void showDisplay(const std::string &bone, int displayIndex);
	// Wherever a movement chooses this bone's display 0, shows the display with which `movement` begins. Without such a
	// movement, display 0 is shown again.
	void replaceFirstDisplay(const std::string &bone, const std::string &movement);
	Node *attachedNode(const std::string &bone) const; // null if the bone has none

	Rect visibleBounds() const; // bounding box of the visible pictures, in the parent's space
	std::vector<std::vector<Vec2>> pictureCorners() const; // of each visible picture, in the figure's space

protected:
	void onLeaveStage() override { poseWasDrawn = false; }
	void update(double dt) override;
	void draw(Painter &painter, const Transform &world) override;

private:
	struct Slot {
		const ArmatureData::Display *picture = nullptr;
		std::shared_ptr<Node> node;
	};
	struct BoneState {
		std::vector<Slot> slots;
		std::optional<int> chosenDisplay; // by showDisplay; if empty, the movement chooses the display
		int firstDisplay = 0; // shown where a movement chooses display 0
		ArmatureData::Pose pose;
		Transform transform;
		int visibleDisplayIndex() const { return chosenDisplay.value_or(pose.show == 0 ? firstDisplay : pose.show); }
		const Slot *visibleSlot() const
		{
			const int index = visibleDisplayIndex();
			return index >= 0 && index < static_cast<int>(slots.size()) ? &slots[index] : nullptr;
		}
	};

	void resetBones();
	void start(const ArmatureData::Movement *movement, const std::string &name, bool forceLoop);
	void updatePoses(float blendShare);
	void updateDrawOrder();
	void placeBones();
	void reportFrameEvents(double upTo, uint64_t playNumber);
	bool isStillPlaying(uint64_t playNumber) const { return playNumber == playCount && isOnStage(); }
	void finishMovement(uint64_t playNumber);
	void putNodeInSlot(Slot &slot, std::shared_ptr<Node> node);
	void clearSlot(Slot &slot);

	const ArmatureDataPtr data;
	const int nesting; // number of figures around this one; 0 if it isn't nested
	std::vector<BoneState> boneStates;
	std::vector<int> drawOrder; // indices of the bones, the last in front
	bool isReordered = false; // whether drawOrder differs from the order of the bones
	const ArmatureData::Movement *current = nullptr; // the current movement; null if the figure doesn't have it
	std::string currentName; // its name, even if the figure doesn't have it
	double time = 0, blendTime = 0, reportedUntil = 0; // frame events up to the time `reportedUntil` were reported
	float speed = 1;
	bool isPaused = false, loops = false, hasEnded = true;
	bool hasPose = false; // false until the first movement is played; then nothing is drawn
	bool poseWasDrawn = false; // if true, the next movement blends from the current pose
	uint64_t playCount = 0; // increased by each `play`, to notice if a callback plays another movement
	std::vector<ArmatureData::Pose> oldPoses; // the poses from which the current movement blends
};
