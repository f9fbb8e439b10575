#include "scene/map/MapChecksum.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include <cstdlib>
#include <optional>

// Returns the checksum that the map's file should have; empty if there is none for this map.
static std::optional<uint32_t> findExpectedChecksum(int mapId)
{
	const auto checksums = readFile(the<Files>().findPath("tmx_checksum"));
	if(!checksums)
		return {};
	const std::string lines = "\n" + *checksums; // each line is "map=checksum"
	const std::string key = "\n" + std::to_string(mapId) + "=";
	const size_t keyStart = lines.find(key);
	if(keyStart == std::string::npos)
		return {};
	return std::strtoul(lines.c_str() + keyStart + key.size(), nullptr, 10);
}

void verifyCheckSum(int mapId, const std::string &path)
{
	if(the<GameCfg>().platform == "test_platform")
		return;
	const auto expected = findExpectedChecksum(mapId);
	if(!expected)
		return;
	const uint32_t actual = fileCrc32(the<Files>().findPath(path)).value_or(0);
	if(actual != *expected)
		ccerr("detect tmx hacked. scene_id=%d, expected_crc=%d, local_crc=%d", mapId, *expected, actual);
}
