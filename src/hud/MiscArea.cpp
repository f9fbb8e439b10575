/*
 * Lays out the misc icons of the town and keeps their badges and glows up to date. ENTRIES defines
 * the icons and their order, and getIconPositions gives the places to those that are shown at the
 * moment. updateMiscInfo rebuilds all icons from this; the other updates find an existing icon by
 * its index, which is also its tag, and change only its marks or visibility.
 */
#include "hud/MiscArea.h"
#include "battle/show/RoleGraph.h"
#include "core/Enums.h"
#include "hud/IconMarks.h"
#include "hud/TownIcon.h"
#include "ui/Functions.h"

namespace {
// Ordered column by column: two successive places share the same x.
constexpr Vec2 PLACES[] = {{50, -170},	{50, -270},	 {140, -170}, {140, -270}, {230, -170},
						   {230, -270}, {320, -170}, {320, -270}, {410, -170}, {410, -270}};

enum Flags { GLOWS = 1, HAS_NUMBER = 2, HIDDEN_AT_ZERO = 4 };

constexpr struct Entry {
	Misc index;
	const char *iconName;
	int function; // a FunctionIDS or TownOffer
	const char *screen;
	int flags = 0;
	int animatedPicture = 0; // replaces the icon; 0 for none

	bool hasFixedGlow() const { return flags & GLOWS; }
	bool hasNumber() const { return flags & HAS_NUMBER; }
	bool isHiddenAtZero() const { return flags & HIDDEN_AT_ZERO; }
} ENTRIES[] = {
	{Misc_reward, "jiangli", FunctionIDS::Reward, "WelfareUI", HAS_NUMBER},
	{Misc_Activities, "huodong", FunctionIDS::Activities, "ShowActivities", HAS_NUMBER},
	{Misc_SmallRecharge, "youhuizengsong", TownOffer::SmallRecharge, "SmallRechargeRewardUI"},
	{Misc_LimitedTime, "xianshiqianggou", TownOffer::LimitedTime, "LimitedTimePurchaseUI", GLOWS},
	{Misc_WishingPool, "1_xuyuanchi", TownOffer::WishingPool, "WishingPoolUI", GLOWS},
	{Misc_ShootHalberd, "1_yuanmensheji", TownOffer::ShootHalberd, "ShootHalberdUI", GLOWS | HAS_NUMBER},
	{Misc_mail, "xinfeng", FunctionIDS::Email, "MailUI", HAS_NUMBER | HIDDEN_AT_ZERO, 1601},
	{Misc_RedPacket, "xinfeng", TownOffer::RedPacket, "GuildRedPacketListUI", HAS_NUMBER | HIDDEN_AT_ZERO, 1606},
	{Misc_DrawRoulette, "1_xingyunzhuanpan", TownOffer::DrawRoulette, "DrawRouletteUI"},
	{Misc_DoubleSeven, "1_changebenyue", TownOffer::DoubleSeven, "DoubleSevenActUI"},
};

// With HIDDEN_AT_ZERO the count alone decides, and isOpen isn't asked.
bool isShown(const Entry &entry)
{
	const auto &functions = the<Functions>();
	return entry.isHiddenAtZero() ? functions.timesLeft(entry.function) > 0 : functions.isOpen(entry.function);
}

// The visible icons fill the places in this order.
std::map<int, Vec2> getIconPositions()
{
	std::map<int, Vec2> positions;
	size_t usedPlaces = 0;
	for(auto &entry : ENTRIES)
		if(isShown(entry) && usedPlaces < std::size(PLACES)) {
			// Hidden entries leave no gap. If the first two are shown and Misc_SmallRecharge
			// isn't, Misc_LimitedTime moves up to the third place, (140, -170). An entry that
			// finds no place left gets no position and so no icon.
			positions[entry.index] = PLACES[usedPlaces];
			usedPlaces++;
		}
	return positions;
}

// Replaces the button's frame by an animated picture.
void showAnimatedPicture(TownIcon &icon, int pictureId)
{
	constexpr Vec2 POSITION{0, -20};
	constexpr float BUTTON_SCALE = 1.5f; // of the invisible button, which still takes the taps
	icon.button().setFrames("common_tongmingdi.png");
	icon.button().setScale(BUTTON_SCALE);
	const auto picture = RoleGraph::create(pictureId);
	picture->setPosition(POSITION);
	picture->runAnimation("run");
	picture->loadNow(); // otherwise the badge would be visible before the picture
	icon.add(picture, 0, PICTURE_MARK);
}
}

Node *MiscArea::findIcon(int index) const
{
	const Node *icons = place.findChild(ICON_GROUP_TAG);
	return icons ? icons->findChild(index) : nullptr;
}

Vec2 MiscArea::iconPosition(int index) const
{
	// Calculated from the table instead of read from the node, so the place is known even before
	// the icon has been drawn.
	const auto positions = getIconPositions();
	const auto position = positions.find(index);
	return position == positions.end() ? Vec2() : position->second;
}

void MiscArea::updateMiscInfo()
{
	// This also discards the numbers and glows, so check_misc_num and check_misc_notice have to
	// run afterwards.
	place.removeChildren();
	const auto icons = std::make_shared<Node>();
	place.add(icons, 0, ICON_GROUP_TAG);
	const auto positions = getIconPositions();
	for(auto &entry : ENTRIES) {
		if(!positions.contains(entry.index))
			continue;

		const auto icon = std::make_shared<TownIcon>(entry.iconName, [this, entry] {
			// Looks the icon up again because a captured shared_ptr would let the icon keep itself
			// alive through its own handler. The tap clears only GLOW; FIXED_GLOW has its own tag
			// and stays.
			if(Node *tappedIcon = findIcon(entry.index))
				showGlow(*tappedIcon, false);
			openFunctionFromTown(entry.function, entry.screen);
		});
		icon->setPosition(positions.at(entry.index));
		if(entry.animatedPicture)
			showAnimatedPicture(*icon, entry.animatedPicture);

		showGlow(*icon, entry.hasFixedGlow(), FIXED_GLOW);
		// Functions and offers share one field and are told apart by value, so each TownOffer must
		// be at least SmallRecharge and each FunctionIDS below it.
		const bool isOffer = entry.function >= TownOffer::SmallRecharge;
		if(isOffer)
			showNotice(*icon, the<Functions>().isIconMarked(entry.function));
		icons->add(icon, 0, entry.index);
	}
}

void MiscArea::check_misc_num()
{
	for(auto &entry : ENTRIES)
		if(entry.hasNumber())
			onNumChange(entry.index, the<Functions>().timesLeft(entry.function));
}

void MiscArea::check_misc_notice()
{
	if(Node *icon = findIcon(Misc_Activities))
		showGlow(*icon, the<Functions>().hasLiveEvent(FunctionIDS::Activities));
}

void MiscArea::onNumChange(int index, int count)
{
	Node *icon = findIcon(index);
	if(!icon)
		return;
	showNumber(*icon, count);
	// A positive count lights up Misc_reward only, and a count of 0 clears the glow of whichever
	// icon it is for. Otherwise the glow is left alone: Misc_Activities with a count of 3 keeps
	// what check_misc_notice has set.
	const bool beginsToGlow = count > 0 && index == Misc_reward;
	if(count <= 0 || beginsToGlow)
		showGlow(*icon, beginsToGlow);

	const auto isThisIcon = [index](const Entry &entry) { return entry.index == index; };
	// The search can't fail, since updateMiscInfo creates icons only from ENTRIES. Hiding the icon
	// leaves its place empty until the next rebuild moves the others up.
	if(std::ranges::find_if(ENTRIES, isThisIcon)->isHiddenAtZero())
		icon->setVisible(count > 0);
}
