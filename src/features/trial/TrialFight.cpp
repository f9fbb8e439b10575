/*
 * Runs a trial's fight on the client, from the countdown to the report of its result. The
 * dungeon's type selects the special rules: in TIAN_LU the toad drops coins and its death wins, in
 * QI_LING the death of the cart loses. These events, the time limit and the handlers in the header
 * all end in `pass_trial_dungeon()`, which halts the fight and sends the result with the key. The
 * cart is recognized when it joins the scene, and `escortId` then links it to the later waves and
 * hits.
 */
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
#include "hud/PassCondition.h"
#include "net/GameSocket.h"
#include "scene/AreaFight.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/Victory.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/Ward.h"
#include "ui/ArtNum.h"
#include "ui/Formats.h"

namespace {
constexpr int CART = 42000764, FIRST_TOAD = 42010706, LAST_TOAD = 42010709; // resource ids

const char *getIconName(int trial)
{
	switch(trial) {
	case TrialType::TIAN_LU: return "jipo";
	case TrialType::QI_LING: return "shouhu";
	default: return "chunhuo";
	}
}

std::shared_ptr<Node> arrangeInRow(std::initializer_list<std::shared_ptr<Node>> parts)
{
	const auto row = std::make_shared<Node>();
	float height = 0;
	for(auto &part : parts) {
		row->add(part);
		height = std::max(height, part->size().height);
	}
	// The width stays 0, but the height has to be that of the tallest part, because
	// `arrangeInColumn()` stacks the rows by it.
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

	// The VIP badge goes in first. `getVictoryRewards()` relies on this when it takes `badges[0]`
	// for the toad's trial, to which the guild's badge is never added.
	std::vector<std::shared_ptr<Node>> badges;
	if(const TrialVipWelfareRow *row = getTrialVipBonus(trial))
		badges.push_back(arrangeInRow({createPicture("shilianfuben_VIP" + std::to_string(row->vip_req)),
									   createPicture("shilianfuben_jiacheng5")}));

	const int guildPercent = the<GuildController>().getCurTechPerByType(UnionTechAddType::eVitality);
	const bool hasGuildBonus = trial == TrialType::WU_SHEN && guildPercent > 0;
	if(hasGuildBonus && the<RoleController>().is_function_open(FunctionIDS::Union))
		badges.push_back(arrangeInRow({createPicture("shilianfuben_lmkj"), createPicture("shilianfuben_jiacheng"),
									   getArtNum("common_lmkj", guildPercent), createPicture("common_lmkj00")}));
	return badges;
}

std::shared_ptr<Node> arrangeInColumn(const std::vector<std::shared_ptr<Node>> &badges)
{
	constexpr float SCALE = 0.7f;
	if(badges.empty())
		return nullptr;
	const auto column = std::make_shared<Node>();
	float height = 0;
	for(auto &badge : badges) {
		// Each badge is placed below the previous ones: heights of 30 and 20 give the positions 0
		// and -30.
		badge->setY(-height);
		height += badge->size().height;
		column->add(badge);
	}
	column->setScale(SCALE);
	// The size counts only the first badge, with the scale applied by hand: a height of 40 gives
	// 28. Further badges don't add to it.
	column->setSize({0, badges[0]->size().height * SCALE});
	return column;
}
}

TrialFight::TrialFight(const TrialDungeonRow &dungeon, const TrialDungeonEntered &admission)
	: dungeon(dungeon), rewards(admission.rewards), key(admission.cipher_key)
{
	// Shows the full time without counting. The countdown starts in `onHeroEntered()`.
	setDisplayedTime(dungeon.time_limit);
	// Both callbacks capture `this`, so the subscriptions must not outlast the fight.
	keepSubscription(the<Event>().Register(ON_SCENE_ROLE_ADDED, [this](Obj &ally) { onAllyAdded(ally); }));
	keepSubscription(
		the<Event>().Register(OBJ_BE_ATTACKED, [this](Obj &, Obj &target, double) { onObjectHit(target); }));
}

TrialFight::~TrialFight()
{
	// The object layer owns the coins too, so destroying the vector alone would leave them on the
	// screen.
	for(auto &coin : coins)
		coin->remove();
}

void TrialFight::addHudPanels(Hud &hud)
{
	Node &topCenter = hud.node("nodeTopCenter");
	topCenter.add(PassCondition::create(getIconName(dungeon.type), [] {
		const auto *fight = the<SceneFeatures>().getCurrentBout<TrialFight>(); // The HUD outlives the fight.
		return format_time(fight ? fight->getDisplayedSeconds() : 0);
	}));

	constexpr float BANNER_Y = -44;
	// The dungeon's type also serves as the id of its trial's row.
	const TrialBarrierRow *trial = the<TrialBarrierCfg>().get_barrier(dungeon.type);
	if(!trial || trial->pass_cond_desc.empty())
		return;
	const auto banner = PassCondition::createBanner(trial->pass_cond_desc);
	banner->setY(BANNER_Y);
	topCenter.add(banner);
}

// ---------------------------------------------------------------- the end of the fight

void TrialFight::onHeroEntered()
{
	isTimeRunning = true;
	setDisplayedTime(dungeon.time_limit, Count::down);
	// The delay is at least 1, even for a time limit of 0. If the fight has already ended when the
	// call comes, `onTimeUp()` finds `isTimeRunning` false and reports nothing.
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
	// Sets the time that is displayed now, this time without `Count::down`, so the clock stands
	// still at the moment of the result.
	setDisplayedTime(getDisplayedSeconds());
	the<AreaFight>().stopTimers();
	// The key is sent once and replaced by 0. If the hero dies just after the last area is
	// cleared, the second report carries 0 instead of the key.
	the<GameSocket>().send(ReportTrialResult{result, std::exchange(key, 0)});
}

// After the toad's trial, the VIP badge is shown below the coins. Without a VIP bonus, `coinBadge` is an empty node: if
// it were null, the result screen would show the guild's bonus there, which doesn't apply to these coins.
Victory TrialFight::getVictoryRewards()
{
	const auto badges = createBonusBadges(dungeon.type);
	Victory victory{.rewards = rewards, .addsPickedUpItems = false};
	if(dungeon.type == TrialType::TIAN_LU)
		victory.coinBadge = badges.empty() ? std::make_shared<Node>() : badges[0];
	else
		victory.rowBadge = arrangeInColumn(badges);
	return victory;
}

// ---------------------------------------------------------------- the cart and the toad

void TrialFight::onAllyAdded(Obj &ally)
{
	// Other roles can join the scene as well, so both the class and the resource id have to match
	// before the object becomes the escort.
	auto *cart = dynamic_cast<AssistNPC *>(&ally);
	if(!cart || cart->mResId != CART)
		return;
	makeProtectedAlly(*cart);
	escortId = cart->getInstID();
}

void TrialFight::onWaveStarted()
{
	// The search gives null if there is no cart or it has left the scene. The wave then gets no
	// special target.
	if(const Obj *cart = the<Scene>().findObj(escortId))
		sendMonstersAtProtectedAlly(*cart);
}

void TrialFight::onObjectHit(Obj &target)
{
	// Both ends of the range belong to the toad, which makes four resource ids.
	const bool isToad = target.mResId >= FIRST_TOAD && target.mResId <= LAST_TOAD;
	const bool isCart = target.getInstID() == escortId;
	if(dungeon.type == TrialType::TIAN_LU && isToad)
		onToadHit(target);
	// This relies on `hp` already including the hit that is being reported.
	if(dungeon.type == TrialType::QI_LING && isCart && target.attr.hp <= 0)
		pass_trial_dungeon(RESULT_LOSE);
}

void TrialFight::onToadHit(Obj &toad)
{
	// The coin comes before the check for death, so the final blow drops one too.
	dropCoin(toad);
	if(toad.attr.hp <= 0)
		return pass_trial_dungeon(RESULT_WIN);

	// The toad looks weaker the less life it has. Each look is used below a certain share of its full life.
	constexpr struct {
		double maxLifeShare;
		const char *hurtAnimation, *idleAnimation;
	} LOOKS[] = {{0.10, "hurt10Hp", "stand10Hp"}, {0.45, "hurt45Hp", "stand45Hp"}, {0.90, "hurt90Hp", "stand90Hp"}};
	// The first match wins, so the shares have to rise from entry to entry; in reverse order, 0.90
	// would hide the others. With 300 of 1000 life, 300 < 100 fails and 300 < 450 holds, which
	// selects the looks for 45. At 900 or more nothing matches and the toad's movements aren't
	// changed.
	for(auto &look : LOOKS)
		if(toad.attr.hp < toad.attr.hpLim * look.maxLifeShare) {
			// The idle movement is set before the hurt animation starts, so that it is in place
			// when that animation ends.
			toad.ownIdleMovement = look.idleAnimation;
			toad.forceAct(std::make_shared<PlayOnce>(ObjState::eHITTED, look.hurtAnimation));
			return;
		}
}

void TrialFight::dropCoin(const Obj &toad)
{
	const auto randomBetween = [](int min, int max) {
		// Both limits are included. For -20 and 20, the generator returns 1 to 41, and adding -21
		// gives -20 to 20.
		return float(min - 1 + the<ShowRandom>().fromOneTo(max - min + 1));
	};
	const float height = toad.getResourceHeight();
	// The coin starts near the top of the toad and lands near its feet. With a height of 100, a
	// vertical offset of 0 and a drop of 30, it starts 100 above the toad's position and ends 30
	// below it.
	const Vec2 start = toad.position() + Vec2{randomBetween(-20, 20), height + randomBetween(-20, 20)};
	const Vec2 end = start + Vec2{randomBetween(-400, 400), -height - randomBetween(10, 50)};
	// The control point lies 25 to the right of the middle between start and end, and 125 + 200 =
	// 325 above it, which bends the path into a high arc.
	const Vec2 controlPoint{(start.x + end.x + 50) / 2, (start.y + end.y + 250) / 2 + 200};

	constexpr double FLIGHT_SECONDS = 0.4;
	coins.push_back(std::make_shared<Sprite>("commonnew_tongqian.png"));
	Sprite &coin = *coins.back();
	coin.setPosition(start);
	coin.run(curveTo(FLIGHT_SECONDS, start, controlPoint, end));
	// The order comes from the landing point, not from the flight: a coin that lands at y = 50
	// gets -50 and lies in front of one that lands at 80 and gets -80.
	the<Game>().layer(LayerOrder::eObjLayer)->add(coins.back(), -end.y);
}
