#include "features/friend/PlayerRow.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "features/friend/PlayerCard.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Portraits.h"

namespace {
constexpr Rgb SHADOW{0x62, 0x52, 0x44};
constexpr const char *PLATES[] = {"common_btn_small_red.png", "common_btn_small_blue.png",
								  "common_btn_small_green.png"};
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
			if(!isActive)
				label->setColor(PLAYER_AWAY);
		}
	if(Node *place = form.find("nodeIcon"))
		showPortrait(*place, player, isActive);
	if(auto *plate = form.find<Panel>("sprCareer"); plate && player.career >= Career::eSpear)
		plate->setFrame(PLATES[std::min<size_t>(player.career, std::size(PLATES)) - 1]);
}

void showPlayerRank(Layout &form, int rank)
{
	constexpr int LOOKS = 4;
	for(int look = 1; look <= LOOKS; look++)
		form.node("nodeRank" + std::to_string(look)).setVisible(look == (rank > 0 ? std::min(rank, LOOKS) : LOOKS));
	if(rank >= LOOKS)
		form.node("nodePlace").add(createCentredDigitImages("common_phb_", rank));
}

void showPortrait(Node &parent, const PlayerCard &player, bool isActive)
{
	parent.removeChildren();
	const auto head = player.career ? createRoleHeadSprite(player.career, player.gender) : nullptr;
	if(!head)
		return;
	head->setScale(parent.size().width / head->size().width);
	head->setPosition(parent.size().width / 2, parent.size().height / 2);
	if(!isActive)
		head->setColor(SHADOW);
	parent.add(head);
}

void showPortrait(Node &parent, int career)
{
	PlayerCard card;
	card.career = career;
	card.gender = GenderType::Male;
	showPortrait(parent, card);
}
