/*
 * Takes a run of the game from the settings to its first stage, and changes stages from then on.
 * `go` loads the settings and prepares the device services, then shows a developer scene or the
 * title scene. The title fades to the loading screen after a delay, which returns control through
 * `endLoadingScene`; from there the way leads to a developer scene, the login or straight into the
 * game. The login and game stages are kept in members, so that the game can restart within its
 * stage and others can ask for the current one.
 */
#include "app/GameMgr.h"
#include "app/Boot.h"
#include "app/LoadingLayer.h"
#include "app/PlatformSdk.h"
#include "battle/show/ArmCache.h"
#include "config/GameCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/Scheduler.h"
#include "core/SettingManager.h"
#include "core/SoundManager.h"
#include "engine/Process.h"
#include "engine/Shapes.h"
#include "engine/Theatre.h"
#include "features/dungeon/DungeonController.h"
#include "features/login/ChooseRoleUI.h"
#include "features/login/CreationUI.h"
#include "features/login/LoginController.h"
#include "features/login/LoginUI.h"
#include "features/system/PushController.h"
#include "features/system/WebNoticeUI.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "ui/UnwantedTaps.h"

namespace {
// The buttons that create or choose a hero appear where the login button was. A second tap on the login button
// must not press them.
struct RolesStage : Stage {
	void onStageReady() override { ignoreImpatientTap(*this); }
};
}

GameMgr::GameMgr() = default;
GameMgr::~GameMgr() = default;

void GameMgr::go(const BootRecord &record)
{
	auto &cfg = the<GameCfg>();
	// A computer counts as debuggable without being asked, so only a phone can make this false.
	the<Log>().debugBuild = cfg.serverMode || the<PlatformSdk>().is_debuggable();
	cfg.load();
	auto &figures = the<ArmCache>();
	// Both callbacks hold a reference to the figure cache, so they must not be called after it is
	// gone.
	cfg.preloads = {[&figures] { return figures.init(); }, [&figures](int place) { figures.preload(place); }};

	init_sdk(record);
	the<LoginController>().notifyDeviceActivation();
	the<PushController>().init();
	the<Theatre>().showFrameRate = cfg.showFPS;
	// Must come before the first scene is created, because the title scene scales its logo with
	// `scale`.
	setScaleFactor();
	const auto firstStage = createFirstScene();

	auto &settings = the<SettingManager>();
	// Both volume keys need a value by now, since the results are dereferenced directly.
	the<SoundManager>().setMusicVolume(*settings.getSettingByKey(SETTING_KEY_MUSIC_VOLUME));
	the<SoundManager>().setEffectsVolume(*settings.getSettingByKey(SETTING_KEY_EFFECT_VOLUME));
	cclog("running scene = "); // logs no scene name, since a new run has no scene yet
	// The function of a developer scene may return null; then no stage is shown here.
	if(firstStage)
		the<Theatre>().showStage(firstStage);
}

void GameMgr::init_sdk(const BootRecord &record)
{
	// In server mode, the store, analytics and crash reports are not initialized. The crash
	// reports get the revision of the valid manifest, so after an update they carry the downloaded
	// revision, not the packaged one.
	const auto &cfg = the<GameCfg>();
	if(cfg.serverMode)
		return;
	auto &sdk = the<PlatformSdk>();
	sdk.init();
	sdk.tdg_init();
	sdk.init_crash_report(true, cfg.channel, record.filesinfo.revision);
}

void GameMgr::setScaleFactor()
{
	// `scale` is the smaller of the two ratios, so a design-sized screen fits in both directions.
	// If the design were 1000 x 500, a window of 1500 x 600 would give 0.4 < 0.5 and 1.2 for both
	// factors. A window of 1200 x 900 would give a `sceneScale` of 1.8, but a `scale` of only 1.2.
	const Size screen = the<Theatre>().visibleSize(), design = DESIGN_RESOLUTION;
	const bool isWiderThanDesign = screen.height / screen.width < design.height / design.width;
	sceneScale = screen.height / design.height;
	scale = isWiderThanDesign ? sceneScale : screen.width / design.width;
}

std::shared_ptr<Stage> GameMgr::createFirstScene()
{
	auto &cfg = the<GameCfg>();
	// The name "true" is left out here because `endLoadingScene` handles it. If `testScene` names
	// no registered scene, it is ignored and `simulator_mode` decides.
	const bool replacesGame = cfg.testScene != "true" && testScenes.contains(cfg.testScene);
	const auto testScene = testScenes.find(replacesGame ? cfg.testScene : cfg.simulator_mode);
	if(testScene != testScenes.end())
		return testScene->second();

	if(!cfg.simulator_mode.empty()) {
		ccwarn("there is no simulator %s: the game starts", cfg.simulator_mode);
		// Otherwise the tables would load as for a simulator, without notifying the loading screen.
		cfg.simulator_mode.clear();
	}
	// The controllers start only if no developer scene was returned above.
	for(auto &startController : startList)
		startController();
	return createTitleScene();
}

std::shared_ptr<Stage> GameMgr::createTitleScene()
{
	const bool isTitleHidden = the<GameCfg>().hide_game_title_loading;
	auto scene = std::make_shared<Stage>();
	const Size size = scene->size();
	scene->addNew<Fill>(size, Rgb{255, 255, 255});
	if(!isTitleHidden) {
		the<Frames>().addSheet("ui/jiazai");
		scaleToCover(scene->addNew<Sprite>("images/background/title.jpg"), size);
		auto &logo = scene->addNew<Sprite>("jiazai_logo.png");
		logo.setPosition(size.width / 2, size.height / 2);
		logo.setScale(scale);
	}

	// The stage stores this function, so it captures the title by reference. A shared pointer in
	// it would make the stage own itself, and it would never be freed.
	scene->onEntered = [isTitleHidden, &title = *scene] {
		cclog("receive sceneEvent enter");
		cclog("gameMgr on enter");
		const auto showLoadingScreen = [] {
			cclog("goto login scene");
			auto loadingStage = std::make_shared<Stage>();
			loadingStage->addNew<LoadingLayer>();
			the<GameMgr>().fadeTo(loadingStage);
		};
		const double seconds = isTitleHidden ? 0.02 : 2;
		the<Scheduler>().delayCall(whileAlive(title, showLoadingScreen), seconds);
	};
	return scene;
}

void GameMgr::fadeTo(const std::shared_ptr<Stage> &newStage)
{
	the<Theatre>().fadeTo(newStage, FADE);
	cclog("gcinfo %d", usedMemoryInKilobytes());
}

void GameMgr::endLoadingScene()
{
	// If `testScene` is "true" but no scene of that name is registered, the normal course is
	// taken. Client mode skips the login.
	const auto &cfg = the<GameCfg>();
	const auto preview = testScenes.find("true");
	if(cfg.testScene == "true" && preview != testScenes.end())
		fadeTo(preview->second());
	else if(cfg.clientMode)
		createGame();
	else
		gotoLoginScene();
}

void GameMgr::gotoLoginScene()
{
	// Each call builds a new login stage. The member stays set once the game runs, but
	// `getGameScene` then prefers the game stage.
	loginScene = std::make_shared<Stage>();
	loginScene->addNew<LoginUI>();
	the<SoundManager>().playMusic("sound/scene/login.mp3");
	fadeTo(loginScene);
}

void GameMgr::gotoCreationScene()
{
	// This stage is not kept in a member, so `getGameScene` goes on returning the same stage as
	// before.
	auto scene = std::make_shared<RolesStage>();
	scene->addNew<CreationUI>();
	fadeTo(scene);
}

void GameMgr::gotoCharacterSelectScene()
{
	auto scene = std::make_shared<RolesStage>();
	scene->addNew<ChooseRoleUI>();
	fadeTo(scene);
}

void GameMgr::createGame()
{
	// Whether the stage exists decides between first start and restart. The first call fills the
	// new stage before fading to it; a later call starts the game in the existing stage without a
	// fade.
	const bool isRestart = gameScene != nullptr;
	if(isRestart)
		cclog("restart game...");
	else
		gameScene = std::make_shared<Stage>();
	the<Game>().start(*gameScene);
	the<Game>().createMainRole();
	if(!isRestart)
		fadeTo(gameScene);
}

std::shared_ptr<Stage> GameMgr::getGameScene() const
{
	return gameScene ? gameScene : loginScene;
}

void GameMgr::returnToMainScene()
{
	cclog("return to main scene");
	if(MainRole *hero = the<Game>().getMainRole())
		hero->clearVictoryCB(); // otherwise the callback after the victory pose would still run in town
	the<DungeonController>().leaveDungeon();
}

void GameMgr::reset()
{
	// The stages are left alone here: the flag only requests the restart, so the caller can still
	// finish its work with them.
	the<SoundManager>().stopMusic();
	WebNoticeUI::closeDlg(); // the phone's system shows the web page, which would stay open after the restart
	resetWanted = true;
}
