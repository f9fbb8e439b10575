/*
 * Builds the camp war's pages inside list cells. renderCampWarPage loads the layout for the page's
 * kind and passes it to one render function. A page holds only its kind and resource id, so the
 * render functions read veins, target and costs from the controller when they run, and must cope
 * with a vein or target that is no longer there. Clicks go to the controller, to a dialog or to
 * the `search` callback. playCollectedRewards works on a reward page that has already been filled.
 */
#include "features/campwar/CampWarPages.h"
#include "app/update/UpdateController.h"
#include "battle/show/RoleGraph.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/CampWarCfg.h"
#include "config/tables/RoleTpltCfg.h"
#include "core/MultiLang.h"
#include "engine/Armature.h"
#include "features/campwar/CampWarController.h"
#include "features/campwar/CampWarInviteUI.h"
#include "features/campwar/CampWarResUI.h"
#include "features/campwar/TargetSearch.h"
#include "ui/AlertManager.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"
#include "ui/NodeTools.h"
#include "ui/widgets/CountDown.h"
#include "ui/widgets/ListItem.h"

namespace {
enum Effect { RAYS_EFFECT = 36, HINT_EFFECT = 203, COINS_EFFECT = 501, GOLD_EFFECT = 506, HAMMER_EFFECT = 1702 };
constexpr int MAX_HELPERS = 2; // for each vein

const CampWarData &campWarData()
{
	return the<CampWarController>().get_campwar_data();
}

void addEffect(Layout &form, const char *parent, int effect)
{
	form.node(parent).add(SceneEffect::create(effect, {.removes = false}));
}

// Adds two miners who face each other.
void addMiners(Layout &form)
{
	constexpr int MINER_RESOURCE = 42990203;
	const auto leftMiner = RoleGraph::create(MINER_RESOURCE);
	form.node("nodeWorker1").add(leftMiner);

	const auto rightMiner = RoleGraph::create(MINER_RESOURCE);
	rightMiner->turnLeft();
	form.node("nodeWorker2").add(rightMiner);
}

// Both the main page and the target page use this, so their layouts need the same names for the
// button and the cost label.
void initSearchButton(Layout &form, const std::function<void()> &search)
{
	form.node<Label>("ttfSearchCost").setText(std::to_string(campWarData().search_cost));
	onClick(form, "menuItemSearchTarget", search);
}

void showResource(Layout &form, int resource)
{
	constexpr const char *FRAMES[] = {"gclc_lvkuang.png", "gclc_lankuang.png", "gclc_zikuang.png"};
	// Ids count from 1 and array indexes from 0, so resource 3 takes FRAMES[2]. With any other id,
	// such as 0 or 4, both sprites keep what the layout gave them.
	if(resource < 1 || resource > std::ssize(FRAMES))
		return;
	form.node<Sprite>("sprResource").setFrame(FRAMES[resource - 1]);
	form.node<Sprite>("sprVein").setFrame("campwar_vein_" + std::to_string(resource) + ".png");
}

// Slots count from 1. With one helper, slot 1 is taken and slot 2 is free.
bool hasHelper(const std::vector<DATA_CAMP_WAR_PLAYER_INFO> &helpers, int slot)
{
	return slot <= std::ssize(helpers);
}

// Shows the helpers who defend a vein.
void showHelpers(Layout &form, const std::vector<DATA_CAMP_WAR_PLAYER_INFO> &helpers)
{
	// Helpers beyond MAX_HELPERS aren't shown. The node names are built from the slot number, so a
	// higher maximum also needs more numbered nodes in the layouts of the vein page and the target
	// page.
	for(int slot = 1; slot <= MAX_HELPERS; slot++) {
		const std::string number = std::to_string(slot);
		form.node("nodePlate" + number).setVisible(hasHelper(helpers, slot));
		if(!hasHelper(helpers, slot))
			continue;

		const auto &helper = helpers[slot - 1];
		const auto figure =
			RoleGraph::create(the<RoleTpltCfg>().getByCareerGender(helper.career, helper.gender).res_id);
		if(slot == MAX_HELPERS) // the one on the right
			figure->turnLeft();
		form.node("nodeAssistor" + number).add(figure);
		form.node<Label>("ttfAssistorName" + number).setText(helper.name);
		form.node<Label>("ttfAssistorPower" + number).setText(text("campwar.power", helper.power));
	}
}

// ---------------------------------------------------------------- the main page

void renderMainPage(Layout &form, const std::function<void()> &search)
{
	addMiners(form);
	addEffect(form, "nodeExploitEffect", HAMMER_EFFECT);
	addEffect(form, "nodeSearchEffect", TargetSearch::MAGNIFYING_GLASS_EFFECT);
	onClick(form, "menuItemExploit", [] { CampWarResUI::showDlg(); });
	initSearchButton(form, search);
}

// ---------------------------------------------------------------- a vein of the player

// Shows how long the mining still takes, and how many coins it has yielded until now.
void showMiningProgress(Layout &form, const Vein &vein, const CampWarResourceRow &row)
{
	// The basic rewards are the yield of one hour, as calculateYield also assumes.
	const int coinsPerHour = sumRewardsOfType(rewardsStrToRewardItems(row.basic_rewards), RewardType::eCoin);
	form.node<Label>("ttfBasicRewards").setText(text("campwar.exploit_basic_rewards", coinsPerHour));
	countDown(form.node<Label>("ttfExploitLeftTime"), vein.miningTimeLeft, format_time);

	// The time already mined is the required time less the time left. With 7200 seconds required
	// and 1800 left, 5400 seconds have passed, so 100 coins an hour have yielded 150. This label
	// is set once for each rendering, unlike the countdown above it.
	const double miningSeconds = row.required_time - vein.miningTimeLeft.seconds();
	const int minedCoins = sumRewardsOfType(calculateYield(row, miningSeconds), RewardType::eCoin);
	form.node<Label>("ttfExploitRewards").setText(std::to_string(minedCoins));
}

void renderVeinPage(Layout &form, int resource)
{
	showResource(form, resource);
	addMiners(form);
	addEffect(form, "nodeTool", HAMMER_EFFECT);

	const auto &veins = campWarData().veins;
	const auto entry = veins.find(resource);
	// The vein can be missing from the data. The page then keeps its sprites and miners, but gets
	// no times, helpers or invite button handler.
	if(entry == veins.end())
		return;
	const Vein &vein = entry->second;
	if(const CampWarResourceRow *row = the<CampWarCfg>().get(resource))
		showMiningProgress(form, vein, *row);

	const auto &helpers = vein.info.assistors;
	showHelpers(form, helpers);
	// An invite button takes the place of each missing helper. With one helper, btnInvite1 is
	// hidden and btnInvite2 is visible.
	for(int slot = 1; slot <= MAX_HELPERS; slot++)
		form.node("btnInvite" + std::to_string(slot)).setVisible(!hasHelper(helpers, slot));
	onClick(form, "menuItemInvite", [=] { CampWarInviteUI::showDlg(resource); });
}

// ---------------------------------------------------------------- the target of a robbery

void askToRob()
{
	constexpr float LINE_HEIGHT = 26;
	const auto &target = campWarData().target;
	// The target is optional, and is checked again here because the click comes later than the
	// rendering of the page.
	if(!target)
		return;

	// The number selects one of the texts ending in 0, 1 or 2, so a larger count must be cut to 2
	// to find its text.
	const size_t helpers = std::min<size_t>(target->assistors.size(), MAX_HELPERS);
	const std::string lines[] = {
		text("campwar.target_info_name", target->name), text("campwar.target_info_lv", target->level),
		text("campwar.target_info_power", target->power),
		text("campwar.target_info_assitor_num_" + std::to_string(helpers)), text("campwar.rob_confirm")};
	const auto content = std::make_shared<Node>();
	// The five lines stand at 52, 26, 0, -26 and -52, evenly around the middle of the content.
	// Another line would need a different start.
	float y = LINE_HEIGHT * 2;
	for(auto &line : lines) {
		auto &label = content->addNew<Label>(line, TextStyle{.size = 18});
		label.setColor(INK);
		label.setY(y);
		y -= LINE_HEIGHT;
	}

	const auto startRobbery = [] { the<CampWarController>().do_rob(); };
	// Confirming doesn't start the robbery directly. The update controller's check receives
	// startRobbery as a callback and decides when it runs.
	const auto rob = [=] { the<UpdateController>().check_sacred_weapon_skill_armature(startRobbery); };
	showAlert(AlertOKCancel{.nodeContent = content, .okCallback = rob});
}

void renderTargetPage(Layout &form, const std::function<void()> &search)
{
	const auto &target = campWarData().target;
	if(!target)
		return;

	showResource(form, target->resource_id);
	addEffect(form, "nodeMark", HINT_EFFECT);
	form.node<Label>("ttfOwner").setText(text("campwar.resource_owner", target->name));
	const int coins = sumRewardsOfType(target->target_rewards, RewardType::eCoin);
	form.node<Label>("ttfTargetRewards").setText(std::to_string(coins));

	// This is a copy. Adding the prefix to the controller's own data would add it once more at
	// each rendering.
	auto helpers = target->assistors;
	for(auto &helper : helpers)
		helper.name = text("campwar.assistor_prefix", helper.name);
	showHelpers(form, helpers);

	// A negative attack time means that there is no limit. The caption and the time are then both
	// hidden, and no countdown starts.
	for(const char *label : {"ttfAttackCaption", "ttfAttackLeftTime"})
		form.node(label).setVisible(!target->hasNoTimeLimit());
	if(!target->hasNoTimeLimit())
		countDown(form.node<Label>("ttfAttackLeftTime"), target->attackTimeLeft, format_time);

	initSearchButton(form, search);
	onClick(form, "menuItemRob", askToRob);
}

// ---------------------------------------------------------------- rewards to collect

void renderRewardPage(Layout &form, const CampWarPage &page)
{
	addEffect(form, "nodeRays", RAYS_EFFECT);
	addEffect(form, "nodeHint", HINT_EFFECT);
	onClick(form, "menuItemTakeRewards", [page] {
		// Loot belongs to no vein, so its request has no argument. The other reward page passes
		// the resource id of its vein. `page` is captured by value because the click comes after
		// this function has returned.
		if(page.kind == CampWarPage::robReward)
			the<CampWarController>().take_rob_rewards();
		else
			the<CampWarController>().take_exploit_rewards(page.resource);
	});
}

// Plays an effect that contains this amount. Without an amount, nothing appears.
void playAmount(Node &parent, int effect, const char *movement, int amount)
{
	if(!amount)
		return;
	// The amount is attached once the figure has loaded. A figure without an armature plays
	// without the amount.
	const auto attachAmount = [amount](Graph &figure) {
		if(Armature *armature = figure.getArmature())
			armature->attachNode("mun_txt", createCentredDigitImages("common_zhandouli", amount));
	};
	parent.add(SceneEffect::create(effect, {.removes = false, .onLoaded = attachAmount, .movement = movement}));
}
}

void renderCampWarPage(ListItem &cell, const CampWarPage &page, const std::function<void()> &search)
{
	// Each kind has its own case and there is no default, so a new kind leaves its cell unfilled
	// until it gets a case here.
	switch(page.kind) {
	case CampWarPage::main: return renderMainPage(cell.load("ui/gongchengluedi_main"), search);
	case CampWarPage::exploit: return renderVeinPage(cell.load("ui/gongchengluedi_exploit"), page.resource);
	case CampWarPage::rob: return renderTargetPage(cell.load("ui/gongchengluedi_rob"), search);
	case CampWarPage::exploitReward:
	case CampWarPage::robReward: return renderRewardPage(cell.load("ui/gongchengluedi_rewards"), page);
	}
}

void playCollectedRewards(Layout &rewardPage, const RewardItems &rewards)
{
	// The rewards have been taken, so the button and the hint go before the effects start.
	for(const char *name : {"btnTake", "nodeHint"})
		rewardPage.node(name).setVisible(false);
	// Each sum may be 0, so rewards of coins alone play only the first effect.
	playAmount(rewardPage.node("nodeCoinEffect"), COINS_EFFECT, "effect1",
			   sumRewardsOfType(rewards, RewardType::eCoin));
	playAmount(rewardPage.node("nodeGoldEffect"), GOLD_EFFECT, "effect2", sumRewardsOfType(rewards, RewardType::eGold));
}
