#include "battle/show/SpeechBubble.h"
#include "core/Texts.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Runtime.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"

namespace {
constexpr float TEXT_MARGIN = 10; // to the left and right of the text

Panel &createBackground(Node &bubble)
{
	the<Frames>().addSheet("ui/common");
	Panel &background = bubble.addNew<Panel>("common_duihuaqipao.png");
	background.setAnchor({0, 0});
	return background;
}
}

SpeechBubble::SpeechBubble() : background(createBackground(*this)), words(addNew<Label>("", 20))
{
	constexpr float MAX_TEXT_WIDTH = 250, TEXT_Y = 25;
	setVisible(false);
	words.setColor(INK);
	words.setAnchor({0, 0});
	words.setPosition(TEXT_MARGIN, TEXT_Y);
	words.setWrapWidth(MAX_TEXT_WIDTH);
}

void SpeechBubble::placeAt(Vec2 rightSide)
{
	sideOffset = rightSide.x;
	setPosition(rightSide);
	chooseSide();
}

void SpeechBubble::chooseSide()
{
	constexpr float BUTTONS_WIDTH = 130; // at the right edge of the screen
	const float width = background.size().width;
	const float rightEnd = parent()->localToWorld({sideOffset + width, 0}).x;
	isOnLeftSide = rightEnd > the<Theatre>().visibleSize().width - BUTTONS_WIDTH;

	setX(isOnLeftSide ? -std::abs(sideOffset) : sideOffset);
	background.setScale(isOnLeftSide ? -1 : 1, 1);
	words.setX(isOnLeftSide ? TEXT_MARGIN - width : TEXT_MARGIN);
}

void SpeechBubble::showText(const std::string &text)
{
	constexpr float MIN_WIDTH = 96; // for the corners and the tail of the bubble's picture
	constexpr float EXTRA_HEIGHT = 35;
	stopActions();
	passOpacityToChildren(false);
	setOpacity(255);

	words.setText(text);
	const Size textSize = words.size();
	background.setSize({std::max(MIN_WIDTH, textSize.width + 2 * TEXT_MARGIN), textSize.height + EXTRA_HEIGHT});
	chooseSide();
	setVisible(true);

	// The bubble leaves the left side only when it would leave the screen, so that it doesn't jump back and forth.
	everyFrame([this](double) {
		const float leftEnd = -std::abs(sideOffset) - background.size().width;
		if(!isOnLeftSide || parent()->localToWorld({leftEnd, 0}).x < 0)
			chooseSide();
	});
}

void SpeechBubble::hide(double fadeTime, std::function<void()> onHidden)
{
	stopActions();
	const auto vanish = [this, onHidden = std::move(onHidden)] {
		setVisible(false);
		stopEveryFrameCallback();
		if(onHidden)
			onHidden();
	};
	if(fadeTime <= 0)
		return vanish();
	passOpacityToChildren(true);
	run(sequence(fadeOut(fadeTime), call(vanish)));
}
