#include "features/trial/TrialFight.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Acts.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/Random.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/guild/GuildController.h"
#include "features/role/RoleController.h"
#include "features/trial/TrialBarrierController.h"
#include "hud/Hud.h"
#include "hud/HudTimers.h"
#include "hud/PassCondition.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/Victory.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/Ward.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"

namespace {
constexpr int ESCORT = 42000764, FIRST_TOAD = 42010706, LAST_TOAD = 42010709; // resource ids
constexpr float BANNER = -44;

// The toad's looks. Each is used while the toad has less than `maxLifeShare` of its full life.
constexpr struct {
	double maxLifeShare;
	const char *look;
} WEAKER[] = {{0.10, "10Hp"}, {0.45, "45Hp"}, {0.90, "90Hp"}};

const char *getIconName(int trial)
{
	return trial == TrialType::TIAN_LU ? "jipo" : trial == TrialType::QI_LING ? "shouhu" : "chunhuo";
}

std::shared_ptr<Node> arrangeInRow(std::initializer_list<std::shared_ptr<Node>> parts)
{
	const auto row = std::make_shared<Node>();
	float height = 0;
	for(auto &part : parts) {
		row->add(part);
		height = std::max(height, part->size().height);
	}
	row->setSize({0, height});
	alignInRow(row->children(), 0);
	return row;
}

std::shared_ptr<Node> createPicture(const std::string &name)
{
	return std::make_shared<Sprite>(name + ".png");
}

// Badges for the bonuses that the VIP level and the guild have added to the rewards.
std::vector<std::shared_ptr<Node>> createBonusBadges(int trial)
{
	the<Frames>().addSheet("ui/shilianfuben");
	the<Frames>().addSheet("ui/common_num1");
	std::vector<std::shared_ptr<Node>> badges;
	if(const TrialVipWelfareRow *row = getTrialVipBonus(trial))
		badges.push_back(arrangeInRow({createPicture("shilianfuben_VIP" + std::to_string(row->vip_req)),
									   createPicture("shilianfuben_jiacheng5")}));
	const int guild = the<GuildController>().getCurTechPerByType(UnionTechAddType::eVitality);
	if(trial == TrialType::WU_SHEN && guild > 0 && the<RoleController>().is_function_open(FunctionIDS::Union))
		badges.push_back(arrangeInRow({createPicture("shilianfuben_lmkj"), createPicture("shilianfuben_jiacheng"),
									   getArtNum("common_lmkj", guild), createPicture("common_lmkj00")}));
	return badges;
}

std::shared_ptr<Node> arrangeInColumn(const std::vector<std::shared_ptr<Node>> &badges)
{
	constexpr float SCALE = 0.7f;
	if(badges.empty())
		return nullptr;
	const auto all = std::make_shared<Node>();
	float height = 0;
	for(auto &badge : badges) {
		badge->setY(-height);
		height += badge->size().height;
		all->add(badge);
	}
	all->setScale(SCALE);
	all->setSize({0, badges[0]->size().height * SCALE});
	return all;
}
}

TrialFight::TrialFight(const TrialDungeonRow &dungeon, const SCMD12571 &admission)
	: dungeon(dungeon), rewards(admission.rewards), key(admission.cipher_key)
{
	setDisplayedTime(dungeon.time_limit);
	keepSubscription(the<Event>().Register(ON_SCENE_ROLE_ADDED, [this](Obj &ally) { onAllyAdded(ally); }));
	keepSubscription(
		the<Event>().Register(OBJ_BE_ATTACKED, [this](Obj &, Obj &target, double) { onObjectHit(target); }));
}

TrialFight::~TrialFight()
{
	for(auto &coin : coins)
		coin->remove();
}

void TrialFight::addHudPanels(Hud &hud)
{
	Node &place = hud.node("nodeTopCenter");
	place.add(PassCondition::create(getIconName(dungeon.type), [] {
		const auto *fight = the<SceneFeatures>().getCurrentBout<TrialFight>(); // The HUD outlives the fight.
		return format_time(fight ? fight->getDisplayedSeconds() : 0);
	}));
	const TrialBarrierRow *trial = the<TrialBarrierCfg>().get_barrier(dungeon.type);
	if(!trial || trial->pass_cond_desc.empty())
		return;
	const auto banner = PassCondition::createBanner(trial->pass_cond_desc);
	banner->setY(BANNER);
	place.add(banner);
}

// ---------------------------------------------------------------- the end of the fight

void TrialFight::onHeroEntered()
{
	isTimeRunning = true;
	setDisplayedTime(dungeon.time_limit, Count::down);
	the<Scene>().callLater(std::max(1, dungeon.time_limit), whileAlive(*this, [this] { onTimeUp(); }));
}

// When time runs out, the trial of the toad is lost and the others are won.
void TrialFight::onTimeUp()
{
	if(isTimeRunning)
		pass_trial_dungeon(dungeon.type == TrialType::TIAN_LU ? RESULT_LOSE : RESULT_WIN);
}

void TrialFight::pass_trial_dungeon(Result result)
{
	stopFight(); // The hero can't be defeated any more while the server handles the result.
	isTimeRunning = false;
	setDisplayedTime(getDisplayedSeconds());
	the<HudTimers>().clearTimer(TimerType::eMonWave);
	the<GameSocket>().send(CCMD12572{result, std::exchange(key, 0)});
}

// After the toad's trial, the VIP badge is shown below the coins. Without a VIP bonus, `coinBadge` is an empty node: if
// it were null, the result screen would show the guild's bonus there, which doesn't apply to these coins.
Victory TrialFight::getVictoryRewards()
{
	const bool coins = dungeon.type == TrialType::TIAN_LU;
	const auto badges = createBonusBadges(dungeon.type);
	return {.rewards = rewards,
			.addsPickedUpItems = false,
			.coinBadge = !coins			  ? nullptr
						 : badges.empty() ? std::make_shared<Node>()
										  : badges[0],
			.rowBadge = coins ? nullptr : arrangeInColumn(badges)};
}

// ---------------------------------------------------------------- the cart and the toad

void TrialFight::onAllyAdded(Obj &ally)
{
	auto *cart = dynamic_cast<AssistNPC *>(&ally);
	if(!cart || cart->mResId != ESCORT)
		return;
	makeProtectedAlly(*cart);
	escortId = cart->getInstID();
}

void TrialFight::onWaveStarted()
{
	if(const Obj *cart = the<Scene>().findObj(escortId))
		sendMonstersAtProtectedAlly(*cart);
}

void TrialFight::onObjectHit(Obj &target)
{
	if(dungeon.type == TrialType::TIAN_LU && target.mResId >= FIRST_TOAD && target.mResId <= LAST_TOAD)
		onToadHit(target);
	if(dungeon.type == TrialType::QI_LING && target.getInstID() == escortId && target.attr.hp <= 0)
		pass_trial_dungeon(RESULT_LOSE);
}

void TrialFight::onToadHit(Obj &toad)
{
	dropCoin(toad);
	if(toad.attr.hp <= 0)
		return pass_trial_dungeon(RESULT_WIN);
	for(auto &it : WEAKER)
		if(toad.attr.hp < toad.attr.hpLim * it.maxLifeShare) {
			toad.ownIdleMovement = std::string("stand") + it.look;
			return toad.forceAct(std::make_shared<PlayOnce>(ObjState::eHITTED, std::string("hurt") + it.look));
		}
}

void TrialFight::dropCoin(const Obj &toad)
{
	const auto between = [](int from, int to) { return float(from - 1 + the<ShowRandom>().fromOneTo(to - from + 1)); };
	const float height = toad.getResourceHeight();
	const Vec2 start = toad.position() + Vec2{between(-20, 20), height + between(-20, 20)};
	const Vec2 end = start + Vec2{between(-400, 400), -height - between(10, 50)};
	const Vec2 bend{(start.x + end.x + 50) / 2, (start.y + end.y + 250) / 2 + 200};
	coins.push_back(std::make_shared<Sprite>("commonnew_tongqian.png"));
	Sprite &coin = *coins.back();
	coin.setPosition(start);
	coin.run(curveTo(0.4, start, bend, end));
	the<Game>().layer(LayerOrder::eObjLayer)->add(coins.back(), -end.y);
}
