/*
 * Turns the roles of human players into lines of text and rebuilds them when the server starts.
 * Columns are separated by spaces, and names of accounts and binary data are stored as hex so that
 * they can't contain a separator. Saving and loading run the same Kept serializers, with an
 * Archive that starts empty or is filled from the file.
 */
#include "gameserver/RoleFile.h"
#include "core/Texts.h"
#include "engine/FileSystem.h"
#include "gameserver/Friends.h"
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

// The columns of a line in the file. After them follow the name and the data of each Kept.
enum Column { ACCOUNT, ID, TOWN_X, TOWN_Y, ROLE, FIRST_KEPT };

std::string serializeRole(const std::string &account, Player &player)
{
	std::string frame;
	encode(player.role, frame);
	// loadRole() decodes the record alone, so the frame's header is cut off.
	const std::string role = frame.substr(HEADER);
	const bool isInTown = player.scene == TOWN;
	const int x = isInTown ? player.x : player.townX;
	const int y = isInTown ? player.y : player.townY;

	std::string line = toHex(account) + " " + std::to_string(player.id.value()) + " " + std::to_string(x) + " " +
					   std::to_string(y) + " " + toHex(role);
	Kept::forEach([&](const std::string &name, Kept::Serialize serialize) {
		Archive archive;
		serialize(player, archive);
		line += " " + name + " " + toHex(archive.toText());
	});
	return line + "\n";
}

void loadRole(GameServer &server, const std::vector<std::string> &columns)
{
	int64_t id = std::stoll(columns[ID]);
	if(id < GameServer::FIRST_PLAYER_ID) // Ids in older files lack this offset.
		id += GameServer::FIRST_PLAYER_ID;

	const auto player = server.addRole(fromHex(columns[ACCOUNT]), ObjId(id));
	player->townX = std::stoi(columns[TOWN_X]);
	player->townY = std::stoi(columns[TOWN_Y]);
	// Set before the Kept data, because a serializer may read the role: the one for stamina
	// compares ps with ps_lim.
	player->role = decode<OwnHero>(fromHex(columns[ROLE]));

	Kept::forEach([&](const std::string &name, Kept::Serialize serialize) {
		const auto nameColumn = std::find(columns.begin() + FIRST_KEPT, columns.end(), name);
		// The distance is 0 for a missing name and 1 for a name without data; in both cases the
		// feature keeps its defaults.
		const bool hasData = columns.end() - nameColumn >= 2;
		if(!hasData)
			return;
		Archive archive(fromHex(nameColumn[1]));
		serialize(*player, archive);
	});
}
}

RoleFile::RoleFile(GameServer &server, std::string path) : server(server), path(std::move(path))
{
	for(const std::string &line : split(readFile(this->path).value_or(""), "\n")) {
		const auto columns = split(line, " ");
		if(columns.size() >= FIRST_KEPT)
			loadRole(server, columns);
	}
	// Guilds and friends come after the loop, when the roles from the file are already on the
	// server.
	restoreGuilds(server);
	restoreFriends(server);
}

void RoleFile::save()
{
	std::string text;
	for(auto &[account, roles] : server.rolesByAccount())
		for(auto &player : roles)
			if(isHuman(*player))
				text += serializeRole(account, *player);
	// The text is remembered only after a successful write, so that the next save tries a failed
	// one again.
	if(text != savedText && writeFile(path, text))
		savedText = text;
}
