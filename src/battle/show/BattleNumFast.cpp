/*
 * Shows a number as a row of digit pictures, and hits as a number that changes colour and pulses.
 * The constructor creates a fixed row of sprites, stored from right to left, and setBattleNumber
 * only swaps their frames.
 */
#include "battle/show/BattleNumFast.h"
#include "config/tables/ResCfg.h"
#include "engine/Action.h"
#include "engine/Sprite.h"

namespace {
constexpr struct {
	int below;
	const char *color;
} COLORS[] = {{10, "Gray"}, {20, "Green"}, {30, "Blue"}};

std::string getFrameName(const std::string &color, char digit)
{
	return color + "/" + color + "_" + digit + ".png";
}
}

BattleNumFast::BattleNumFast(int resId, int columns, const std::string &color, float overlap)
	: mColor(color), mDigitParent(addNew<Node>())
{
	passOpacityToChildren(true);
	mDigitParent.passOpacityToChildren(true);
	const ResRow *res = the<ResCfg>().get(resId);
	if(res && !res->mPlist.empty())
		the<Frames>().addSheet(res->mPlist);
	// The zero gives the size for all digits; without it the row stays empty.
	const FramePtr zero = the<Frames>().find(getFrameName(color, '0'));
	if(!zero)
		return;

	const float digitWidth = zero->full.width;
	height = zero->full.height;
	// With 3 columns, width 20 and overlap 4, the total is 52 and the right edges lie at 26, 10
	// and -6, so the row is centred.
	totalWidth = digitWidth * columns - overlap * (columns - 1);
	for(int i = 0; i < columns; i++) {
		auto &digit = mDigitParent.addNew<Sprite>();
		digit.setAnchor({1, 0});
		digit.setX(totalWidth / 2 - i * (digitWidth - overlap));
		digitTbl.push_back(&digit);
	}
}

void BattleNumFast::setBattleNumber(int64_t number)
{
	const std::string text = std::to_string(number);
	// Digits beyond the row are dropped: 1234 in 3 columns shows 234.
	for(size_t i = 0; i < digitTbl.size(); i++) {
		const bool isUsed = i < text.size();
		digitTbl[i]->setVisible(isUsed);
		if(!isUsed)
			continue;
		const char digit = text[text.size() - 1 - i]; // from the right
		digitTbl[i]->setFrame(the<Frames>().find(getFrameName(mColor, digit)));
	}
}

void CounterShow::inc()
{
	mHits++;
	mColor = "Orange";
	// The first match wins, so the limits must ascend: 9 is gray, 10 green, 30 orange.
	for(auto &row : COLORS)
		if(mHits < row.below) {
			mColor = row.color;
			break;
		}
	setBattleNumber(mHits);

	// A hit may come within the 0.24 seconds of the last pulse, so that one is stopped and its
	// scale reset.
	mDigitParent.stopActions();
	mDigitParent.setOpacity(255);
	mDigitParent.setScale(1);
	mDigitParent.run(sequence(scaleTo(0.08, 2), scaleTo(0.08, 1), scaleTo(0.04, 1.5f), scaleTo(0.04, 1)));
}
