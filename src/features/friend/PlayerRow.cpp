/*
 * Fills the nodes of a layout with a player's data, rank or portrait. showPlayer writes the texts,
 * has showPortrait draw the head, and then picks a background by career. The overload that takes
 * only a career builds a small card and goes the same way.
 */
#include "features/friend/PlayerRow.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "features/friend/PlayerCard.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Portraits.h"

namespace {
constexpr const char *CAREER_BACKGROUNDS[] = {"common_btn_small_red.png", "common_btn_small_blue.png",
											  "common_btn_small_green.png"}; // careers are numbered from 1
}

void showPlayer(const Layout &form, const PlayerCard &player, bool isActive)
{
	const std::pair<const char *, std::string> texts[] = {
		{"ttfName", player.name},
		{"ttfLv", levelText(player.lv)},
		{"ttfPower", std::to_string(player.power)},
		{"ttfCareer", player.career ? getCareerStr(player.career) : ""}};
	for(auto &[name, content] : texts)
		if(auto *label = form.find<Label>(name)) {
			label->setText(content);
			// An active player's label keeps the colour it has, so nothing here brightens a label
			// darkened earlier.
			if(!isActive)
				label->setColor(PLAYER_AWAY);
		}

	if(Node *icon = form.find("nodeIcon"))
		showPortrait(*icon, player, isActive);

	auto *background = form.find<Panel>("sprCareer");
	if(background && player.career >= Career::eSpear) {
		// Career 1 gives index 0, and careers beyond the array share the last picture: 5 becomes
		// 3, then index 2. Career 0 would wrap around in size_t, so the check above must come
		// first.
		const size_t index = std::min<size_t>(player.career, std::size(CAREER_BACKGROUNDS)) - 1;
		background->setFrame(CAREER_BACKGROUNDS[index]);
	}
}

void showPlayerRank(Layout &form, int rank)
{
	constexpr int COMMON_NODE = 4; // for all ranks without a medal
	const bool hasMedal = rank >= 1 && rank < COMMON_NODE;
	// Rank 2 shows only "nodeRank2". Ranks 0 and 12 both show "nodeRank4", but only 12 gets
	// digits.
	const int visibleNode = hasMedal ? rank : COMMON_NODE;
	for(int number = 1; number <= COMMON_NODE; number++)
		form.node("nodeRank" + std::to_string(number)).setVisible(number == visibleNode);
	if(rank >= COMMON_NODE)
		form.node("nodePlace").add(createCentredDigitImages("common_phb_", rank));
}

void showPortrait(Node &parent, const PlayerCard &player, bool isActive)
{
	// Removing the old portrait first lets a node be filled repeatedly. With career 0 it stays
	// empty.
	parent.removeChildren();
	const auto portrait = player.career ? createRoleHeadSprite(player.career, player.gender) : nullptr;
	if(!portrait)
		return;

	constexpr Rgb INACTIVE_COLOR{0x62, 0x52, 0x44};
	portrait->setScale(parent.size().width / portrait->size().width);
	portrait->setPosition(parent.size().width / 2, parent.size().height / 2);
	if(!isActive)
		portrait->setColor(INACTIVE_COLOR);
	parent.add(portrait);
}

void showPortrait(Node &parent, int career)
{
	PlayerCard card;
	card.career = career;
	card.gender = GenderType::Male;
	showPortrait(parent, card);
}
