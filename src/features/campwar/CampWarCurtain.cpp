#include "features/campwar/CampWarCurtain.h"
#include "battle/show/SceneEffect.h"
#include "engine/Action.h"
#include "engine/Signal.h"
#include "engine/Theatre.h"

void CampWarCurtain::open(Painting painting, std::function<void()> onOpened)
{
	play(painting == Painting::day ? "open_1" : "open_2", [this, onOpened = std::move(onOpened)] {
		showPages();
		callIfSet(onOpened);
	});
}

void CampWarCurtain::close(Painting painting, std::function<void()> onClosed)
{
	play(painting == Painting::day ? "close_1" : "close_2", std::move(onClosed));
}

void CampWarCurtain::addInFront(const std::shared_ptr<Node> &picture)
{
	// The curtain is enlarged to cover the window. In a very wide window, the picture would then be too high.
	constexpr float PICTURE_HEIGHT = 550; // with some space above and below
	const float fittingScale = the<Theatre>().visibleSize().height / PICTURE_HEIGHT;
	picture->setScale(std::min(1.f, fittingScale / place.scaleX()));
	place.add(picture, 1);
}

void CampWarCurtain::play(const char *movement, std::function<void()> onEnded)
{
	constexpr int CURTAIN_EFFECT = 1701;
	constexpr Size CURTAIN_SIZE{980, 650}; // both halves together
	pages.setVisible(false);
	place.removeChildren();
	const Size window = the<Theatre>().visibleSize();
	place.setScale(std::max({1.f, window.width / CURTAIN_SIZE.width, window.height / CURTAIN_SIZE.height}));

	const auto curtain = std::make_shared<SceneEffect>(
		CURTAIN_EFFECT, SceneEffectOptions{.removes = false, .onEnded = std::move(onEnded), .movement = movement});
	curtain->loadNow(); // otherwise the screen would be visible without its curtain until it has loaded
	place.add(curtain);
}

// The open curtain fades out, since it would cover the buttons at the sides.
void CampWarCurtain::showPages()
{
	constexpr double FADE_SECONDS = 0.2;
	for(Node *curtain : place.children())
		curtain->run(sequence(fadeOut(FADE_SECONDS), removeSelf()));
	pages.setVisible(true);
}
