#pragma once
#include "features/equip/MaterialSources.h"
#include "ui/Screen.h"

// Shows where a material is found. In practice, the material is a fragment for a quality upgrade.
class MaterialOutPutUI : public Screen<MaterialOutPutUI> {
public:
	static constexpr const char *NAME = "MaterialOutPutUI";
	explicit MaterialOutPutUI(int goodsId) : goodsId(goodsId) {}

	void initUI() override;

private:
	const int goodsId;
};
