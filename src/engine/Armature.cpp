#include "engine/Armature.h"
#include "engine/Errors.h"
#include "engine/Painter.h"
#include "engine/Signal.h"
#include <utility>

namespace {
constexpr double EMPTY_LENGTH = 0.3; // seconds until `onComplete` if the figure lacks the movement
constexpr double SAME_MOMENT = 1e-6;
constexpr double BEFORE_ALL = -1; // initial `reportedUntil`; below 0, since the first frame event may be at time 0
constexpr int MOST_NESTED = 4; // limits the depth of figures that contain themselves

Rect pictureRect(const ArmatureData::Display &display)
{
	const Size size = display.frame ? display.frame->full : Size{};
	return {-display.pivot.x, -display.pivot.y, size.width, size.height};
}
}

Armature::Armature(const std::string &name, int nestingDepth) : data(the<Armatures>().data(name)), nesting(nestingDepth)
{
	states.resize(data->bones.size());
	drawOrder.resize(states.size());
	resetBones();
}

Armature::~Armature() = default;

void Armature::resetBones()
{
	for(size_t i = 0; i < states.size(); i++) {
		auto &state = states[i];
		drawOrder[i] = i;
		state.chosenDisplay = AS_PLAYED;
		state.pose = {};
		state.pose.z = i;
		state.slots.clear();
		for(auto &display : data->bones[i].displays) {
			auto &slot = state.slots.emplace_back();
			slot.picture = &display;
			if(display.armature.empty() || nesting >= MOST_NESTED)
				continue;
			the<Armatures>().load(display.armature); // the nested figure may have been unloaded separately
			const auto nested = std::make_shared<Armature>(display.armature, nesting + 1);
			nested->play(0);
			putNodeInSlot(slot, nested);
		}
	}
	placeBones();
}

void Armature::dropNodesAndCallbacks()
{
	onComplete = onFrameEvent = nullptr;
	onEntered = onLeft = nullptr;
	dropActionsAndListeners();
	for(auto &state : states)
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
	playCount++;
	speed = 1;
	ended = true;
	started = poseWasDrawn = reordered = false;
	movement = -1;
	current.clear();
	resetBones();
}

std::vector<std::string> Armature::movementNames() const
{
	std::vector<std::string> names;
	for(auto &it : data->movements)
		names.push_back(it.name);
	return names;
}

double Armature::movementSeconds(const std::string &name) const
{
	const int found = data->movementIndex(name);
	return found < 0 ? EMPTY_LENGTH : data->movements[found].length;
}

void Armature::play(const std::string &name, bool forceLoop)
{
	start(data->movementIndex(name), name, forceLoop);
}

void Armature::play(int movementIndex)
{
	const bool known = movementIndex >= 0 && movementIndex < static_cast<int>(data->movements.size());
	start(known ? movementIndex : -1, known ? data->movements[movementIndex].name : std::string(), false);
}

void Armature::start(int which, const std::string &name, bool forceLoop)
{
	playCount++;
	current = name;
	time = blendTime = 0;
	reportedUntil = BEFORE_ALL;
	ended = paused = false;
	loops = forceLoop;
	enableUpdates(true);
	if(which < 0) // there is no such movement, so keep the last pose
		return void(movement = -1);
	const auto &next = data->movements[which];
	loops = loops || next.loop;
	oldPoses.clear();
	if(poseWasDrawn && next.blendSeconds > 0)
		for(auto &state : states)
			oldPoses.push_back(state.pose);
	movement = which;
	started = true;
	updatePoses(oldPoses.empty() ? 1 : 0);
	placeBones();
}

void Armature::jumpToTime(double seconds)
{
	if(movement < 0)
		return;
	playCount++;
	time = reportedUntil = std::clamp<double>(seconds, 0, data->movements[movement].length);
	ended = false;
	enableUpdates(true);
	oldPoses.clear();
	updatePoses(1);
	placeBones();
}

void Armature::update(double dt)
{
	poseWasDrawn = started;
	if(paused || ended)
		return;
	const double length = movement < 0 ? EMPTY_LENGTH : data->movements[movement].length;
	const uint64_t play = playCount;
	time += dt * speed;
	blendTime += dt * speed;
	const bool ends = time >= length - SAME_MOMENT;
	const double after = std::max(0.0, time - length);
	time = ends ? length : time;
	reportFrameEvents(time, play);
	if(ends && loops && length > 0 && isStillPlaying(play)) {
		time = std::fmod(after, length);
		reportedUntil = BEFORE_ALL;
		reportFrameEvents(time, play);
	}
	if(!isStillPlaying(play))
		return;
	if(movement >= 0) {
		const float blend = data->movements[movement].blendSeconds;
		updatePoses(blend > 0 ? std::min(1.0, blendTime / blend) : 1);
		placeBones();
	}
	if(ends && !loops)
		finishMovement(play);
}

void Armature::finishMovement(uint64_t playNumber)
{
	ended = true;
	const std::string name = current;
	callSafely([&] { callIfSet(onComplete, name); });
	if(playNumber == playCount)
		enableUpdates(false);
}

void Armature::reportFrameEvents(double upTo, uint64_t playNumber)
{
	const double from = std::exchange(reportedUntil, upTo);
	if(movement < 0)
		return;
	for(auto &event : data->movements[movement].events) {
		if(!isStillPlaying(playNumber))
			return;
		if(event.time > from && event.time <= upTo)
			callSafely([&] { callIfSet(onFrameEvent, event.name); });
	}
}

void Armature::updatePoses(float blendShare)
{
	if(movement < 0)
		return;
	const auto &now = data->movements[movement];
	const bool blends = blendShare < 1 && oldPoses.size() == states.size();
	bool sorted = true;
	for(size_t i = 0; i < states.size(); i++) {
		auto &pose = states[i].pose;
		pose = data->poseAt(now, i, time);
		if(blends) {
			auto left = oldPoses[i];
			left.turn = pose.turn + std::remainder(left.turn - pose.turn, 360.0f); // turn in the shorter direction
			pose.blendTowards(left, 1 - blendShare);
		}
		sorted = sorted && pose.z == static_cast<int>(i);
	}
	if(sorted && !reordered)
		return;
	reordered = !sorted;
	for(size_t i = 0; i < drawOrder.size(); i++)
		drawOrder[i] = i;
	std::stable_sort(drawOrder.begin(), drawOrder.end(),
					 [&](int a, int b) { return states[a].pose.z < states[b].pose.z; });
}

void Armature::placeBones()
{
	for(int i : data->parentsFirst) {
		const auto &bone = data->bones[i];
		auto &state = states[i];
		const auto &pose = state.pose;
		const Transform own = Transform::compose(bone.at + pose.at, pose.scaleX, pose.scaleY, bone.turn + pose.turn);
		state.transform = bone.parent < 0 ? own : states[bone.parent].transform * own;
		for(auto &slot : state.slots)
			if(slot.node && slot.node->parent() == this) // the node may have another parent by now
				slot.node->setExtraTransform(state.transform);
	}
}

Vec2 Armature::bonePosition(const std::string &bone) const
{
	const int it = data->boneIndex(bone);
	return it < 0 ? Vec2{} : states[it].transform.apply(Vec2{});
}

void Armature::putNodeInSlot(Slot &slot, std::shared_ptr<Node> node)
{
	slot.node = node;
	node->moveInto(*this);
	excludeFromDrawing(*node);
}

void Armature::clearSlot(Slot &slot)
{
	if(slot.node && slot.node->parent() == this)
		slot.node->remove();
	slot = {};
}

bool Armature::attachNode(const std::string &bone, std::shared_ptr<Node> node)
{
	const int it = data->boneIndex(bone);
	if(it < 0 || !node)
		return false;
	auto &state = states[it];
	if(state.slots.empty())
		state.slots.emplace_back();
	clearSlot(state.slots[0]);
	putNodeInSlot(state.slots[0], std::move(node));
	state.chosenDisplay = 0;
	state.slots[0].node->setExtraTransform(state.transform);
	return true;
}

void Armature::removeFirstDisplay(const std::string &bone)
{
	const int it = data->boneIndex(bone);
	if(it >= 0 && !states[it].slots.empty())
		clearSlot(states[it].slots[0]);
}

void Armature::showDisplay(const std::string &bone, int displayIndex)
{
	const int it = data->boneIndex(bone);
	if(it >= 0)
		states[it].chosenDisplay = displayIndex;
}

Node *Armature::attachedNode(const std::string &bone) const
{
	const int it = data->boneIndex(bone);
	return it < 0 || states[it].slots.empty() ? nullptr : states[it].slots[0].node.get();
}

std::vector<std::vector<Vec2>> Armature::pictureCorners() const
{
	std::vector<std::vector<Vec2>> shapes;
	if(!started)
		return shapes;
	for(auto &state : states) {
		const Slot *slot = state.visibleSlot();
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
	const Transform up = transformToParent();
	bool any = false;
	Rect box;
	for(auto &shape : pictureCorners())
		for(Vec2 corner : shape) {
			const Vec2 at = up.apply(corner);
			box = any ? box.unite({at.x, at.y, 0, 0}) : Rect{at.x, at.y, 0, 0};
			any = true;
		}
	return box;
}

void Armature::draw(Painter &painter, const Transform &world)
{
	if(!started)
		return;
	for(int i : drawOrder) {
		const auto &state = states[i];
		const Slot *slot = state.visibleSlot();
		if(!slot)
			continue;
		const int opacity = effectiveOpacity() * std::clamp(state.pose.opacity, 0.0f, 255.0f) / 255;
		if(slot->node && slot->node->parent() == this)
			drawChild(*slot->node, painter, world, opacity);
		if(slot->node || !slot->picture || !slot->picture->frame || opacity <= 0)
			continue;
		painter.drawPicture(*slot->picture->frame, pictureRect(*slot->picture), world * state.transform,
							{.color = color(), .opacity = opacity, .additive = data->bones[i].light});
	}
}
