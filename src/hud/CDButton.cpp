#include "hud/CDButton.h"
#include "config/tables/SkillCfg.h"
#include "core/GameClock.h"
#include "scene/Game.h"
#include "scene/actors/Role.h"
#include <utility>

namespace {
constexpr int SHADE = 1, HIDDEN_MEANWHILE = 5;
constexpr double TIMER_DEPTH = 1;
constexpr TextStyle SECONDS{.size = 30, .outline = 3};
constexpr Rgb GLOW_COLOR{0xFF, 0xF3, 0xD2};

void show(Node &button, int tag, bool on)
{
	if(Node *child = button.findChild(tag))
		child->setVisible(on);
}

// Whether the hero has enough force for the first move of the skill in this slot. Empty if the slot has no skill.
std::optional<bool> affords(const Role &hero, int slot)
{
	const auto skill = hero.getSkillInfoFromSlot(slot);
	if(!skill)
		return {};
	const auto *first = the<SkillCfg>().getSkillMoveLevel(skill->id, skill->level, 1);
	return first && hero.attr.force >= first->consumeMP;
}
}

CDButton::CDButton(Node &node, JsEventIntf &js, EventType::Value event) : AttackButton(node, js, event)
{
	feedback = js.addListener([this](const JsEvent &event) { onJsEvent(event); });
}

void CDButton::onJsEvent(const JsEvent &jsEvent)
{
	if(jsEvent.type == EventType::eAtkFeedbackBase + event)
		return startCD(jsEvent.value, jsEvent.onOver);
	const auto *hero = dynamic_cast<const Role *>(jsEvent.obj);
	if(jsEvent.type != EventType::eRoleForceUpdate || !hero || hero->getType() != ObjType::eMainRole)
		return;
	if(const auto can = affords(*hero, event))
		setButtonGray(!*can);
}

void CDButton::startCD(double seconds, std::function<void()> onOver)
{
	if(seconds > 0 && mInCD)
		return;
	mInCD = true;
	mCB = std::move(onOver);
	if(seconds <= 0)
		return endCD();
	length = seconds;
	began = the<GameClock>().timeSinceAppStart();
	show(*node, HIDDEN_MEANWHILE, false);
	show(*node, SHADE, true);
	if(const Sprite *face = icon())
		createCooldownGauge(*face);
}

// Reveals the icon clockwise during the cooldown.
void CDButton::createCooldownGauge(const Sprite &face)
{
	mTimer = std::make_shared<Gauge>("", Gauge::FillDirection::clockwise);
	mTimer->setFrame(face.frame());
	mTimer->setScale(face.scaleX());
	node->add(mTimer, TIMER_DEPTH);
	secondsLeft = &mTimer->addNew<Label>("", SECONDS);
	secondsLeft->setPosition(mTimer->bounds().middle());
	secondsLeft->setColor(GLOW_COLOR);
}

void CDButton::updateCooldown()
{
	if(!mInCD)
		return;
	const double passed = the<GameClock>().timeSinceAppStart() - began;
	if(mTimer) {
		// Show the shade again in each frame: if the icon is replaced during the cooldown, the new icon's shade is
		// hidden at first.
		show(*node, SHADE, true);
		mTimer->setPercent(100 * passed / length);
		secondsLeft->setText(std::to_string(int(std::ceil(length - passed))));
	}
	if(passed >= length)
		endCD();
}

void CDButton::endCD()
{
	if(mInCD) {
		if(const auto timer = std::exchange(mTimer, nullptr))
			timer->remove();
		show(*node, SHADE, false);
	}
	const auto over = std::exchange(mCB, nullptr);
	show(*node, HIDDEN_MEANWHILE, true);
	mInCD = false;
	if(over)
		over();
}
