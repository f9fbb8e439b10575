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
constexpr float GAP = 10, WIDEST = 250, LINES_ABOVE = 25, HIGHER_THAN_TEXT = 35;
constexpr float NARROWEST = 96; // minimum width of the bubble, for the corners and the tail of its picture
constexpr float BUTTONS = 130; // room for the buttons at the right edge
// Each piece of a text is shown for SECONDS_PER_LETTER seconds per letter, plus EXTRA_SECONDS.
constexpr double SECONDS_PER_LETTER = 0.2, EXTRA_SECONDS = 0.5;

Panel &makeBackground(Node &bubble)
{
	the<Frames>().addSheet("ui/common");
	Panel &made = bubble.addNew<Panel>("common_duihuaqipao.png");
	made.setAnchor({0, 0});
	return made;
}
}

SayNode::SayNode()
	: mNode(addNew<Node>()), extra(addNew<Node>()), background(makeBackground(mNode)),
	  words(mNode.addNew<Label>("", 20))
{
	mNode.setVisible(false);
	words.setColor(INK);
	words.setAnchor({0, 0});
	words.setPosition(GAP, LINES_ABOVE);
	words.setWrapWidth(WIDEST);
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
	if(std::abs(mNode.position().x) != std::abs(sideOffset))
		sideOffset = mNode.position().x; // a story has moved the bubble
	const float width = background.size().width;
	const bool left = localToWorld({sideOffset + width, 0}).x > the<Theatre>().visibleSize().width - BUTTONS;
	mNode.setX(left ? -std::abs(sideOffset) : sideOffset);
	background.setScale(left ? -1 : 1, 1);
	words.setX(left ? GAP - width : GAP);
}

void SayNode::showContent(const std::string &text)
{
	mNode.stopActions();
	mNode.passOpacityToChildren(false);
	mNode.setOpacity(255);
	words.setText(text);
	const Size inner = words.size();
	background.setSize({std::max(NARROWEST, inner.width + 2 * GAP), inner.height + HIGHER_THAN_TEXT});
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
	auto said = split(text, "#");
	if(said.empty())
		return 0;
	pieces = std::move(said);
	how = speech;
	double total = how.fadeTime;
	for(auto &piece : pieces)
		total += textPieceSeconds(piece);
	if(how.repeatPause)
		showRandomTextPiece();
	else
		showTextPiece(0);
	return total;
}

double SayNode::textPieceSeconds(const std::string &piece) const
{
	return how.showTime.value_or(SECONDS_PER_LETTER * UTF8WordCount(piece) + EXTRA_SECONDS);
}

void SayNode::showTextPiece(size_t index)
{
	showContent(pieces[index]);
	mNode.run(sequence(wait(textPieceSeconds(pieces[index])), call([this, next = index + 1] {
						   if(how.repeatPause)
							   hide(how.fadeTime, [this] {
								   mNode.run(sequence(wait(*how.repeatPause), call([this] { showRandomTextPiece(); })));
							   });
						   else if(next < pieces.size())
							   showTextPiece(next);
						   else
							   hide(how.fadeTime);
					   })));
}

void SayNode::showRandomTextPiece()
{
	showTextPiece(the<ShowRandom>().fromOneTo(pieces.size()) - 1);
}

void SayNode::addExtraChild(std::shared_ptr<Node> child, double depth, int withTag)
{
	extra.add(std::move(child), depth, withTag);
}
