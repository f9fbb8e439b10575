/*
 * Places a name and, above it, an optional title picture, whose sprite exists only while there is
 * a title. Both heights are measured from `lifted`, the title's one text line higher. Creating a
 * title and moving the plate use the same sum, so a title that is added while the plate is raised
 * fits in.
 */
#include "battle/show/NamePlate.h"
#include "config/tables/TitleCfg.h"
#include "core/Enums.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Runtime.h"
#include "engine/Sprite.h"
#include "engine/Textures.h"
#include "ui/widgets/Palette.h"
#include <utility>

NamePlate::NamePlate() : mNameTtf(addNew<Label>("", TextStyle{.size = 20, .outline = 2}))
{
	setNameColor(Color::WHITE);
	mNameTtf.setAnchor({0.5f, 0});
}

void NamePlate::setName(const std::string &name, std::optional<Rgb> color)
{
	mNameTtf.setText(name);
	if(color)
		setNameColor(*color);
}

void NamePlate::setNameColor(Rgb pure)
{
	mNameTtf.setColor(colorOnDarkBackground(pure));
}

bool NamePlate::showTitle(int titleId)
{
	if(titleId == 0) { // no title, for example because it has expired
		if(title)
			title->remove();
		// The pointer doesn't own the sprite. Once it is null, the next title creates a new one.
		title = nullptr;
		return true;
	}

	const TitleRow *row = the<TitleCfg>().get(titleId);
	if(!row || !row->res_id)
		return false;
	for(const char *sheet : {"ui/chenghao", "ui/chenghao_1"})
		the<Frames>().addSheet(sheet);
	// The picture is named after the resource: a `res_id` of 12 looks for "12.png". The current
	// title is touched only after this check.
	const FramePtr picture = the<Frames>().find(std::to_string(row->res_id) + ".png");
	if(!picture)
		return false;
	the<Textures>().preload(*picture); // so that it doesn't appear later than the figure

	if(!title) {
		title = &addNew<Sprite>();
		title->setAnchor({0.5f, 0});
		// With an offset of 30 and a line height of 24, the title stands at 54.
		title->setPosition(0, lifted + lineHeight(mNameTtf.style()));
	}
	title->setFrame(picture);
	return true;
}

Size NamePlate::totalSize() const
{
	Size total = mNameTtf.size();
	if(title) {
		// A name of 80 x 24 and a title of 120 x 40 give 120 x 64.
		total.width = std::max(total.width, title->size().width);
		total.height += title->size().height;
	}
	return total;
}

void NamePlate::setOffsetAndVisibility(float offset, bool isShown)
{
	constexpr double MOVE_SECONDS = 0.15;
	// Calls with an unchanged offset only set the visibility, so a move that is under way can
	// finish.
	const bool hasMoved = offset != lifted;
	lifted = offset;
	for(Node *node : std::initializer_list<Node *>{&mNameTtf, title}) {
		if(!node)
			continue;
		node->setVisible(isShown);
		if(!hasMoved)
			continue;
		const float titleOffset = node == title ? lineHeight(mNameTtf.style()) : 0; // the title is above the name
		// Ends an earlier move, which would otherwise pull the node towards its old goal at the
		// same time.
		node->stopActions();
		node->run(moveTo(MOVE_SECONDS, {0, offset + titleOffset}));
	}
}
