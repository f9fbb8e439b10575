/*
 * Translates the pure colours used in data into shades that suit the background of a label. Both
 * public translations search one constant table and differ only in the shade they take from the
 * row found. A colour without a row passes through as it is.
 */
#include "ui/widgets/Palette.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "ui/Formats.h"

namespace {
// A pure colour, and the shades in which it is drawn: the light one on dark backgrounds, and the dark one on paper.
struct Dye {
	Rgb pure, light, dark;
};
constexpr Dye DYES[] = {{Color::WHITE, {0xFF, 0xF3, 0xD2}, INK},
						{Color::GREEN, {0x8F, 0xE0, 0x8A}, {0x23, 0x74, 0x4A}},
						{Color::BLUE, {0x7F, 0xC4, 0xF5}, {0x2B, 0x51, 0x87}},
						{Color::PURPLE, {0xD7, 0x9B, 0xF0}, {0x7C, 0x43, 0x92}},
						{Color::GOLDEN, {0xFF, 0xD4, 0x5A}, {0xA3, 0x62, 0x0E}},
						{Color::RED, {0xFF, 0x7A, 0x5E}, {0xC6, 0x3A, 0x22}},
						{Color::CANARY, Color::CANARY, {0x7A, 0x4A, 0x22}},
						{Color::DARKRED, {0xD6, 0xE8, 0x5A}, {0x6E, 0x0F, 0x16}}};

const Dye *findDye(Rgb pure)
{
	// The table is an array, so the iterator is already a pointer to a row, and it stays valid for
	// the whole run.
	const auto it = std::find_if(std::begin(DYES), std::end(DYES), [&](auto &dye) { return dye.pure == pure; });
	return it == std::end(DYES) ? nullptr : it;
}
}

Rgb colorOnDarkBackground(Rgb pureColor)
{
	const Dye *dye = findDye(pureColor);
	return dye ? dye->light : pureColor;
}

Rgb colorOnLightBackground(Rgb pureColor)
{
	const Dye *dye = findDye(pureColor);
	return dye ? dye->dark : pureColor;
}

void writeInQualityColor(Label &label, const std::string &name, int quality)
{
	label.setText(name);
	// The quality first becomes a pure colour, because the table is searched by pure colours only.
	label.setColor(colorOnDarkBackground(getRGBColorByQuality(quality)));
}
