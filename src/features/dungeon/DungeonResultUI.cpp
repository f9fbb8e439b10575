#include "features/dungeon/DungeonResultUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GoodsCfg.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "core/SoundManager.h"
#include "engine/Action.h"
#include "features/dungeon/DungeonController.h"
#include "features/guide/GuideManager.h"
#include "features/guild/GuildController.h"
#include "features/role/RoleController.h"
#include "hud/Huds.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/SceneFeature.h"
#include "ui/Icons.h"
#include "ui/ResultLook.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int STAGE = 113, STARS = 115, GO_ON = 204, RAYS = 63, QUALITY_GLOW = 2101;
constexpr double STAR_LANDS = 1.33, ROW_COMES = 2, ROW_SLIDES = 0.5, ROW_SEEN = 1; // seconds
constexpr float ROW_WIDTH = 400, ROW_Y = -120, ROW_GAP = 10, ICON_SIZE = 80;

SceneFeature &mode()
{
	return the<SceneFeatures>().getCurrentFeature();
}

RewardItems addFoundItems(const Victory &won)
{
	return merge_rewards({won.rewards, the<DungeonController>().getDungeonCollections()});
}

int sumRewards(const RewardItems &items, int type)
{
	int all = 0;
	for(auto &item : items)
		if(item.type == type)
			all += item.num;
	return all;
}
}

DungeonResultUI::DungeonResultUI()
	: onClosed(the<SceneEntry>().whileInScene([this] {
		  reportVictoryOnce();
		  mode().leaveAfterResult();
	  }))
{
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
	onButton("menuItemContinue", [this] { hideDlg(); });
	for(const char *way : {"nodeUI", "nodeGoOn"})
		node(way).setVisible(false);
	the<Huds>().setFightingUIVisible(false); // the player now leaves through this screen, not through the HUD
	the<Huds>().setDisableButtons(true); // a player who gives up now would lose the rewards
	hideSceneFigures();
	// Calculate the score now, since it may be reported before the stage has loaded.
	const int grade = the<DungeonController>().getDungeonScore().grade;
	const auto stage =
		SceneEffect::create(STAGE, {.removes = false,
									.onLoaded = [=, this](Graph &graph) { addResultsToAnimation(graph, grade); },
									.onEnded = whileAlive(node("nodeCenter"), [this] { onAnimationEnded(); })});
	node("nodeCenter").add(stage);
	node("nodeCenter").add(createRewardRow(mode().getVictoryRewards()));
	the<SoundManager>().stopMusic();
	for(const char *sound : {"sound/ui/battle_win.wav", "sound/ui/battle_win2.wav"})
		the<SoundManager>().playEffect(sound);
}

// ---------------------------------------------------------------- the animation with the stars and rewards

void DungeonResultUI::addResultsToAnimation(Graph &graph, int grade) const
{
	Armature *stage = graph.getArmature();
	if(!stage)
		return;
	stage->showDisplay("juesetubiao", std::max(0, the<RoleController>().get_career() - 1));
	stage->attachNode("start_fu",
					  SceneEffect::create(STARS, {.removes = false, .movement = "hit" + std::to_string(grade)}));
	stage->attachNode("DianJiJiXu", SceneEffect::create(GO_ON, {.removes = false}));
	stage->attachNode("xuanzhuan", SceneEffect::create(RAYS, {.removes = false}));
	the<Scheduler>().delayCall(
		[grade] { the<SoundManager>().playEffect("sound/ui/star" + std::to_string(grade) + ".wav"); }, STAR_LANDS);
	addTotalsToAnimation(*stage, mode().getVictoryRewards());
}

void DungeonResultUI::addTotalsToAnimation(Armature &stage, const Victory &won) const
{
	const RewardItems all = won.addsPickedUpItems ? addFoundItems(won) : won.rewards;
	const auto write = [&](const char *bone, const std::string &words, Rgb color) {
		const auto label = std::make_shared<Label>(words, TextStyle{.size = 24, .outline = 2});
		label->setColor(colorOnDarkBackground(color));
		label->setAnchor({0, 0.5f});
		stage.attachNode(bone, label);
		return label;
	};
	const auto orSum = [&](const std::string &words, int type) {
		return words.empty() ? std::to_string(sumRewards(all, type)) : words;
	};
	write("JingYan", orSum(won.leftText, RewardType::eExp), Color::GREEN);
	const auto coins = write("TongQian", orSum(won.rightText, RewardType::eCoin), Color::GOLDEN);
	for(const char *caption : {"JingY", "B3"})
		stage.showDisplay(caption, won.isTeamResult);
	if(won.coinBadge) {
		won.coinBadge->setPosition(coins->size().width / 2, -won.coinBadge->size().height);
		return coins->add(won.coinBadge);
	}
	if(won.isTeamResult || !the<RoleController>().is_function_open(FunctionIDS::Union))
		return;
	const auto guild = [](int type) {
		return text("guild.tech_add", the<GuildController>().getCurTechPerByType(type));
	};
	write("TongQian_lianmeng", guild(UnionTechAddType::eCoin), Color::WHITE);
	write("JingYan_lianmeng", guild(UnionTechAddType::eExp), Color::WHITE);
}

// Shows all rewards except experience and coins. Equal rewards are merged, and gold comes last. The row slides in after
// the stars.
std::shared_ptr<Node> DungeonResultUI::createRewardRow(const Victory &won) const
{
	RewardItems items = addFoundItems(won);
	std::erase_if(items, [](auto &item) { return item.type == RewardType::eExp || item.type == RewardType::eCoin; });
	std::stable_partition(items.begin(), items.end(), [](auto &item) { return item.type != RewardType::eGold; });
	auto row = std::make_shared<Node>();
	const float size = ROW_WIDTH / std::max<size_t>(5, items.size()), scale = size / ICON_SIZE;
	float x = size / 2;
	for(auto &item : items) {
		auto &place = row->addNew<Node>();
		place.setPosition(x, 0);
		place.setScale(scale);
		showGoodTips({item}, place);
		const GoodsRow *goods = the<GoodsCfg>().get(adaptToPlayerCareer(item).goods_id);
		if(goods && goods->color > 1)
			place.add(SceneEffect::create(QUALITY_GLOW,
										  {.removes = false, .movement = "effect" + std::to_string(goods->color)}));
		x += size + ROW_GAP;
	}
	if(won.rowBadge) {
		won.rowBadge->setPosition((x - size / 2 - ROW_GAP) / 2, -(size + won.rowBadge->size().height) / 2);
		row->add(won.rowBadge);
	}
	row->setPosition(700, ROW_Y);
	row->run(sequence(wait(ROW_COMES), ease(Ease::in, moveTo(ROW_SLIDES, {50 - 5.0f * items.size(), ROW_Y}), 4)));
	return row;
}

// ---------------------------------------------------------------- leaving

// Reports the victory only once, although this function is called again when the screen closes.
void DungeonResultUI::reportVictoryOnce()
{
	if(!std::exchange(reported, true))
		mode().onVictoryScreenSeen();
}

void DungeonResultUI::onAnimationEnded()
{
	if(the<RoleController>().get_lv() == 1)
		reportVictoryOnce();
	node("nodeUI").setVisible(true);
	node("nodeGoOn").run(sequence(wait(ROW_SEEN), ::show())); // the sign "tap to continue"
	the<GuideManager>().showGuide(GuideId::GUIDE_DUNGEON_RESULT);
}

// Leaves the fight even if another screen has replaced this one, since the player has no other way out.
void DungeonResultUI::hideCompletely()
{
	onClosed();
}
