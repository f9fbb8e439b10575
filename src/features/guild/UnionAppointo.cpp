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
	PlayerCard card = cardOf(member);
	fillMissingFields(card);
	showPortrait(node("nodeHead"), card);
	on("onPost", [this](int post) {
		the<SoundManager>().playButtonClickEffect();
		choose(post);
	});
	onButton("onConfirm", [this] { the<GuildController>().set_position(member.id, chosen); });
	onButton("onCancel", [] { closeDlg(); });
	choose(member.position);
}

void UnionAppointo::choose(int post)
{
	chosen = post;
	for(int i = GUILD_POSITION::VICE_CHIEF; i <= LAST_POST; i++) {
		showChoice(node<Sprite>("sprMark" + std::to_string(i)), i == post);
		Node &place = node("nodeTally" + std::to_string(i));
		place.removeChildren();
		place.add(makeTally(i, i == post));
	}
}
