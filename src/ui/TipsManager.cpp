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

namespace {
constexpr int DIMMED = 150; // opacity of the dark background behind tips in the middle of the screen
constexpr float BETWEEN = 2;

const Node &findTipsMarker(const Node &anchor)
{
	const auto *icon = dynamic_cast<const Icon *>(&anchor);
	return icon && icon->tipsMarker ? *icon->tipsMarker : anchor;
}

void placeSideBySide(Node &stage, Tip &tip, Vec2 middle, float scale)
{
	const float height = std::max(tip.size().height, tip.comparedTip->size().height);
	tip.arrangeContent(height);
	tip.comparedTip->arrangeContent(height);
	const float away = (tip.size().width * scale + BETWEEN) / 2;
	tip.setPosition(middle + Vec2{away, 0});
	tip.comparedTip->setScale(scale);
	tip.comparedTip->setPosition(middle - Vec2{away, 0});
	stage.add(tip.comparedTip);
}
}

Rect placeBesideAnchor(const Rect &anchor, Size tipSize, Size screenSize)
{
	Rect at{anchor.right(), anchor.top() - tipSize.height, tipSize.width, tipSize.height};
	if(at.right() > screenSize.width)
		at.x = std::max(0.f, anchor.x - tipSize.width);
	if(at.top() > screenSize.height)
		at.y = anchor.y - tipSize.height;
	at.y = std::max(0.f, at.y);
	return at;
}

Node *TipsManager::show(TipsType::Value kind, const TipData &data, const Node *anchor)
{
	the<SoundManager>().playTabClickEffect();
	hideTips();
	const TipKind *row = findTipKind(kind);
	if(!row)
		return nullptr;
	const auto root = std::make_shared<Node>();
	const Size screen = the<Theatre>().visibleSize();
	const float scale = the<GameMgr>().getScaleFactor();
	auto &tip = root->addNew<Tip>(row->layout);
	row->initUI(tip, data);
	tip.arrangeContent();
	tip.setScale(scale);
	const Vec2 middle{screen.width / 2, screen.height / 2};
	if(!anchor || tip.comparedTip)
		root->add(std::make_shared<Fill>(screen, INK, DIMMED), -1);
	tip.setPosition(middle);
	if(tip.comparedTip)
		placeSideBySide(*root, tip, middle, scale);
	else if(anchor && anchor->parent())
		tip.setPosition(
			placeBesideAnchor(getNodeWorldSpaceRect(findTipsMarker(*anchor)), tip.size() * scale, screen).middle());
	root->addTouchListener(
		{.began = [](const Touch &) { return true; }, .ended = [this](const Touch &) { hideTips(); }});
	the<Theatre>().stage()->add(root, LayerOrder::eULTips);
	ignoreSecondTap(*root);
	the<DialogPad>().setPanelForGamepad(*root);
	openPanel = root;
	return root.get();
}

void TipsManager::showUITips(const TipItem &item, const Node &anchor)
{
	const int family = item.goods_id / 1000000;
	if(family == GoodType::eEquip)
		showTips(TipsType::eEquip, item, anchor);
	else if(item.type != RewardType::eGoods)
		showTips(TipsType::eCurrencyExp, item, anchor);
	else
		showTips(family == GoodType::eMountGoods ? TipsType::eMaterial : TipsType::eGoodsGeneral, item.goods_id,
				 anchor);
}

void TipsManager::hideTips()
{
	if(const auto tip = openPanel.lock())
		tip->remove();
	openPanel.reset();
}
