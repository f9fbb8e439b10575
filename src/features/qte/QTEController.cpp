#include "features/qte/QTEController.h"
#include "core/Enums.h"
#include "engine/Theatre.h"

void QTEController::startQuickClickSkillQTE(TapGame game)
{
	the<Theatre>().stage()->add(std::make_shared<QuickClick>(std::move(game)), LayerOrder::eMiniGameLayer);
}
