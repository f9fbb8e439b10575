#pragma once
#include "net/messages/Records.h"
#include "ui/Screen.h"
#include "ui/widgets/Tab.h"

class Icon;
class PackUI;

// The mount's equipment. The first tab strengthens a piece; the second offers other pieces from the mounts' bag.
class MountEquipUI : public Screen<MountEquipUI> {
public:
	static constexpr const char *NAME = "MountEquipUI";

	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

	void readyToStrengthenEquipPart(int part); // called from the tip of a piece
	void onStrengthenSuccess();

private:
	void showMount();
	void initBag();
	void refreshMoney();
	void refreshParts();
	void renderPart(int part);
	void onPartTapped(int part);
	void refreshNoticeMarks();
	int findPartToSelect() const;
	void selectPart(int part);
	void showSelectionFrame();
	void showPieceDetails(const DATA_GOODS_BRIEF &piece);
	void showGains(int goodsId, int step, bool hasNextStep);
	void showCost(int goodsId);
	void clearPieceDetails();
	void strengthenSelectedPart();

	Tab tabs;
	int selectedPart = 0; // a MountEquipSubtype; 0 before the first choice
	PackUI *bag = nullptr;
};
