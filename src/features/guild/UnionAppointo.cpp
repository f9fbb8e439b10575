/*
 * Lets the user pick a post for one member and sends the choice on confirmation. The member's
 * present post is selected at first, and each pick redraws all marks and plates.
 */
#include "features/guild/UnionAppointo.h"
#include "core/Enums.h"
#include "core/SoundManager.h"
#include "engine/Label.h"
#include "features/friend/PlayerCard.h"
#include "features/friend/PlayerRow.h"
#include "features/guild/Choice.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildLook.h"
#include "features/guild/GuildPosts.h"

void UnionAppointo::initUI()
{
	node<Label>("ttfName").setText(member.name);
	PlayerCard card = toPlayerCard(member);
	fillMissingFields(card);
	showPortrait(node("nodeHead"), card);
	on("onPost", [this](int post) {
		the<SoundManager>().playButtonClickEffect();
		selectPost(post);
	});
	onButton("onConfirm", [this] { the<GuildController>().set_position(member.id, selectedPost); });
	onButton("onCancel", [] { closeDlg(); });
	selectPost(member.position);
}

void UnionAppointo::selectPost(int post)
{
	selectedPost = post;
	// Posts 2 to 6 have nodes named by their number. The chief's post isn't offered here.
	for(int i = GUILD_POSITION::VICE_CHIEF; i <= LAST_POST; i++) {
		setRadioButtonSelected(node<Sprite>("sprMark" + std::to_string(i)), i == post);
		Node &plateParent = node("nodeTally" + std::to_string(i));
		// The plate is created anew for each selection, so without this the old ones would pile
		// up.
		plateParent.removeChildren();
		plateParent.add(createPostNamePlate(i, i == post));
	}
}
