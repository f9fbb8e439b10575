/*
 * Draws alerts, item icons, reward rows and floating messages offscreen in front of a landscape,
 * and saves pictures of them. The fixture loads the tables of goods, alerts and resources before a
 * test builds its widgets. A test then lets some time pass with tick and calls drawAndSave, which
 * draws the stage in its present state.
 */
#include "config/tables/AlertCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/ResCfg.h"
#include "engine/Controls.h"
#include "engine/OffscreenTest.h"
#include "features/role/RoleController.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/UiFiles.h"
#include "ui/widgets/List.h"

namespace {
// Saves pictures in the build folder for people to look at. No test compares them.
class AlertPictureTest : public OffscreenTest {
protected:
	AlertPictureTest()
	{
		useGameFiles();
		the<GoodsCfg>().load();
		the<AlertCfg>().load();
		the<ResCfg>().load();
		// These four sprites stay on the stage and are counted at the end of the Messages test.
		for(const char *layer : {"sky", "far", "near", "front"})
			addNode<Sprite>({480, 0}, "map/pass_" + std::string(layer) + ".png").setAnchor({0.5f, 0});
	}
	void drawAndSave(const std::string &name)
	{
		drawStage();
		savePicture(name);
	}
};
}

TEST_F(AlertPictureTest, Alerts)
{
	// The alert keeps a pointer to this flag, so the flag must live as long as the checkbox can be
	// tapped.
	bool skipsQuestion = false;
	const auto alert = showAlert(AlertOKCancel{
		.content = "是否花费 50 元宝\n原地复活，继续战斗？", .okContent = "复活", .notPrompt = &skipsQuestion});
	tick(0.1);
	alert->find<MenuItem>("btnOk")->setSelected(true); // as while it is pressed
	drawAndSave("alert_question");

	// A new alert replaces the one before, so nothing has to be closed between the pictures.
	showAlert(AlertOK{.content = text("alert.not_open_match_function"), .okBtnEnabled = false});
	tick(0.1);
	drawAndSave("alert_ok");

	showAlert(AlertOK{.title = "公告", .content = text("about_mount_equip") + "\n" + text("about_abyss")});
	tick(0.1);
	drawAndSave("alert_long");

	auto list = std::make_shared<List<int>>(ListOptions{.width = nodeListSize.width,
														.height = nodeListSize.height,
														.repeat_y = 5,
														.direction = DIRECTION_VERTICAL,
														.extra_height = nodeListExtraHeight});
	// Odd ranks get a stripe. The coins fall from 8200 at rank 1 to 2600 at rank 8.
	list->renderItemHandler = [](ListItem &cell, int rank) {
		cell.addNew<Panel>(rank % 2 ? "common_stripe.png" : "", Size{500, 46});
		cell.addNew<Label>("第" + std::to_string(rank) + "名　铜钱X" + std::to_string(9000 - rank * 800), 18)
			.setColor(INK);
	};

	list->set_data({1, 2, 3, 4, 5, 6, 7, 8});
	showAlert(AlertOK{.title = "排名奖励", .content = "结算后由信使送达", .nodeListContent = list});
	tick(0.1);
	drawAndSave("alert_list");
}

TEST_F(AlertPictureTest, SourceFinder)
{
	// Opened before the alert is asked for, so that their sources can be among those it offers.
	the<RoleController>().setOpenFunctions({FunctionIDS::Hunt, FunctionIDS::Demon, FunctionIDS::Parkour});
	showLackOfResAlert(LackOfResType::eExperience);
	tick(0.1);
	drawAndSave("alert_sources");
}

TEST_F(AlertPictureTest, Icons)
{
	// The last id belongs to no known goods and shows how an unknown item looks.
	const int ids[] = {81310101, 81310202, 81310303, 81310404, 80310303, 82090301, 87020002, 91240001, 1};
	for(int i = 0; i < 9; i++) {
		// The first four icons get the values 0, 4, 8 and 12, the others none. The small icons
		// below have amounts from 1 to 97, so both one and two digits are seen.
		const auto icon = createEquipIcon(ids[i], i < 4 ? std::optional(i * 4) : std::nullopt);
		icon->setPosition(90 + i * 96, 560);
		stage().add(icon);
		const auto small = translateRewardItemToSprite({RewardType::eGoods, 12 * i + 1, ids[i]}, {.size = {62, 62}});
		small->setPosition(90 + i * 96, 470);
		stage().add(small);
	}

	auto &row = addNode<Node>({480, 380});
	// The last reward has an unknown type, to show its fallback beside the known ones.
	showGoodTips({{RewardType::eGold, 300},
				  {RewardType::eCoin, 1250000},
				  {RewardType::eExp, 4200},
				  {RewardType::ePs, 20},
				  {RewardType::eFightingSpirit, 36},
				  {RewardType::eArenaPoint, 80},
				  {RewardType::eRichPoint, 5},
				  {99, 1}},
				 row);

	const auto line =
		translateRewardItemsToTipsNode("本关可得：", {{RewardType::eCoin, 3000}, {RewardType::eGoods, 1, 81310303}});
	// Adds to the position that the node already has instead of replacing it.
	line->setPosition(line->position() + Vec2{480, 300});
	stage().add(line);

	auto &purse = addNode<Sprite>({480, 240}, "commonnew_yuanbao.png");
	addCurrencyEffect(purse, RewardType::eGold);
	addCurrencyEffect(purse, "attack");
	EXPECT_EQ(purse.children().size(), 1); // the second call restarts the first effect
	tick(0.6);
	drawAndSave("icons");
}

TEST_F(AlertPictureTest, Messages)
{
	showRewardMsg({{RewardType::eCoin, 3000}, {RewardType::eGoods, 2, 81310404}, {RewardType::eGoods, 1, 82090301}},
				  {.header = markup("common.buy_success")});
	// At 0.9 seconds the message is still on the stage; after 2.9 it has removed itself.
	tick(0.9);
	drawAndSave("message_rewards");
	tick(2);
	EXPECT_EQ(stage().children().size(), 4); // the message is gone; the four background layers remain

	showFailMsg(text("alert.lack_of_level"));
	tick(0.9);
	drawAndSave("message_fail");
}
