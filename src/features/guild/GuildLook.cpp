#include "features/guild/GuildLook.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Sprite.h"
#include "features/friend/PlayerCard.h"
#include "features/guild/GuildPosts.h"
#include "net/messages/pt_40.h"

namespace {
std::string frameOf(const char *kind, int post)
{
	return kind + std::to_string(std::clamp(post, 1, LAST_POST)) + ".png";
}
}

PlayerCard cardOf(const DATA_GUILD_MEMBER &member)
{
	PlayerCard card;
	card.player_id = member.id;
	card.name = member.name;
	card.lv = member.lv;
	card.power = member.power;
	return card;
}

void showPost(Layout &form, int post)
{
	form.node<Sprite>("sprPosition").setFrame(frameOf("guild_post", post));
	form.node<Label>("ttfPosition").setText(text("union.position" + std::to_string(post)));
}

std::shared_ptr<Node> makeTally(int post, bool lit)
{
	constexpr float SIZE = 36, SMALL = 32;
	constexpr Rgb BRIGHT{0xFF, 0xF3, 0xD2}, DIM{0xC9, 0x9A, 0x5C};
	auto tally = std::make_shared<Sprite>(lit ? frameOf("guild_tally", post) : "guild_tally.png");
	tally->setAnchor({0.5f, 1});
	auto &name = tally->make<Label>(text("union.position" + std::to_string(post)),
									TextStyle{.size = lit ? SIZE : SMALL, .outline = 2});
	name.setColor(lit ? BRIGHT : DIM);
	name.setWrap(lit ? SIZE : SMALL); // a character a line
	name.setPosition(tally->size().width / 2, tally->size().height / 2 - 6);
	return tally;
}

std::string getUnionTechIconSpriteFrameName(int skill)
{
	constexpr const char *ICONS[] = {"coin.png", "exp.png", "experience.png", "vitality.png"}; // by UnionTechAddType
	return skill >= 1 && skill <= std::ssize(ICONS) ? ICONS[skill - 1] : "";
}
