/*
 * Runs a timed daily fight, driven by the players' ticks: a preparation phase, the fight with a
 * ranking every few seconds, and a final ranking. The state of the assault lives in one Assault
 * object, which the tick and the request handlers share through Assault::of. The client plays the
 * fight and reports damage, waves and defeats; the server compares the token of each report with
 * the one it gave out on entering, and keeps the totals. Progress stays in the participants map
 * until the next assault starts, so leaving or disconnecting loses nothing.
 */
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Guilds.h"
#include "gameserver/Town.h"
#include "net/messages/pt_40.h"

// Savages attack once a day. Each member of a guild fights alone against waves of them. A member who leaves can
// continue later with the next wave.
namespace {
constexpr ObjId GORGE{5000027};
constexpr int ASSAULT_HOUR = 13, LAST_WAVE = 12;
constexpr int MIN_GUILD_LEVEL = 3;
constexpr double PREPARATION_SECONDS = 30, ASSAULT_SECONDS = 300, SECONDS_BETWEEN_ASSAULTS = 30,
				 HERO_REVIVAL_SECONDS = 10, RANKING_INTERVAL = 5;

struct AssaultNotice { // what a player was told last
	bool isOpen = false;
};

struct Participant {
	int token = 0; // identifies the participant in the client's reports
	int finishedWaves = 0;
	int64_t damage = 0, reportedDamage = 0;
	double revivalTime = 0; // when the hero is revived; 0 while alive

	// `reported` is the client's total, which begins at 0 again if the game is restarted.
	void updateDamage(int64_t reported)
	{
		// Example: totals of 500 and then 800 add 500 and 300. If the next report is 200, the game
		// was restarted, and all 200 are added, which makes 1000.
		const bool wasGameRestarted = reported < reportedDamage;
		damage += wasGameRestarted ? reported : reported - reportedDamage;
		reportedDamage = reported;
	}
};

// The assault of the day, stored with the first guild member.
class Assault {
public:
	static Assault &of(GameServer &server)
	{
		guilds(server); // creates the guilds if they don't exist yet
		// front() needs a list that isn't empty, so guilds() has to run first.
		return server.rolesInAccount(Guild::ACCOUNT).front()->data<Assault>();
	}

	bool isRunning() const { return running; }
	double secondsUntilStart() const { return startTime - now(); }
	double secondsUntilEnd() const { return endTime - now(); }

	// Creates the entry on first use. Tokens begin at 1, so 0 marks a new entry. start() doesn't
	// reset lastToken, so a token from an earlier assault never matches an entry of the current
	// one.
	Participant &participantFor(const Player &player)
	{
		auto &participant = participants[player.id];
		if(participant.token == 0)
			participant.token = ++lastToken;
		return participant;
	}

	// Runs in the tick of each player, so often several times in a row. The flags and
	// rankingSentAt make sure that each step still happens once.
	void update(GameServer &server)
	{
		if(!running) {
			if(isDue())
				start();
			return;
		}

		if(!fightStarted && secondsUntilStart() <= 0) {
			fightStarted = true;
			forEachParticipant(server, [&](Player &player, Participant &) {
				player.push(SavageAssaultStarted{int(secondsUntilEnd())});
			});
		}
		reviveHeroes(server);
		// Returns here so that the final ranking isn't followed by a periodic one.
		if(secondsUntilEnd() <= 0)
			return finish(server);
		// rankingSentAt is still old when a fight begins, so the first ranking goes out at once.
		if(fightStarted && now() >= rankingSentAt + RANKING_INTERVAL) {
			rankingSentAt = now();
			sendRanking(server, false);
		}
	}

private:
	template <class Call> void forEachParticipant(GameServer &server, Call call) // skips participants who are offline
	{
		for(auto &player : server.onlinePlayers())
			if(const auto participant = participants.find(player->id); participant != participants.end())
				call(*player, participant->second);
	}

	bool isDue() const
	{
		// An assault takes 330 seconds, much less than the hour. Without the comparison of the
		// day, the next one would begin right after the end.
		const bool isTimeOfDay = the<Days>().date().tm_hour == ASSAULT_HOUR && day != the<Days>().dayNumber();
		const bool isRepeated = the<ActivityCalendar>().allOpen && now() >= endTime + SECONDS_BETWEEN_ASSAULTS;
		return isTimeOfDay || isRepeated;
	}

	void start()
	{
		running = true;
		fightStarted = false;
		day = the<Days>().dayNumber();
		// The fight begins 30 seconds after this call and ends 330 seconds after it.
		startTime = now() + PREPARATION_SECONDS;
		endTime = startTime + ASSAULT_SECONDS;
		// Cleared here and not in finish(), because the final ranking still needs the
		// participants.
		participants.clear();
	}

	void reviveHeroes(GameServer &server)
	{
		forEachParticipant(server, [](Player &player, Participant &participant) {
			if(participant.revivalTime > 0 && now() >= participant.revivalTime) {
				// Set back to 0 so that the message is sent once. For a participant who is offline
				// the time stays set, and the message follows after the return if the assault is
				// still running.
				participant.revivalTime = 0;
				player.push(RevivedInSavageAssault{});
			}
		});
	}

	void finish(GameServer &server)
	{
		running = false;
		sendRanking(server, true);
	}

	DATA_INVADE_RANK_ITEM makeRankingRow(const Guild &guild) const
	{
		// Bots don't really fight. If their guild has at least MIN_GUILD_LEVEL, each of them counts with a constant
		// damage per second.
		constexpr int BOT_DAMAGE_PER_SECOND = 14;
		// 0 during the preparation and at most 300, even if the final ranking is made a little
		// after endTime. A bot therefore ends with at most 300 * 14 = 4200 damage.
		const double fightSeconds = std::max(0.0, std::min(now(), endTime) - startTime);

		DATA_INVADE_RANK_ITEM row{.guild_id = guild.id,
								  .guild_name = guild.name,
								  .guild_lv = int16_t(guild.level),
								  .guild_member_all = int16_t(guild.members.size())};
		// Members who entered count with their reported damage, even if they are offline now.
		// Humans who didn't enter don't count.
		for(auto &member : guild.members) {
			const auto participant = participants.find(member.player->id);
			if(participant != participants.end()) {
				row.guild_member_join++;
				row.total_hurt += participant->second.damage;
			} else if(guild.level >= MIN_GUILD_LEVEL && !isHuman(*member.player) && member.secondsOffline() == 0) {
				row.guild_member_join++;
				row.total_hurt += int64_t(fightSeconds * BOT_DAMAGE_PER_SECOND);
			}
		}
		return row;
	}

	std::vector<DATA_INVADE_RANK_ITEM> ranking(GameServer &server) const // of guilds that take part
	{
		constexpr size_t MAX_ROWS = 10;
		std::vector<DATA_INVADE_RANK_ITEM> rows;
		for(auto &guild : guilds(server)) {
			const auto row = makeRankingRow(*guild);
			if(row.guild_member_join > 0)
				rows.push_back(row);
		}

		// Stable, so guilds with equal damage keep their order from guilds(). They still get
		// different ranks: 500, 500 and 300 become 1, 2 and 3.
		std::ranges::stable_sort(rows, std::greater(), &DATA_INVADE_RANK_ITEM::total_hurt);
		for(size_t i = 0; i < rows.size(); i++)
			rows[i].rank = i + 1;
		// Without the minimum, resize() would fill a short list with empty rows.
		rows.resize(std::min(rows.size(), MAX_ROWS));
		return rows;
	}

	void sendRanking(GameServer &server, bool isFinal)
	{
		SavageAssaultRanking message{isFinal, ranking(server), {}};
		forEachParticipant(server, [&](Player &player, Participant &) {
			const bool isInOtherFight = player.scene != GORGE && !isTown(player.scene);
			if(isInOtherFight) // the screen with the result would cover it
				return;
			const auto guild = Guild::of(player);
			// The same message is reused for all receivers. Without this reset, a player whose
			// guild has no row would get the row of the player before.
			message.my_guild_rank = {};
			for(auto &row : message.guild_rank)
				if(guild && row.guild_id == guild->id)
					message.my_guild_rank = row;
			player.push(message);
		});
	}

	// Already true during the preparation, so players can enter before the fight starts.
	bool running = false;
	bool fightStarted = false; // the preparation time is over
	// `day` is the day number of the latest start, `lastToken` the highest token given out.
	int day = 0, lastToken = 0;
	double startTime = 0, endTime = 0, rankingSentAt = 0; // on the wall clock
	std::map<ObjId, Participant> participants;
};

// ---------------------------------------------------------------- requests

void enterAssault(Player &player, const EnterSavageAssault &)
{
	enum Refusal : uint8_t { NOT_OPEN = 1, NO_GUILD };
	constexpr int BASE_STRENGTH = 40, STRENGTH_PER_HERO_LEVEL = 2; // in percent
	constexpr int HERO_LEVELS_PER_SAVAGE_LEVEL = 10;
	auto &assault = Assault::of(player.server);
	if(!assault.isRunning())
		return player.push(SavageAssaultEntered{.ret = NOT_OPEN});
	if(!Guild::of(player))
		return player.push(SavageAssaultEntered{.ret = NO_GUILD});

	const Participant &participant = assault.participantFor(player);
	const int heroLevel = player.role.ga.lv;
	// A hero of level 25 meets savages of level 1 + 25 / 10 = 3 with a strength of 40 + 2 * 25 =
	// 90 percent.
	player.push(SavageAssaultState{.level = uint8_t(1 + heroLevel / HERO_LEVELS_PER_SAVAGE_LEVEL)});
	player.push(SavageAssaultEntered{.token = participant.token,
									 .coeff = BASE_STRENGTH + STRENGTH_PER_HERO_LEVEL * heroLevel,
									 .finish_wave = participant.finishedWaves,
									 .remain_prepare_sec = int(std::max(0.0, assault.secondsUntilStart())),
									 .remain_reborn_sec = int16_t(std::max(0.0, participant.revivalTime - now()))});
	// update() announces the start just once, so a player who enters later has to get the message
	// here.
	if(assault.secondsUntilStart() <= 0)
		player.push(SavageAssaultStarted{int(assault.secondsUntilEnd())});
}

SavageAssaultDamageReported reportDamage(Player &player, const ReportSavageAssaultDamage &request)
{
	enum Refusal : uint8_t { WRONG_TOKEN = 1 };
	Participant &participant = Assault::of(player.server).participantFor(player);
	// Also refuses reports from an earlier assault, since the player's new entry has another
	// token.
	if(participant.token != request.token)
		return {WRONG_TOKEN};
	participant.updateDamage(request.hurt);
	return {};
}

SavageAssaultWaveReported reportFinishedWave(Player &player, const ReportSavageAssaultWave &request)
{
	enum Result : uint8_t { WAVE_FINISHED, WRONG_WAVE, ASSAULT_FINISHED };
	Participant &participant = Assault::of(player.server).participantFor(player);
	// Waves count only in order: after wave 3 only wave 4 is accepted, so a report that arrives
	// twice doesn't count twice.
	if(participant.token != request.token || request.wave != participant.finishedWaves + 1)
		return {WRONG_WAVE};
	participant.finishedWaves++;
	return {participant.finishedWaves == LAST_WAVE ? ASSAULT_FINISHED : WAVE_FINISHED};
}

SavageAssaultDefeatReported reportDefeat(Player &player, const ReportSavageAssaultDefeat &request)
{
	enum Refusal : uint8_t { NOT_IN_FIGHT = 1 };
	Participant &participant = Assault::of(player.server).participantFor(player);
	if(participant.token != request.token || player.scene != GORGE)
		return {.ret = NOT_IN_FIGHT};
	// reviveHeroes() checks this time in the tick and tells the client when it has passed.
	participant.revivalTime = now() + HERO_REVIVAL_SECONDS;
	return {.remain_reborn_sec = int16_t(HERO_REVIVAL_SECONDS)};
}

// Tells a player when the assault begins and ends, but only while the player's guild can take part.
void sendNotice(Player &player)
{
	const auto guild = Guild::of(player);
	const bool isOpen = Assault::of(player.server).isRunning() && guild && guild->level >= MIN_GUILD_LEVEL;
	auto &notice = player.data<AssaultNotice>();
	// This runs in every tick, so only changes are sent.
	if(notice.isOpen != isOpen)
		player.push(SavageAssaultOpen{isOpen});
	notice.isOpen = isOpen;
}

const Feature savageAssault([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		// Must match the `false` sent below. If isOpen stayed true, sendNotice() would see no
		// change and the client would believe that the running assault is closed.
		player.data<AssaultNotice>() = {};
		player.push(SavageAssaultOpen{false}); // the client may still have the state from before a reconnect
	});
	server.callOnPlayerTick([](Player &player) {
		// Updated before the notice, so that a start or an end is announced in the same tick.
		Assault::of(player.server).update(player.server);
		sendNotice(player);
	});
	server.answer<EnterSavageAssault>(enterAssault);
	server.answer<ReportSavageAssaultDamage>(reportDamage);
	server.answer<ReportSavageAssaultWave>(reportFinishedWave);
	server.answer<ReportSavageAssaultDefeat>(reportDefeat);
});
}
