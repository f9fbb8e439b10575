#pragma once
#include "gameserver/GameServer.h"

// A guild with all that belongs to it. Some stand there from the beginning, with members whom nobody plays: these let
// others join, ask to join those that players found, and share in their red packets.
struct Guild {
	static constexpr const char *ACCOUNT = "guilds"; // of those members

	struct Member {
		Player *player;
		uint8_t position; // see GuildPosts
		int total = 0; // contribution; what he can spend is a purse of his
		double seen = 0; // on the wall clock; 0: he is always there

		int secondsAway() const;
	};
	struct Application {
		Player *player;
		double since;
	};

	ObjId id;
	std::string name, bulletin;
	int level = 1, wealth = 0;
	uint8_t joinRule = 0; // 0 on approval, 1 everybody, 2 nobody
	uint8_t bossOption = 1;
	std::vector<Member> members;
	std::vector<Application> applications;
	std::map<int, int> skills; // UnionTechAddType and level
	std::vector<DATA_REWARD_ITEM> battleWelfare; // a day's, for the city that it holds
	double asked = 0; // when somebody whom nobody plays last wanted to join
	struct {
		int exp = 0, calledOn = 0; // which day
		std::string caller;
		std::shared_ptr<class BeastHunt> hunt; // that is on
	} beast;

	static std::shared_ptr<Guild> of(Player &player); // null for none
	Member *find(ObjId player);
	Member &chief();
	Application *applicationOf(ObjId player); // null for none
	bool hasPlace(int post) const;
	int memberLimit() const;
	int64_t power() const;
	void openSkills(); // that its level allows
	template <ServerMessage M> void tell(const M &message)
	{
		for(auto &member : members)
			member.player->push(message);
	}
};

std::vector<std::shared_ptr<Guild>> &guilds(GameServer &server);
void joinGuild(const std::shared_ptr<Guild> &guild, Player &player, int post);
void leaveGuild(Player &player);
int postOf(Player &player); // 0 outside
bool isPlayed(const Player &player); // by somebody, now or later
std::vector<Player *> helpersOf(const Guild &guild); // who fight beside those who are played

// What the day gives to who is in a guild.
struct GuildDay {
	int contribution = 0;
	int coins = 0, gold = 0; // donated
	int worships = 0;
	int mails = 0;
	bool welfare = false; // taken
	bool told = false; // what waits for him
};
void earnContribution(Player &player, int points);
int studied(Player &player, int rewardType); // per cent that his studies add to what he gains of it
std::vector<DATA_REWARD_ITEM> withStudies(Player &player, std::vector<DATA_REWARD_ITEM> gains);
int coinsToDonate(Player &player);
int goldToDonate(Player &player);
int worshipsLeft(Player &player);

void tellPlace(Player &player); // his guild and post, as his role has them
void tellWhatWaits(Player &player); // for him there
void tellBeast(Player &player); // whether his guild has called it
void tellOfficers(Guild &guild);
void tellRedPackets(Player &player); // how many of his guild's he can still share in
