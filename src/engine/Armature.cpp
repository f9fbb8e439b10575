#include "engine/Armature.h"
#include "engine/Errors.h"
#include "engine/Painter.h"
#include "engine/Signal.h"
#include <utility>

namespace {
constexpr double EMPTY_LENGTH = 0.3; // in seconds, for movements that the figure doesn't have
constexpr double SAME_MOMENT = 1e-6;
constexpr double BEFORE_ALL = -1; // for `told`: no frame event was reported yet, not even one at time 0
constexpr int MOST_NESTED = 4; // limits the depth of figures that contain themselves

Rect rectOf(const ArmatureData::Display &display)
{
	const Size size = display.frame ? display.frame->full : Size{};
	return {-display.pivot.x, -display.pivot.y, size.width, size.height};
}
}

Armature::Armature(const std::string &name, int nesting) : data(the<Armatures>().data(name)), nesting(nesting)
{
	states.resize(data->bones.size());
	drawOrder.resize(states.size());
	restoreBones();
}

Armature::~Armature() = default;

void Armature::restoreBones()
{
	for(size_t i = 0; i < states.size(); i++) {
		auto &state = states[i];
		drawOrder[i] = i;
		state.chosen = AS_PLAYED;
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
			holdNode(slot, nested);
		}
	}
	placeBones();
}

void Armature::letGo()
{
	onComplete = onFrameEvent = nullptr;
	onEntered = onLeft = nullptr;
	forget();
	for(auto &state : states)
		for(auto &slot : state.slots)
			dropNode(slot);
	removeAll();
}

void Armature::renew()
{
	letGo();
	name.clear();
	tag = 0;
	passOpacity(false);
	setSkewY(0);
	setPosition(0, 0);
	setScale(1);
	setRotation(0);
	setOpacity(255);
	setColor({});
	setVisible(true);
	plays++;
	speed = 1;
	over = true;
	started = seen = reordered = false;
	movement = -1;
	current.clear();
	restoreBones();
}

std::vector<std::string> Armature::movements() const
{
	std::vector<std::string> names;
	for(auto &it : data->movements)
		names.push_back(it.name);
	return names;
}

double Armature::length(const std::string &name) const
{
	const int found = data->movement(name);
	return found < 0 ? EMPTY_LENGTH : data->movements[found].length;
}

void Armature::play(const std::string &name, bool forceLoop)
{
	start(data->movement(name), name, forceLoop);
}

void Armature::play(int place)
{
	const bool known = place >= 0 && place < static_cast<int>(data->movements.size());
	start(known ? place : -1, known ? data->movements[place].name : std::string(), false);
}

void Armature::start(int which, const std::string &name, bool forceLoop)
{
	plays++;
	current = name;
	time = blended = 0;
	told = BEFORE_ALL;
	over = paused = false;
	loops = forceLoop;
	animates(true);
	if(which < 0) // keep the last pose
		return void(movement = -1);
	const auto &next = data->movements[which];
	loops = loops || next.loop;
	before.clear();
	if(seen && next.blend > 0)
		for(auto &state : states)
			before.push_back(state.pose);
	movement = which;
	started = true;
	takePoses(before.empty() ? 1 : 0);
	placeBones();
}

void Armature::goTo(double seconds)
{
	if(movement < 0)
		return;
	plays++;
	time = told = std::clamp<double>(seconds, 0, data->movements[movement].length);
	over = false;
	animates(true);
	before.clear();
	takePoses(1);
	placeBones();
}

void Armature::update(double dt)
{
	seen = started;
	if(paused || over)
		return;
	const double length = movement < 0 ? EMPTY_LENGTH : data->movements[movement].length;
	const uint64_t play = plays;
	time += dt * speed;
	blended += dt * speed;
	const bool ends = time >= length - SAME_MOMENT;
	const double after = std::max(0.0, time - length);
	time = ends ? length : time;
	tellEvents(time, play);
	if(ends && loops && length > 0 && goesOn(play)) {
		time = std::fmod(after, length);
		told = BEFORE_ALL;
		tellEvents(time, play);
	}
	if(!goesOn(play))
		return;
	if(movement >= 0) {
		const float blend = data->movements[movement].blend;
		takePoses(blend > 0 ? std::min(1.0, blended / blend) : 1);
		placeBones();
	}
	if(ends && !loops)
		finish(play);
}

void Armature::finish(uint64_t play)
{
	over = true;
	const std::string name = current;
	trapped([&] { fire(onComplete, name); });
	if(play == plays)
		animates(false);
}

void Armature::tellEvents(double upTo, uint64_t play)
{
	const double from = std::exchange(told, upTo);
	if(movement < 0)
		return;
	for(auto &event : data->movements[movement].events) {
		if(!goesOn(play))
			return;
		if(event.time > from && event.time <= upTo)
			trapped([&] { fire(onFrameEvent, event.name); });
	}
}

void Armature::takePoses(float blendShare)
{
	if(movement < 0)
		return;
	const auto &now = data->movements[movement];
	const bool blends = blendShare < 1 && before.size() == states.size();
	bool sorted = true;
	for(size_t i = 0; i < states.size(); i++) {
		auto &pose = states[i].pose;
		pose = data->poseAt(now, i, time);
		if(blends) {
			auto left = before[i];
			left.turn = pose.turn + std::remainder(left.turn - pose.turn, 360.0f); // turn in the shorter direction
			pose.approach(left, 1 - blendShare);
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
		const Transform own = Transform::place(bone.at + pose.at, pose.scaleX, pose.scaleY, bone.turn + pose.turn);
		state.place = bone.parent < 0 ? own : states[bone.parent].place * own;
		for(auto &slot : state.slots)
			if(slot.node && slot.node->parent() == this) // the node may have another parent by now
				slot.node->mount(state.place);
	}
}

Vec2 Armature::boneAt(const std::string &bone) const
{
	const int it = data->bone(bone);
	return it < 0 ? Vec2{} : states[it].place.apply(Vec2{});
}

void Armature::holdNode(Slot &slot, std::shared_ptr<Node> node)
{
	slot.node = node;
	node->moveInto(*this);
	drawMyself(*node);
}

void Armature::dropNode(Slot &slot)
{
	if(slot.node && slot.node->parent() == this)
		slot.node->remove();
	slot = {};
}

bool Armature::setDisplay(const std::string &bone, std::shared_ptr<Node> display)
{
	const int it = data->bone(bone);
	if(it < 0 || !display)
		return false;
	auto &state = states[it];
	if(state.slots.empty())
		state.slots.emplace_back();
	dropNode(state.slots[0]);
	holdNode(state.slots[0], std::move(display));
	state.chosen = 0;
	state.slots[0].node->mount(state.place);
	return true;
}

void Armature::removeDisplay(const std::string &bone)
{
	const int it = data->bone(bone);
	if(it >= 0 && !states[it].slots.empty())
		dropNode(states[it].slots[0]);
}

void Armature::showDisplay(const std::string &bone, int place)
{
	const int it = data->bone(bone);
	if(it >= 0)
		states[it].chosen = place;
}

Node *Armature::display(const std::string &bone) const
{
	const int it = data->bone(bone);
	return it < 0 || states[it].slots.empty() ? nullptr : states[it].slots[0].node.get();
}

std::vector<std::vector<Vec2>> Armature::outline() const
{
	std::vector<std::vector<Vec2>> shapes;
	if(!started)
		return shapes;
	for(auto &state : states) {
		const Slot *slot = state.shown();
		if(!slot || slot->node || !slot->picture || !slot->picture->frame)
			continue;
		shapes.emplace_back();
		for(Vec2 corner : rectOf(*slot->picture).corners())
			shapes.back().push_back(state.place.apply(corner));
	}
	return shapes;
}

Rect Armature::pictureBox() const
{
	const Transform up = toParent();
	bool any = false;
	Rect box;
	for(auto &shape : outline())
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
		const Slot *slot = state.shown();
		if(!slot)
			continue;
		const int opacity = shownOpacity() * std::clamp(state.pose.opacity, 0.0f, 255.0f) / 255;
		if(slot->node && slot->node->parent() == this)
			drawChild(*slot->node, painter, world, opacity);
		if(slot->node || !slot->picture || !slot->picture->frame || opacity <= 0)
			continue;
		painter.picture(*slot->picture->frame, rectOf(*slot->picture), world * state.place,
						{.color = color(), .opacity = opacity, .additive = data->bones[i].light});
	}
}
