/*
 * Hides the buttons of the first two skills and sends an icon to each, by way of a turning place
 * near the top of the screen. `flyingSkills` ties the steps together: an entry means that its
 * button is hidden and its icon is on the way. Landing removes the entry and shows the button, and
 * the destructor does the same for entries that are left.
 */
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
// An icon lands after 0.1 + 3 * 0.5 = 1.6 seconds. The callback follows half a second after the
// last landing.
constexpr double DELAY = 0.1, PHASE_SECONDS = 0.5; // the icon rises, turns, and flies to its button
constexpr float FIRST_X = 10, HEIGHT_ABOVE_HERO = 100;
constexpr float DISTANCE_FROM_MIDDLE = 50, DISTANCE_FROM_TOP = 100; // of the place where the icon turns
// Three full turns.
constexpr float TURN_DEGREES = 1080;

class Flight : public std::enable_shared_from_this<Flight> {
public:
	const std::function<void()> onDone;

	explicit Flight(std::function<void()> onDone) : onDone(std::move(onDone)) {}
	~Flight()
	{
		for(auto &skill : flyingSkills) {
			skill.icon->remove();
			skill.button->setVisible(true);
		}
	}
	void begin(FightingUI &hud, const MainRole &hero)
	{
		// A skill without a button or a slot without a skill is passed over, and that button isn't
		// hidden.
		for(int index : {0, 1}) {
			Node *button = hud.find("btnSkill" + std::to_string(index + 1));
			const auto skill = hero.getSkillInfoFromSlot(EventType::eAtkSkill1 + index);
			if(button && skill)
				flyToButton(hud, hero, skill->id, *button, index);
		}
		// Otherwise only a landing leads to the callback, so without any icon it would never come.
		if(flyingSkills.empty())
			onDone();
	}

private:
	struct FlyingSkill {
		std::shared_ptr<Node> icon, button;
	};

	void flyToButton(FightingUI &hud, const MainRole &hero, int skillId, Node &button, int index)
	{
		button.setVisible(false);
		const auto node = std::make_shared<Node>();
		node->setPosition(FIRST_X, hero.position().y + HEIGHT_ABOVE_HERO);
		node->setScale(the<GameMgr>().getScaleFactor());
		const auto picture = getSkillIcon(skillId);
		if(picture)
			node->add(picture);

		const Size screen = the<Theatre>().visibleSize();
		// On a screen 1000 wide, the first icon turns at 450 and the second at 550.
		const float x = index == 0 ? -DISTANCE_FROM_MIDDLE : DISTANCE_FROM_MIDDLE;
		const Vec2 turningPlace{screen.width / 2 + x, screen.height - DISTANCE_FROM_TOP};
		// The icon becomes a child of the HUD, so the target is converted to the HUD's
		// coordinates. It is computed once, at the start.
		const Vec2 buttonMiddle = hud.worldToLocal(button.transformToWorld().apply(button.bounds()).middle());
		// The lambdas get a bare pointer to the node that runs them. A shared pointer would let
		// the node keep itself alive.
		node->run(sequence(wait(DELAY), moveTo(PHASE_SECONDS, turningPlace), rotateBy(PHASE_SECONDS, TURN_DEGREES),
						   call([node = node.get(), picture] { becomeSparks(*node, picture.get()); }),
						   moveTo(PHASE_SECONDS, buttonMiddle),
						   call([this, node = node.get()] { onIconLanded(*node); })));
		flyingSkills.push_back({node, button.shared_from_this()});
		hud.add(node);
	}

	static void becomeSparks(Node &node, Node *picture)
	{
		// Only the picture is hidden. The node itself flies on and carries the sparks.
		if(picture)
			picture->setVisible(false);
		node.add(SceneEffect::create(SPARKS, {.removes = false, .movement = "effect1"}));
	}
	void onIconLanded(Node &icon)
	{
		const auto it = std::ranges::find_if(flyingSkills, [&](auto &skill) { return skill.icon.get() == &icon; });
		// A copy, because erasing invalidates the iterator and the entry's pointers are still
		// needed below.
		const FlyingSkill landed = *it;
		flyingSkills.erase(it);
		landed.button->setVisible(true);
		icon.removeChildren();
		icon.add(SceneEffect::create(SPARKS, {.onEnded = [&icon] { icon.remove(); }, .movement = "effect2"}));
		if(flyingSkills.empty())
			icon.run(sequence(wait(PHASE_SECONDS), call(whileAlive(*this, [this] { onDone(); }))));
	}

	std::vector<FlyingSkill> flyingSkills;
};
}

std::shared_ptr<void> flySkillIconsToButtons(std::function<void()> onDone)
{
	FightingUI *hud = the<Huds>().get<FightingUI>();
	const MainRole *hero = the<Game>().getMainRole();
	const auto flight = std::make_shared<Flight>(std::move(onDone));
	// Without a HUD or a hero nothing can fly, but the callback still comes, before the function
	// returns.
	if(hud && hero)
		flight->begin(*hud, *hero);
	else
		flight->onDone();
	return flight;
}
