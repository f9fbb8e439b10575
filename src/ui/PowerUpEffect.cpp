#include "ui/PowerUpEffect.h"
#include "app/GameMgr.h"
#include "battle/Graph.h"
#include "engine/Action.h"
#include "engine/Sprite.h"
#include "engine/Theatre.h"
#include "ui/ArtNum.h"

namespace {
constexpr int POWER_UP = 116;
constexpr const char *FIGURE_BONE = "Layer6";

class PowerUpEffect : public Graph {
public:
	explicit PowerUpEffect(int gain) : Graph(POWER_UP), mAddPower(gain) {}

protected:
	void initAfterResLoaded() override
	{
		getArmature()->setDisplay(FIGURE_BONE, makeFigure());
		Graph::initAfterResLoaded();
	}
	void animationHandler(const std::string &) override { run(sequence(wait(EFFECT_REST), removeSelf())); }

private:
	// "+", "power", the number, round the middle
	std::shared_ptr<Node> makeFigure() const
	{
		the<Frames>().addSheet("ui/common_num");
		auto figure = std::make_shared<Node>();
		float pen = 0;
		for(const char *word : {"common_zhandouli+.png", "common_zhandouli.png"}) {
			auto &sprite = figure->make<Sprite>(word);
			sprite.setAnchor({0, 0.5f});
			sprite.setX(pen);
			pen += sprite.size().width;
		}
		const auto number = getArtNum("common_zhandouli", mAddPower);
		number->setX(pen);
		figure->add(number);
		pen += number->size().width;
		for(Node *part : figure->children())
			part->setX(part->position().x - pen / 2);
		return figure;
	}

	const int mAddPower;
};
}

void show_power_up_animation(int gain)
{
	const auto scene = the<GameMgr>().getGameScene();
	if(gain <= 0 || !scene)
		return;
	const Size screen = the<Theatre>().visibleSize();
	auto effect = std::make_shared<PowerUpEffect>(gain);
	effect->setPosition(screen.width / 2, screen.height / 2);
	scene->add(effect, LayerOrder::eULTips);
	effect->loadAnimate();
}
