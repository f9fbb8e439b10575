#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Guilds.h"
#include "net/messages/pt_40.h"

// Savages attack once a day. Each member of a guild fights alone against waves of them. A member who leaves can
// continue later with the next wave.
namespace {
constexpr ObjId GORGE{5000027};
constexpr int HOUR = 13, LAST_WAVE = 12;
constexpr double PREPARATION_SECONDS = 30, ASSAULT_SECONDS = 300, SECONDS_BETWEEN_ASSAULTS = 30,
				 HERO_REVIVAL_SECONDS = 10, RANKING_INTERVAL = 5;

enum Refusal : uint8_t { NOT_NOW = 1, NO_GUILD };

struct Participant {
	int token = 0, finishedWaves = 0;
	int64_t damage = 0, reportedDamage = 0;
	double revivalTime = 0; // when the hero is revived; 0 while alive

	// `reported` is the client's total, which begins at 0 again if the game is restarted.
	void updateDamage(int64_t reported)
	{
		damage += reported - (reported < reportedDamage ? 0 : reportedDamage);
		reportedDamage = reported;
	}
};

class Assault {
public:
	static Assault &of(GameServer &server)
	{
		guilds(server);
		return server.rolesInAccount(Guild::ACCOUNT).front()->data<Assault>();
	}

	bool isOn() const { return on; }
	double secondsUntilStart() const { return startTime - now(); }
	double secondsUntilEnd() const { return endTime - now(); }
	Participant &participantFor(const Player &player)
	{
		auto &participant = participants[player.id];
		if(!participant.token)
			participant.token = ++lastToken;
		return participant;
	}

	void update(GameServer &server)
	{
		if(!on) {
			const bool isRepeated = the<ActivityCalendar>().allOpen && now() >= endTime + SECONDS_BETWEEN_ASSAULTS;
			const bool isDue = the<Days>().date().tm_hour == HOUR && day != the<Days>().dayNumber();
			if(isRepeated || isDue)
				start(server);
			return;
		}
		if(!fightStarted && secondsUntilStart() <= 0) {
			fightStarted = true;
			forEachParticipant(server, [&](Player &player, Participant &) {
				player.push(SavageAssaultStarted{int(secondsUntilEnd())});
			});
		}
		forEachParticipant(server, [](Player &player, Participant &participant) {
			if(participant.revivalTime && now() >= participant.revivalTime) {
				participant.revivalTime = 0;
				player.push(RevivedInSavageAssault{});
			}
		});
		if(secondsUntilEnd() <= 0)
			return finish(server);
		if(fightStarted && now() >= rankingSentAt + RANKING_INTERVAL) {
			rankingSentAt = now();
			sendRanking(server, false);
		}
	}

private:
	template <class See> void forEachParticipant(GameServer &server, See call) // skips participants who are offline
	{
		for(auto &player : server.onlinePlayers())
			if(const auto found = participants.find(player->id); found != participants.end())
				call(*player, found->second);
	}

	void start(GameServer &server)
	{
		on = true;
		fightStarted = false;
		day = the<Days>().dayNumber();
		startTime = now() + PREPARATION_SECONDS;
		endTime = startTime + ASSAULT_SECONDS;
		participants.clear();
		server.pushAll(SavageAssaultOpen{1});
	}

	void finish(GameServer &server)
	{
		on = false;
		sendRanking(server, true);
		server.pushAll(SavageAssaultOpen{0});
	}

	// Bots don't really fight. Each of them counts with a constant damage per second.
	std::vector<DATA_INVADE_RANK_ITEM> ranking(GameServer &server) const
	{
		// Bots only take part if their guild has at least MIN_GUILD_LEVEL. Each of them causes BOT_DAMAGE per second.
		constexpr int MIN_GUILD_LEVEL = 3, BOT_DAMAGE = 14;
		constexpr size_t MAX_ROWS = 10;
		std::vector<DATA_INVADE_RANK_ITEM> ranks;
		for(auto &guild : guilds(server)) {
			DATA_INVADE_RANK_ITEM item{.guild_id = guild->id,
									   .guild_name = guild->name,
									   .guild_lv = int16_t(guild->level),
									   .guild_member_all = int16_t(guild->members.size())};
			for(auto &member : guild->members)
				if(const auto participant = participants.find(member.player->id); participant != participants.end()) {
					item.guild_member_join++;
					item.total_hurt += participant->second.damage;
				} else if(guild->level >= MIN_GUILD_LEVEL && !isHuman(*member.player) && member.secondsOffline() == 0) {
					item.guild_member_join++;
					item.total_hurt += int64_t(std::max(0.0, std::min(now(), endTime) - startTime) * BOT_DAMAGE);
				}
			if(item.guild_member_join > 0)
				ranks.push_back(item);
		}
		std::ranges::stable_sort(ranks, std::greater(), &DATA_INVADE_RANK_ITEM::total_hurt);
		for(size_t i = 0; i < ranks.size(); i++)
			ranks[i].rank = i + 1;
		ranks.resize(std::min(ranks.size(), MAX_ROWS));
		return ranks;
	}

	void sendRanking(GameServer &server, bool isFinal)
	{
		SavageAssaultRanking message{isFinal, ranking(server), {}};
		forEachParticipant(server, [&](Player &player, Participant &) {
			message.my_guild_rank = {};
			for(auto &it : message.guild_rank)
				if(const auto guild = Guild::of(player); guild && it.guild_id == guild->id)
					message.my_guild_rank = it;
			player.push(message);
		});
	}

	bool on = false, fightStarted = false;
	int day = 0, lastToken = 0;
	double startTime = 0, endTime = 0, rankingSentAt = 0; // on the wall clock
	std::map<ObjId, Participant> participants;
};

void enterAssault(Player &player)
{
	// The savages' strength in percent is WEAKEST, plus BY_LEVEL for each level of the hero. The savages' own level
	// rises by one every LEVELS levels of the hero.
	constexpr int WEAKEST = 40, BY_LEVEL = 2, LEVELS = 10;
	auto &assault = Assault::of(player.server);
	if(!assault.isOn())
		return player.push(SavageAssaultEntered{.ret = NOT_NOW});
	if(!Guild::of(player))
		return player.push(SavageAssaultEntered{.ret = NO_GUILD});
	const Participant &participant = assault.participantFor(player);
	const int level = player.role.ga.lv;
	player.push(SavageAssaultState{.level = uint8_t(1 + level / LEVELS)});
	player.push(SavageAssaultEntered{.token = participant.token,
									 .coeff = WEAKEST + BY_LEVEL * level,
									 .finish_wave = participant.finishedWaves,
									 .remain_prepare_sec = int(std::max(0.0, assault.secondsUntilStart())),
									 .remain_reborn_sec = int16_t(std::max(0.0, participant.revivalTime - now()))});
	if(assault.secondsUntilStart() <= 0)
		player.push(SavageAssaultStarted{int(assault.secondsUntilEnd())});
}

const Feature savageAssault([](GameServer &server) {
	server.callOnPlayerEntered(
		[](Player &player) { player.push(SavageAssaultOpen{Assault::of(player.server).isOn()}); });
	server.callOnPlayerTick([](Player &player) { Assault::of(player.server).update(player.server); });
	server.answer<EnterSavageAssault>([](Player &player, const EnterSavageAssault &) { enterAssault(player); });
	server.answer<ReportSavageAssaultDamage>([](Player &player, const ReportSavageAssaultDamage &told) {
		Participant &his = Assault::of(player.server).participantFor(player);
		if(his.token != told.token)
			return SavageAssaultDamageReported{1};
		his.updateDamage(told.hurt);
		return SavageAssaultDamageReported{};
	});
	server.answer<ReportSavageAssaultWave>([](Player &player, const ReportSavageAssaultWave &told) {
		Participant &his = Assault::of(player.server).participantFor(player);
		if(his.token != told.token || told.wave != his.finishedWaves + 1)
			return SavageAssaultWaveReported{1};
		his.finishedWaves++;
		return SavageAssaultWaveReported{uint8_t(his.finishedWaves == LAST_WAVE ? 2 : 0)};
	});
	server.answer<ReportSavageAssaultDefeat>([](Player &player, const ReportSavageAssaultDefeat &told) {
		Participant &his = Assault::of(player.server).participantFor(player);
		if(his.token != told.token || player.scene != GORGE)
			return SavageAssaultDefeatReported{.ret = NOT_NOW};
		his.revivalTime = now() + HERO_REVIVAL_SECONDS;
		return SavageAssaultDefeatReported{.remain_reborn_sec = int16_t(HERO_REVIVAL_SECONDS)};
	});
});
}
