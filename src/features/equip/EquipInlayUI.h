#pragma once
#include "net/messages/Records.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// An empty hole, and the type of stone that fits into it (the first digits of the stone's goods id).
struct InlayWish {
	int part = 0, hole = 0, stoneType = 0;
};

// Lists the stones in the bag that fit into a hole, the best first.
class EquipInlayUI : public Screen<EquipInlayUI> {
public:
	static constexpr const char *NAME = "EquipInlayUI";
	explicit EquipInlayUI(InlayWish wish) : wish(wish) {}

	void initUI() override;
	void refresh() override;

private:
	void renderStone(ListItem &cell, const DATA_GOODS_BRIEF &stone);
	void choose(const DATA_GOODS_BRIEF &stone);
	void requestInlay(ObjId stone);

	const InlayWish wish;
	List<DATA_GOODS_BRIEF> *stones = nullptr;
};
