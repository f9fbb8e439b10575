/*
 * Fills the screen with the material's icon and its list of sources.
 */
#include "features/equip/MaterialOutPutUI.h"
#include "ui/Icons.h"

void MaterialOutPutUI::initUI()
{
	node("nodeTab1").add(createGoodIcon(goodsId, {.size = {64, 64}}));
	showMaterialSources(node("nodeMaterial"), goodsId);
}
