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

// Shows each reward's name and number beside its icon.
void showRewardsAt(Node &place, const RewardItems &items, bool coloured)
{
	constexpr float PITCH = 124, ICON = 0.72f, BESIDE = 34;
	float x = 0;
	for(auto &item : items) {
		auto &spot = place.addNew<Node>();
		spot.setX(x);
		const auto &icon = dynamic_cast<Icon &>(*showGoodTips({item}, spot).front()->children().back());
		if(icon.labelNum)
			icon.labelNum->setVisible(false); // the number is shown beside the icon
		spot.children().back()->setScale(ICON);
		const GoodsRow *goods = the<GoodsCfg>().get(adaptToPlayerCareer(item).goods_id);
		auto &name = spot.addNew<Label>(translateRewardItemToString(item), TextStyle{.size = 13});
		name.setColor(coloured && goods ? colorOnDarkBackground(getRGBColorByQuality(goods->color))
										: colorOnDarkBackground(Color::WHITE));
		auto &number = spot.addNew<Label>("×" + std::to_string(item.num), TextStyle{.size = 16});
		for(auto [label, y] : {std::pair(&name, 13.f), {&number, -13.f}}) {
			label->setAnchor({0, 0.5f});
			label->setPosition(BESIDE, y);
		}
		x += PITCH;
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
	node("nodeChallenge").setVisible(!passed && barrier <= the<ExpeditionController>().getCurrentBarrier());
}

void ExpeditionBarrierUI::showPlayerAndProgress(const ExpeditionRow &row)
{
	constexpr float HEAD = 0.75f, GAP = 4;
	const auto &player = the<RoleController>();
	if(const auto head = createRoleHeadSprite(player.get_career(), player.get_gender())) {
		head->setScale(HEAD);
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
	const auto left = [this](int monster) { return the<ExpeditionController>().get_barrier_mon_hp(barrier, monster); };
	auto &list =
		List<int>::createIn(node("nodeList"), {.repeat_x = DEFENDERS, .enable_scroll = false, .align_page = true});
	list.renderItemHandler = [this, left](ListItem &cell, int monster) {
		showDefender(cell.load("ui/qunxiongzhulu_defender_item"), monster, left(monster), passed);
	};
	list.set_data(row.mons);
	double power = 0;
	int place = 0;
	for(int monster : row.mons) {
		power += the<MonsterCfg>().getMonsterPower(monster);
		const MonsterRow *body = the<MonsterCfg>().get(monster);
		Node &stand = node("nodeStand" + std::to_string(++place));
		if(passed || !body || left(monster) <= 0)
			continue;
		const auto figure = RoleGraph::create(body->res_id);
		figure->turnLeft();
		stand.add(figure);
	}
	node("nodePower").add(getArtNum("common_zhandouli", power));
}

void ExpeditionBarrierUI::showRewards(const ExpeditionRow &row)
{
	const auto &info = the<ExpeditionController>().get_barrier_info(barrier);
	showRewardsAt(node("nodeReward"), rewardsStrToRewardItems(row.reward), false);
	const bool first = !info.first_pass_reward_taken;
	node("nodeFirst").setVisible(first);
	if(first)
		showRewardsAt(node("nodeFirstReward"), rewardsStrToRewardItems(row.first_pass_reward), true);
	node("nodeObtained").setVisible(passed);
	if(passed && !info.rand_rewards.empty())
		showRewardsAt(node("nodeObtainedReward"), {RewardItem(info.rand_rewards.front())}, true);
}
