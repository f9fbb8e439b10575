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

void showPlayer(const Layout &form, const PlayerCard &player, bool there)
{
	const std::pair<const char *, std::string> texts[] = {
		{"ttfName", player.name},
		{"ttfLv", levelText(player.lv)},
		{"ttfPower", std::to_string(player.power)},
		{"ttfCareer", player.career ? getCareerStr(player.career) : ""}};
	for(auto &[name, content] : texts)
		if(auto *label = form.find<Label>(name)) {
			label->setText(content);
			if(!there)
				label->setColor(PLAYER_AWAY);
		}
	if(Node *place = form.find("nodeIcon"))
		showHead(*place, player, there);
	if(auto *plate = form.find<Panel>("sprCareer"); plate && player.career >= Career::eSpear)
		plate->setFrame(PLATES[std::min<size_t>(player.career, std::size(PLATES)) - 1]);
}

void showPlace(Layout &form, int rank)
{
	constexpr int LOOKS = 4;
	for(int look = 1; look <= LOOKS; look++)
		form.node("nodeRank" + std::to_string(look)).setVisible(look == (rank > 0 ? std::min(rank, LOOKS) : LOOKS));
	if(rank >= LOOKS)
		form.node("nodePlace").add(getCentredArtNum("common_phb_", rank));
}

void showHead(Node &place, const PlayerCard &player, bool there)
{
	place.removeChildren();
	const auto head = player.career ? createRoleHeadSprite(player.career, player.gender) : nullptr;
	if(!head)
		return;
	head->setScale(place.size().width / head->size().width);
	head->setPosition(place.size().width / 2, place.size().height / 2);
	if(!there)
		head->setColor(SHADOW);
	place.add(head);
}

void showHead(Node &place, int career)
{
	PlayerCard card;
	card.career = career;
	card.gender = GenderType::Male;
	showHead(place, card);
}
