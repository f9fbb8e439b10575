#include "hud/MiscArea.h"
#include "battle/show/RoleGraph.h"
#include "core/Enums.h"
#include "hud/IconMarks.h"
#include "hud/TownIcon.h"
#include "ui/Functions.h"

namespace {
constexpr Vec2 PLACES[] = {{50, -170},	{50, -270},	 {140, -170}, {140, -270}, {230, -170},
						   {230, -270}, {320, -170}, {320, -270}, {410, -170}, {410, -270}};
constexpr Vec2 PICTURE{0, -20};
constexpr float PICTURE_SCALE = 1.5f;

constexpr struct Entry {
	Misc index;
	const char *word;
	int function; // a FunctionIDS or TownOffer
	const char *screen;
	bool shines = false, counts = false;
	int picture = 0; // id of an animated picture; such an icon is only shown while its number isn't 0
} ENTRIES[] = {
	{Misc_reward, "jiangli", FunctionIDS::Reward, "WelfareUI", false, true},
	{Misc_Activities, "huodong", FunctionIDS::Activities, "ShowActivities", false, true},
	{Misc_SmallRecharge, "youhuizengsong", TownOffer::SmallRecharge, "SmallRechargeRewardUI"},
	{Misc_LimitedTime, "xianshiqianggou", TownOffer::LimitedTime, "LimitedTimePurchaseUI", true},
	{Misc_WishingPool, "1_xuyuanchi", TownOffer::WishingPool, "WishingPoolUI", true},
	{Misc_ShootHalberd, "1_yuanmensheji", TownOffer::ShootHalberd, "ShootHalberdUI", true, true},
	{Misc_mail, "xinfeng", FunctionIDS::Email, "MailUI", false, true, 1601},
	{Misc_RedPacket, "xinfeng", TownOffer::RedPacket, "GuildRedPacketListUI", false, true, 1606},
	{Misc_DrawRoulette, "1_xingyunzhuanpan", TownOffer::DrawRoulette, "DrawRouletteUI"},
	{Misc_DoubleSeven, "1_changebenyue", TownOffer::DoubleSeven, "DoubleSevenActUI"},
};

bool isShown(const Entry &it)
{
	const auto &functions = the<Functions>();
	return it.picture ? functions.timesLeft(it.function) > 0 : functions.isOpen(it.function);
}

std::map<int, Vec2> miscPlaces()
{
	std::map<int, Vec2> places;
	size_t next = 0;
	for(auto &it : ENTRIES)
		if(isShown(it) && next < std::size(PLACES))
			places[it.index] = PLACES[next++];
	return places;
}
}

Node *MiscArea::findIcon(int index) const
{
	const Node *icons = place.findChild(1);
	return icons ? icons->findChild(index) : nullptr;
}

Vec2 MiscArea::iconPosition(int index) const
{
	const auto places = miscPlaces();
	const auto it = places.find(index);
	return it == places.end() ? Vec2() : it->second;
}

void MiscArea::updateMiscInfo()
{
	place.removeChildren();
	const auto icons = std::make_shared<Node>();
	place.add(icons, 0, 1);
	const auto places = miscPlaces();
	for(auto &it : ENTRIES) {
		if(!places.contains(it.index))
			continue;
		const auto icon = std::make_shared<TownIcon>(it.word, [this, it] {
			if(Node *tapped = this->findIcon(it.index))
				showGlow(*tapped, false);
			openFunctionFromTown(it.function, it.screen);
		});
		icon->setPosition(places.at(it.index));
		if(it.picture) {
			icon->button().setFrames("common_tongmingdi.png");
			icon->button().setScale(PICTURE_SCALE);
			const auto picture = RoleGraph::create(it.picture);
			picture->setPosition(PICTURE);
			picture->runAnimation("run");
			picture->loadNow(); // otherwise the badge would be visible before the picture
			icon->add(picture, 0, PICTURE_MARK);
		}
		showGlow(*icon, it.shines, FIXED_GLOW);
		if(it.function >= TownOffer::SmallRecharge)
			showNotice(*icon, the<Functions>().isIconMarked(it.function));
		icons->add(icon, 0, it.index);
	}
}

void MiscArea::check_misc_num()
{
	for(auto &it : ENTRIES)
		if(it.counts)
			onNumChange(it.index, the<Functions>().timesLeft(it.function));
}

void MiscArea::check_misc_notice()
{
	if(Node *its = findIcon(Misc_Activities))
		showGlow(*its, the<Functions>().hasLiveEvent(FunctionIDS::Activities));
}

void MiscArea::onNumChange(int index, int count)
{
	Node *its = findIcon(index);
	if(!its)
		return;
	showNumber(*its, count);
	if(count <= 0 || index == Misc_reward)
		showGlow(*its, count > 0);
	if(index == Misc_mail || index == Misc_RedPacket)
		its->setVisible(count > 0);
}
