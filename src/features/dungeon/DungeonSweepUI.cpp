#include "features/dungeon/DungeonSweepUI.h"
#include "config/tables/BarrierCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "engine/Shapes.h"
#include "features/activity/ActivityController.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/guild/GuildController.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "net/GameSocket.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/Formats.h"
#include "ui/Icons.h"
#include "ui/LackOfRes.h"
#include "ui/UIMgr.h"

namespace {
constexpr int COLUMNS = 6, ROWS = 2;
constexpr int TICKET = 91210001, VIP_FOR_TEN = 2;
constexpr double DOT = 0.5, RISES = 1; // seconds
constexpr Size ICON{80, 80};
constexpr int SHADE = 155;

constexpr struct {
	int times;
	const char *button, *handler;
} CHOICES[] = {
	{1, "btn1Times", "onSweep1Times"}, {3, "btn3Times", "onSweep3Times"}, {10, "btn10Times", "onSweep10Times"}};

// What a run may bring, each goods once. Cards bring things too.
std::vector<RewardItem> goodsOf(const BarrierRow &row)
{
	std::map<int, RewardItem> found;
	const auto add = [&](const RewardItems &items) {
		for(auto &it : items)
			if(const RewardItem item = forMyCareer(it); item.goods_id)
				found.insert_or_assign(item.goods_id, RewardItem{item.type, 0, item.goods_id});
	};
	add(row.reward);
	for(const DrawPools *pools : {&row.free_draw_reward, &row.gold_draw_reward})
		for(auto &pool : *pools)
			add(pool);
	add(rewardsStrToRewardItems(row.possible_reward));
	std::vector<RewardItem> goods;
	for(auto &[id, item] : found)
		goods.push_back(item);
	for(int id : the<ActivityController>().last<ActivityDrops>().goods_id)
		goods.emplace_back(RewardType::eGoods, 0, id);
	return goods;
}
}

void DungeonSweepUI::showDlg(const ScreenArg &arg)
{
	const int barrier = arg.number.value_or(0);
	if(!the<BarrierCfg>().get(barrier))
		return ccwarn("can't find config for barrier %d", barrier);
	Screen::showDlg(arg);
}

DungeonSweepUI::DungeonSweepUI(const ScreenArg &arg)
	: barrier(*the<BarrierCfg>().get(*arg.number)), needGoods(arg.as<SerieWish>() ? arg.as<SerieWish>()->needGoods : 0),
	  needNum(arg.as<SerieWish>() ? arg.as<SerieWish>()->needNum : 0)
{
}

std::vector<int> DungeonSweepUI::onPullData()
{
	the<Campaign>().startSweepInfo();
	the<GameSocket>().send(AskActivityDrops{});
	return awaits<SCMD12554, ActivityDrops>();
}

void DungeonSweepUI::initUI()
{
	auto &campaign = the<Campaign>();
	for(auto &choice : CHOICES)
		onButton(choice.handler, [this, times = choice.times] { choose(times); });
	onButton("onCoinUp", [this] {
		if(!the<Campaign>().isSweeping())
			node<MenuItem>("btnAutoSelected").setSelected(drawsCards = !drawsCards);
	});
	onButton("onStartSweep", [this] { startOrStop(); });
	onButton("onBack", [this] { back(); });
	on("onBtnShowSource", [](int tag) {
		the<SoundManager>().playButtonClickEffect();
		tag == 1 ? showLackOfPsAlert(false) : showLackOfResCfgAlert(TICKET);
	});
	node<Label>("ttfTitle").setText(barrier.name);
	if(const auto picture = std::make_shared<Sprite>("images/barrierThumb/" + barrier.thumb + ".jpg"); picture->frame())
		node("nodeThumb").add(picture);
	goods = &List<RewardItem>::in(node("nodeRewardShow"), {.repeat_x = COLUMNS,
														   .repeat_y = ROWS,
														   .direction = DIRECTION_VERTICAL,
														   .enable_scroll = false,
														   .enable_click = false});
	goods->renderItemHandler = [this](ListItem &cell, const RewardItem &item) { renderGoods(cell, item); };
	fillGoods();
	node("nodeTotalGet").setVisible(false);
	node<MenuItem>("btnAutoSelected").setSelected(true);
	choose(1);
	showStock();
	if(!campaign.isSweeping())
		campaign.clearSweepReward();
	showSweeping(campaign.isSweeping());
	node<Label>("ttfBack").setText(
		text(the<SacredWeaponController>().get_return_info() ? "dungeon.return_to_sacred" : "dungeon.return_to_town"));
	keep(the<Event>().Register(ON_DUNGEON_SWEEP_SUC, [this] { showSweeping(true); }));
	keep(the<Event>().Register(ON_CANCEL_DUNGEON_SWEEP_SUC, [this] { showSweeping(false); }));
	keep(the<Event>().Register(ON_SWEEP_REWARD_UPDATE, [this](auto &sum, auto &items) { ran(sum, items); }));
	keep(the<Event>().Register(ON_ROLE_ATTR_UPDATED, [this] { showStock(); }));
	keep(the<Event>().Register(BUY_PS_SUCCESS, [this] { showStock(); }));
}

void DungeonSweepUI::showStock()
{
	node<Label>("ttfTili").setText(std::to_string(the<RoleController>().get_ps()));
	node<Label>("ttfSaoDangJuan").setText(std::to_string(the<Campaign>().getSweepToolsNum()));
}

// ---------------------------------------------------------------- what it may bring

void DungeonSweepUI::fillGoods()
{
	goods->set_data(goodsOf(barrier));
	goods->refresh();
}

// What hasn't come yet lies in the dark.
void DungeonSweepUI::renderGoods(ListItem &cell, const RewardItem &item)
{
	showGoodTips({item}, cell);
	if(item.num == 0) {
		auto &shade = cell.make<Fill>(ICON, the<LayoutStyles>().color("ink"), SHADE);
		shade.setAnchor({0.5f, 0.5f});
	}
	if(item.goods_id != needGoods)
		return;
	auto &lack = cell.make<Label>(
		needNum > 0 ? text("dungeon.material_need", needNum) : text("dungeon.material_no_need"), TextStyle{.size = 14});
	lack.setColor(the<LayoutStyles>().color("umber"));
	lack.setY(-ICON.height / 2 - 9);
}

// ---------------------------------------------------------------- the runs

void DungeonSweepUI::choose(int wanted)
{
	if(wanted == 10 && the<RoleController>().get_vip() < VIP_FOR_TEN)
		showFailMsg(text("dungeon.startsweepfail_scmd_ret_7"));
	else
		times = wanted;
	for(auto &choice : CHOICES)
		node<MenuItem>(choice.button).setSelected(choice.times == times);
}

void DungeonSweepUI::startOrStop()
{
	auto &campaign = the<Campaign>();
	campaign.clearSweepReward();
	if(!campaign.isSweeping()) {
		fillGoods();
		campaign.startSweep(barrier.id, times, drawsCards);
	} else
		campaign.cancelSweep();
}

void DungeonSweepUI::showSweeping(bool on)
{
	node<Label>("ttfState").setText(text(on ? "dungeon.sweep.btn.cancelsweep" : "dungeon.sweep.btn.startsweep"));
	node("nodeSweeping").setVisible(on);
	node("nodeUnsweeping").setVisible(!on);
	if(!on)
		return;
	const auto tell = [this](double) {
		dots = dots % 3 + 1;
		node<Label>("ttfSweepingTip").setText(text("dungeon.sweeping") + std::string(dots, '.'));
	};
	dots = 0;
	tell(0);
	sweeps = the<Timers>().every(DOT, tell);
}

void DungeonSweepUI::ran(const std::map<int, RewardItem> &sum, const RewardItems &items)
{
	showStock();
	if(the<Campaign>().getSweepRemainTimes() == 0) {
		showSweeping(false);
	}
	for(auto &item : items)
		if(item.goods_id && item.goods_id == needGoods)
			needNum -= item.num;
	for(auto &[id, item] : sum)
		gained(id, item.num);
	showTotals();
}

// Its number rises from the goods.
void DungeonSweepUI::gained(int id, int num)
{
	const auto shown = goods->get_data();
	const auto it = std::find_if(shown.begin(), shown.end(), [&](auto &item) { return item.goods_id == id; });
	if(it == shown.end())
		return;
	const int index = it - shown.begin() + 1;
	goods->refresh_item(index, the<Campaign>().getSweepRewardInfo().at(id));
	ListItem *cell = goods->get_item(index);
	if(!cell)
		return;
	auto &more = cell->make<Node>();
	more.passOpacity(true);
	auto &plus = more.make<Sprite>("common_zhandouli+.png");
	plus.setScale(0.8f);
	plus.setX(-15);
	const auto number = getArtNum("common_zhandouli", num);
	number->setScale(0.7f);
	number->passOpacity(true);
	more.add(number);
	more.run(together(moveBy(RISES, {0, 40}), sequence(fadeOut(RISES), call([&more] { more.remove(); }))));
}

void DungeonSweepUI::showTotals()
{
	constexpr struct {
		int type, tech;
		const char *total, *guild;
	} SUMS[] = {{RewardType::eExp, UnionTechAddType::eExp, "ttfExp", "ttfExpAdd"},
				{RewardType::eExperience, UnionTechAddType::eExperience, "ttfExpier", "ttfExpierAdd"},
				{RewardType::eCoin, UnionTechAddType::eCoin, "ttfCoin", "ttfCoinAdd"}};
	const auto &all = the<Campaign>().getSweepRewardInfo();
	const bool guild = the<RoleController>().is_function_open(FunctionIDS::Union);
	node("nodeTotalGet").setVisible(true);
	for(auto &sum : SUMS) {
		const auto it = all.find(sum.type);
		node<Label>(sum.total).setText(format_currency_num(it == all.end() ? 0 : it->second.num));
		node<Label>(sum.guild).setText(text("guild.tech_add", the<GuildController>().getCurTechPerByType(sum.tech)));
		node(sum.guild).setVisible(guild);
	}
}

void DungeonSweepUI::back()
{
	if(the<SacredWeaponController>().get_return_info())
		the<SacredWeaponController>().check_return_to_ui();
	else
		the<UIMgr>().closeAllDlg();
}
