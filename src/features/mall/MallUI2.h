#pragma once
#include "features/mall/Shops.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The shop for an event's points. It takes the record of the event:
//
//	the<Screens>().show("MallUI2", {.number = MallType::TypeRechargePointMall, .record = act});
class MallUI2 : public Screen<MallUI2> {
public:
	static constexpr const char *NAME = "MallUI2";
	explicit MallUI2(const ScreenArg &arg);

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	static void refreshInfo(); // requests the goods again if the screen is open

private:
	int m_curMallType;
	Shop::Event m_param;
	List<Offer> *m_goodsList = nullptr;
};
