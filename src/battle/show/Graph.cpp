/*
 * Shows a resource as a picture or a bone figure, with other figures on its bones and a name and
 * speech above it. A movement, a scale, a name or figures for bones may be set before the load;
 * they are kept and applied when the body appears. Loading ends in onBodyCreated(), which calls
 * initAfterResLoaded(), the hook for subclasses. A loaded graph may still lack an armature, since
 * a plain picture has none, so methods test the pointer and not just `loaded`. The end of a
 * movement goes to onAnimationEnd if that is set, otherwise to animationHandler().
 */
#include "battle/show/Graph.h"
#include "battle/show/ArmCache.h"
#include "battle/show/GraphLoads.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/EquipPartCfg.h"
#include "config/tables/ResCfg.h"
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "engine/Errors.h"
#include "engine/Sprite.h"
#include <utility>

namespace {
constexpr double GLOW_DEPTH = -9, NAME_DEPTH = 2, SAY_DEPTH = 2.5;

// getResRow() returns a reference, so the row for unknown ids has to outlive the call.
const ResRow NO_RESOURCE;

const ResRow &getResRow(int resId)
{
	if(const ResRow *row = the<ResCfg>().get(resId))
		return *row;
	if(resId != 0) // 0 means that no figure is shown
		ccwarn("unknow res for resId %d", resId);
	return NO_RESOURCE;
}

// Shows a glow with this movement, or removes the glow if the movement is empty.
void updateGlow(std::shared_ptr<SceneEffect> &effect, const std::string &movement, int resId, Node &parent,
				float height)
{
	if(movement.empty()) {
		if(effect)
			effect->remove();
		// Without this reset, a later call would find the removed effect and wouldn't create a new
		// one.
		effect = nullptr;
	} else if(!effect) {
		effect = SceneEffect::create(resId, {.removes = false, .movement = movement});
		effect->setPosition(0, height);
		parent.add(effect, GLOW_DEPTH);
	} else if(effect->currentAnimation() != movement)
		effect->runAnimation(movement);
}
}

// Starts out facing the way the art is drawn, so nothing has to be mirrored at first.
Graph::Graph(int resId)
	: mResId(resId), mRes(getResRow(resId)), artFacesRight(mRes.mOrient > 0),
	  orient(artFacesRight ? ObjOrientation::eRight : ObjOrientation::eLeft)
{
}

Graph::~Graph()
{
	if(armature) // the pool keeps the armature, but without callbacks and attached nodes
		armature->dropNodesAndCallbacks();
}

// ---------------------------------------------------------------- loading

void Graph::loadAnimate()
{
	const Monitored here("Graph::loadAnimate");
	// A second call must not add a second body.
	if(loaded)
		return;
	if(mRes.mType == ResourceType::eStaticImage)
		return showPicture();
	if(mRes.mPath.empty() || the<ArmCache>().isInCache(mRes.mPath)) // no file has to be loaded
		showFigure();
	else
		requestFile(mRes.mPath);
}

// shared_from_this() needs a shared_ptr that already owns the graph. So loading can't start in a
// constructor, and the create() functions call loadAnimate() after make_shared().
void Graph::requestFile(const std::string &path)
{
	the<GraphLoads>().load(std::static_pointer_cast<Graph>(shared_from_this()), path);
}

// Loads in one go without GraphLoads. The files of the awaited figures come before the body, so
// that addSubResource() finds them loaded and attaches the figures at once.
void Graph::loadNow()
{
	if(loaded)
		return;
	if(!mRes.mPath.empty())
		the<Armatures>().load(mRes.mPath);
	for(auto &sub : awaitedSubs)
		if(const ResRow *res = the<ResCfg>().get(sub.resId))
			the<Armatures>().load(res->mPath);

	if(mRes.mType == ResourceType::eStaticImage)
		showPicture();
	else
		showFigure();
}

void Graph::unloadAnimate()
{
	if(mRes.mType != ResourceType::eBoneAnimate)
		return;
	cclog("unloadAnimate %s", mRes.mPath);
	the<Armatures>().unload(mRes.mPath);
}

// Without a body, this shows it. With a body, the files belong to figures that addSubResource()
// requested later, and only these are attached.
void Graph::onFilesLoaded()
{
	if(!loaded)
		return showFigure();
	for(auto &sub : std::exchange(awaitedSubs, {}))
		attachToBone(sub);
}

void Graph::showPicture()
{
	the<Frames>().addSheet(mRes.mPlist);
	auto picture = std::make_shared<Sprite>();
	if(mRes.mAnimationNames.empty() || !picture->setFrame(mRes.mAnimationNames[0]))
		return showFigure(); // a figure without bones, so that code waiting for its movements goes on
	add(std::move(picture));
	loaded = true;
	onBodyCreated();
}

void Graph::showFigure()
{
	// Set before the awaited figures are added below, since addSubResource() would put them back
	// into the queue otherwise.
	loaded = true;
	armature = the<ArmCache>().takeOrCreate(mRes);
	handleChildBonesFeature(*armature);
	scaleFigure(*armature);
	add(armature);
	// Installed before the first play(), so that the end of no movement goes unheard.
	armature->onComplete = [this](const std::string &movement) {
		const auto callback = onAnimationEnd; // a copy, since the callback may replace itself
		if(callback)
			callback(movement);
		else
			animationHandler(movement);
	};

	if(!curMovement.empty())
		armature->play(curMovement); // a missing movement completes as well, since a caller may wait for its end
	// Forgets a movement that the figure lacks, so that initAfterResLoaded() starts the default
	// one.
	if(!armature->hasMovement(curMovement))
		curMovement.clear();

	for(auto &[resId, bone] : std::exchange(awaitedSubs, {}))
		addSubResource(resId, bone);
	onBodyCreated();
}

void Graph::onBodyCreated()
{
	if(plate && !plate->parent()) // not earlier, or the name would float above nothing
		add(plate, NAME_DEPTH);
	initAfterResLoaded();
}

// Leaves a movement alone that was chosen before the load; showFigure() has already started it.
void Graph::initAfterResLoaded()
{
	if(curMovement.empty())
		runDefaultAnimation();
}

void Graph::onRemoved()
{
	// Iterates over a copy, since a handler may change the list.
	for(auto &handler : std::vector(cleanupHandlers))
		callSafely(handler);
	removeAllSubResource();
}

// ---------------------------------------------------------------- movements

void Graph::runAnimation(const std::string &movement)
{
	// Asking for "stand" or "run" again lets the loop go on, while any other movement starts from
	// the beginning when it is repeated.
	const bool isLoop = movement == "stand" || movement == "run";
	if(movement != curMovement || !isLoop)
		restartAnimation(movement);
}

void Graph::restartAnimation(const std::string &movement)
{
	// Kept even without an armature, because showFigure() plays it after the load.
	curMovement = movement;
	if(!armature)
		return;
	armature->play(movement);
	for(auto &[bone, sub] : subs)
		playMatchingMovement(*sub);
}

// Plays by index and leaves curMovement as it was, so that name need not be the movement now
// playing.
void Graph::runDefaultAnimation()
{
	if(!armature)
		return;
	armature->play(0);
	for(auto &[bone, sub] : subs)
		sub->play(0);
}

void Graph::playMatchingMovement(Armature &sub) const
{
	if(sub.hasMovement(curMovement))
		return sub.play(curMovement);
	// Figures on bones often lack the movement of the body. They play their first one instead, or
	// their second if the resource lists the body's movement for this. With "run" in the list, a
	// figure with two movements plays index 1, and one with a single movement plays index 0.
	const bool playsSecondMovement = mRes.subBoneAltDefAni.contains(curMovement) && sub.movementNames().size() > 1;
	sub.play(playsSecondMovement ? 1 : 0);
}

// Before the load the answer is true, as nothing is known yet. So callers don't give up a movement
// too early.
bool Graph::checkAnimation(const std::string &movement) const
{
	return !loaded || (armature && armature->hasMovement(movement));
}

double Graph::movementSeconds(const std::string &movement) const
{
	// A result of 0 can also mean that the figure hasn't loaded yet.
	if(!armature || !armature->hasMovement(movement))
		return 0;
	return armature->movementSeconds(movement);
}

void Graph::pauseAnimation()
{
	if(armature)
		armature->pause();
	for(auto &[bone, sub] : subs)
		sub->pause();
}

void Graph::resumeAnimation()
{
	if(armature)
		armature->resume();
	for(auto &[bone, sub] : subs)
		sub->resume();
}

// Unlike setGraphScale(), this keeps nothing for later: before the load it has no effect.
void Graph::setBoneAnimationSpeedScale(float factor)
{
	if(armature)
		armature->setSpeed(factor);
}

float Graph::getBoneAnimationSpeedScale() const
{
	return armature ? armature->speedScale() : 0;
}

// ---------------------------------------------------------------- the figure

void Graph::setAnimationRotation(float degrees)
{
	if(armature)
		armature->setRotation(degrees);
}

void Graph::setAnimationVisible(bool on)
{
	if(armature)
		armature->setVisible(on);
}

void Graph::setGraphScale(float factor)
{
	graphScale = factor;
	if(armature)
		scaleFigure(*armature);
}

// Starts from the scale of the resource and not from the current one, so calls don't add up:
// factor 2 and then 3 gives 3, not 6. Other scale types ignore the factor.
void Graph::scaleFigure(Armature &figure) const
{
	if(mRes.mScaleType == ResScaleType::eNormalScale)
		figure.setScale(mRes.mScaleX * graphScale, mRes.mScaleY * graphScale);
}

Vec2 Graph::getBoneLocation(const std::string &bone) const
{
	if(!armature)
		return {};
	const Vec2 position = armature->bonePosition(bone);
	// Includes the scale of the figure but not that of this node, so mirroring is left out. A bone
	// at (10, 50) in a figure scaled by 2 gives (20, 100).
	return {position.x * armature->scaleX(), position.y * armature->scaleY()};
}

// The copy is a new armature and doesn't come from the pool, so it shares no movement, callback or
// attached figure with this graph.
std::shared_ptr<Armature> Graph::getStandingArmature(Node &parent) const
{
	if(!armature)
		return nullptr;
	the<Armatures>().load(mRes.mPath); // a clean-up may have unloaded the file
	auto copy = std::make_shared<Armature>(mRes.mPath);
	handleChildBonesFeature(*copy);
	scaleFigure(*copy);
	copy->play("stand");
	parent.add(copy);
	return copy;
}

// Goes down through all nested figures and starts each one; starting the outermost is left to the
// caller.
void Graph::handleChildBonesFeature(Armature &armature)
{
	armature.removeFirstDisplay("seat");
	for(Node *child : armature.children()) {
		auto *nestedFigure = dynamic_cast<Armature *>(child);
		if(!nestedFigure)
			continue;
		handleChildBonesFeature(*nestedFigure);
		nestedFigure->play(0);
	}
}

// ---------------------------------------------------------------- figures attached to bones

void Graph::addSubResource(int resId, const std::string &bone)
{
	const ResRow *res = the<ResCfg>().get(resId);
	const bool isFigure = res && res->mType == ResourceType::eBoneAnimate;
	const bool isFileLoaded =
		isFigure && (the<ArmCache>().isInCache(res->mPath) || the<Armatures>().isLoaded(res->mPath));
	// The queue takes any id for now. showFigure() passes each entry through this method again,
	// and the checks below apply then.
	if(!loaded) {
		awaitedSubs.push_back({resId, bone});
		// On a screen, the figure for the bone loads at the same time as the body, so that both appear together.
		if(isFigure && !isFileLoaded && !belongsToScene())
			requestFile(res->mPath);
		return;
	}

	if(!armature)
		return;
	cclog("realAddSubResource %d", resId);
	// The first figure on a bone stays. To replace it, call removeSubResource() before.
	if(subs.contains(bone))
		return ccwarn("unable to add %d to bone %s already had sub armature", resId, bone);
	if(!isFigure)
		return;
	if(isFileLoaded)
		return attachToBone({resId, bone});
	awaitedSubs.push_back({resId, bone});
	requestFile(res->mPath);
}

// Needs the body's armature and a known resource id. The figure enters `subs` only after it was
// attached, so a failure leaves the bone free for another try.
void Graph::attachToBone(const SubResource &sub)
{
	auto figure = the<ArmCache>().takeOrCreate(*the<ResCfg>().get(sub.resId));
	handleChildBonesFeature(*figure);
	const bool isFileMissing =
		!the<Armatures>().isLoaded(figure->armatureName()); // if so, the bone keeps what it shows
	if(isFileMissing || !armature->attachNode(sub.bone, figure))
		return cclog("realAddSubResource fail: resId %d boneName %s", sub.resId, sub.bone);
	playMatchingMovement(*figure);
	subs[sub.bone] = std::move(figure);
}

void Graph::removeSubResource(const std::string &bone)
{
	// Figures still waiting for their files are dropped too, or they would appear after their
	// removal.
	std::erase_if(awaitedSubs, [&](auto &sub) { return sub.bone == bone; });
	// An entry in `subs` implies an armature, so no null check is needed.
	if(subs.erase(bone))
		armature->removeFirstDisplay(bone);
}

void Graph::removeAllSubResource()
{
	awaitedSubs.clear();
	for(auto &[bone, sub] : std::exchange(subs, {}))
		armature->removeFirstDisplay(bone);
}

// ---------------------------------------------------------------- facing

void Graph::setScale(float x, float y)
{
	Node::setScale(x, y);
	undoMirroring(plate.get());
	undoMirroring(bubble.get());
}

void Graph::undoMirroring(Node *node) const
{
	// The name and the speech are children, so a mirrored parent would mirror their text. Equal
	// signs cancel out: with a parent at -2, a child at 1 becomes -1 and is drawn at 2.
	if(node)
		node->setScale(std::copysign(node->scaleX(), scaleX()), node->scaleY());
}

void Graph::flipxGraph()
{
	setScale(-scaleX(), scaleY());
}

void Graph::setOrient(ObjOrientation::Value to)
{
	using namespace ObjOrientation;
	// Straight up and down say nothing about the side, so the earlier direction stays.
	if(to == eUp || to == eDown)
		return;
	const bool isLeft = to == eLeft || to == eLeftUp || to == eLeftDown;
	const bool isRight = to == eRight || to == eRightUp || to == eRightDown;
	// Flips only if the side changes: from eRight to eLeftUp it does, from eLeft to eLeftUp it
	// doesn't.
	if((isLeft || isRight) && isLeft != isFaceLeft())
		flipxGraph();
	orient = to;
}

void Graph::reverseOrient()
{
	using namespace ObjOrientation;
	// Directions without a pair, such as eUp, stay as they are.
	constexpr ObjOrientation::Value OPPOSITES[][2] = {{eLeft, eRight}, {eLeftUp, eRightUp}, {eLeftDown, eRightDown}};
	for(auto &[left, right] : OPPOSITES) {
		if(orient == left)
			return setOrient(right);
		if(orient == right)
			return setOrient(left);
	}
}

// Takes over only the side, so a diagonal direction of the other graph becomes plain left or
// right.
void Graph::followOrient(const Graph &other)
{
	setOrient(other.isFaceLeft() ? ObjOrientation::eLeft : ObjOrientation::eRight);
}

// ---------------------------------------------------------------- bounds

float Graph::getResourceHeight() const
{
	return mRes.resHeight;
}

// The position is the middle of the lower edge: at x 100, a width of 80 reaches from 60 to 140.
// The scale isn't applied here, unlike in IsContainPoint().
Rect Graph::getBoundingBox() const
{
	const float width = mRes.mBoundingBoxX, height = mRes.mBoundingBoxY;
	return {position().x - width / 2, position().y, width, height};
}

bool Graph::IsContainPoint(Vec2 point) const
{
	// A mirrored graph has a negative scaleX, which would make the width negative without abs().
	const float width = mRes.mBoundingBoxX * std::abs(scaleX()), height = getResourceHeight() * std::abs(scaleY());
	return Rect{position().x - width / 2, position().y, width, height}.contains(point);
}

// ---------------------------------------------------------------- above the figure

NamePlate &Graph::nameNode()
{
	if(!plate) {
		plate = std::make_shared<NamePlate>();
		plate->setPosition(0, getResourceHeight());
		// Before the load, the plate stays without a parent until onBodyCreated() adds it.
		if(loaded)
			add(plate, NAME_DEPTH);
		undoMirroring(plate.get());
	}
	return *plate;
}

SayNode &Graph::sayNode()
{
	if(!bubble) {
		bubble = std::make_shared<SayNode>();
		bubble->adjNodePos(*this);
		add(bubble, SAY_DEPTH);
		undoMirroring(bubble.get());
	}
	return *bubble;
}

void Graph::setName(const std::string &to, std::optional<Rgb> color)
{
	shownName = to;
	nameNode().setName(to, color);
}

void Graph::setNameColor(Rgb to)
{
	nameNode().setNameColor(to);
}

void Graph::setNameAndSpeechVisible(bool on)
{
	if(plate)
		plate->setVisible(on);
	if(bubble)
		bubble->setVisible(on);
}

void Graph::updateTitle(int titleId)
{
	if(nameNode().showTitle(titleId) && bubble)
		bubble->adjNodePos(*this);
}

void Graph::updateJadeStoneSuite(int suiteId)
{
	const auto &suites = the<EquipPartCfg>();
	// An id above the count gives no suite, and the empty movement then removes both glows.
	const auto *suite = suiteId <= suites.getJadeStoneSuitCount() ? suites.getJadeStoneSuit(suiteId) : nullptr;
	const std::string movement = suite ? "lv" + std::to_string(suite->level) : "";

	constexpr int BODY_GLOW_ID = 2201, GROUND_GLOW_ID = 2202;
	// nameNode() creates the plate on first use, so it is called only if there is a glow to show
	// or to remove. The plate sits at the resource height; the negative height brings the glow
	// back down to the feet, for example 180 - 180 = 0.
	if(suite || bodyEffect)
		updateGlow(bodyEffect, movement, BODY_GLOW_ID, nameNode(), -getResourceHeight());
	updateGlow(baseEffect, movement, GROUND_GLOW_ID, *this, 0);
}
