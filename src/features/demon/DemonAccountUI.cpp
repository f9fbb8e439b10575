/*
 * Shows the harm and contribution of a finished demon fight, and leaves the fight's scene once the
 * dialog is hidden.
 */
#include "features/demon/DemonAccountUI.h"
#include "engine/Label.h"
#include "features/demon/DemonFight.h"
#include "ui/ResultLook.h"

void DemonAccountUI::initUI()
{
	showHeroInRays(node("nodeEffect"), node("nodeRoleHalf"));
	node<Label>("ttfHarm").setText(std::to_string(result.harm));
	node<Label>("ttfContribution").setText(std::to_string(result.contribution));
	node<Label>("ttfAllContribution").setText(std::to_string(result.totalContribution));
	onButton("onClose", [this] { hideDlg(); });
}

void DemonAccountUI::hideCompletely()
{
	// Without a current demon fight there is no scene to leave.
	if(auto *fight = the<SceneFeatures>().getCurrentBout<DemonFight>())
		fight->leave();
}
