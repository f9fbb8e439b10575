#include "hud/FighterPanel.h"
#include "battle/show/HPBarMove.h"
#include "core/Format.h"
#include "engine/Label.h"
#include "hud/Hud.h"
#include "ui/Formats.h"
#include <cmath>

namespace {
constexpr float NAME_ROOM = 136; // maximum width of the name, which is followed by the level

std::string share(double now, double limit)
{
	return fillPlaceholders("%d/%d", {int64_t(std::floor(now)), int64_t(std::floor(limit))});
}
}

float toPercent(double current, double limit)
{
	return limit > 0 ? 100 * current / limit : 0;
}

FighterPanel::FighterPanel(Hud &hud, const std::string &side, bool mirrored) : FighterPanel(hud, side, mirrored, {}) {}

FighterPanel::FighterPanel(Hud &hud, const std::string &side, bool mirrored, Look look)
	: head(hud.node("node" + side + "Head")), name(hud.node<Label>("ttf" + side + "Name")),
	  level(hud.node<Label>("ttf" + side + "Lv")), lifeWords(hud.node<Label>("ttf" + side + "Hp")),
	  life(hud.node("node" + side + "Hp").addNew<HPBarMove>(look.life, mirrored)), mirrored(mirrored)
{
	const Vec2 end{mirrored ? 1.f : 0.f, 0.5f};
	name.setMaxWidth(NAME_ROOM);
	life.setBarAnchor(end);
	Node *place = hud.find("node" + side + "Force");
	if(!place)
		return;
	force = &place->addNew<Gauge>(look.force);
	force->setMirrored(mirrored);
	force->setAnchor(end);
	forceWords = &hud.node<Label>("ttf" + side + "Force");
}

void FighterPanel::showIdentity(const std::string &who, int lv, std::shared_ptr<Sprite> face)
{
	name.setText(who);
	level.setText(levelText(lv));
	const float beside = name.size().width + LEVEL_GAP;
	level.setX(name.position().x + (mirrored ? -beside : beside));
	if(!face)
		return;
	head.removeChildren();
	face->stretchTo(HEAD_SIZE);
	face->setMirrored(mirrored);
	head.add(face);
}

void FighterPanel::showLife(double current, double limit, bool animated, bool withNumbers)
{
	life.setPercentage(toPercent(current, limit), animated);
	lifeWords.setText(withNumbers ? share(current, limit) : "");
}

void FighterPanel::showForce(double current, double limit)
{
	if(!force)
		return;
	force->setPercent(toPercent(current, limit));
	forceWords->setText(share(current, limit));
}
