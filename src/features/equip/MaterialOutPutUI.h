#pragma once
#include "features/equip/MaterialSources.h"
#include "ui/Screen.h"

// Where a material is found, in practice a fragment that raising the quality of equipment takes.
class MaterialOutPutUI : public Screen<MaterialOutPutUI> {
public:
	static constexpr const char *NAME = "MaterialOutPutUI";
	explicit MaterialOutPutUI(int goodsId) : goodsId(goodsId) {}

	void initUI() override;

private:
	const int goodsId;
};
