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
constexpr int KEEPER = 42000910; // id of the lamp keeper's figure
constexpr int DARK = 133; // opacity, of 255
constexpr int TOUCHES_PER_MESSAGE = 3; // touches beside the highlighted control until a message appears
// The frame is larger than the highlighted control by FRAME, and never smaller than MIN_FRAME_SIZE.
constexpr float FRAME = 40, MIN_FRAME_SIZE = 76;
constexpr Rgb GLOW{0xFF, 0xF3, 0xD2};
constexpr float TAP_TOLERANCE = 30; // a finger that moves farther is dragging, not tapping
constexpr float EDGE = 8;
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
Label &addLabel(Node &on, const std::string &key, Rgb color, float width, float size = 20)
{
	auto &label = on.addNew<Label>(text(key), TextStyle{.size = size});
	if(const float lines = std::ceil(label.size().width / width); lines > 1)
		label.setWrapWidth(label.size().width / lines + size);
	label.setColor(color);
	return label;
}
}

GuideOverlay::~GuideOverlay()
{
	hide();
}

void GuideOverlay::hide()
{
	if(const auto gone = std::exchange(root, nullptr))
		gone->remove();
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
	if(forced)
		darkenAround(hole);
	listenToTouches(hole, forced, std::move(onTapped));
	if(step.words.how != GuideWords::nothing)
		showText(hole, step.words, step.isOptional);
	showFinger(hole, step.control == "stick");
	the<Theatre>().stage()->add(root, LayerOrder::eULLockLayer);
}

// Every third touch outside the hole shows a message. The count continues from step to step.
void GuideOverlay::listenToTouches(const Rect &hole, bool forced, std::function<void()> onTapped)
{
	if(forced)
		root->addTouchListener({.began = [this, hole](const Touch &touch) {
			if(hole.contains(touch.at))
				return false;
			if(++touchesOutside % TOUCHES_PER_MESSAGE == 0)
				showMsg(text("guide.please_follow_guide"));
			return true;
		}});
	root->addTouchListener({.began =
								[this, hole, forced](const Touch &touch) {
									const bool inside = hole.contains(touch.at);
									if(inside)
										touchesOutside = 0;
									else if(!forced)
										for(auto &said : {keeper.lock(), hint.lock()})
											if(said)
												said->remove();
									return inside;
								},
							.ended =
								[onTapped = std::move(onTapped)](const Touch &touch) {
									if(!touch.cancelled && touch.at.distance(touch.start) < TAP_TOLERANCE)
										onTapped();
								},
							.swallows = false});
}

void GuideOverlay::darkenAround(const Rect &hole)
{
	auto light = std::make_shared<Fill>(Size{hole.width, hole.height}, INK);
	light->setPosition(hole.x, hole.y);
	root->addNew<Clip>(light, true).addNew<Fill>(screen(), INK, DARK);
	auto &frame = root->addNew<Panel>("common_1_yindaokuang.png", Size{std::max(MIN_FRAME_SIZE, hole.width + FRAME),
																	   std::max(MIN_FRAME_SIZE, hole.height + FRAME)});
	frame.setPosition(hole.middle());
}

// The hand points from the lower right. Near the screen's edge it is mirrored, so that it stays visible.
void GuideOverlay::showFinger(const Rect &hole, bool isSliding)
{
	constexpr float HAND = 100;
	auto &place = root->addNew<Node>();
	place.setPosition(hole.middle());
	place.setScale(hole.middle().x > screen().width - HAND ? -scale() : scale(),
				   hole.middle().y < HAND ? -scale() : scale());
	const auto finger =
		SceneEffect::create(GUIDE_FINGER, {.removes = false, .movement = isSliding ? "stand2" : "stand"});
	place.add(finger);
	if(!isSliding)
		place.run(sequence(wait(SECONDS_TO_FAST_TAPS), call([hand = finger.get()] { hand->runAnimation("kuai"); })));
}

void GuideOverlay::showText(const Rect &hole, const GuideWords &words, bool isHint)
{
	if(words.how == GuideWords::keeper)
		return showLampKeeper(hole, words.key);
	const bool paper = words.how == GuideWords::bubble;
	const auto said = std::make_shared<Node>();
	root->add(said);
	if(isHint)
		hint = said;
	Node &place = *said;
	place.setScale(scale());
	const Vec2 middle = hole.middle();
	const bool above = hole.top() + 150 * scale() < screen().height;
	const bool left = middle.x > screen().width - 280 * scale();
	Label &label = addLabel(place, words.key, paper ? INK : GLOW, paper ? 280 : 230);
	const Size size = paper ? Size{label.size().width + 50, label.size().height + 42} : Size{270, 140};
	// A bubble has its tail at the left end. A box has it in the middle, or near the right end.
	const float tail = paper ? 24 - size.width / 2 : left || middle.x < 150 * scale() ? size.width / 2 - 10 : 0;
	const bool mirrored = paper ? left : tail > 0 && !left;
	auto panel = std::make_shared<Panel>(paper		? "common_duihuaqipao.png"
										 : tail > 0 ? "common_1_yindaokuang2.png"
													: "common_1_yindaokuang1.png",
										 size);
	panel->setMirrored(mirrored, !above);
	panel->name = "guideWords";
	place.add(panel, -1);
	label.setAnchor({0.5f, 0.5f});
	label.setAlign(paper ? Align::start : Align::middle);
	label.setPosition(0, (paper ? 7.f : 12.f) * (above ? 1 : -1));
	const float half = size.height / 2 * scale(), away = half + EDGE * scale();
	// A bubble points at the end of the control that is nearer to the edge of the screen. So it covers less of a fight.
	const float end = !paper ? middle.x : left ? hole.x + hole.width - EDGE : hole.x + EDGE;
	place.setPosition(end - (mirrored ? -tail : tail) * scale(),
					  std::clamp(above ? hole.top() + away : hole.y - away, half, screen().height - half));
}

// The lamp keeper stands on the side of the screen without the hole.
void GuideOverlay::showLampKeeper(const Rect &hole, const std::string &textKey)
{
	constexpr float SIZE = 2.3f, FROM_EDGE = 200, BELOW = -60, BESIDE = 50;
	constexpr float HEAD = 410; // high enough to keep messages in the middle of the screen readable
	const bool right = hole.middle().x < screen().width / 2;
	const float side = right ? -1 : 1;
	auto him = std::make_shared<Node>();
	keeper = him;
	him->setScale(scale());
	him->setPosition(right ? screen().width - FROM_EDGE * scale() : FROM_EDGE * scale(), 0);
	auto figure = RoleGraph::create(KEEPER);
	figure->setPosition(0, BELOW);
	figure->setGraphScale(SIZE);
	right ? figure->turnLeft() : figure->turnRight();
	him->add(figure);
	Label &label = addLabel(*him, textKey, INK, 500, 24);
	const Size size{label.size().width + 90, 112};
	auto paper = std::make_shared<Panel>("common_duihuaqipao.png", size);
	paper->setMirrored(right);
	Vec2 middle{side * (BESIDE + size.width / 2), HEAD};
	const Rect words{him->position().x + (middle.x - size.width / 2) * scale(), (HEAD - size.height / 2) * scale(),
					 size.width * scale(), size.height * scale()};
	if(words.intersects(hole)) // the text moves above the hole, as far as the screen allows
		middle.y = std::min(hole.top() / scale() + EDGE, screen().height / scale() - size.height) + size.height / 2;
	paper->setPosition(middle);
	paper->name = "guideWords";
	him->add(paper, -1);
	label.setAnchor({0.5f, 0.5f});
	label.setPosition(middle + Vec2{0, 8});
	root->add(him);
	const std::string file = "sound/guide/" + textKey + ".mp3";
	if(!the<Files>().has(file))
		return;
	the<SoundManager>().stopEffect(voiceSound); // otherwise the last sentence would continue although its step is done
	voiceSound = the<SoundManager>().playEffect(file);
}
