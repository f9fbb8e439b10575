#include "ui/widgets/ClaimRow.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Layout.h"
#include "engine/Runtime.h"
#include "engine/Signal.h"

void showClaimState(Layout &row, Claim claim)
{
	if(Node *light = row.find("rowOn"))
		light->setVisible(claim.isClaimable);
	if(Node *stamp = row.find("sprGot"))
		stamp->setVisible(claim.isClaimed);
	auto &button = row.node<MenuItem>("btnGet");
	button.setVisible(!claim.isClaimed || !row.find("sprGot"));
	button.setEnabled(claim.isClaimable);
	button.onTap = [take = std::move(claim.onClaim)](int, MenuItem &) {
		the<SoundManager>().playButtonClickEffect();
		callIfSet(take);
	};
}
