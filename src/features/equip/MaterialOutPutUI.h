#pragma once

// Where a material is found. It has nothing to show yet.
class MaterialOutPutUI {
public:
	static void showDlg(int /*goodsId*/) {}
};
