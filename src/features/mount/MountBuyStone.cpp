/*
 * Lets the player pick a number of pieces of one material and sends the purchase through
 * MountController, then closes without waiting for the reply.
 */
#include "features/mount/MountBuyStone.h"
#include "features/mount/MountController.h"
#include "features/mount/PurchaseCount.h"
#include "features/pack/PackController.h"
#include "ui/Icons.h"

void MountBuyStone::initUI()
{
	purchaseCount = std::make_shared<PurchaseCount>(*this);
	purchaseCount->setGoods(neededGoods.goods_id);

	node("nodeGoods").add(createGoodIcon(neededGoods.goods_id));
	const int ownedCount = the<PackController>().get_good_num_by_base_good_id(neededGoods.goods_id);
	node<Label>("ttfHave").setText(fillPlaceholders("%d/%d", {ownedCount, neededGoods.num}));

	// The number is read at the tap. An empty choice of 0 is raised to 1.
	onButton("onConfirm", [this] {
		the<MountController>().buy_mount_goods(neededGoods.goods_id, std::max(1, purchaseCount->getNumber()));
		hideDlg();
	});
	on("onCancel", [this] { hideDlg(); });
}
