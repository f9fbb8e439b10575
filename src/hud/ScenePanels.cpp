#include "hud/ScenePanels.h"
#include "features/chat/LatestChat.h"
#include "hud/Hud.h"
#include "scene/SceneController.h"
#include "scene/SceneKind.h"
#include "scene/actors/DropItem.h"
#include "ui/Icons.h"

namespace {
constexpr int ENEMIES = 2000; // a block
constexpr Size DROP{30, 30};

constexpr struct {
	int goods;
	const char *icon, *count;
} DROPS[] = {{85201007, "nodeDrop1", "ttfDrop1Num"}, {85201006, "nodeDrop2", "ttfDrop2Num"}};
}

ScenePanels::ScenePanels(Hud &hud, int sceneType) : hud(hud)
{
	const SceneKind &kind = sceneKind(sceneType);
	hud.node("btnHideOther").setVisible(kind.mayHideOthers);
	hud.node("btnShowOther").setVisible(false);
	hud.node("nodeChatBox").setVisible(kind.chat);
	if(kind.chat)
		hud.node("nodeChat").make<LatestChat>(hud.node("nodeChat").size());
	hud.node("nodeBeatDrop").setVisible(sceneType == SceneType::stChild);
	if(sceneType == SceneType::stBasin)
		hud.block(ENEMIES).setVisible(false);
	if(sceneType == SceneType::stChild)
		countDrops();
}

void ScenePanels::countDrops()
{
	for(auto &drop : DROPS) {
		hud.node(drop.icon).add(createGoodIcon(drop.goods, {.size = DROP}));
		hud.node<Label>(drop.count).setText("0");
	}
	drops = the<Event>().Register(ON_CHILDREN_DROP_ITEM, [this](DropItem &item) {
		for(auto &drop : DROPS)
			if(item.getRewardItem().goods_id == drop.goods) {
				auto &count = hud.node<Label>(drop.count);
				count.setText(std::to_string(std::atoi(count.text().c_str()) + 1));
			}
	});
}

void ScenePanels::hideOthers(bool hide)
{
	the<SceneController>().setOtherRoleVisible(!hide);
	hud.node("btnHideOther").setVisible(!hide);
	hud.node("btnShowOther").setVisible(hide);
}
