/*
 * Fills two collections of GameMgr: startList, a sequence of functions, and testScenes, where
 * functions are found by a short name. Registering only stores the functions. A controller is
 * started, a HUD registered or a scene built when its function is called. The sequence begins with
 * the entries of CONTROLLERS, followed by three HUDs. Because the place in CONTROLLERS decides who
 * hears a shared message first, a new controller has to be placed with regard to those that listen
 * to the same messages.
 */
#include "client/StartList.h"
#include "app/GameMgr.h"
#include "config/tables/ResCfg.h"
#include "engine/Runtime.h"
#include "features/abyss/AbyssController.h"
#include "features/activity/ActivityController.h"
#include "features/activity/SlotLotteryController.h"
#include "features/arena/ArenaController.h"
#include "features/attackform/AttackFormController.h"
#include "features/camp/CampController.h"
#include "features/campwar/CampWarController.h"
#include "features/chat/ChatController.h"
#include "features/customerservice/CustomerServiceController.h"
#include "features/dailytask/DailyTaskController.h"
#include "features/demon/DemonController.h"
#include "features/draw/DrawController.h"
#include "features/duel/DuelUI.h"
#include "features/dungeon/DungeonController.h"
#include "features/eatinggame/EatingGameController.h"
#include "features/equip/EquipController.h"
#include "features/expedition/ExpeditionController.h"
#include "features/friend/FriendController.h"
#include "features/general/GeneralController.h"
#include "features/guardbarrier/GuardBarrierController.h"
#include "features/guide/GuideManager.h"
#include "features/guild/GuildController.h"
#include "features/guildbattle/GuildBattleController.h"
#include "features/handbook/HandbookController.h"
#include "features/hunt/HuntController.h"
#include "features/login/LoginController.h"
#include "features/mail/MailController.h"
#include "features/main/PlayingMethodController.h"
#include "features/mall/MallController.h"
#include "features/mall/MysticMallController.h"
#include "features/mars/MarsController.h"
#include "features/mount/MountController.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/offers/OffersController.h"
#include "features/pack/PackController.h"
#include "features/parkour/ParkourController.h"
#include "features/pvp/PvpController.h"
#include "features/qiecuo/QiecuoController.h"
#include "features/qte/QTEController.h"
#include "features/rank/RankController.h"
#include "features/recharge/RechargeController.h"
#include "features/redpacket/RedPacketController.h"
#include "features/revels/RevelsController.h"
#include "features/reward/RewardController.h"
#include "features/ring/RingController.h"
#include "features/role/RoleController.h"
#include "features/role/StrengthCompareCtrl.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/savageassault/GuildSavageAssaultController.h"
#include "features/shiningweapon/ShiningWeaponController.h"
#include "features/skill/SkillController.h"
#include "features/story/MDNewOpenLayer.h"
#include "features/system/AntiRevelController.h"
#include "features/system/SystemController.h"
#include "features/target/TargetController.h"
#include "features/task/TaskController.h"
#include "features/team3v3/Team3v3Controller.h"
#include "features/title/TitleController.h"
#include "features/tower/TowerController.h"
#include "features/training/TrainingController.h"
#include "features/trial/TrialBarrierController.h"
#include "features/weapon/WeaponController.h"
#include "features/wing/WingController.h"
#include "features/worldboss/WorldBossController.h"
#include "harness/ArenaSimulator.h"
#include "harness/BrawlScene.h"
#include "harness/G3v3Simulator.h"
#include "harness/Sanity.h"
#include "harness/SkillParade.h"
#include "harness/SkillPlayerUI.h"
#include "harness/TestLayer.h"
#include "harness/ToyScene.h"
#include "harness/WorldbossSimulator.h"
#include "hud/FightingUI.h"
#include "hud/Huds.h"
#include "hud/MainUI.h"
#include "scene/SceneController.h"

namespace {
// Wraps the start method of a feature in a plain function without parameters, the type that
// CONTROLLERS holds. Each use, such as start<TaskController>, is a function of its own with a
// constant address, which allows the array to be constexpr. A feature that begins with a different
// method needs a lambda instead, as ChatController does for init. It must not capture anything, or
// it wouldn't convert to a function pointer.
template <class Feature> void start()
{
	the<Feature>().start();
}

// If several controllers listen to a message, they are called in this order.
// clang-format off
constexpr void (*CONTROLLERS[])() = {
	start<LoginController>,
	start<TaskController>,
	start<DungeonController>,
	start<EquipController>,
	start<WeaponController>,
	start<MountController>,
	start<SkillController>,
	start<PackController>,
	start<RoleController>,
	start<SceneController>,
	[] { the<ChatController>().init(); },
	start<AttackFormController>,
	start<FriendController>,
	start<RankController>,
	start<AntiRevelController>,
	start<ArenaController>,
	start<WorldBossController>,
	start<DailyTaskController>,
	start<GuardBarrierController>,
	start<HuntController>,
	start<ParkourController>,
	start<GuildController>,
	start<TargetController>,
	start<EatingGameController>,
	start<MailController>,
	start<MultiCopyController>,
	start<AbyssController>,
	start<PvpController>,
	start<MarsController>,
	start<QiecuoController>,
	start<Team3v3Controller>,
	start<GuildBattleController>,
	start<CustomerServiceController>,
	start<PlayingMethodController>,
	start<RewardController>,
	start<CampController>,
	start<GuideManager>,
	start<TrainingController>,
	start<QTEController>,
	start<DemonController>,
	start<TowerController>,
	start<SacredWeaponController>,
	start<DrawController>,
	start<MallController>,
	start<MysticMallController>,
	start<RechargeController>,
	start<StrengthCompareCtrl>,
	start<WingController>,
	start<ActivityController>,
	start<SlotLotteryController>,
	start<OffersController>,
	start<RevelsController>,
	start<SystemController>,
	start<TitleController>,
	start<TrialBarrierController>,
	start<RingController>,
	start<CampWarController>,
	start<GeneralController>,
	start<ExpeditionController>,
	start<RedPacketController>,
	start<ShiningWeaponController>,
	start<HandbookController>,
	start<GuildSavageAssaultController>,
};
// clang-format on
}

// Meant to be called once for a GameMgr: a second call would append all controllers and HUDs to
// startList again, while the test scenes would only be overwritten.
void registerControllersAndScenes()
{
	auto &game = the<GameMgr>();
	// The loop variable hides the template start. In this loop, the name means a pointer from the
	// array.
	for(auto start : CONTROLLERS)
		game.startList.push_back(start);
	// The HUDs stand behind all controllers in the list, so when it is worked through from the
	// front, the controllers have been started before a HUD is registered. Each lambda names the
	// HUD's class as a template argument, so a further HUD needs a line of its own.
	game.startList.push_back([] { the<Huds>().registerHud<FightingUI>(); });
	game.startList.push_back([] { the<Huds>().registerHud<MainUI>(); });
	game.startList.push_back([] { the<Huds>().registerHud<DuelUI>(); });

	// The keys have to differ, since assigning to an existing key replaces its scene without a
	// message. Functions that can be called without an object are stored directly.
	game.testScenes["armature"] = TestLayer::create;
	game.testScenes["brawl"] = createBrawlScene;
	game.testScenes["true"] = SkillPlayerUI::create;
	// start is called on an object here, so a lambda is needed. It looks up the object when the
	// scene is requested, not during registration.
	game.testScenes["sanity"] = [] { return the<Sanity>().start(); };
	game.testScenes["skills"] = createSkillParadeScene;
	game.testScenes["leaves"] = createFallingLeavesScene;
	game.testScenes["stars"] = createStarJoiningScene;

	// Unlike the other entries, this one puts its stage together itself, because the opening is a
	// layer that has to be added to a stage.
	game.testScenes["opening"] = [] {
		constexpr int HERO_FIGURE = 1;
		// The table is loaded before the layer is created, so that its rows are already there
		// while the layer is being built.
		the<ResCfg>().load();
		auto stage = std::make_shared<Stage>();
		stage->add(MDNewOpenLayer::create(HERO_FIGURE, {}));
		return stage;
	};

	// Like "sanity", these three look up their simulator on request, so registering them starts no
	// simulation.
	game.testScenes["arena"] = [] { return the<ArenaSimulator>().start(); };
	game.testScenes["worldboss"] = [] { return the<WorldbossSimulator>().start(); };
	game.testScenes["g3v3"] = [] { return the<G3v3Simulator>().start(); };
}
