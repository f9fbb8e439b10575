#include "battle/show/SayNode.h"
#include "battle/show/Graph.h"
#include "core/Random.h"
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

SayNode::SayNode()
	: mNode(addNew<Node>()), extra(addNew<Node>()), background(createBackground(mNode)),
	  words(mNode.addNew<Label>("", 20))
{
	constexpr float MAX_TEXT_WIDTH = 250, TEXT_Y = 25;
	mNode.setVisible(false);
	words.setColor(INK);
	words.setAnchor({0, 0});
	words.setPosition(TEXT_MARGIN, TEXT_Y);
	words.setWrapWidth(MAX_TEXT_WIDTH);
}

void SayNode::adjNodePos(const Graph &speaker)
{
	sideOffset = speaker.getBoundingBox().width / 3;
	mNode.setPosition(sideOffset, speaker.getResourceHeight());
	placeBesideHead();
}

// Places the bubble beside the head, on the side where the screen has room.
void SayNode::placeBesideHead()
{
	constexpr float BUTTONS_WIDTH = 130; // at the right edge of the screen
	if(std::abs(mNode.position().x) != std::abs(sideOffset))
		sideOffset = mNode.position().x; // a story has moved the bubble

	const float width = background.size().width;
	const float rightEnd = localToWorld({sideOffset + width, 0}).x;
	const bool isOnLeftSide = rightEnd > the<Theatre>().visibleSize().width - BUTTONS_WIDTH;
	mNode.setX(isOnLeftSide ? -std::abs(sideOffset) : sideOffset);
	background.setScale(isOnLeftSide ? -1 : 1, 1);
	words.setX(isOnLeftSide ? TEXT_MARGIN - width : TEXT_MARGIN);
}

void SayNode::showContent(const std::string &text)
{
	constexpr float MIN_WIDTH = 96; // for the corners and the tail of the bubble's picture
	constexpr float EXTRA_HEIGHT = 35; // of the bubble
	mNode.stopActions();
	mNode.passOpacityToChildren(false);
	mNode.setOpacity(255);
	words.setText(text);
	const Size textSize = words.size();
	background.setSize({std::max(MIN_WIDTH, textSize.width + 2 * TEXT_MARGIN), textSize.height + EXTRA_HEIGHT});
	placeBesideHead();
	mNode.setVisible(true);

	mNode.everyFrame([this](double) { // the speaker may come near the edge of the screen meanwhile
		const float leftEnd = -std::abs(sideOffset) - background.size().width;
		if(background.scaleX() > 0 || localToWorld({leftEnd, 0}).x < 0)
			placeBesideHead();
	});
}

void SayNode::hide(double fadeTime, std::function<void()> onHidden)
{
	mNode.stopActions();
	const auto vanish = [this, onHidden = std::move(onHidden)] {
		mNode.setVisible(false);
		mNode.stopEveryFrameCallback();
		if(onHidden)
			onHidden();
	};
	if(fadeTime <= 0)
		return vanish();
	mNode.passOpacityToChildren(true);
	mNode.run(sequence(fadeOut(fadeTime), call(vanish)));
}

double SayNode::say(const std::string &text, Speech speech)
{
	auto newPieces = split(text, "#");
	if(newPieces.empty())
		return 0;
	pieces = std::move(newPieces);
	how = speech;
	double totalSeconds = how.fadeTime;
	for(auto &piece : pieces)
		totalSeconds += textPieceSeconds(piece);

	if(how.repeatPause)
		showRandomTextPiece();
	else
		showTextPiece(0);
	return totalSeconds;
}

double SayNode::textPieceSeconds(const std::string &piece) const
{
	constexpr double SECONDS_PER_LETTER = 0.2, EXTRA_SECONDS = 0.5;
	return how.showTime.value_or(SECONDS_PER_LETTER * UTF8WordCount(piece) + EXTRA_SECONDS);
}

void SayNode::showTextPiece(size_t index)
{
	const auto pauseAndRepeat = [this] {
		mNode.run(sequence(wait(*how.repeatPause), call([this] { showRandomTextPiece(); })));
	};
	const auto onPieceShown = [this, pauseAndRepeat, nextIndex = index + 1] {
		if(how.repeatPause)
			hide(how.fadeTime, pauseAndRepeat);
		else if(nextIndex < pieces.size())
			showTextPiece(nextIndex);
		else
			hide(how.fadeTime);
	};
	showContent(pieces[index]);
	mNode.run(sequence(wait(textPieceSeconds(pieces[index])), call(onPieceShown)));
}

void SayNode::showRandomTextPiece()
{
	showTextPiece(the<ShowRandom>().fromOneTo(pieces.size()) - 1);
}

void SayNode::addExtraChild(std::shared_ptr<Node> child, double depth, int withTag)
{
	extra.add(std::move(child), depth, withTag);
}
