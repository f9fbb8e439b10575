/*
 * Builds the panel for a tapped item and puts it on the stage. `showUITips` picks a kind and goes
 * through `showTips` to `show`, which closes the old panel, lets the kind's `initUI` fill a new
 * tip and then places it. The manager keeps only a weak pointer, so a panel that is removed
 * elsewhere simply counts as closed.
 */
#include "ui/TipsManager.h"
#include "app/GameMgr.h"
#include "core/SoundManager.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "engine/Touch.h"
#include "features/tips/Tip.h"
#include "features/tips/TipKinds.h"
#include "ui/DialogPad.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/RewardText.h"
#include "ui/UnwantedTaps.h"

namespace {
constexpr int BACKGROUND_OPACITY = 150; // behind tips in the middle of the screen

const Node &findTipsMarker(const Node &anchor)
{
	const auto *icon = dynamic_cast<const Icon *>(&anchor);
	return icon && icon->tipsMarker ? *icon->tipsMarker : anchor;
}

// Shows the worn equipment to the left of the tapped one, both at the same height.
void placeSideBySide(Node &panel, Tip &tip, Vec2 middle, float scale)
{
	constexpr float GAP = 2;
	const float height = std::max(tip.size().height, tip.comparedTip->size().height);
	tip.arrangeContent(height);
	tip.comparedTip->arrangeContent(height);

	// Each tip's offset from the middle. Width 300 at scale 1 gives 151, so two equally wide tips
	// are 2 apart.
	const float distance = (tip.size().width * scale + GAP) / 2;
	tip.setPosition(middle + Vec2{distance, 0});
	tip.comparedTip->setScale(scale);
	tip.comparedTip->setPosition(middle - Vec2{distance, 0});
	panel.add(tip.comparedTip);
}
}

Rect placeBesideAnchor(const Rect &anchor, Size tipSize, Size screenSize)
{
	// y grows upwards, so this aligns the upper edges of tip and node.
	Rect tip{anchor.right(), anchor.top() - tipSize.height, tipSize.width, tipSize.height};
	if(tip.right() > screenSize.width)
		tip.x = std::max(0.f, anchor.x - tipSize.width);
	if(tip.top() > screenSize.height)
		tip.y = anchor.y - tipSize.height;
	// Comes last: a tip that would reach below the screen moves up, even if it then overlaps the
	// node.
	tip.y = std::max(0.f, tip.y);
	return tip;
}

Node *TipsManager::show(TipsType::Value kind, const TipData &data, const Node *anchor)
{
	the<SoundManager>().playTabClickEffect();
	// Before the lookup, so a kind without a row also closes the old panel.
	hideTips();
	const TipKind *row = findTipKind(kind);
	if(!row)
		return nullptr;

	const auto panel = std::make_shared<Node>();
	const Size screen = the<Theatre>().visibleSize();
	const Vec2 middle{screen.width / 2, screen.height / 2};
	const float scale = the<GameMgr>().getScaleFactor();
	auto &tip = panel->addNew<Tip>(row->layout);
	row->initUI(tip, data);
	tip.arrangeContent();
	tip.setScale(scale);

	// Tips meant for the middle darken the screen; depth -1 keeps the fill behind the tip, which
	// was added earlier.
	if(!anchor || tip.comparedTip)
		panel->add(std::make_shared<Fill>(screen, INK, BACKGROUND_OPACITY), -1);
	tip.setPosition(middle);
	if(tip.comparedTip) {
		placeSideBySide(*panel, tip, middle, scale);
	} else if(anchor && anchor->parent()) {
		// A detached anchor doesn't get here, and its tip stays in the middle.
		const Rect anchorBox = getNodeWorldSpaceRect(findTipsMarker(*anchor));
		tip.setPosition(placeBesideAnchor(anchorBox, tip.size() * scale, screen).middle());
	}

	panel->addTouchListener(
		{.began = [](const Touch &) { return true; }, .ended = [this](const Touch &) { hideTips(); }});
	the<Theatre>().stage()->add(panel, LayerOrder::eULTips);
	ignoreDoubleTap(*panel);
	the<DialogPad>().setPanelForGamepad(*panel);
	openPanel = panel;
	return panel.get();
}

void TipsManager::showUITips(const TipItem &item, const Node &anchor)
{
	// The goods type is checked first, so equipment gets its own tip whatever its reward type.
	const int goodsType = getGoodsType(item.goods_id);
	if(goodsType == GoodType::eEquip)
		showTips(TipsType::eEquip, item, anchor);
	else if(item.type != RewardType::eGoods)
		showTips(TipsType::eCurrencyExp, item, anchor);
	else if(goodsType == GoodType::eMountGoods)
		showTips(TipsType::eMaterial, item.goods_id, anchor);
	else
		showTips(TipsType::eGoodsGeneral, item.goods_id, anchor);
}

void TipsManager::hideTips()
{
	if(const auto tip = openPanel.lock())
		tip->remove();
	openPanel.reset();
}
