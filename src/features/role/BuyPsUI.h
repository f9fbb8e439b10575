#pragma once
#include <string>

// Buying stamina with gold. It has nothing to show yet.
class BuyPsUI {
public:
	static void showDlg(const std::string & /*title*/ = {}) {}
};
