#include "features/demon/DemonLook.h"
#include "config/tables/DemonCfg.h"
#include "core/Format.h"
#include "engine/Sprite.h"
#include "ui/Portraits.h"

void showDemonPicture(const Node &frame, int baseId, bool slain)
{
	constexpr Rgb DARK{110, 100, 110};
	const Node *window = frame.find("sprWindow");
	Node *back = frame.find("nodeBG"), *image = frame.find("nodeImage"), *stamp = frame.find("nodeSlain");
	const DemonRow *row = the<DemonCfg>().get(baseId);
	if(!window || !back || !image || !stamp || !row)
		return;
	for(Node *place : {back, image, stamp})
		place->removeChildren();
	const Size size = window->size();
	auto &color = back->addNew<Sprite>(fillPlaceholders("images/demonColors/demon_color_%d.jpg", {row->color}));
	color.setScale(size.width / color.size().width, size.height / color.size().height);
	auto &half = image->addNew<Sprite>(getHeadAndHalf(ObjType::eMonster, row->monster_id).half);
	half.setAnchor({0.5f, 1});
	half.setScale(size.width / half.size().width);
	if(!slain)
		return;
	half.setColor(DARK);
	color.setColor(DARK);
	stamp->addNew<Sprite>("common_yijisha.png");
}

int lifePercent(int64_t hp, int64_t hpLim)
{
	return hpLim > 0 ? hp * 100 / hpLim : 0;
}
