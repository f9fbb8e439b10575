/*
 * Builds the controls from child nodes and touch listeners. In a MenuItem, each change of state
 * sets a flag and calls updateAppearance, which alone decides which picture is visible and how the
 * title looks; each change of size or parts goes through arrangeParts. PushButton adds a second
 * listener that only reports, while MenuItem's listener still handles the tap. In a Slider,
 * touches and range changes pass through setValue, which clamps the value, moves the thumb and
 * calls onChange.
 */
#include "engine/Controls.h"
#include "engine/Gauge.h"
#include "engine/ScrollView.h"
#include "engine/Signal.h"
#include "engine/Touch.h"

MenuItem::MenuItem()
{
	setAnchor({0.5f, 0.5f});
	addTapListener();
}

MenuItem::MenuItem(const std::string &frame, const std::string &selectedFrame, const std::string &disabled) : MenuItem()
{
	setFrames(frame, selectedFrame, disabled);
}

MenuItem::MenuItem(std::shared_ptr<Label> label) : MenuItem()
{
	caption = std::move(label);
	// This is the base version on purpose: MenuItem::setSize would set `hasFixedSize`, and a later
	// setFrames would then keep the size of the label.
	Node::setSize(caption->size());
	caption->setAnchor({0.5f, 0.5f});
	add(caption);
	arrangeParts();
}

void MenuItem::setFrames(const std::string &frame, const std::string &selectedFrame, const std::string &disabled)
{
	const auto replaceSprite = [&](std::shared_ptr<Sprite> &sprite, const std::string &newFrame) {
		if(sprite)
			sprite->remove();
		sprite = newFrame.empty() ? nullptr : std::make_shared<Panel>(newFrame);
		// A picture whose frame wasn't found is dropped, so that updateAppearance falls back to
		// the normal one instead of showing an empty sprite.
		const bool isMissing = sprite && !sprite->frame();
		if(isMissing)
			sprite = nullptr;
		if(sprite)
			add(sprite, -1);
	};
	replaceSprite(normalPicture, frame);
	replaceSprite(pressedPicture, selectedFrame);
	replaceSprite(disabledPicture, disabled);

	if(normalPicture && !hasFixedSize)
		Node::setSize(normalPicture->size());
	arrangeParts();
	updateAppearance();
}

void MenuItem::setSize(Size to)
{
	Node::setSize(to);
	hasFixedSize = true;
	arrangeParts();
}

void MenuItem::arrangeParts()
{
	// Without a fixed size the pictures keep their own sizes and are only centred.
	for(auto &sprite : {normalPicture, pressedPicture, disabledPicture})
		if(sprite && hasFixedSize)
			sprite->stretchTo(size());
	for(Node *part : std::initializer_list<Node *>{normalPicture.get(), pressedPicture.get(), disabledPicture.get(),
												   caption.get(), title.get()})
		if(part)
			part->setPosition(size().width / 2, size().height / 2);
}

void MenuItem::setTitle(std::shared_ptr<Label> label, TitleColors colors)
{
	if(title)
		title->remove();
	title = std::move(label);
	titleColors = colors;
	// Keeps the original style, because updateTitle removes the outline in some states and has to
	// bring it back later.
	titleStyle = title->style();
	title->setAnchor({0.5f, 0.5f});
	add(title);
	arrangeParts();
	updateAppearance();
}

void MenuItem::setEnabled(bool to)
{
	isInteractive = to;
	updateAppearance();
}

void MenuItem::setSelected(bool to)
{
	selected = to;
	updateAppearance();
}

void MenuItem::onLeaveStage()
{
	isTouched = false;
	updateAppearance();
}

// If the picture for a state is missing, the normal one is shown.
void MenuItem::updateAppearance()
{
	const bool looksPressed = isTouched || selected;
	const Sprite *visibleSprite = normalPicture.get();
	// Being disabled takes precedence over being pressed or selected.
	if(!isInteractive && disabledPicture)
		visibleSprite = disabledPicture.get();
	else if(looksPressed && pressedPicture)
		visibleSprite = pressedPicture.get();
	for(auto &sprite : {normalPicture, pressedPicture, disabledPicture})
		if(sprite)
			sprite->setVisible(sprite.get() == visibleSprite);

	if(caption)
		caption->setScale(looksPressed ? 1.1f : 1);
	if(title)
		updateTitle(looksPressed);
}

void MenuItem::updateTitle(bool looksPressed)
{
	if(!isInteractive)
		title->setColor(titleColors.disabled);
	else
		title->setColor(looksPressed ? titleColors.selected : titleColors.normal);

	TextStyle style = titleStyle; // the outline only suits the coloured picture of the normal state
	if(!isInteractive || looksPressed)
		style.outline = 0;
	title->setStyle(style);
}

void MenuItem::addTapListener()
{
	const auto setTouched = [this](bool to) {
		isTouched = to;
		updateAppearance();
	};

	const auto onTouchBegan = [this, setTouched](const Touch &touch) {
		if(!isInteractive || !canBeTouchedAt(touch.at))
			return false;
		setTouched(true);
		return true;
	};
	const auto onTouchMoved = [this, setTouched](const Touch &touch) {
		// A finger that slides off releases the button, and sliding back presses it again. Once a
		// scroll view is being dragged, the button stays released.
		setTouched(containsPoint(touch.at) && !ScrollView::isInDraggedView(*this));
	};
	const auto onTouchEnded = [this, setTouched](const Touch &touch) {
		setTouched(false);
		// Checked again at the end, since the button may have been disabled or hidden during the
		// touch.
		const bool canBeTapped = isInteractive && visibleInTree();
		const bool isTap = !touch.cancelled && containsPoint(touch.at) && !ScrollView::isInDraggedView(*this);
		if(canBeTapped && isTap)
			callIfSet(onTap, tag, *this);
	};

	addTouchListener({.began = onTouchBegan, .moved = onTouchMoved, .ended = onTouchEnded});
}

void alignInRow(const std::vector<Node *> &items, float padding)
{
	const auto widthOf = [](const Node &item) { return item.size().width * std::abs(item.scaleX()); };
	// Starts at minus one padding, because the loop adds one padding too many. Three items of
	// width 10 with padding 5 give -5 + 3 * 15 = 40, so the row begins at -20. With anchors of 0.5
	// the items land at -15, 0 and 15.
	float rowWidth = -padding;
	for(const Node *item : items)
		rowWidth += widthOf(*item) + padding;

	float left = -rowWidth / 2;
	for(Node *item : items) {
		const float itemWidth = widthOf(*item);
		item->setPosition(left + itemWidth * item->anchor().x, 0);
		left += itemWidth + padding;
	}
}

PushButton::PushButton(const std::string &frame, const std::string &title, TextStyle style) : MenuItem(frame)
{
	if(!title.empty())
		setTitle(std::make_shared<Label>(title, style), {});

	const auto onTouchBegan = [this](const Touch &touch) {
		if(!isEnabled() || !canBeTouchedAt(touch.at))
			return false;
		callIfSet(onTouchStage, TouchStage::down);
		return true;
	};
	const auto onTouchMoved = [this](const Touch &touch) {
		// Reports every move, not just the crossing of the edge, so the same stage can come many
		// times in a row.
		callIfSet(onTouchStage, containsPoint(touch.at) ? TouchStage::movedIn : TouchStage::movedOut);
	};
	const auto onTouchEnded = [this](const Touch &touch) {
		// A cancelled touch counts as released outside, wherever the finger was.
		const bool isInside = containsPoint(touch.at) && !touch.cancelled;
		callIfSet(onTouchStage, isInside ? TouchStage::upInside : TouchStage::upOutside);
	};

	addTouchListener({.began = onTouchBegan,
					  .moved = onTouchMoved,
					  .ended = onTouchEnded,
					  .swallows = false}); // MenuItem's own listener comes next and needs the touch, too
}

Slider::Slider(const std::string &trackFrame, const std::string &fillFrame, const std::string &thumbFrame)
{
	track = std::make_shared<Sprite>(trackFrame);
	fill = std::make_shared<Gauge>(fillFrame);
	thumb = std::make_shared<Sprite>(thumbFrame);
	setAnchor({0.5f, 0.5f});
	add(track);
	add(fill);
	add(thumb);
	Node::setSize(track->size()); // the next line stretches the pictures relative to this size
	Slider::setSize({std::max(track->size().width, 1.0f), std::max(track->size().height, thumb->size().height)});

	const auto onTouchBegan = [this](const Touch &touch) {
		// At the ends of the track, part of the thumb can lie outside the slider's box, so the
		// thumb is tested as well.
		if(!canBeTouchedAt(touch.at) && !thumb->canBeTouchedAt(touch.at))
			return false;
		moveThumbTo(touch.at);
		return true;
	};
	addTouchListener({.began = onTouchBegan, .moved = [this](const Touch &touch) { moveThumbTo(touch.at); }});
}

void Slider::setSize(Size to)
{
	// Scales the pictures in proportion instead of setting them to the full width, so a fill that
	// is narrower than the track keeps its margin. From 200 to 300 the factor is 1.5, and a fill
	// of 180 becomes 270.
	const float widthFactor = size().width > 0 ? to.width / size().width : 1;
	Node::setSize(to);
	for(Sprite *bar : {track.get(), static_cast<Sprite *>(fill.get())}) {
		bar->stretchTo({bar->size().width * widthFactor, bar->size().height});
		bar->setPosition(to.width / 2, to.height / 2);
	}
	updateThumb();
}

void Slider::moveThumbTo(Vec2 worldPoint)
{
	// The share can be below 0 or above 1 when the finger leaves the track; setValue clamps the
	// result. At x = 50 of 200, a range from 10 to 30 gives 10 + 20 * 0.25 = 15.
	const float valueShare = worldToLocal(worldPoint).x / std::max(size().width, 1.0f);
	setValue(minValue + (maxValue - minValue) * valueShare);
}

void Slider::setRange(float from, float to)
{
	minValue = from;
	maxValue = to;
	// Brings the old value into the new range. This calls onChange even if the value stays the
	// same.
	setValue(currentValue);
}

void Slider::setValue(float to)
{
	// The range may run downwards, but std::clamp needs the lower limit first.
	currentValue = std::clamp(to, std::min(minValue, maxValue), std::max(minValue, maxValue));
	updateThumb();
	if(onChange)
		onChange(currentValue);
}

void Slider::updateThumb()
{
	// An empty range would divide by zero. In a range from 10 down to 0, the value 4 gives -6 /
	// -10 = 0.6.
	const float valueShare = maxValue == minValue ? 0 : (currentValue - minValue) / (maxValue - minValue);
	fill->setPercent(valueShare * 100);
	thumb->setPosition(size().width * valueShare, size().height / 2);
}
