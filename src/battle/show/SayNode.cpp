/*
 * Shows a speech in a bubble, piece by piece. After say has split the text, showTextPiece displays
 * a piece and lets the bubble wait, then onTextPieceShown chooses between the next piece, a pause
 * and the final fade. Each step starts the following one, so there is no timer to update from
 * outside.
 */
#include "battle/show/SayNode.h"
#include "battle/show/Graph.h"
#include "battle/show/SpeechBubble.h"
#include "core/Random.h"
#include "core/Texts.h"
#include "engine/Action.h"
#include "engine/Runtime.h"

SayNode::SayNode() : bubble(addNew<SpeechBubble>()), extra(addNew<Node>()) {}

// ---------------------------------------------------------------- the bubble

void SayNode::adjNodePos(const Graph &speaker)
{
	bubble.placeAt({speaker.getBoundingBox().width / 3, speaker.getResourceHeight()});
}

void SayNode::moveBubble(Vec2 position)
{
	bubble.placeAt(position);
}

void SayNode::showContent(const std::string &text)
{
	bubble.showText(text);
}

void SayNode::hide(double fadeTime, std::function<void()> onHidden)
{
	bubble.hide(fadeTime, std::move(onHidden));
}

bool SayNode::isSpeaking() const
{
	return bubble.visible();
}

// ---------------------------------------------------------------- the speech

double SayNode::say(const std::string &text, Speech newSpeech)
{
	auto newPieces = split(text, "#");
	// A text without pieces leaves the current speech and its settings as they are.
	if(newPieces.empty())
		return 0;
	pieces = std::move(newPieces);
	speech = newSpeech;

	// Each piece counts once, even if the speech repeats without end. Pieces of 2 and 3 letters
	// with a fade of 1 second take 0.9 + 1.1 + 1 = 3 seconds.
	double totalSeconds = speech.fadeTime;
	for(auto &piece : pieces)
		totalSeconds += textPieceSeconds(piece);

	if(speech.repeatPause)
		showRandomTextPiece();
	else
		showTextPiece(0);
	return totalSeconds;
}

double SayNode::textPieceSeconds(const std::string &piece) const
{
	constexpr double SECONDS_PER_LETTER = 0.2, EXTRA_SECONDS = 0.5;
	return speech.showTime.value_or(SECONDS_PER_LETTER * UTF8WordCount(piece) + EXTRA_SECONDS);
}

void SayNode::showTextPiece(size_t index)
{
	// Must come before the wait, because showText stops the bubble's actions and would stop the
	// wait too.
	showContent(pieces[index]);
	bubble.run(sequence(wait(textPieceSeconds(pieces[index])), call([this, index] { onTextPieceShown(index); })));
}

void SayNode::showRandomTextPiece()
{
	showTextPiece(the<ShowRandom>().fromOneTo(pieces.size()) - 1);
}

void SayNode::onTextPieceShown(size_t index)
{
	// Runs when the bubble is already hidden, so isSpeaking is false during the pause.
	const auto pauseAndRepeat = [this] {
		bubble.run(sequence(wait(*speech.repeatPause), call([this] { showRandomTextPiece(); })));
	};

	const size_t nextIndex = index + 1;
	if(speech.repeatPause)
		hide(speech.fadeTime, pauseAndRepeat);
	else if(nextIndex < pieces.size())
		showTextPiece(nextIndex);
	else
		hide(speech.fadeTime);
}

void SayNode::addExtraChild(std::shared_ptr<Node> child, double depth, int withTag)
{
	extra.add(std::move(child), depth, withTag);
}
