/*
 * Builds a rank's badge from its table row: the picture at the wanted size and, if the rank has
 * one, its name on top.
 */
#include "ui/Team3v3Badge.h"
#include "config/tables/Team3v3Cfg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Palette.h"

std::shared_ptr<Node> createTeam3v3BadgeSprite(int level, Size size)
{
	auto badge = std::make_shared<Node>();
	const Team3v3PositionRow *rank = the<Team3v3Cfg>().get_position(level);
	if(!rank)
		return badge;

	the<Frames>().addSheet("ui/dqz");
	const std::string frame = rank->badge_res + ".png";
	badge->add(createIcon(frame, {.size = size, .frame = GoodIconType::eNone}));
	if(rank->badge_name == "0") // the tables contain "0" for an empty text
		return badge;

	auto &name = badge->addNew<Label>(rank->badge_name, 30);
	name.setColor(colorOnDarkBackground(Color::CANARY));
	enableOutline(name);
	const FramePtr picture = the<Frames>().find(frame);
	// The name shrinks with the picture: one 200 wide, shown at 100, gives scale 0.5.
	if(picture && picture->full.width > 0)
		name.setScale(size.width / picture->full.width);
	return badge;
}
