#include "features/dungeon/DungeonResultUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/ChapterCfg.h"
#include "config/tables/ExpCfg.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "features/dungeon/Campaign.h"
#include "features/dungeon/DungeonController.h"
#include "features/dungeon/DungeonDrawUI.h"
#include "features/guide/GuideManager.h"
#include "features/guild/GuildController.h"
#include "features/role/RoleController.h"
#include "hud/Huds.h"
#include "scene/Game.h"
#include "scene/SceneEvents.h"
#include "ui/Icons.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int STAGE = 113, STARS = 115, GO_ON = 204, RAYS = 63, QUALITY_GLOW = 2101;
constexpr double STAR_LANDS = 1.33, ROW_COMES = 2, ROW_SLIDES = 0.5; // seconds
constexpr float ROW_WIDTH = 400, ROW_Y = -120, GAP = 10, ICON = 80;

int sum(const RewardItems &items, int type)
{
	int all = 0;
	for(auto &item : items)
		if(item.type == type)
			all += item.num;
	return all;
}

bool lastOfNewRole()
{
	return the<DungeonController>().isLastCreateRoleDungeon(the<Game>().getSceneID());
}

int firstLevelExp()
{
	const ExpRow *row = the<ExpCfg>().get(1);
	return row ? row->exp : 0;
}
}

void DungeonResultUI::showDlg()
{
	if(getInstance())
		return;
	the<Event>().Trigger(ON_DUNGEON_PASSED);
	Screen::showDlg();
}

void DungeonResultUI::initUI()
{
	onButton("menuItemContinue", [this] { goOn(); });
	node("nodeUI").setVisible(false);
	the<Huds>().setFightingUIVisible(false); // he leaves from here
	if(Node *people = the<Game>().layer(LayerOrder::eObjLayer))
		people->setVisible(false); // else they and their names shine through, until the next scene
	const auto stage = SceneEffect::create(STAGE, {.removes = false,
													 .loaded = [this](Graph &graph) { fillStage(graph); },
													 .ended = whileAlive(node("nodeCenter"), [this] { played(); })});
	node("nodeCenter").add(stage);
	node("nodeCenter").add(rewardRow(gains()));
	the<SoundManager>().stopMusic();
	for(const char *sound : {"sound/ui/battle_win.wav", "sound/ui/battle_win2.wav"})
		the<SoundManager>().playEffect(sound);
}

// What the server granted, or what the barrier promises as long as it hasn't answered; the first victory brings more.
DungeonResultUI::Gains DungeonResultUI::gains() const
{
	const auto &run = the<DungeonController>();
	Gains all;
	for(auto &item : run.getDungeonCollections())
		all.collected.push_back(item);
	const BarrierRow *row = the<BarrierCfg>().get(run.getCurBarrier());
	if(!row) {
		if(lastOfNewRole() && the<RoleController>().get_lv() == 1)
			all.won.emplace_back(RewardType::eExp, firstLevelExp());
		return all;
	}
	all.won = run.getPrefinishRewards();
	if(all.won.empty())
		all.won = rewardsStrToRewardItems(row->reward);
	const auto *info = the<Campaign>().getBarrierInfo(row->id);
	if(info && info->evaluation == DungeonEvaluation::eNotPass)
		all.won = merge_rewards(
			{all.won, rewardsStrToRewardItems(row->boss_reward), rewardsStrToRewardItems(row->first_pass_reward)});
	return all;
}

// ---------------------------------------------------------------- the stage

void DungeonResultUI::hang(Armature &stage, const char *bone, std::shared_ptr<Node> what) const
{
	stage.setDisplay(bone, std::move(what));
}

void DungeonResultUI::fillStage(Graph &graph)
{
	Armature *stage = graph.getArmature();
	if(!stage)
		return;
	stage->showDisplay("juesetubiao", std::max(0, the<RoleController>().get_career() - 1));
	const int grade = the<DungeonController>().getDungeonScore().grade;
	hang(*stage, "start_fu", SceneEffect::create(STARS, {.removes = false, .movement = "hit" + std::to_string(grade)}));
	hang(*stage, "DianJiJiXu", SceneEffect::create(GO_ON, {.removes = false}));
	hang(*stage, "xuanzhuan", SceneEffect::create(RAYS, {.removes = false}));
	the<Scheduler>().delayCall(
		[grade] { the<SoundManager>().playEffect("sound/ui/star" + std::to_string(grade) + ".wav"); }, STAR_LANDS);
	showTotals(*stage, gains());
}

void DungeonResultUI::showTotals(Armature &stage, const Gains &of) const
{
	const auto total = [&](int type) { return sum(of.won, type) + sum(of.collected, type); };
	const auto write = [&](const char *bone, const std::string &words, Rgb color) {
		const auto label = std::make_shared<Label>(words, TextStyle{.size = 24, .outline = 2});
		label->setColor(onInk(color));
		label->setAnchor({0, 0.5f});
		hang(stage, bone, label);
	};
	write("JingYan", std::to_string(lastOfNewRole() ? firstLevelExp() : total(RewardType::eExp)), Color::GREEN);
	write("TongQian", std::to_string(total(RewardType::eCoin)), Color::GOLDEN);
	stage.showDisplay("JingY", 0);
	stage.showDisplay("B3", 0);
	if(!the<RoleController>().is_function_open(FunctionIDS::Union))
		return;
	const auto guild = [](int type) {
		return text("guild.tech_add", the<GuildController>().getCurTechPerByType(type));
	};
	write("TongQian_lianmeng", guild(UnionTechAddType::eCoin), Color::WHITE);
	write("JingYan_lianmeng", guild(UnionTechAddType::eExp), Color::WHITE);
}

// Everything but experience and coins, like things together. It slides in once the stars have landed.
std::shared_ptr<Node> DungeonResultUI::rewardRow(const Gains &of) const
{
	RewardItems items = merge_rewards({of.won, of.collected});
	std::erase_if(items, [](auto &item) { return item.type == RewardType::eExp || item.type == RewardType::eCoin; });
	auto row = std::make_shared<Node>();
	const float size = ROW_WIDTH / std::max<size_t>(5, items.size()), scale = size / ICON;
	float x = size / 2;
	for(auto &item : items) {
		auto &place = row->make<Node>();
		place.setPosition(x, 0);
		place.setScale(scale);
		showGoodTips({item}, place);
		const GoodsRow *goods = the<GoodsCfg>().get(forMyCareer(item).goods_id);
		if(goods && goods->color > 1)
			place.add(SceneEffect::create(QUALITY_GLOW,
										  {.removes = false, .movement = "effect" + std::to_string(goods->color)}));
		x += size + GAP;
	}
	row->setPosition(700, ROW_Y);
	row->run(sequence(wait(ROW_COMES), ease(Ease::in, moveTo(ROW_SLIDES, {50 - 5.0f * items.size(), ROW_Y}), 4)));
	return row;
}

// ---------------------------------------------------------------- on

// Once: what the first report brings may raise the player's level.
void DungeonResultUI::report()
{
	if(!std::exchange(reported, true))
		the<DungeonController>().passBarrier();
}

void DungeonResultUI::played()
{
	if(the<RoleController>().get_lv() == 1)
		report();
	node("nodeUI").setVisible(true);
	the<GuideManager>().showGuide(GuideId::GUIDE_DUNGEON_RESULT);
}

void DungeonResultUI::goOn()
{
	auto &run = the<DungeonController>();
	report();
	hideDlg();
	const BarrierRow *row = the<BarrierCfg>().get(run.getCurBarrier());
	const ChapterRow *chapter = row ? the<ChapterCfg>().get(row->chapter_id) : nullptr;
	const bool cards = the<Game>().getSceneType() == SceneType::stCopy &&
					   !run.isCreateRoleDungeon(the<Game>().getSceneID()) &&
					   (!chapter || chapter->type == DungeonType::eSingle);
	if(cards)
		DungeonDrawUI::showDlg();
	else
		run.leaveDungeon();
}
