#include "features/equip/MaterialOutPutUI.h"
#include "features/guide/GuideManager.h"
#include "ui/Icons.h"

void MaterialOutPutUI::initUI()
{
	node("nodeTab1").add(createGoodIcon(goodsId, {.size = {64, 64}}));
	sources = &showMaterialSources(node("nodeMaterial"), goodsId);
}

GuideTarget MaterialOutPutUI::guideTarget(int guide, int step)
{
	if(guide != GuideId::GUIDE_EQUIP_UPGRADE || step != 9 || !sources)
		return {};
	return {sources->get_item(1), {300, 90}, "common_tubiaokuang.png"};
}

std::span<const GuideReport> MaterialOutPutUI::guideReports() const
{
	static constexpr GuideReport REPORTS[] = {{GuideId::GUIDE_EQUIP_UPGRADE, 8}};
	return REPORTS;
}
