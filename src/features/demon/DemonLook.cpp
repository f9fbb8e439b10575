/*
 * Draws a demon's picture into the nodes of a given frame and turns its life into a whole
 * percentage. The picture is rebuilt on each call, so a frame can be used again for another demon.
 */
#include "features/demon/DemonLook.h"
#include "config/tables/DemonCfg.h"
#include "core/Format.h"
#include "engine/Sprite.h"
#include "ui/Portraits.h"

void showDemonPicture(const Node &frame, int baseId, bool isSlain)
{
	constexpr Rgb SLAIN_COLOR{110, 100, 110};
	const Node *window = frame.find("sprWindow");
	Node *backgroundParent = frame.find("nodeBG"), *portraitParent = frame.find("nodeImage");
	Node *stampParent = frame.find("nodeSlain");
	const DemonRow *row = the<DemonCfg>().get(baseId);
	// Checked before anything is removed: if a node or the table row is missing, the frame keeps
	// its former content.
	if(!window || !backgroundParent || !portraitParent || !stampParent || !row)
		return;
	for(Node *parent : {backgroundParent, portraitParent, stampParent})
		parent->removeChildren();

	const Size size = window->size();
	const std::string backgroundFile = fillPlaceholders("images/demonColors/demon_color_%d.jpg", {row->color});
	auto &background = backgroundParent->addNew<Sprite>(backgroundFile);
	background.setScale(size.width / background.size().width, size.height / background.size().height);
	auto &portrait = portraitParent->addNew<Sprite>(getHeadAndHalf(ObjType::eMonster, row->monster_id).half);
	portrait.setAnchor({0.5f, 1});
	portrait.setScale(size.width / portrait.size().width);

	if(isSlain) {
		portrait.setColor(SLAIN_COLOR);
		background.setColor(SLAIN_COLOR);
		stampParent->addNew<Sprite>("common_yijisha.png");
	}
}

int lifePercent(int64_t hp, int64_t hpLim)
{
	// Multiplies first, because hp / hpLim alone would be cut to 0. It rounds down: 1 of 3 gives
	// 33, and 5 of 1000 gives 0 although the demon lives.
	return hpLim > 0 ? hp * 100 / hpLim : 0;
}
