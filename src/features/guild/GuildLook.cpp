#include "features/guild/GuildLook.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Sprite.h"
#include "features/friend/PlayerCard.h"
#include "features/guild/GuildPosts.h"
#include "net/messages/pt_40.h"

namespace {
std::string postFrame(const char *kind, int post)
{
	return kind + std::to_string(std::clamp(post, 1, LAST_POST)) + ".png";
}
}

PlayerCard toPlayerCard(const DATA_GUILD_MEMBER &member)
{
	PlayerCard card;
	card.player_id = member.id;
	card.name = member.name;
	card.lv = member.lv;
	card.power = member.power;
	return card;
}

void showGuildPost(Layout &layout, int post)
{
	layout.node<Sprite>("sprPosition").setFrame(postFrame("guild_post", post));
	layout.node<Label>("ttfPosition").setText(text("union.position" + std::to_string(post)));
}

// Writes one character per line. A name in Latin letters would be too long for that, so it is one rotated line.
void writeNameVertically(Label &label, const std::string &name, float height, float maxFontSize)
{
	constexpr float LINE = 1.36f; // line height, relative to the font size
	constexpr float LYING = 0.88f; // length of a rotated line, relative to the height; leaves room at both ends
	const size_t characters = std::max<size_t>(1, decodeUtf8(name).size());
	const bool inLetters = name.size() < 2 * characters; // letters take one byte, Chinese characters three
	TextStyle style = label.style();
	style.size = inLetters ? maxFontSize : std::min(maxFontSize, height / LINE / characters);
	label.setStyle(style);
	label.setWrapWidth(inLetters ? 0 : style.size * 1.1f);
	label.setMaxWidth(inLetters ? LYING * height : 0);
	label.setRotation(inLetters ? 90 : 0);
	label.setText(name);
}

std::shared_ptr<Node> createPostNamePlate(int post, bool isLit)
{
	constexpr float MARGIN = 10, HEIGHT = 150, SIZE = 38, SMALL = 33;
	constexpr Rgb BRIGHT{0xFF, 0xF3, 0xD2}, DIM{0xC9, 0x9A, 0x5C};
	auto hook = std::make_shared<Node>();
	auto &tally = hook->addNew<Sprite>(isLit ? postFrame("guild_tally", post) : "guild_tally.png");
	tally.setAnchor({0.5f, 1});
	tally.setY(MARGIN);
	auto &name = hook->addNew<Label>("", TextStyle{.outline = 2});
	name.setColor(isLit ? BRIGHT : DIM);
	name.setY(MARGIN - tally.size().height / 2 - 6);
	writeNameVertically(name, text("union.position" + std::to_string(post)), HEIGHT, isLit ? SIZE : SMALL);
	return hook;
}

std::string getUnionTechIconSpriteFrameName(int skill)
{
	constexpr const char *ICONS[] = {"coin.png", "exp.png", "experience.png", "vitality.png"}; // by UnionTechAddType
	return skill >= 1 && skill <= std::ssize(ICONS) ? ICONS[skill - 1] : "";
}
