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
SceneFeature &getGameMode()
{
	return the<SceneFeatures>().getCurrentFeature();
}

RewardItems addFoundItems(const Victory &won)
{
	return merge_rewards({won.rewards, the<DungeonController>().getDungeonCollections()});
}

int sumRewards(const RewardItems &items, int type)
{
	int sum = 0;
	for(auto &item : items)
		if(item.type == type)
			sum += item.num;
	return sum;
}
}

DungeonResultUI::DungeonResultUI()
	: onClosed(the<SceneEntry>().whileInScene([this] {
		  reportVictoryOnce();
		  getGameMode().leaveAfterResult();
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
	node("nodeUI").setVisible(false);
	node("nodeGoOn").setVisible(false);
	the<Huds>().setFightingUIVisible(false); // the player now leaves through this screen, not through the HUD
	the<Huds>().setDisableButtons(true); // a player who gives up now would lose the rewards
	hideSceneFigures();

	// This also stores the score, which is reported when the screen closes.
	constexpr int STAGE_EFFECT = 113;
	const int grade = the<DungeonController>().getDungeonScore().grade;
	const auto addResults = [=, this](Graph &graph) { addResultsToAnimation(graph, grade); };
	const auto onEnded = [this] { onAnimationEnded(); };
	const auto stage =
		SceneEffect::create(STAGE_EFFECT, {.removes = false, .onLoaded = addResults, .onEnded = onEnded});
	stage->loadNow(); // otherwise the screen would be empty at first
	node("nodeCenter").add(stage);
	node("nodeCenter").add(createRewardRow(getGameMode().getVictoryRewards()));

	the<SoundManager>().stopMusic();
	the<SoundManager>().playEffect("sound/ui/battle_win.wav");
	the<SoundManager>().playEffect("sound/ui/battle_win2.wav");
}

// ---------------------------------------------------------------- the animation with the stars and rewards

void DungeonResultUI::addResultsToAnimation(Graph &graph, int grade) const
{
	constexpr int STARS_EFFECT = 115, CONTINUE_EFFECT = 204, RAYS_EFFECT = 63;
	constexpr double STARS_SOUND_DELAY = 1.33; // seconds
	Armature *stage = graph.getArmature();
	if(!stage)
		return;

	stage->showDisplay("juesetubiao", std::max(0, the<RoleController>().get_career() - 1));
	const auto attachEffect = [stage](const char *bone, int resId, const std::string &movement = "") {
		const auto effect = SceneEffect::create(resId, {.removes = false, .movement = movement});
		effect->loadNow();
		stage->attachNode(bone, effect);
	};
	attachEffect("start_fu", STARS_EFFECT, "hit" + std::to_string(grade));
	attachEffect("DianJiJiXu", CONTINUE_EFFECT);
	attachEffect("xuanzhuan", RAYS_EFFECT);

	const auto playStarsSound = [grade] {
		the<SoundManager>().playEffect("sound/ui/star" + std::to_string(grade) + ".wav");
	};
	the<Scheduler>().delayCall(playStarsSound, STARS_SOUND_DELAY);
	addTotalsToAnimation(*stage, getGameMode().getVictoryRewards());
}

void DungeonResultUI::addTotalsToAnimation(Armature &stage, const Victory &won) const
{
	const RewardItems rewards = won.addsPickedUpItems ? addFoundItems(won) : won.rewards;
	const auto addLabel = [&](const char *bone, const std::string &words, Rgb color) {
		const auto label = std::make_shared<Label>(words, TextStyle{.size = 24, .outline = 2});
		label->setColor(colorOnDarkBackground(color));
		label->setAnchor({0, 0.5f});
		stage.attachNode(bone, label);
		return label;
	};
	const auto getTextOrSum = [&](const std::string &words, int type) {
		return words.empty() ? std::to_string(sumRewards(rewards, type)) : words;
	};

	addLabel("JingYan", getTextOrSum(won.leftText, RewardType::eExp), Color::GREEN);
	const auto coins = addLabel("TongQian", getTextOrSum(won.rightText, RewardType::eCoin), Color::GOLDEN);

	constexpr int EXPERIENCE_AND_COINS = 0, DAMAGE_AND_RANK = 1; // displays of the captions
	for(const char *caption : {"JingY", "B3"})
		stage.showDisplay(caption, won.isTeamResult ? DAMAGE_AND_RANK : EXPERIENCE_AND_COINS);

	if(won.coinBadge) {
		won.coinBadge->setPosition(coins->size().width / 2, -won.coinBadge->size().height);
		coins->add(won.coinBadge);
	}

	// The guild's bonus applies neither to coins with a badge nor to team results, which aren't experience and coins.
	const bool canHaveGuildBonus = !won.coinBadge && !won.isTeamResult;
	if(!canHaveGuildBonus || !the<RoleController>().is_function_open(FunctionIDS::Union))
		return;
	const auto getGuildBonus = [](int type) {
		return text("guild.tech_add", the<GuildController>().getCurTechPerByType(type));
	};
	addLabel("TongQian_lianmeng", getGuildBonus(UnionTechAddType::eCoin), Color::WHITE);
	addLabel("JingYan_lianmeng", getGuildBonus(UnionTechAddType::eExp), Color::WHITE);
}

// Shows all rewards except experience and coins, and always the items that the player picked up: `addsPickedUpItems`
// only applies to the two sums. Equal rewards are merged, and gold comes last. The row slides in after the stars.
std::shared_ptr<Node> DungeonResultUI::createRewardRow(const Victory &won) const
{
	constexpr float ROW_WIDTH = 400, GAP = 10, ICON_SIZE = 80;
	constexpr int QUALITY_GLOW_EFFECT = 2101;
	RewardItems items = addFoundItems(won);
	std::erase_if(items, [](auto &item) { return item.type == RewardType::eExp || item.type == RewardType::eCoin; });
	std::stable_partition(items.begin(), items.end(), [](auto &item) { return item.type != RewardType::eGold; });

	auto row = std::make_shared<Node>();
	const float size = ROW_WIDTH / std::max<size_t>(5, items.size());
	float x = size / 2;
	for(auto &item : items) {
		auto &icon = row->addNew<Node>();
		icon.setPosition(x, 0);
		icon.setScale(size / ICON_SIZE);
		showGoodTips({item}, icon);

		const GoodsRow *goods = the<GoodsCfg>().get(adaptToPlayerCareer(item).goods_id);
		if(goods && goods->color > 1) {
			const std::string movement = "effect" + std::to_string(goods->color);
			icon.add(SceneEffect::create(QUALITY_GLOW_EFFECT, {.removes = false, .movement = movement}));
		}
		x += size + GAP;
	}

	if(won.rowBadge) {
		const float rowEnd = x - size / 2 - GAP;
		won.rowBadge->setPosition(rowEnd / 2, -(size + won.rowBadge->size().height) / 2);
		row->add(won.rowBadge);
	}

	constexpr double SLIDE_DELAY = 2, SLIDE_SECONDS = 0.5;
	constexpr float HIDDEN_X = 700, Y = -120;
	const float shownX = 50 - 5.0f * items.size();
	row->setPosition(HIDDEN_X, Y);
	row->run(sequence(wait(SLIDE_DELAY), ease(Ease::in, moveTo(SLIDE_SECONDS, {shownX, Y}), 4)));
	return row;
}

// ---------------------------------------------------------------- leaving

// Reports the victory only once, although this function is called again when the screen closes.
void DungeonResultUI::reportVictoryOnce()
{
	if(reported)
		return;
	reported = true;
	getGameMode().onVictoryScreenSeen();
}

void DungeonResultUI::onAnimationEnded()
{
	constexpr double CONTINUE_SIGN_DELAY = 1; // seconds
	// The victory of a new player then counts even if he quits the game on this screen. Other victories are reported
	// when the screen closes.
	if(the<RoleController>().get_lv() == 1)
		reportVictoryOnce();
	node("nodeUI").setVisible(true);
	node("nodeGoOn").run(sequence(wait(CONTINUE_SIGN_DELAY), ::show()));
	the<GuideManager>().showGuide(GuideId::GUIDE_DUNGEON_RESULT);
}

// Leaves the fight even if another screen has replaced this one, since the player has no other way out.
void DungeonResultUI::hideCompletely()
{
	onClosed();
}
