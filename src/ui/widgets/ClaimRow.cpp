/*
 * Sets the highlight, stamp and button of a row from one `Claim`, and can be called again when the
 * state changes.
 */
#include "ui/widgets/ClaimRow.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Layout.h"
#include "engine/Runtime.h"
#include "engine/Signal.h"

void showClaimState(Layout &row, Claim claim)
{
	if(Node *highlight = row.find("rowOn"))
		highlight->setVisible(claim.isClaimable);
	Node *claimedStamp = row.find("sprGot");
	if(claimedStamp)
		claimedStamp->setVisible(claim.isClaimed);

	auto &button = row.node<MenuItem>("btnGet");
	// In a layout without a stamp the button stays visible after claiming, and is merely disabled.
	const bool isReplacedByStamp = claim.isClaimed && claimedStamp;
	button.setVisible(!isReplacedByStamp);
	button.setEnabled(claim.isClaimable);
	button.onTap = [onClaim = std::move(claim.onClaim)](int, MenuItem &) {
		the<SoundManager>().playButtonClickEffect();
		callIfSet(onClaim);
	};
}
