#include "features/mount/MountBuyStone.h"
#include "features/mount/MountController.h"
#include "features/mount/PurchaseCount.h"
#include "features/pack/PackController.h"
#include "ui/Icons.h"

void MountBuyStone::initUI()
{
	count = std::make_shared<PurchaseCount>(*this);
	count->setGoods(need.goods_id);
	node("nodeGoods").add(createGoodIcon(need.goods_id));
	const int have = the<PackController>().get_good_num_by_base_good_id(need.goods_id);
	node<Label>("ttfHave").setText(fill("%d/%d", {have, need.num}));
	onButton("onConfirm", [this] {
		the<MountController>().buy_mount_goods(need.goods_id, std::max(1, count->number()));
		hideDlg();
	});
	on("onCancel", [this] { hideDlg(); });
}
