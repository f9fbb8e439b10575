#include "ui/widgets/ClaimRow.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "engine/Layout.h"
#include "engine/Runtime.h"
#include "engine/Signal.h"

void showClaim(Layout &row, Claim claim)
{
	if(Node *light = row.find("rowOn"))
		light->setVisible(claim.waits);
	if(Node *stamp = row.find("sprGot"))
		stamp->setVisible(claim.taken);
	auto &button = row.node<MenuItem>("btnGet");
	button.setVisible(!claim.taken || !row.find("sprGot"));
	button.setEnabled(claim.waits);
	button.onTap = [take = std::move(claim.take)](int, MenuItem &) {
		the<SoundManager>().playButtonClickEffect();
		callIfSet(take);
	};
}
