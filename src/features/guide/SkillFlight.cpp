#include "features/guide/SkillFlight.h"
#include "app/GameMgr.h"
#include "battle/show/SceneEffect.h"
#include "engine/Action.h"
#include "engine/Signal.h"
#include "engine/Theatre.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/Portraits.h"

namespace {
constexpr int SPARKS = 505; // id of an effect
constexpr double BEGINS = 0.1, EACH_WAY = 0.5; // seconds
constexpr float FIRST_X = 10, ABOVE_HERO = 100, APART = 50, BELOW_TOP = 100, TURNS = 1080;

class Flight : public std::enable_shared_from_this<Flight> {
public:
	const std::function<void()> onDone;

	explicit Flight(std::function<void()> onDone) : onDone(std::move(onDone)) {}
	~Flight()
	{
		for(auto &it : flying) {
			it.node->remove();
			it.button->setVisible(true);
		}
	}
	void begin(FightingUI &hud, const MainRole &hero)
	{
		const Size screen = the<Theatre>().visibleSize();
		for(int place : {0, 1}) {
			Node *button = hud.find("btnSkill" + std::to_string(place + 1));
			const auto skill = hero.getSkillInfoFromSlot(EventType::eAtkSkill1 + place);
			if(!button || !skill)
				continue;
			button->setVisible(false);
			const auto node = std::make_shared<Node>();
			node->setPosition(FIRST_X, hero.position().y + ABOVE_HERO);
			node->setScale(the<GameMgr>().getScaleFactor());
			const auto icon = getSkillIcon(skill->id);
			if(icon)
				node->add(icon);
			const Vec2 top{screen.width / 2 + (place ? APART : -APART), screen.height - BELOW_TOP};
			node->run(sequence(
				wait(BEGINS), moveTo(EACH_WAY, top), rotateBy(EACH_WAY, TURNS),
				call([node = node.get(), icon] { becomeSparks(*node, icon.get()); }),
				moveTo(EACH_WAY, hud.worldToLocal(button->transformToWorld().apply(button->bounds()).middle())),
				call([this, node = node.get()] { onIconLanded(*node); })));
			flying.push_back({node, button->shared_from_this()});
			hud.add(node);
		}
		if(flying.empty())
			onDone();
	}

private:
	struct Flying {
		std::shared_ptr<Node> node, button;
	};

	static void becomeSparks(Node &node, Node *icon)
	{
		if(icon)
			icon->setVisible(false);
		node.add(SceneEffect::create(SPARKS, {.removes = false, .movement = "effect1"}));
	}
	void onIconLanded(Node &node)
	{
		const auto it = std::find_if(flying.begin(), flying.end(), [&](auto &one) { return one.node.get() == &node; });
		const Flying landed = *it;
		flying.erase(it);
		landed.button->setVisible(true);
		node.removeChildren();
		node.add(SceneEffect::create(SPARKS, {.onEnded = [&node] { node.remove(); }, .movement = "effect2"}));
		if(flying.empty())
			node.run(sequence(wait(EACH_WAY), call(whileAlive(*this, [this] { onDone(); }))));
	}

	std::vector<Flying> flying;
};
}

std::shared_ptr<void> flySkillIconsToButtons(std::function<void()> onDone)
{
	FightingUI *hud = the<Huds>().get<FightingUI>();
	const MainRole *hero = the<Game>().getMainRole();
	const auto flight = std::make_shared<Flight>(std::move(onDone));
	if(hud && hero)
		flight->begin(*hud, *hero);
	else
		flight->onDone();
	return flight;
}
