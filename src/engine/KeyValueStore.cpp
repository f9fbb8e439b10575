#include "engine/KeyValueStore.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include "engine/Timers.h"
#include <nlohmann/json.hpp>
#include <utility>

using nlohmann::json;

KeyValueStore::~KeyValueStore()
{
	onSaveFailed = nullptr; // the object that this callback uses may no longer exist
	save();
}

void KeyValueStore::loadOnce()
{
	if(!path.empty())
		return;
	const std::string &folder = the<Files>().writablePath();
	path = folder + "settings.json";
	hasWritableFolder = !folder.empty() && folder != "/"; // "/" comes from an empty path
	readFromDisk();
}

void KeyValueStore::readFromDisk()
{
	const json file = json::parse(readFile(path).value_or("{}"), nullptr, false);
	if(!file.is_object())
		return;
	for(auto &[key, value] : file.items()) {
		if(value.is_boolean())
			values[key] = value.get<bool>();
		else if(value.is_number_integer())
			values[key] = value.get<int>();
		else if(value.is_number())
			values[key] = value.get<double>();
		else if(value.is_string())
			values[key] = value.get<std::string>();
	}
}

void KeyValueStore::set(const std::string &key, Value value)
{
	constexpr double SAVE_DELAY = 0.5; // seconds; so that dragging a slider writes the file only once
	loadOnce();
	values[key] = changed[key] = std::move(value);
	if(isSaveScheduled)
		return;
	isSaveScheduled = true;
	the<Timers>().after(SAVE_DELAY, [] { the<KeyValueStore>().save(); });
}

void KeyValueStore::save()
{
	isSaveScheduled = false;
	if(changed.empty() || !hasWritableFolder)
		return;

	readFromDisk(); // another client may have saved other settings meanwhile
	for(auto &[key, value] : changed)
		values[key] = value;
	json file = json::object();
	for(auto &[key, value] : values)
		std::visit([&](auto &content) { file[key] = content; }, value);

	std::string reason;
	const bool isSaved = writeFile(path, file.dump(1, '\t', false, json::error_handler_t::replace), &reason);
	if(isSaved) {
		changed.clear();
		return;
	}
	const auto reportFailure = onSaveFailed;
	onSaveFailed = nullptr; // report it only once
	if(reportFailure)
		reportFailure(reason);
}
