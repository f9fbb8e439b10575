/*
 * Completes player records from what the client already knows. fillMissingFields asks up to three
 * sources in turn, and each one fills only number fields that are still 0, so an earlier source
 * wins over a later one. For the player's own id, getMyCard supplies the first source.
 */
#include "features/friend/PlayerCard.h"
#include "features/friend/FriendController.h"
#include "features/role/RoleController.h"
#include "scene/SceneController.h"

namespace {
void fillMissingFrom(PlayerCard &card, const PlayerCard &known)
{
	// The name and the flags are left alone. A card with lv 30 and power 0 keeps its level and
	// takes the known power.
	for(const auto field :
		{&PlayerCard::career, &PlayerCard::gender, &PlayerCard::lv, &PlayerCard::vip, &PlayerCard::power,
		 &PlayerCard::wing_id, &PlayerCard::jade_stone_suite_id, &PlayerCard::shining_weapon})
		if(card.*field == 0)
			card.*field = known.*field;
}
}

PlayerCard getMyCard()
{
	const auto &role = the<RoleController>();
	PlayerCard card;
	card.player_id = role.getRoleID();
	card.name = role.get_name();
	card.career = role.get_career();
	card.gender = role.get_gender();
	card.lv = role.get_lv();
	card.vip = role.get_vip();
	card.power = role.get_power();
	card.wing_id = role.get_wing_id();
	card.jade_stone_suite_id = role.get_jade_stone_suite_id();
	card.shining_weapon = role.get_shining_weapon_id();
	return card;
}

void fillMissingFields(PlayerCard &card)
{
	// Without an id, no source can be searched.
	if(!card.player_id)
		return;
	if(card.player_id == the<RoleController>().getRoleID())
		fillMissingFrom(card, getMyCard());
	if(const auto *met = the<SceneController>().getOtherRoleInfo(card.player_id))
		fillMissingFrom(card, *met);
	if(const FriendCard *known = the<FriendController>().findPlayer(card.player_id))
		fillMissingFrom(card, *known);
}
