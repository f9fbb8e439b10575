#pragma once
#include "MemoryHttp.h"
#include "PhoneRecorder.h"
#include "TestFiles.h"
#include "app/Boot.h"
#include "app/GameMgr.h"
#include "app/UpdateOffer.h"
#include "app/update/UpdateController.h"
#include "config/GameCfg.h"
#include "core/MultiLang.h"
#include "engine/Errors.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Stage.h"
#include "engine/Theatre.h"

// A client with a small package, connected to a version server in memory. It can be restarted as after a kill, with the
// files that are on the device.
struct UpdateTest : testing::Test {
	UpdateTest()
	{
		std::filesystem::create_directories(files.path("package/res"));
		for(const char *folder : {"ui", "text"}) // alerts need these folders
			std::filesystem::create_symlink(std::filesystem::absolute(SOURCE_ROOT "/res/" + std::string(folder)),
											files.path("package/res/") + folder);
		package.revision = "1.1.10";
		addPackagedFile("res/title.jpg", "old title");
		addPackagedFile("res/ini/a.ini", "old a");
		restartClient();
	}

	void addPackagedFile(const std::string &path, const std::string &content)
	{
		files.write("package/" + path, content);
		package.files[path] = UpdateOffer::manifestEntry(content, 1);
	}

	void restartClient()
	{
		run.reset();
		run = std::make_unique<Runtime>();
		the<Errors>().onError = [](const std::string &error) { ADD_FAILURE() << error; };
		http = std::make_shared<MemoryHttp>();
		http->respond = [this](const HttpRequest &request) { return offer.respondTo(request.url); };
		run->provide<Http>(http);
		device = std::make_shared<PhoneRecorder>(TargetPlatform::windows); // always counts as connected to Wi-Fi
		device->returnValues["is_wifi_connected"] = "true";
		run->provide<NativeLayer>(device);
		makeDirectories(files.path("device"));
		the<Files>().setPackageFolder(files.path("package"));
		the<Files>().setWritableFolder(files.path("device"));
		the<Files>().setSearchPaths(
			{files.path("device/upd/res/"), files.path("package/res/"), files.path("package/res/ui/")});
		the<MultiLang>().load();
		the<BootRecord>().filesinfo = package;
		the<GameCfg>().versionServer = "http://server";
		the<GameCfg>().platform = "store";
		the<Theatre>().showStage(std::make_shared<Stage>());
		the<UpdateController>().setListener([this](const UpdateNews &event) { news.push_back(event); });
		news.clear();
	}

	void tick(double seconds)
	{
		for(double passed = 0; passed < seconds; passed += 0.1)
			the<Theatre>().tick(0.1);
	}

	// Checks for an update, lets it run to its end, and returns the last event.
	std::string runUpdate()
	{
		the<UpdateController>().checkVersion();
		tick(10);
		return news.empty() ? "" : updateEventName(news.back().event);
	}

	std::vector<std::string> downloadedPaths() const // in the order of the downloads
	{
		std::vector<std::string> paths;
		for(auto &request : http->requests)
			if(!request.saveTo.empty())
				paths.push_back(UpdateOffer::urlPath(request.url));
		return paths;
	}
	std::optional<std::string> readFromDevice(const std::string &path) const
	{
		return readFile(files.path("device/" + path));
	}

	Runtime outer; // the current Runtime while `run` is replaced
	TestFiles files;
	AssetManifest package;
	UpdateOffer offer;
	std::unique_ptr<Runtime> run;
	std::shared_ptr<MemoryHttp> http;
	std::shared_ptr<PhoneRecorder> device;
	std::vector<UpdateNews> news;
};
