#include "features/guide/GuideOverlay.h"
#include "app/GameMgr.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Files.h"
#include "engine/Label.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/guide/GuideTable.h"
#include "ui/FloatingMsg.h"

namespace {
constexpr int DARKNESS = 133; // opacity, of 255
constexpr int TOUCHES_PER_MESSAGE = 3; // touches beside the highlighted control until a message appears
// The frame is larger than the highlighted control by FRAME, and never smaller than MIN_FRAME_SIZE.
constexpr float FRAME = 40, MIN_FRAME_SIZE = 76;
constexpr Rgb GLOW{0xFF, 0xF3, 0xD2};
constexpr float TAP_TOLERANCE = 30; // a finger that moves farther is dragging, not tapping
constexpr float MARGIN = 8;
constexpr double SECONDS_TO_FAST_TAPS = 5;

Size screen()
{
	return the<Theatre>().visibleSize();
}

float scale()
{
	return the<GameMgr>().getScaleFactor();
}

// Adds a text. If it is wider than `width`, it is broken into lines of about the same length.
Label &addLabel(Node &parent, const std::string &key, Rgb color, float width, float fontSize = 20)
{
	auto &label = parent.addNew<Label>(text(key), TextStyle{.size = fontSize});
	const float lineCount = std::ceil(label.size().width / width);
	if(lineCount > 1)
		label.setWrapWidth(label.size().width / lineCount + fontSize);
	label.setColor(color);
	return label;
}

void addLampKeeperFigure(Node &parent, bool facesLeft)
{
	constexpr int LAMP_KEEPER = 42000910;
	constexpr float SCALE = 2.3f, Y = -60;
	auto figure = RoleGraph::create(LAMP_KEEPER);
	figure->setPosition(0, Y);
	figure->setGraphScale(SCALE);
	if(facesLeft)
		figure->turnLeft();
	else
		figure->turnRight();
	parent.add(figure);
}

// The panel behind a text. Its tail points at the control.
struct TextPanel {
	const char *frame;
	Size size;
	float tailX; // from the middle of the panel, before it is mirrored
	bool isMirrored;
	float targetX; // the place to point at, in world coordinates
	float textShift; // away from the tail
	Align align;
};

// A bubble has its tail at the left end. It points at the end of the control that is nearer to the edge of the screen.
// So it covers less of a fight.
TextPanel layOutBubble(const Rect &hole, Size textSize, bool isAtRightEdge)
{
	constexpr float TAIL_FROM_END = 24;
	const Size size{textSize.width + 50, textSize.height + 42};
	return {.frame = "common_duihuaqipao.png",
			.size = size,
			.tailX = TAIL_FROM_END - size.width / 2,
			.isMirrored = isAtRightEdge,
			.targetX = isAtRightEdge ? hole.x + hole.width - MARGIN : hole.x + MARGIN,
			.textShift = 7,
			.align = Align::start};
}

// A box has its tail in the middle, or near one end if the control is near the edge of the screen.
TextPanel layOutBox(const Rect &hole, bool isAtRightEdge)
{
	constexpr float TAIL_FROM_END = 10;
	constexpr Size SIZE{270, 140};
	const float targetX = hole.middle().x;
	const bool isAtLeftEdge = !isAtRightEdge && targetX < 150 * scale();
	const bool hasTailAtEnd = isAtLeftEdge || isAtRightEdge;
	return {.frame = hasTailAtEnd ? "common_1_yindaokuang2.png" : "common_1_yindaokuang1.png",
			.size = SIZE,
			.tailX = hasTailAtEnd ? SIZE.width / 2 - TAIL_FROM_END : 0,
			.isMirrored = isAtLeftEdge,
			.targetX = targetX,
			.textShift = 12,
			.align = Align::middle};
}
}

GuideOverlay::~GuideOverlay()
{
	hide();
}

void GuideOverlay::hide()
{
	const auto oldRoot = std::exchange(root, nullptr);
	if(oldRoot)
		oldRoot->remove();
}

Rect GuideOverlay::getHighlightedArea() const
{
	return root && root->isOnStage() ? highlightedArea : Rect();
}

void GuideOverlay::showStep(const Rect &hole, const GuideStep &step, bool forced, std::function<void()> onTapped)
{
	hide();
	highlightedArea = hole;

	root = std::make_shared<Node>();
	if(forced) {
		darkenAround(hole);
		blockTouchesOutside(hole);
	}
	listenToTouches(hole, forced, std::move(onTapped));
	if(step.words.how != GuideWords::nothing)
		showText(hole, step.words, step.isOptional);
	showFinger(hole, step.control == "stick");
	the<Theatre>().stage()->add(root, LayerOrder::eULLockLayer);
}

// Every third touch outside the hole shows a message. The count continues from step to step.
void GuideOverlay::blockTouchesOutside(const Rect &hole)
{
	root->addTouchListener({.began = [this, hole](const Touch &touch) {
		if(hole.contains(touch.at))
			return false;
		touchesOutside++;
		if(touchesOutside % TOUCHES_PER_MESSAGE == 0)
			showMsg(text("guide.please_follow_guide"));
		return true;
	}});
}

void GuideOverlay::listenToTouches(const Rect &hole, bool forced, std::function<void()> onTapped)
{
	const auto onTouchBegan = [this, hole, forced](const Touch &touch) {
		const bool isInside = hole.contains(touch.at);
		if(isInside)
			touchesOutside = 0;
		else if(!forced)
			hideTexts();
		return isInside;
	};
	const auto onTouchEnded = [onTapped = std::move(onTapped)](const Touch &touch) {
		const bool isTap = !touch.cancelled && touch.at.distance(touch.start) < TAP_TOLERANCE;
		if(isTap)
			onTapped();
	};
	root->addTouchListener({.began = onTouchBegan, .ended = onTouchEnded, .swallows = false});
}

void GuideOverlay::hideTexts()
{
	for(auto &textNode : {keeper.lock(), hint.lock()})
		if(textNode)
			textNode->remove();
}

void GuideOverlay::darkenAround(const Rect &hole)
{
	auto light = std::make_shared<Fill>(Size{hole.width, hole.height}, INK);
	light->setPosition(hole.x, hole.y);
	root->addNew<Clip>(light, true).addNew<Fill>(screen(), INK, DARKNESS);

	const Size frameSize{std::max(MIN_FRAME_SIZE, hole.width + FRAME), std::max(MIN_FRAME_SIZE, hole.height + FRAME)};
	auto &frame = root->addNew<Panel>("common_1_yindaokuang.png", frameSize);
	frame.setPosition(hole.middle());
}

// The hand points from the lower right. Near the screen's edge it is mirrored, so that it stays visible.
void GuideOverlay::showFinger(const Rect &hole, bool isSliding)
{
	constexpr float HAND_SIZE = 100;
	const Vec2 target = hole.middle();
	const bool isAtRightEdge = target.x > screen().width - HAND_SIZE;
	const bool isAtLowerEdge = target.y < HAND_SIZE;
	auto &place = root->addNew<Node>();
	place.setPosition(target);
	place.setScale(isAtRightEdge ? -scale() : scale(), isAtLowerEdge ? -scale() : scale());

	const char *movement = isSliding ? "stand2" : "stand";
	const auto finger = SceneEffect::create(GUIDE_FINGER, {.removes = false, .movement = movement});
	place.add(finger);
	if(!isSliding)
		place.run(sequence(wait(SECONDS_TO_FAST_TAPS), call([hand = finger.get()] { hand->runAnimation("kuai"); })));
}

void GuideOverlay::showText(const Rect &hole, const GuideWords &words, bool isHint)
{
	if(words.how == GuideWords::keeper)
		return showLampKeeper(hole, words.key);

	const auto place = std::make_shared<Node>();
	root->add(place);
	if(isHint)
		hint = place;
	place->setScale(scale());

	constexpr float SPACE_BESIDE = 280, SPACE_ABOVE = 150; // needed for the text
	const bool isAtRightEdge = hole.middle().x > screen().width - SPACE_BESIDE * scale();
	const bool isAboveHole = hole.top() + SPACE_ABOVE * scale() < screen().height;

	const bool isBubble = words.how == GuideWords::bubble;
	const Rgb textColor = isBubble ? INK : GLOW;
	const float maxTextWidth = isBubble ? 280 : 230;
	Label &label = addLabel(*place, words.key, textColor, maxTextWidth);
	const TextPanel layout =
		isBubble ? layOutBubble(hole, label.size(), isAtRightEdge) : layOutBox(hole, isAtRightEdge);

	auto panel = std::make_shared<Panel>(layout.frame, layout.size);
	panel->setMirrored(layout.isMirrored, !isAboveHole);
	panel->name = "guideWords";
	place->add(panel, -1);
	label.setAnchor({0.5f, 0.5f});
	label.setAlign(layout.align);
	label.setPosition(0, isAboveHole ? layout.textShift : -layout.textShift);

	const float tailX = layout.isMirrored ? -layout.tailX : layout.tailX;
	const float halfHeight = layout.size.height / 2 * scale();
	const float distance = halfHeight + MARGIN * scale();
	const float y = isAboveHole ? hole.top() + distance : hole.y - distance;
	place->setPosition(layout.targetX - tailX * scale(), std::clamp(y, halfHeight, screen().height - halfHeight));
}

// The lamp keeper stands on the side of the screen without the hole.
void GuideOverlay::showLampKeeper(const Rect &hole, const std::string &textKey)
{
	constexpr float DISTANCE_FROM_EDGE = 200;
	const bool isOnRight = hole.middle().x < screen().width / 2;

	auto place = std::make_shared<Node>();
	keeper = place;
	place->setScale(scale());
	const float distanceFromEdge = DISTANCE_FROM_EDGE * scale();
	place->setPosition(isOnRight ? screen().width - distanceFromEdge : distanceFromEdge, 0);

	addLampKeeperFigure(*place, isOnRight);

	constexpr float TEXT_X = 50; // distance between the figure and the text
	constexpr float TEXT_Y = 410; // high enough to keep messages in the middle of the screen readable
	constexpr float MAX_TEXT_WIDTH = 500, FONT_SIZE = 24;
	Label &label = addLabel(*place, textKey, INK, MAX_TEXT_WIDTH, FONT_SIZE);
	const Size size{label.size().width + 90, 112};
	auto panel = std::make_shared<Panel>("common_duihuaqipao.png", size);
	panel->setMirrored(isOnRight);
	const float direction = isOnRight ? -1 : 1;
	Vec2 middle{direction * (TEXT_X + size.width / 2), TEXT_Y};
	const Rect textArea{place->position().x + (middle.x - size.width / 2) * scale(),
						(TEXT_Y - size.height / 2) * scale(), size.width * scale(), size.height * scale()};
	if(textArea.intersects(hole)) { // the text moves above the hole, as far as the screen allows
		const float lowerEdge = std::min(hole.top() / scale() + MARGIN, screen().height / scale() - size.height);
		middle.y = lowerEdge + size.height / 2;
	}
	panel->setPosition(middle);
	panel->name = "guideWords";
	place->add(panel, -1);
	label.setAnchor({0.5f, 0.5f});
	label.setPosition(middle + Vec2{0, 8});

	root->add(place);
	playVoice(textKey);
}

void GuideOverlay::playVoice(const std::string &textKey)
{
	const std::string file = "sound/guide/" + textKey + ".mp3";
	if(!the<Files>().has(file))
		return;
	the<SoundManager>().stopEffect(voiceSound); // otherwise the last sentence would continue although its step is done
	voiceSound = the<SoundManager>().playEffect(file);
}
