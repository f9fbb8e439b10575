#include "app/PlatformSdk.h"
#include "core/Format.h"
#include "engine/KeyValueStore.h"
#include "engine/Runtime.h"
#include <random>

std::string DesktopSdk::device_id()
{
	auto &store = the<KeyValueStore>();
	std::string id = store.getString("device_id");
	if(id.empty()) {
		std::random_device chance;
		for(int i = 0; i < 4; i++)
			id += fill("%08d", {chance() % 100000000});
		store.setString("device_id", id);
	}
	return id;
}
