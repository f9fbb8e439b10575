/*
 * Fills one fighter's corner of a HUD from values that the caller passes in; it keeps no reference
 * to the fighter. The constructor looks up the layout's nodes by side and adds the bars, and the
 * show methods then update them independently of each other. Force is optional, depending on the
 * layout.
 */
#include "hud/FighterPanel.h"
#include "battle/show/HPBarMove.h"
#include "core/Format.h"
#include "engine/Label.h"
#include "hud/Hud.h"
#include "ui/Formats.h"
#include <cmath>

namespace {
std::string formatRoundedDown(double value, double limit)
{
	// Rounding down keeps a value just below the limit from looking full: 99.9 of 100 becomes
	// "99/100".
	return fillPlaceholders("%d/%d", {int64_t(std::floor(value)), int64_t(std::floor(limit))});
}
}

float toPercent(double current, double limit)
{
	// The check avoids a division by zero, and a negative limit gives 0 too.
	return limit > 0 ? 100 * current / limit : 0;
}

FighterPanel::FighterPanel(Hud &hud, const std::string &side, bool mirrored) : FighterPanel(hud, side, mirrored, {}) {}

FighterPanel::FighterPanel(Hud &hud, const std::string &side, bool mirrored, Look look)
	: head(hud.node("node" + side + "Head")), name(hud.node<Label>("ttf" + side + "Name")),
	  level(hud.node<Label>("ttf" + side + "Lv")), lifeLabel(hud.node<Label>("ttf" + side + "Hp")),
	  life(hud.node("node" + side + "Hp").addNew<HPBarMove>(look.life, mirrored)), mirrored(mirrored)
{
	constexpr float MAX_NAME_WIDTH = 136; // leaves room for the level after the name
	// A mirrored bar is anchored at its right end, the other at its left end.
	const Vec2 barAnchor{mirrored ? 1.f : 0.f, 0.5f};
	name.setMaxWidth(MAX_NAME_WIDTH);
	life.setBarAnchor(barAnchor);

	Node *forcePlace = hud.find("node" + side + "Force");
	// Both force pointers stay null then, which showForce relies on.
	if(!forcePlace)
		return;
	force = &forcePlace->addNew<Gauge>(look.force);
	force->setMirrored(mirrored);
	force->setAnchor(barAnchor);
	forceLabel = &hud.node<Label>("ttf" + side + "Force");
}

void FighterPanel::showIdentity(const std::string &fighterName, int fighterLevel, std::shared_ptr<Sprite> portrait)
{
	name.setText(fighterName);
	level.setText(levelText(fighterLevel));
	// Measured after the new name is set, since the level's place depends on the name's width. In
	// a mirrored panel the level goes to the left of the name.
	const float distance = name.size().width + LEVEL_GAP;
	level.setX(name.position().x + (mirrored ? -distance : distance));

	if(!portrait)
		return;
	head.removeChildren();
	portrait->stretchTo(HEAD_SIZE);
	portrait->setMirrored(mirrored);
	head.add(portrait);
}

void FighterPanel::showLife(double current, double limit, bool animated, bool withNumbers)
{
	life.setPercentage(toPercent(current, limit), animated);
	lifeLabel.setText(withNumbers ? formatRoundedDown(current, limit) : "");
}

void FighterPanel::showForce(double current, double limit)
{
	if(!force)
		return;
	force->setPercent(toPercent(current, limit));
	forceLabel->setText(formatRoundedDown(current, limit));
}
