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
	constexpr float LINE_HEIGHT = 1.36f; // relative to the font size
	constexpr float COLUMN_WIDTH = 1.1f; // relative to the font size; has room for one character
	constexpr float ROTATED_LENGTH = 0.88f; // relative to the height; leaves room at both ends
	const size_t characters = std::max<size_t>(1, decodeUtf8(name).size());
	const bool isLatin = name.size() < 2 * characters; // letters take one byte, Chinese characters three

	TextStyle style = label.style();
	style.size = isLatin ? maxFontSize : std::min(maxFontSize, height / LINE_HEIGHT / characters);
	label.setStyle(style);
	label.setWrapWidth(isLatin ? 0 : style.size * COLUMN_WIDTH);
	label.setMaxWidth(isLatin ? ROTATED_LENGTH * height : 0);
	label.setRotation(isLatin ? 90 : 0);
	label.setText(name);
}

std::shared_ptr<Node> createPostNamePlate(int post, bool isLit)
{
	constexpr float TOP = 10, NAME_BELOW_CENTRE = 6, NAME_HEIGHT = 150;
	constexpr float LIT_FONT_SIZE = 38, DIM_FONT_SIZE = 33;
	constexpr Rgb LIT_COLOR{0xFF, 0xF3, 0xD2}, DIM_COLOR{0xC9, 0x9A, 0x5C};

	auto hook = std::make_shared<Node>();
	auto &plate = hook->addNew<Sprite>(isLit ? postFrame("guild_tally", post) : "guild_tally.png");
	plate.setAnchor({0.5f, 1});
	plate.setY(TOP);

	auto &name = hook->addNew<Label>("", TextStyle{.outline = 2});
	name.setColor(isLit ? LIT_COLOR : DIM_COLOR);
	name.setY(TOP - plate.size().height / 2 - NAME_BELOW_CENTRE);
	writeNameVertically(name, text("union.position" + std::to_string(post)), NAME_HEIGHT,
						isLit ? LIT_FONT_SIZE : DIM_FONT_SIZE);
	return hook;
}

std::string getUnionTechIconSpriteFrameName(int skill)
{
	constexpr const char *ICONS[] = {"coin.png", "exp.png", "experience.png", "vitality.png"}; // by UnionTechAddType
	return skill >= 1 && skill <= std::ssize(ICONS) ? ICONS[skill - 1] : "";
}
