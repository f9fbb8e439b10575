#pragma once
#include "ui/Screen.h"

// A box of goods that opens once the player has recharged enough.
class PreferentialGiftBagUI : public Screen<PreferentialGiftBagUI> {
public:
	static constexpr const char *NAME = "PreferentialGiftBagUI";
	explicit PreferentialGiftBagUI(const ScreenArg &arg) : m_goodsId(arg.number.value_or(0)) {}
	static void showDlg(const ScreenArg &arg);

	std::vector<int> onPullData() override;
	void initUI() override;

private:
	int m_goodsId;
};
