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
	constexpr float LINE = 24;
	parent.removeChildren();
	Markup all;
	for(auto &record : records)
		all += all.empty() ? record : LINE_BREAK + LINE_BREAK + record;
	const Size room = parent.size();
	auto &view = parent.addNew<ScrollView>(room);
	auto &words = view.container().addNew<HtmlText>(
		all, HtmlTextOptions{.line_size = {room.width, LINE}, .alignment = ALIGNMENT_BOTTOM_LEFT});
	const float height = std::max(room.height, words.size().height);
	words.setY(height - words.size().height);
	view.setContentSize({room.width, height});
	view.setOffset({0, room.height - height});
}

void playResultWord(const std::string &wordPicture, Vec2 middle, std::function<void()> onDone)
{
	constexpr int CARRIER = 116;
	constexpr Vec2 ABOVE{0, 205}; // distance from the carrier's feet to the word that it holds up
	const auto load = [wordPicture](Graph &carrier) {
		constexpr float LARGE = 1.4f;
		const auto word = std::make_shared<Node>();
		word->addNew<Sprite>(wordPicture).setScale(LARGE);
		carrier.getArmature()->attachNode("Layer6", word);
		carrier.getArmature()->showDisplay("band", -1); // the band would hide the game
	};
	const auto effect = SceneEffect::create(CARRIER, {.onLoaded = load, .onEnded = std::move(onDone)});
	effect->setPosition(middle - ABOVE);
	the<GameMgr>().getGameScene()->add(effect, LayerOrder::eULTips);
}

void playTickSound(Node &pauseNode)
{
	constexpr double QUIET = 0.08;
	if(pauseNode.hasActions())
		return;
	the<SoundManager>().playEffect("sound/ui/draw_iphone.mp3");
	pauseNode.run(wait(QUIET));
}

void GameLock::lockScreenUntilReply()
{
	lock = the<ScreenLock>().showLoadingEffect().weak_from_this();
}

void GameLock::lockScreenForAnimation()
{
	lock = the<ScreenLock>().lockScreen().weak_from_this();
}

// Does nothing if another lock has replaced this one.
void GameLock::unlockScreen()
{
	if(const auto own = std::exchange(lock, {}).lock(); own && own->parent())
		the<ScreenLock>().unlockScreen();
}

void startSwaying(Node &node, Vec2 distance, double seconds)
{
	const auto drift = [=](Vec2 way) { return ease(Ease::sineInOut, moveBy(seconds, way)); };
	node.run(forever(sequence(drift(distance), drift(distance * -1))));
}
