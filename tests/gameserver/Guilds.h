#pragma once
#include "gameserver/GameServer.h"
#include <set>

// A guild. Some exist from the beginning, and all their members are bots. These guilds accept players who apply; bots
// also apply to guilds that players founded, and open red packets.
struct Guild {
	static constexpr const char *ACCOUNT = "guilds"; // account of the bots in guilds
	static constexpr size_t MAX_NAME_BYTES = 18;

	struct Member {
		Player *player;
		uint8_t position; // see GuildPosts
		int totalContribution = 0; // all contribution so far; the player's purse has the part that isn't spent yet
		double lastOnline = 0; // last time online, on the wall clock; 0 for a bot that is always online

		int secondsOffline() const;
	};
	struct Application {
		Player *player;
		double since;
	};

	enum JoinRule : uint8_t { AFTER_APPROVAL, EVERYBODY, NOBODY };
	enum BossCallers : uint8_t { ONLY_CHIEF = 1, CHIEF_AND_VICE_CHIEF };

	ObjId id;
	std::string name, bulletin;
	int level = 1, wealth = 0;
	uint8_t joinRule = AFTER_APPROVAL; // a JoinRule
	uint8_t bossOption = ONLY_CHIEF; // a BossCallers value
	std::vector<Member> members;
	std::vector<Application> applications;
	std::map<int, int> skills; // levels by UnionTechAddType
	std::vector<DATA_REWARD_ITEM> battleWelfare; // daily reward for the city that the guild holds
	double lastBotApplication = 0; // on the wall clock
	std::set<ObjId> unwantedPlayers; // declined or removed; bots among them don't apply again
	struct {
		int exp = 0, calledOn = 0; // calledOn: day when the beast was last called
		std::string caller;
		std::shared_ptr<class BeastHunt> hunt; // the current hunt, null for none
	} beast;

	static std::shared_ptr<Guild> of(Player &player); // null if the player has no guild
	Member *findMember(ObjId playerId);
	Member &chief();
	Application *findApplication(ObjId playerId); // null if this player hasn't applied
	bool hasFreePost(int post) const;
	int memberLimit() const;
	int64_t power() const;
	void unlockSkills(); // unlocks the skills that the guild's level allows
	template <ServerMessage M> void sendToMembers(const M &message)
	{
		for(auto &member : members)
			member.player->push(message);
	}
};

std::vector<std::shared_ptr<Guild>> &guilds(GameServer &server);
std::shared_ptr<Guild> foundGuild(GameServer &server, const std::string &name); // without members
void restoreGuilds(GameServer &server); // call this after loading the roles
void joinGuild(const std::shared_ptr<Guild> &guild, Player &player, int post);
void leaveGuild(Player &player);
int guildPost(Player &player); // 0 without a guild
bool isHuman(const Player &player); // false for bots
std::vector<Player *> guildBotsForFights(const Guild &guild); // bots that fight beside the players

// What a player has given to and received from the guild today.
struct GuildDay {
	int contribution = 0;
	int donatedCoins = 0, donatedGold = 0;
	int worships = 0;
	int mailsSent = 0;
	bool welfareClaimed = false;
	bool isWelfareMarked = false; // whether the client shows that the player can claim it
	bool badgesSent = false;
};
void addContribution(Player &player, int points);
bool canClaimWelfare(Player &player); // only if the player has enough contribution to pay for it
void updateWelfareMark(Player &player);
int guildSkillBonusPercent(Player &player, int rewardType);
std::vector<DATA_REWARD_ITEM> addGuildSkillBonus(Player &player, std::vector<DATA_REWARD_ITEM> rewards);
int remainingCoinDonation(Player &player);
int remainingGoldDonation(Player &player);
int remainingWorships(Player &player);

void sendGuildState(Player &player);
void updateGuildInRole(Player &player); // updates guild and post in the player's role
void sendGuildBadges(Player &player);
void sendBeastState(Player &player);
int priceOfBeast(const Guild &guild); // the guild's wealth that it costs to call the beast
void sendBadgesToOfficers(Guild &guild);
void sendRedPacketCount(Player &player); // sends how many red packets of the guild the player can still open
