/*
 * Holds what several event screens share: a scrolling list of records, the word that announces a
 * result, a tick sound, a swaying motion and a lock of the screen. The functions keep no state of
 * their own; what has to be remembered is in the nodes passed in or in a GameLock.
 */
#include "features/revels/Revels.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "core/Enums.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "ui/ScreenLock.h"
#include "ui/widgets/HtmlText.h"
#include <utility>

void showPrizeRecords(Node &parent, const std::vector<Markup> &records)
{
	constexpr float LINE_HEIGHT = 24;
	parent.removeChildren();

	Markup allRecords;
	for(auto &record : records) {
		if(!allRecords.empty())
			allRecords += LINE_BREAK + LINE_BREAK;
		allRecords += record;
	}

	const Size viewSize = parent.size();
	auto &view = parent.addNew<ScrollView>(viewSize);
	const HtmlTextOptions options{.line_size = {viewSize.width, LINE_HEIGHT}, .alignment = ALIGNMENT_BOTTOM_LEFT};
	auto &htmlText = view.container().addNew<HtmlText>(allRecords, options);
	// The content is at least as high as the view, so that a short text is at the top. A view of
	// 200 and a text of 120 give y 80 and offset 0; a text of 500 gives y 0 and offset -300, which
	// shows its beginning.
	const float contentHeight = std::max(viewSize.height, htmlText.size().height);
	htmlText.setY(contentHeight - htmlText.size().height);
	view.setContentSize({viewSize.width, contentHeight});
	view.setOffset({0, viewSize.height - contentHeight});
}

void playResultWord(const std::string &wordPicture, Vec2 middle, std::function<void()> onDone)
{
	constexpr int CARRIER = 116;
	constexpr Vec2 WORD_POSITION{0, 205}; // from the feet of the carrier that holds up the word
	const auto addWord = [wordPicture](Graph &carrier) {
		constexpr float WORD_SCALE = 1.4f;
		const auto word = std::make_shared<Node>();
		word->addNew<Sprite>(wordPicture).setScale(WORD_SCALE);
		carrier.getArmature()->attachNode("Layer6", word);
		carrier.getArmature()->showDisplay("band", -1); // the band would hide the game
	};
	const auto effect = SceneEffect::create(CARRIER, {.onLoaded = addWord, .onEnded = std::move(onDone)});
	const float scale = the<GameMgr>().getScaleFactor();
	// Puts the word, not the feet, at `middle`: with scale 1 and a middle at y 420, the feet are
	// at 215.
	effect->setPosition(middle - WORD_POSITION * scale);
	effect->setScale(scale);
	// The effect belongs to the scene and can outlive the caller's screen, so `onDone` must allow
	// for that.
	the<GameMgr>().getGameScene()->add(effect, LayerOrder::eULTips);
}

void playTickSound(Node &pauseNode)
{
	constexpr double PAUSE_SECONDS = 0.08;
	// The running wait is the only memory of the last tick, so the node must have no other
	// actions.
	if(pauseNode.hasActions())
		return;
	the<SoundManager>().playEffect("sound/ui/draw_iphone.mp3");
	pauseNode.run(wait(PAUSE_SECONDS));
}

void GameLock::lockScreenUntilReply()
{
	// Just a weak reference is kept, so a GameLock doesn't prolong the life of the lock.
	lock = the<ScreenLock>().showLoadingEffect().weak_from_this();
}

void GameLock::lockScreenForAnimation()
{
	lock = the<ScreenLock>().lockScreen().weak_from_this();
}

// Does nothing if another lock has replaced this one.
void GameLock::unlockScreen()
{
	// Emptying the member first makes a second call harmless.
	const auto ownLock = std::exchange(lock, {}).lock();
	const bool isStillLocked = ownLock && ownLock->isOnStage();
	if(isStillLocked)
		the<ScreenLock>().unlockScreen();
}

void startSwaying(Node &node, Vec2 distance, double seconds)
{
	const auto sway = [=](Vec2 offset) { return ease(Ease::sineInOut, moveBy(seconds, offset)); };
	// The two moves cancel each other out, so the node doesn't drift away. With {0, 4} and 0.5
	// seconds it is back after 1 second.
	node.run(forever(sequence(sway(distance), sway(distance * -1))));
}
