/*
 * Starts a run of the game and drives it frame by frame. The launch options and the boot record
 * belong to the client and outlast a run, while `start` sets up the services anew in each Runtime
 * before it boots the game. The constructor calls `start` once, and `tick` calls it again when the
 * game asks for a reset.
 */
#include "client/Client.h"
#include "app/Boot.h"
#include "app/GameMgr.h"
#include "client/StartList.h"
#include "config/GameCfg.h"
#include "core/GameClock.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Audio.h"
#include "engine/BackgroundTasks.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Frames.h"
#include "engine/KeyValueStore.h"
#include "engine/Layout.h"
#include "engine/Textures.h"
#include "engine/Theatre.h"
#include "engine/Window.h"
#include "features/system/SweerController.h"
#include "harness/StoreBox.h"

Client::Client(Launch launch) : launch(std::move(launch)), record(std::make_shared<BootRecord>())
{
	std::string reason;
	// The parameter hides the member of the same name and has been moved from, so `this->` is
	// needed here.
	if(!makeDirectories(this->launch.data, &reason))
		throw std::runtime_error("can't create the folder for the game's data, " + this->launch.data + ": " + reason);
	start();
}

Client::~Client() = default;

void Client::start()
{
	// Without this line, `make_unique` would build the new Runtime while the old one still exists,
	// since the assignment destroys the old one last.
	run = nullptr; // the old run must end before the new one starts
	run = std::make_unique<Runtime>();
	run->provide(record);
	the<Files>().setPackageFolder(launch.package);
	the<Files>().setWritableFolder(launch.data);
	the<GameCfg>().overrideSettings(launch.settings);

	connectWindowAndSound();
	reportProblems();
	the<LayoutStyles>().findText = [](const std::string &key) { return the<MultiLang>().find(key); };
	run->provide<NativeLayer>(std::make_shared<StoreBox>());
	the<SweerController>().subscribeToErrors();
	registerControllersAndScenes();
	// Comes after all other preparations, so it can still change them before the game boots.
	if(launch.prepare)
		launch.prepare();
	bootGame(*record);
}

void Client::connectWindowAndSound()
{
	constexpr int BACKGROUND_THREADS = 2;
	the<Theatre>().setWindowSize(launch.window ? launch.window->sizeInPixels() : launch.frame);
	if(launch.window) {
		run->provide(launch.window);
		the<Textures>().maxTextureSize = launch.window->maxTextureSize();
		// Without a window, or with an offscreen one, no background threads are started here.
		if(!launch.window->isOffscreen())
			the<BackgroundTasks>().startThreads(BACKGROUND_THREADS);
	}
	if(launch.sound)
		the<Audio>().setDevice(openAudioDevice());
}

// Lets the engine report its problems in the game's log.
void Client::reportProblems()
{
	the<KeyValueStore>().onSaveFailed = [](const std::string &reason) {
		ccwarn("can't save settings and the tutorial's progress in %s: %s", the<Files>().writablePath(), reason);
	};
	the<LayoutStyles>().onProblem = [](const std::string &path, const std::string &what) {
		ccwarn("layout %s lacks: %s", path, what);
	};
	the<Frames>().onMissing = [](const std::string &name) { ccwarn("the picture %s is missing", name); };
}

bool Client::tick(double dt)
{
	run->makeCurrent();
	auto &theatre = the<Theatre>();
	if(launch.window)
		launch.window->passEventsToInput();
	// The game clock gets scaled time: at a scale of 0.5, a frame of 0.02 advances it by 0.01. The
	// theatre gets the plain `dt`.
	the<GameClock>().tick(dt * theatre.timeScale());
	theatre.tick(dt);
	if(launch.window)
		launch.window->draw(theatre);

	const auto &game = the<GameMgr>();
	const bool isWindowClosed = launch.window && launch.window->isCloseRequested();
	// Quitting takes precedence if a reset is requested in the same frame.
	if(game.isQuitRequested() || isWindowClosed)
		return false;
	// Has to stay the last step, since `start` ends the run that `theatre` and `game` were taken
	// from.
	if(game.isResetRequested())
		start();
	return true;
}
