#pragma once
#include "core/Enums.h"
#include "features/tips/TipData.h"

// Panels that describe a tapped item and open beside it. Only one is open at a time, in front of everything else. A
// touch anywhere except on its buttons closes it.
//
//	the<TipsManager>().showUITips(reward, icon);
//	the<TipsManager>().showTips(TipsType::eEquip, {item, TipItem::worn}, slot);
class TipsManager {
public:
	// Returns the panel, or null if there is none for this kind. TipData.h lists the data for each kind.
	Node *showTips(TipsType::Value kind, const TipItem &data, const Node &anchor) { return show(kind, data, &anchor); }
	template <class Data>
	requires(!std::convertible_to<const Data &, TipItem>) Node *showTips(TipsType::Value kind, const Data &data,
																		 const Node &anchor)
	{
		return show(kind, data, &anchor);
	}
	// Shows the panel in the middle of the screen.
	Node *showTips(TipsType::Value kind, const TipData &data) { return show(kind, data, nullptr); }

	void showUITips(const TipItem &item, const Node &anchor); // chooses the kind by the item
	void hideTips();

	// The open panel, or null. Its buttons are named after the keys of their texts.
	Node *currentPanel() const { return openPanel.lock().get(); }

private:
	Node *show(TipsType::Value kind, const TipData &data, const Node *beside);

	std::weak_ptr<Node> openPanel;
};

// Where to place a panel of this size: to the right of the described node, or to the left if there is no room. If it
// would exceed the top of the screen, it goes below the node. In world coordinates.
Rect placeBesideAnchor(const Rect &anchor, Size tipSize, Size screenSize);
