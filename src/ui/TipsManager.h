#pragma once
#include "core/Enums.h"
#include "features/tips/TipData.h"

// Panels that describe what was tapped, beside it. One stands at a time, above everything else, until a touch that none
// of its buttons takes.
//
//	the<TipsManager>().showUITips(reward, icon);
//	the<TipsManager>().showTips(TipsType::eEquip, {item, TipItem::worn}, slot);
class TipsManager {
public:
	// Null for a kind that has no panel. What each kind is given: TipData.h.
	Node *showTips(TipsType::Value kind, const TipItem &what, const Node &beside) { return show(kind, what, &beside); }
	template <class Data>
	requires(!std::convertible_to<const Data &, TipItem>) Node *showTips(TipsType::Value kind, const Data &what,
																		 const Node &beside)
	{
		return show(kind, what, &beside);
	}
	Node *showTips(TipsType::Value kind, const TipData &what) { return show(kind, what, nullptr); } // in the middle

	void showUITips(const TipItem &what, const Node &beside); // of the kind that suits the item
	void hideTips();

	Node *standing() const { return open.lock().get(); } // null for none; its buttons go by the keys of their texts

private:
	Node *show(TipsType::Value kind, const TipData &what, const Node *beside);

	std::weak_ptr<Node> open;
};

// Where a panel of this size stands beside what it describes: at its right, or left, or below it where there is no
// room. The rectangles are in the world.
Rect besideAnchor(const Rect &anchor, Size tip, Size screen);
