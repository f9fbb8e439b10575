/*
 * Fills the screen for one barrier. The title, defenders and rewards come from its ExpeditionCfg
 * row, and the expedition controller adds the defenders' remaining life and what has been claimed.
 * The passed flag comes from the caller and stays fixed while the screen is open. It decides
 * between the buttons for challenge and rewards on one hand, and the flags, the hero and the
 * obtained reward on the other. Cards and figures both read life through getLife, so they agree
 * about who is defeated.
 */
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

// The item is first adapted to the player's career, so the color belongs to the goods that this
// player would get. White is also the fallback for byQuality when the goods have no table row.
Rgb getNameColor(const RewardItem &item, NameColor nameColor)
{
	const GoodsRow *goods = the<GoodsCfg>().get(adaptToPlayerCareer(item).goods_id);
	if(nameColor == NameColor::byQuality && goods)
		return colorOnDarkBackground(getRGBColorByQuality(goods->color));
	return colorOnDarkBackground(Color::WHITE);
}

// Adds a row of rewards, from left to right.
void addRewards(Node &place, const RewardItems &items, NameColor nameColor)
{
	constexpr float DISTANCE = 124;
	float x = 0;
	for(auto &item : items) {
		const auto reward = Layout::load("ui/qunxiongzhulu_reward");
		// The tips leave out the amount, because ttfAmount shows it below.
		showGoodTips({item}, reward->node("nodeIcon"), {.amounts = false});
		reward->node<Label>("ttfName").setText(translateRewardItemToString(item));
		reward->node<Label>("ttfName").setColor(getNameColor(item, nameColor));
		reward->node<Label>("ttfAmount").setText("×" + std::to_string(item.num));

		reward->root()->setX(x);
		place.add(reward->root());
		// The first reward stands at x = 0, the second at 124, the third at 248.
		x += DISTANCE;
	}
}
}

void ExpeditionBarrierUI::initUI()
{
	onButton("menuItemChallenge", [this] { ExpeditionTeamUI::showDlg(barrier); });
	onButton("menuItemShowRewards", [this] { ExpeditionRewardUI::showDlg(barrier); });

	// Without a table row the labels and lists stay as the layout has them, but the buttons'
	// visibility is still set below.
	if(const ExpeditionRow *row = the<ExpeditionCfg>().get(barrier)) {
		node<Label>("ttfTitle").setText(row->name);
		showPlayerAndProgress();
		showDefenders(*row);
		showFigures(*row);
		showRewards(*row);
	}

	node("nodeRewardsButton").setVisible(!passed);
	// A barrier can only be challenged when all before it are passed. With two passed, the current
	// barrier is 3, so barrier 3 shows the button and barrier 4 doesn't.
	node("nodeChallenge").setVisible(!passed && barrier <= expedition().getCurrentBarrier());
}

void ExpeditionBarrierUI::showPlayerAndProgress()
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
	// Must come after setText, because the width depends on the name. A name at x = 100 with a
	// width of 60 puts the progress at 164.
	progress.setX(name.position().x + name.size().width + GAP);
}

// Shows a card for each defender, and the power of all together.
void ExpeditionBarrierUI::showDefenders(const ExpeditionRow &row)
{
	auto &list =
		List<int>::createIn(node("nodeList"), {.repeat_x = DEFENDERS, .enable_scroll = false, .align_page = true});
	list.renderItemHandler = [this](ListItem &cell, int monster) {
		showDefender(cell.load("ui/qunxiongzhulu_defender_item"), monster, getLife(monster), passed);
	};
	list.set_data(row.mons);

	// The power comes from the monster table, so losses from earlier fights don't lower it.
	double totalPower = 0;
	for(const int monster : row.mons)
		totalPower += the<MonsterCfg>().getMonsterPower(monster);
	node("nodePower").add(getArtNum("common_zhandouli", totalPower));
}

// The remaining defenders stand on the wall. Once the barrier is passed, the hero stands there between the flags.
void ExpeditionBarrierUI::showFigures(const ExpeditionRow &row)
{
	node("nodeFlags").setVisible(passed);
	node(passed ? "nodeVictor" : "nodeHero").add(createHeroFigure());
	if(passed)
		return;

	int position = 0;
	for(const int monster : row.mons) {
		// Counted before the check, so that a defeated defender leaves a gap. If the second is
		// defeated, the others still stand at nodeStand1 and nodeStand3.
		position++;
		const MonsterRow *monsterRow = the<MonsterCfg>().get(monster);
		if(!monsterRow || getLife(monster) <= 0)
			continue;
		const auto figure = RoleGraph::create(monsterRow->res_id);
		figure->turnLeft();
		node("nodeStand" + std::to_string(position)).add(figure);
	}
}

int64_t ExpeditionBarrierUI::getLife(int monster) const
{
	return expedition().get_barrier_mon_hp(barrier, monster);
}

void ExpeditionBarrierUI::showRewards(const ExpeditionRow &row)
{
	addRewards(node("nodeReward"), rewardsStrToRewardItems(row.reward), NameColor::white);

	const auto &info = expedition().get_barrier_info(barrier);
	// The controller sets this flag when the box is claimed, not when the barrier is passed. Until
	// then the first reward stays visible, even on a passed barrier.
	const bool hasFirstReward = !info.first_pass_reward_taken; // the reward for passing the barrier for the first time
	node("nodeFirst").setVisible(hasFirstReward);
	if(hasFirstReward)
		addRewards(node("nodeFirstReward"), rewardsStrToRewardItems(row.first_pass_reward), NameColor::byQuality);

	node("nodeObtained").setVisible(passed);
	// Shows only the first of the random rewards, and nothing if the server has sent none.
	if(passed && !info.rand_rewards.empty())
		addRewards(node("nodeObtainedReward"), {RewardItem(info.rand_rewards.front())}, NameColor::byQuality);
}
