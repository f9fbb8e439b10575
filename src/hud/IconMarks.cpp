/*
 * Adds marks to an icon and takes them off again, with the icon's child nodes as the only record
 * of what is shown. The notice and the number are removed and rebuilt on each call, while a glow
 * or "new" mark that is already there is left alone, so repeated calls don't stack marks.
 */
#include "hud/IconMarks.h"
#include "battle/show/SceneEffect.h"
#include "engine/Label.h"
#include "engine/Sprite.h"

namespace {
constexpr double BEHIND_ICON = -1, IN_FRONT_OF_ICON = 9; // depths

void removeMark(Node &icon, int mark)
{
	if(Node *oldMark = icon.findChild(mark))
		oldMark->remove();
}
}

void showNotice(Node &icon, bool on, Vec2 at)
{
	removeMark(icon, NOTICE);
	if(!on)
		return;
	const auto mark = std::make_shared<Sprite>("common_gantanhao.png");
	mark->setPosition(at);
	icon.add(mark, IN_FRONT_OF_ICON, NOTICE);
}

void showNumber(Node &icon, int count, Vec2 at)
{
	removeMark(icon, NUMBER);
	if(count <= 0)
		return;
	const auto badge = std::make_shared<Node>();
	badge->setPosition(at);
	badge->addNew<Sprite>("mainUI_jiaobiaodi.png");
	badge->addNew<Label>(std::to_string(count), TextStyle{.size = 14});
	icon.add(badge, IN_FRONT_OF_ICON, NUMBER);
}

void showGlow(Node &icon, bool on, int mark, Vec2 at)
{
	constexpr int GLOW_EFFECT_ID = 35;
	constexpr float SCALE = 0.8f;
	if(!on)
		return removeMark(icon, mark);
	// Keeps the running glow, so repeated updates don't restart it. A different `at` has no effect
	// until the glow is removed.
	if(icon.findChild(mark))
		return;
	const auto glow = SceneEffect::create(GLOW_EFFECT_ID, {.removes = false});
	glow->setScale(SCALE);
	glow->setPosition(at);
	icon.add(glow, BEHIND_ICON, mark);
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
