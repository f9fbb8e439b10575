#include "gameserver/RoleFile.h"
#include "core/Format.h"
#include "core/Texts.h"
#include "engine/FileSystem.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Town.h"

namespace {
constexpr size_t HEADER = 4; // length of a frame's header

std::string toHex(std::string_view bytes)
{
	constexpr char DIGITS[] = "0123456789abcdef";
	std::string text;
	for(const unsigned char byte : bytes)
		text += {DIGITS[byte >> 4], DIGITS[byte & 15]};
	return text;
}

std::string fromHex(const std::string &text)
{
	std::string bytes;
	for(size_t i = 0; i + 1 < text.size(); i += 2)
		bytes += static_cast<char>(std::stoi(text.substr(i, 2), nullptr, 16));
	return bytes;
}

// One line per role: account, id, position in town, the role's record, and for each Kept its name and data.
std::string serializeRole(const std::string &account, Player &player)
{
	std::string record;
	encode(player.role, record);
	const bool inTown = player.scene == TOWN;
	std::string line = fillPlaceholders(
		"%s %s %d %d %s", {toHex(account), std::to_string(player.id.value()), inTown ? player.x : player.townX,
						   inTown ? player.y : player.townY, toHex(std::string_view(record).substr(HEADER))});
	Kept::forEach([&](const std::string &name, Kept::Serialize keep) {
		Archive chest;
		keep(player, chest);
		line += " " + name + " " + toHex(chest.toText());
	});
	return line + "\n";
}
}

RoleFile::RoleFile(GameServer &server, std::string path) : server(server), path(std::move(path))
{
	for(const std::string &line : split(readFile(this->path).value_or(""), "\n")) {
		const auto fields = split(line, " ");
		if(fields.size() < 5)
			continue;
		// Ids in older files lack this offset.
		const int64_t id = std::stoll(fields[1]),
					  offset = id < GameServer::FIRST_PLAYER_ID ? GameServer::FIRST_PLAYER_ID : 0;
		const auto player = server.addRole(fromHex(fields[0]), ObjId(id + offset));
		player->townX = std::stoi(fields[2]);
		player->townY = std::stoi(fields[3]);
		player->role = decode<OwnHero>(fromHex(fields[4]));
		Kept::forEach([&](const std::string &name, Kept::Serialize keep) {
			const auto found = std::find(fields.begin() + 5, fields.end(), name);
			if(fields.end() - found < 2)
				return;
			Archive chest(fromHex(found[1]));
			keep(*player, chest);
		});
	}
}

void RoleFile::save()
{
	std::string text;
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles)
			if(isHuman(*player))
				text += serializeRole(account, *player);
	if(text != savedText && writeFile(path, text))
		savedText = text;
}
