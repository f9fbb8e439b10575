/*
 * Plays the movements of a figure made of bones and draws it. start picks a movement; update then
 * advances the time, reports the frame events that were passed and calculates the poses. A pose
 * counts from the parent bone, and placeBones turns poses into transforms within the figure, so it
 * has to follow a change of poses. Callbacks may start another movement in the middle of update,
 * which the running code notices by a changed playCount. A slot holds a picture from the shared
 * data or a node, and draw paints the visible slot of each bone.
 */
#include "engine/Armature.h"
#include "engine/Errors.h"
#include "engine/Painter.h"
#include "engine/Signal.h"
#include <utility>

namespace {
constexpr double MISSING_MOVEMENT_SECONDS = 0.3; // until `onComplete`, if the figure lacks the movement
constexpr double NOTHING_REPORTED = -1; // for `reportedUntil`; below 0, since the first frame event may be at time 0

// Places the picture so that its pivot lies on the bone's origin: a pivot of (10, 20) puts the
// corner at (-10, -20). Without a frame the size is empty.
Rect pictureRect(const ArmatureData::Display &display)
{
	const Size size = display.frame ? display.frame->full : Size{};
	return {-display.pivot.x, -display.pivot.y, size.width, size.height};
}
}

Armature::Armature(const std::string &name, int nestingDepth) : data(the<Armatures>().data(name)), nesting(nestingDepth)
{
	boneStates.resize(data->bones.size());
	drawOrder.resize(boneStates.size());
	resetBones();
}

Armature::~Armature() = default;

void Armature::resetBones()
{
	constexpr int MAX_NESTING = 4; // limits the depth of figures that contain themselves
	for(size_t i = 0; i < boneStates.size(); i++) {
		auto &state = boneStates[i];
		drawOrder[i] = i;
		state.chosenDisplay.reset();
		state.firstDisplay = 0;
		state.pose = {};
		// The bone's index is the normal z. updateDrawOrder compares with it to find out whether
		// sorting is needed.
		state.pose.z = i;

		state.slots.clear();
		for(auto &display : data->bones[i].displays) {
			auto &slot = state.slots.emplace_back();
			slot.picture = &display;
			if(display.armature.empty() || nesting >= MAX_NESTING)
				continue;
			the<Armatures>().load(display.armature); // the nested figure may have been unloaded separately
			const auto nestedFigure = std::make_shared<Armature>(display.armature, nesting + 1);
			nestedFigure->play(0);
			putNodeInSlot(slot, nestedFigure);
		}
	}
	placeBones();
}

void Armature::dropNodesAndCallbacks()
{
	onComplete = onFrameEvent = nullptr;
	onEntered = onLeft = nullptr;
	dropActionsAndListeners();
	// Clears the slots first, which leaves nodes alone that have moved to another parent.
	// removeChildren then takes the children that aren't in a slot.
	for(auto &state : boneStates)
		for(auto &slot : state.slots)
			clearSlot(slot);
	removeChildren();
}

void Armature::resetForReuse()
{
	dropNodesAndCallbacks();
	name.clear();
	tag = 0;
	passOpacityToChildren(false);
	setSkewY(0);
	setPosition(0, 0);
	setScale(1);
	setRotation(0);
	setOpacity(255);
	setColor({});
	setVisible(true);
	// Counts on instead of going back to 0. If a callback led here, the update that is still
	// running sees another number and stops.
	playCount++;
	speed = 1;
	hasEnded = true;
	hasPose = poseWasDrawn = isReordered = false;
	current = nullptr;
	currentName.clear();
	// Has to come after dropNodesAndCallbacks, because it empties the slots without removing their
	// nodes from the figure.
	resetBones();
}

std::vector<std::string> Armature::movementNames() const
{
	std::vector<std::string> names;
	for(auto &entry : data->movements)
		names.push_back(entry.name);
	return names;
}

double Armature::movementSeconds(const std::string &name) const
{
	const auto *movement = data->findMovement(name);
	// The substitute is the time after which update ends a missing movement, so both agree.
	return movement ? movement->length : MISSING_MOVEMENT_SECONDS;
}

void Armature::play(const std::string &name, bool forceLoop)
{
	start(data->findMovement(name), name, forceLoop);
}

void Armature::play(int movementIndex)
{
	const bool exists = movementIndex >= 0 && movementIndex < static_cast<int>(data->movements.size());
	if(exists)
		start(&data->movements[movementIndex], data->movements[movementIndex].name, false);
	else
		start(nullptr, "", false);
}

void Armature::start(const ArmatureData::Movement *movement, const std::string &name, bool forceLoop)
{
	playCount++;
	currentName = name;
	time = blendTime = 0;
	reportedUntil = NOTHING_REPORTED;
	hasEnded = isPaused = false;
	loops = forceLoop;
	enableUpdates(true);
	current = movement;
	if(!movement)
		return; // keep the last pose

	loops = loops || movement->loop;
	oldPoses.clear();
	// Blends only from a pose that existed at the last update. The first movement of a figure
	// therefore appears at once. The copies have to be made before updatePoses overwrites the
	// poses.
	if(poseWasDrawn && movement->blendSeconds > 0)
		for(auto &state : boneStates)
			oldPoses.push_back(state.pose);

	hasPose = true;
	updatePoses(oldPoses.empty() ? 1 : 0);
	placeBones();
}

void Armature::jumpToTime(double seconds)
{
	if(!current)
		return;
	playCount++;
	// Events up to and including this time count as reported, so the jump doesn't trigger them.
	time = reportedUntil = std::clamp<double>(seconds, 0, current->length);
	hasEnded = false;
	enableUpdates(true);
	oldPoses.clear();
	updatePoses(1);
	placeBones();
}

void Armature::update(double dt)
{
	poseWasDrawn = hasPose;
	if(isPaused || hasEnded)
		return;

	constexpr double ROUNDING_ERROR = 1e-6; // seconds
	const double length = current ? current->length : MISSING_MOVEMENT_SECONDS;
	time += dt * speed;
	blendTime += dt * speed;
	// Example for a loop of 1 second: at 0.95 a tick of 0.1 leads to 1.05. Events up to 1 are
	// reported first, then the time becomes 0.05 and the events from 0 to 0.05 follow.
	const bool isAtEnd = time >= length - ROUNDING_ERROR;
	const double secondsAfterEnd = std::max(0.0, time - length);
	if(isAtEnd)
		time = length;

	// The callbacks of events may play another movement or remove the figure.
	const uint64_t playNumber = playCount;
	reportFrameEvents(time, playNumber);
	// A length of 0 is left out, since fmod by 0 gives no usable time.
	if(isAtEnd && loops && length > 0 && isStillPlaying(playNumber)) {
		time = std::fmod(secondsAfterEnd, length);
		reportedUntil = NOTHING_REPORTED;
		reportFrameEvents(time, playNumber);
	}
	if(!isStillPlaying(playNumber))
		return;

	if(current) {
		const float blendSeconds = current->blendSeconds;
		// blendTime isn't set back when a movement loops, so blending happens once after the
		// start. With 0.2 seconds of blending, the share is 0.25 after 0.05 seconds.
		updatePoses(blendSeconds > 0 ? std::min(1.0, blendTime / blendSeconds) : 1);
		placeBones();
	}
	if(isAtEnd && !loops)
		finishMovement(playNumber);
}

void Armature::finishMovement(uint64_t playNumber)
{
	// Set before the callback. If the callback plays another movement, start sets this to false,
	// and setting it afterwards would end the new movement.
	hasEnded = true;
	const std::string name = currentName; // a copy, since the callback may play another movement
	callSafely([&] { callIfSet(onComplete, name); });
	// A movement started by the callback has switched updates on and still needs them.
	if(playNumber == playCount)
		enableUpdates(false);
}

void Armature::reportFrameEvents(double upTo, uint64_t playNumber)
{
	const double after = reportedUntil;
	// Stored before the callbacks run, because one of them may start a movement that sets its own
	// value.
	reportedUntil = upTo;
	if(!current)
		return;
	for(auto &event : current->events) {
		if(!isStillPlaying(playNumber))
			return;
		// The lower limit is excluded and the upper one included, so an event exactly on the
		// border of two ticks is reported once.
		if(event.time > after && event.time <= upTo)
			callSafely([&] { callIfSet(onFrameEvent, event.name); });
	}
}

void Armature::updatePoses(float blendShare)
{
	if(!current)
		return;
	const bool blends = blendShare < 1 && oldPoses.size() == boneStates.size();
	for(size_t i = 0; i < boneStates.size(); i++) {
		auto &pose = boneStates[i].pose;
		// Calculated anew from the data in each tick, so the blending below doesn't build on its
		// own result.
		pose = data->poseAt(*current, i, time);
		if(!blends)
			continue;
		auto oldPose = oldPoses[i];
		// From 350 to 10 degrees the difference of 340 becomes -20. The old turn then counts as
		// -10, and the bone passes through 0 instead of going the long way round.
		const float angle = std::remainder(oldPose.turn - pose.turn, 360.0f); // in the shorter direction
		oldPose.turn = pose.turn + angle;
		pose.blendTowards(oldPose, 1 - blendShare);
	}
	updateDrawOrder();
}

void Armature::updateDrawOrder()
{
	bool isInOrderOfBones = true;
	for(size_t i = 0; i < boneStates.size(); i++)
		isInOrderOfBones = isInOrderOfBones && boneStates[i].pose.z == static_cast<int>(i);
	// Usually saves the sorting. isReordered says that the list still has a special order, which
	// must be undone once the bones are back in their normal one.
	if(isInOrderOfBones && !isReordered)
		return; // `drawOrder` is right already

	isReordered = !isInOrderOfBones;
	for(size_t i = 0; i < drawOrder.size(); i++)
		drawOrder[i] = i;
	// Stable, so bones with the same z stay in the order of their indices, which the loop above
	// has restored.
	std::stable_sort(drawOrder.begin(), drawOrder.end(),
					 [&](int a, int b) { return boneStates[a].pose.z < boneStates[b].pose.z; });
}

void Armature::placeBones()
{
	// A parent's transform has to be up to date before its children are multiplied with it.
	for(int i : data->parentsFirst) {
		const auto &bone = data->bones[i];
		auto &state = boneStates[i];
		const auto &pose = state.pose;
		const Transform boneToParent =
			Transform::compose(bone.at + pose.at, pose.scaleX, pose.scaleY, bone.turn + pose.turn);
		state.transform = bone.parent < 0 ? boneToParent : boneStates[bone.parent].transform * boneToParent;

		for(auto &slot : state.slots)
			if(slot.node && slot.node->parent() == this) // the node may have another parent by now
				slot.node->setExtraTransform(state.transform);
	}
}

Vec2 Armature::bonePosition(const std::string &bone) const
{
	const int index = data->boneIndex(bone);
	// The bone's origin in the figure's coordinates, as of the last placeBones. An unknown bone
	// gives (0, 0).
	return index < 0 ? Vec2{} : boneStates[index].transform.apply(Vec2{});
}

void Armature::putNodeInSlot(Slot &slot, std::shared_ptr<Node> node)
{
	slot.node = node;
	node->moveInto(*this);
	// draw paints this node itself when its bone's turn comes. As an ordinary child it would be
	// painted outside that order.
	excludeFromDrawing(*node);
}

void Armature::clearSlot(Slot &slot)
{
	if(slot.node && slot.node->parent() == this)
		slot.node->remove();
	// Drops the picture as well, so the slot stays empty until something fills it again.
	slot = {};
}

bool Armature::attachNode(const std::string &bone, std::shared_ptr<Node> node)
{
	const int index = data->boneIndex(bone);
	if(index < 0 || !node)
		return false;

	auto &state = boneStates[index];
	if(state.slots.empty())
		state.slots.emplace_back();
	// If the node is in this slot already, the parameter keeps it alive while it is removed.
	clearSlot(state.slots[0]);
	putNodeInSlot(state.slots[0], std::move(node));
	state.chosenDisplay = 0;
	// placeBones may not run for a while, for example when the movement has ended, so the node
	// gets its place now.
	state.slots[0].node->setExtraTransform(state.transform);
	return true;
}

void Armature::removeFirstDisplay(const std::string &bone)
{
	const int index = data->boneIndex(bone);
	if(index >= 0 && !boneStates[index].slots.empty())
		clearSlot(boneStates[index].slots[0]);
}

void Armature::showDisplay(const std::string &bone, int displayIndex)
{
	const int index = data->boneIndex(bone);
	if(index >= 0)
		boneStates[index].chosenDisplay = displayIndex;
}

void Armature::replaceFirstDisplay(const std::string &bone, const std::string &movement)
{
	const int index = data->boneIndex(bone);
	if(index < 0)
		return;
	const auto *source = data->findMovement(movement);
	// Takes the display that the other movement shows at this bone at time 0. An unknown movement
	// brings back display 0.
	boneStates[index].firstDisplay = source ? data->poseAt(*source, index, 0).show : 0;
}

Node *Armature::attachedNode(const std::string &bone) const
{
	const int index = data->boneIndex(bone);
	if(index < 0 || boneStates[index].slots.empty())
		return nullptr;
	// Null if the slot holds just a picture. The figure keeps its share of the ownership.
	return boneStates[index].slots[0].node.get();
}

std::vector<std::vector<Vec2>> Armature::pictureCorners() const
{
	std::vector<std::vector<Vec2>> shapes;
	if(!hasPose)
		return shapes;
	for(auto &state : boneStates) {
		const Slot *slot = state.visibleSlot();
		// Slots with a node are left out, so nested figures and attached nodes don't count towards
		// the shapes or visibleBounds.
		if(!slot || slot->node || !slot->picture || !slot->picture->frame)
			continue;
		shapes.emplace_back();
		for(Vec2 corner : pictureRect(*slot->picture).corners())
			shapes.back().push_back(state.transform.apply(corner));
	}
	return shapes;
}

Rect Armature::visibleBounds() const
{
	const Transform figureToParent = transformToParent();
	bool isEmpty = true;
	Rect bounds;
	for(auto &corners : pictureCorners())
		for(Vec2 corner : corners) {
			const Vec2 point = figureToParent.apply(corner);
			const Rect pointBounds{point.x, point.y, 0, 0};
			// The first corner replaces the empty rectangle instead of being united with it, so
			// the bounds don't have to include the parent's origin.
			bounds = isEmpty ? pointBounds : bounds.unite(pointBounds);
			isEmpty = false;
		}
	return bounds;
}

void Armature::draw(Painter &painter, const Transform &world)
{
	if(!hasPose)
		return;
	for(int i : drawOrder) {
		const auto &state = boneStates[i];
		const Slot *slot = state.visibleSlot();
		if(!slot)
			continue;

		// Scales the figure's opacity by that of the bone: 200 with a bone at 127.5 gives 100.
		const int opacity = effectiveOpacity() * std::clamp(state.pose.opacity, 0.0f, 255.0f) / 255;
		if(slot->node) {
			if(slot->node->parent() == this)
				drawChild(*slot->node, painter, world, opacity);
			continue;
		}

		if(slot->picture && slot->picture->frame && opacity > 0)
			painter.drawPicture(*slot->picture->frame, pictureRect(*slot->picture), world * state.transform,
								{.color = color(), .opacity = opacity, .additive = data->bones[i].light});
	}
}
