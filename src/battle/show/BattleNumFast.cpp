#include "battle/show/BattleNumFast.h"
#include "config/tables/ResCfg.h"
#include "engine/Action.h"
#include "engine/Sprite.h"

namespace {
constexpr struct {
	int below;
	const char *color;
} COLORS[] = {{10, "Gray"}, {20, "Green"}, {30, "Blue"}};

std::string frameOf(const std::string &color, char digit)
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
	const FramePtr zero = the<Frames>().find(frameOf(color, '0'));
	if(!zero)
		return;
	const float width = zero->full.width;
	height = zero->full.height;
	totalWidth = width * columns - overlap * (columns - 1);
	for(int i = 0; i < columns; i++) {
		auto &column = mDigitParent.addNew<Sprite>();
		column.setAnchor({1, 0});
		column.setX(totalWidth / 2 - i * (width - overlap));
		digitTbl.push_back(&column);
	}
}

void BattleNumFast::setBattleNumber(int64_t number)
{
	const std::string text = std::to_string(number);
	for(size_t i = 0; i < digitTbl.size(); i++) {
		digitTbl[i]->setVisible(i < text.size());
		if(i < text.size())
			digitTbl[i]->setFrame(the<Frames>().find(frameOf(mColor, text[text.size() - 1 - i])));
	}
}

void CounterShow::inc()
{
	mHits++;
	mColor = "Orange";
	for(auto &it : COLORS)
		if(mHits < it.below) {
			mColor = it.color;
			break;
		}
	setBattleNumber(mHits);
	mDigitParent.stopActions();
	mDigitParent.setOpacity(255);
	mDigitParent.setScale(1);
	mDigitParent.run(sequence(scaleTo(0.08, 2), scaleTo(0.08, 1), scaleTo(0.04, 1.5f), scaleTo(0.04, 1)));
}
