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
	path = the<Files>().writablePath() + "settings.json";
	readFromDisk();
}

void KeyValueStore::readFromDisk()
{
	const json all = json::parse(readFile(path).value_or("{}"), nullptr, false);
	if(!all.is_object())
		return;
	for(auto &[key, value] : all.items()) {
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
	loadOnce();
	values[key] = changed[key] = std::move(value);
	if(!std::exchange(isSaveScheduled, true)) // delayed, so that dragging a slider writes the file only once
		the<Timers>().after(0.5, [] { the<KeyValueStore>().save(); });
}

void KeyValueStore::save()
{
	isSaveScheduled = false;
	if(changed.empty() || path.size() < sizeof "/settings.json")
		return;
	readFromDisk();
	for(auto &[key, value] : changed)
		values[key] = value;
	json all = json::object();
	for(auto &[key, value] : values)
		std::visit([&](auto &it) { all[key] = it; }, value);
	std::string reason;
	if(writeFile(path, all.dump(1, '\t', false, json::error_handler_t::replace), &reason))
		changed.clear();
	else if(const auto tell = std::exchange(onSaveFailed, nullptr))
		tell(reason);
}
