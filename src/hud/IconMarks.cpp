#include "hud/IconMarks.h"
#include "battle/show/SceneEffect.h"
#include "engine/Label.h"
#include "engine/Sprite.h"

namespace {
constexpr int EFFECT = 35;
constexpr float EFFECT_SCALE = 0.8f;
constexpr double BEHIND = -1, IN_FRONT = 9;
constexpr TextStyle DIGITS{.size = 14};

void clearMark(Node &icon, int mark)
{
	if(Node *old = icon.findChild(mark))
		old->remove();
}
}

void showNotice(Node &icon, bool on, Vec2 at)
{
	clearMark(icon, NOTICE);
	if(!on)
		return;
	const auto mark = std::make_shared<Sprite>("common_gantanhao.png");
	mark->setPosition(at);
	icon.add(mark, IN_FRONT, NOTICE);
}

void showNumber(Node &icon, int count, Vec2 at)
{
	clearMark(icon, NUMBER);
	if(count <= 0)
		return;
	const auto badge = std::make_shared<Node>();
	badge->setPosition(at);
	badge->addNew<Sprite>("mainUI_jiaobiaodi.png");
	badge->addNew<Label>(std::to_string(count), DIGITS);
	icon.add(badge, IN_FRONT, NUMBER);
}

void showGlow(Node &icon, bool on, int mark, Vec2 at)
{
	if(!on)
		return clearMark(icon, mark);
	if(icon.findChild(mark))
		return;
	const auto glow = SceneEffect::create(EFFECT, {.removes = false});
	glow->setScale(EFFECT_SCALE);
	glow->setPosition(at);
	icon.add(glow, BEHIND, mark);
}

void showNewMark(Node &icon)
{
	constexpr const char *NAME = "new";
	if(icon.find(NAME))
		return;
	auto &mark = icon.addNew<Sprite>("common_xin.png");
	mark.name = NAME;
	mark.setPosition(-ICON_CORNER.x, ICON_CORNER.y);
}
