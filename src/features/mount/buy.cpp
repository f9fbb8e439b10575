/*
 * Shows how many of each charm the bag holds and buys the chosen number of the selected one. Node
 * names, tags and `selectedCharm` count charms from 1, so CHARMS is read at that number minus 1.
 * `count` has to exist before selectCharm runs, which passes it the goods to buy.
 */
#include "features/mount/buy.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/mount/MountController.h"
#include "features/mount/MountRules.h"
#include "features/mount/PurchaseCount.h"
#include "features/pack/PackRules.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr struct {
	int goods, luck; // luck in percent
} CHARMS[] = {{88020001, 5}, {88020002, 10}, {88020003, 15}};
}

void buy::initUI()
{
	count = std::make_shared<PurchaseCount>(*this);
	for(int i = 0; i < std::ssize(CHARMS); i++) {
		const std::string number = std::to_string(i + 1);
		const int ownedCount = countInBag(CHARMS[i].goods);
		node("nodeCharm" + number).add(createGoodIcon(CHARMS[i].goods));
		auto &label = node<Label>("ttfCharm" + number);
		// One charm is needed: 3 in the bag give a green "3/1", none a red "0/1".
		label.setText(fillPlaceholders("%d/%d", {ownedCount, 1}));
		label.setColor(colorOnLightBackground(ownedCount ? Color::GREEN : Color::RED));
	}

	onButton("onConfirm", [this] {
		if(count->getNumber() < 1)
			return;
		the<MountController>().buy_mount_goods(CHARMS[selectedCharm - 1].goods, count->getNumber());
		hideDlg();
	});
	on("onCancel", [this] { hideDlg(); });

	selectCharm(1);
	on("onChoose", [this](int tag) {
		the<SoundManager>().playButtonClickEffect();
		// selectCharm uses the number as an index without checking it, so a tag of 0 becomes 1 and
		// 7 becomes 3.
		selectCharm(std::clamp<int>(tag, 1, std::ssize(CHARMS)));
	});
}

void buy::selectCharm(int charm)
{
	selectedCharm = charm;
	for(int i = 1; i <= std::ssize(CHARMS); i++)
		node<MenuItem>("btnCharm" + std::to_string(i)).setSelected(i == charm);

	const auto &[goods, luck] = CHARMS[charm - 1];
	node<Label>("ttfTip").setText(text("mount.mount_buy_tip1", luck));
	node("nodeBuy").setVisible(countInBag(goods) == 0);
	count->setGoods(goods);
}
