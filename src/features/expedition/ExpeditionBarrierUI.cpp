#include "features/expedition/ExpeditionBarrierUI.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/ExpeditionCfg.h"
#include "config/tables/GoodsCfg.h"
#include "config/tables/MonsterCfg.h"
#include "core/Format.h"
#include "engine/Controls.h"
#include "features/expedition/ExpeditionController.h"
#include "features/expedition/ExpeditionRewardUI.h"
#include "features/expedition/ExpeditionTeamUI.h"
#include "features/expedition/FighterCard.h"
#include "features/role/RoleController.h"
#include "scene/Dress.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/Portraits.h"
#include "ui/widgets/List.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int DEFENDERS = 3;
enum class NameColor { white, byQuality };

Rgb getNameColor(const RewardItem &item, NameColor nameColor)
{
	const GoodsRow *goods = the<GoodsCfg>().get(adaptToPlayerCareer(item).goods_id);
	if(nameColor == NameColor::byQuality && goods)
		return colorOnDarkBackground(getRGBColorByQuality(goods->color));
	return colorOnDarkBackground(Color::WHITE);
}

// Adds an icon with the reward's name and number beside it.
void addReward(Node &place, const RewardItem &item, NameColor nameColor)
{
	constexpr float ICON_SCALE = 0.72f, TEXT_X = 34, NAME_Y = 13, NUMBER_Y = -13;

	const Node &button = *showGoodTips({item}, place).front();
	Node &buttonRow = *place.children().back();
	buttonRow.setScale(ICON_SCALE);
	const auto &icon = dynamic_cast<Icon &>(*button.children().back());
	if(icon.labelNum)
		icon.labelNum->setVisible(false); // the number is shown beside the icon

	auto &name = place.addNew<Label>(translateRewardItemToString(item), TextStyle{.size = 13});
	name.setColor(getNameColor(item, nameColor));
	name.setAnchor({0, 0.5f});
	name.setPosition(TEXT_X, NAME_Y);

	auto &number = place.addNew<Label>("×" + std::to_string(item.num), TextStyle{.size = 16});
	number.setAnchor({0, 0.5f});
	number.setPosition(TEXT_X, NUMBER_Y);
}

// Adds a row of rewards, from left to right.
void addRewards(Node &place, const RewardItems &items, NameColor nameColor)
{
	constexpr float DISTANCE = 124;
	float x = 0;
	for(auto &item : items) {
		auto &rewardPlace = place.addNew<Node>();
		rewardPlace.setX(x);
		addReward(rewardPlace, item, nameColor);
		x += DISTANCE;
	}
}
}

void ExpeditionBarrierUI::initUI()
{
	onButton("menuItemChallenge", [this] { ExpeditionTeamUI::showDlg(barrier); });
	onButton("menuItemShowRewards", [this] { ExpeditionRewardUI::showDlg(barrier); });

	if(const ExpeditionRow *row = the<ExpeditionCfg>().get(barrier)) {
		showPlayerAndProgress(*row);
		showDefenders(*row);
		showRewards(*row);
	}

	node("nodeRewardsButton").setVisible(!passed);
	node("nodeChallenge").setVisible(!passed && barrier <= expedition().getCurrentBarrier());
}

void ExpeditionBarrierUI::showPlayerAndProgress(const ExpeditionRow &row)
{
	constexpr float HEAD_SCALE = 0.75f, GAP = 4;
	const auto &player = the<RoleController>();
	if(const auto head = createRoleHeadSprite(player.get_career(), player.get_gender())) {
		head->setScale(HEAD_SCALE);
		node("nodeHead").add(head);
	}

	auto &name = node<Label>("ttfName"), &progress = node<Label>("ttfProgress");
	name.setText(player.get_name());
	progress.setText(fillPlaceholders("（%d/%d）", {barrier, the<ExpeditionCfg>().get_total_barrier()}));
	progress.setX(name.position().x + name.size().width + GAP);

	node<Label>("ttfTitle").setText(row.name);
	node(passed ? "nodeVictor" : "nodeHero").add(createHeroFigure());
	node("nodeFlags").setVisible(passed);
}

void ExpeditionBarrierUI::showDefenders(const ExpeditionRow &row)
{
	const auto getLife = [this](int monster) { return expedition().get_barrier_mon_hp(barrier, monster); };

	auto &list =
		List<int>::createIn(node("nodeList"), {.repeat_x = DEFENDERS, .enable_scroll = false, .align_page = true});
	list.renderItemHandler = [this, getLife](ListItem &cell, int monster) {
		showDefender(cell.load("ui/qunxiongzhulu_defender_item"), monster, getLife(monster), passed);
	};
	list.set_data(row.mons);

	double totalPower = 0;
	int figureNumber = 0;
	for(int monster : row.mons) {
		totalPower += the<MonsterCfg>().getMonsterPower(monster);
		figureNumber++;
		Node &place = node("nodeStand" + std::to_string(figureNumber));

		const MonsterRow *monsterRow = the<MonsterCfg>().get(monster);
		if(passed || !monsterRow || getLife(monster) <= 0)
			continue;
		const auto figure = RoleGraph::create(monsterRow->res_id);
		figure->turnLeft();
		place.add(figure);
	}
	node("nodePower").add(getArtNum("common_zhandouli", totalPower));
}

void ExpeditionBarrierUI::showRewards(const ExpeditionRow &row)
{
	addRewards(node("nodeReward"), rewardsStrToRewardItems(row.reward), NameColor::white);

	const auto &info = expedition().get_barrier_info(barrier);
	const bool hasFirstReward = !info.first_pass_reward_taken; // the reward for passing the barrier for the first time
	node("nodeFirst").setVisible(hasFirstReward);
	if(hasFirstReward)
		addRewards(node("nodeFirstReward"), rewardsStrToRewardItems(row.first_pass_reward), NameColor::byQuality);

	node("nodeObtained").setVisible(passed);
	if(passed && !info.rand_rewards.empty())
		addRewards(node("nodeObtainedReward"), {RewardItem(info.rand_rewards.front())}, NameColor::byQuality);
}
