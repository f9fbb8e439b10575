#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Guilds.h"
#include "net/messages/pt_40.h"

// Savages attack once a day. Each member of a guild fights alone against waves of them. A member who leaves can
// continue later with the next wave.
namespace {
constexpr ObjId GORGE{5000027};
constexpr int HOUR = 13, LAST_WAVE = 12;
constexpr double PREPARES = 30, LASTS = 300, RESTS = 30, RISES_AFTER = 10, TELLS = 5; // seconds

enum Refusal : uint8_t { NOT_NOW = 1, NO_GUILD };

struct Stand {
	int token = 0, waves = 0;
	int64_t hurt = 0, told = 0;
	double risesAt = 0; // when the hero is revived; 0 while alive

	void hurtSoFar(int64_t now) // `now` is the client's total, which begins at 0 again if the game is restarted
	{
		hurt += now - (now < told ? 0 : told);
		told = now;
	}
};

class Assault {
public:
	static Assault &of(GameServer &server)
	{
		guilds(server);
		return server.rolesOf(Guild::ACCOUNT).front()->its<Assault>();
	}

	bool isOn() const { return on; }
	double prepares() const { return begins - now(); }
	double plays() const { return ends - now(); }
	Stand &standOf(const Player &player)
	{
		auto &its = stands[player.id];
		if(!its.token)
			its.token = ++lastToken;
		return its;
	}

	void goOn(GameServer &server)
	{
		if(!on) {
			const bool again = the<ActivityCalendar>().all && now() >= ends + RESTS;
			const bool comes = the<Days>().date().tm_hour == HOUR && day != the<Days>().today();
			if(again || comes)
				open(server);
			return;
		}
		if(!begun && prepares() <= 0) {
			begun = true;
			each(server, [&](Player &player, Stand &) { player.push(SCMD40303{int(plays())}); });
		}
		each(server, [](Player &player, Stand &his) {
			if(his.risesAt && now() >= his.risesAt) {
				his.risesAt = 0;
				player.push(SCMD40308{});
			}
		});
		if(plays() <= 0)
			return close(server);
		if(begun && now() >= toldAt + TELLS) {
			toldAt = now();
			tell(server, false);
		}
	}

private:
	template <class See> void each(GameServer &server, See see) // calls `see` for each participant who is online
	{
		for(auto &player : server.players())
			if(const auto his = stands.find(player->id); his != stands.end())
				see(*player, his->second);
	}

	void open(GameServer &server)
	{
		on = true;
		begun = false;
		day = the<Days>().today();
		begins = now() + PREPARES;
		ends = begins + LASTS;
		stands.clear();
		server.pushAll(SCMD40309{1});
	}

	void close(GameServer &server)
	{
		on = false;
		tell(server, true);
		server.pushAll(SCMD40309{0});
	}

	// Bots do constant damage.
	std::vector<DATA_INVADE_RANK_ITEM> ranking(GameServer &server) const
	{
		constexpr int FROM = 3, EACH = 14; // lowest level of guilds whose bots take part; damage of each bot per second
		constexpr size_t TOLD = 10;
		std::vector<DATA_INVADE_RANK_ITEM> ranks;
		for(auto &guild : guilds(server)) {
			DATA_INVADE_RANK_ITEM item{.guild_id = guild->id,
									   .guild_name = guild->name,
									   .guild_lv = int16_t(guild->level),
									   .guild_member_all = int16_t(guild->members.size())};
			for(auto &member : guild->members)
				if(const auto his = stands.find(member.player->id); his != stands.end()) {
					item.guild_member_join++;
					item.total_hurt += his->second.hurt;
				} else if(guild->level >= FROM && !isPlayed(*member.player) && member.secondsAway() == 0) {
					item.guild_member_join++;
					item.total_hurt += int64_t(std::max(0.0, std::min(now(), ends) - begins) * EACH);
				}
			if(item.guild_member_join > 0)
				ranks.push_back(item);
		}
		std::ranges::stable_sort(ranks, std::greater(), &DATA_INVADE_RANK_ITEM::total_hurt);
		for(size_t i = 0; i < ranks.size(); i++)
			ranks[i].rank = i + 1;
		ranks.resize(std::min(ranks.size(), TOLD));
		return ranks;
	}

	void tell(GameServer &server, bool last)
	{
		SCMD40305 told{last, ranking(server), {}};
		each(server, [&](Player &player, Stand &) {
			told.my_guild_rank = {};
			for(auto &it : told.guild_rank)
				if(const auto guild = Guild::of(player); guild && it.guild_id == guild->id)
					told.my_guild_rank = it;
			player.push(told);
		});
	}

	bool on = false, begun = false;
	int day = 0, lastToken = 0;
	double begins = 0, ends = 0, toldAt = 0; // on the wall clock
	std::map<ObjId, Stand> stands;
};

void enter(Player &player)
{
	// Strength of the savages in percent: the minimum, and more per level of the hero. Their own level rises every ten
	// levels of the hero.
	constexpr int WEAKEST = 40, BY_LEVEL = 2, LEVELS = 10;
	auto &assault = Assault::of(player.server);
	if(!assault.isOn())
		return player.push(SCMD40302{.ret = NOT_NOW});
	if(!Guild::of(player))
		return player.push(SCMD40302{.ret = NO_GUILD});
	const Stand &his = assault.standOf(player);
	const int level = player.role.ga.lv;
	player.push(SCMD40301{.level = uint8_t(1 + level / LEVELS)});
	player.push(SCMD40302{.token = his.token,
						  .coeff = WEAKEST + BY_LEVEL * level,
						  .finish_wave = his.waves,
						  .remain_prepare_sec = int(std::max(0.0, assault.prepares())),
						  .remain_reborn_sec = int16_t(std::max(0.0, his.risesAt - now()))});
	if(assault.prepares() <= 0)
		player.push(SCMD40303{int(assault.plays())});
}

const Feature savageAssault([](GameServer &server) {
	server.greet([](Player &player) { player.push(SCMD40309{Assault::of(player.server).isOn()}); });
	server.go([](Player &player) { Assault::of(player.server).goOn(player.server); });
	server.answer<CCMD40302>([](Player &player, const CCMD40302 &) { enter(player); });
	server.answer<CCMD40304>([](Player &player, const CCMD40304 &told) {
		Stand &his = Assault::of(player.server).standOf(player);
		if(his.token != told.token)
			return SCMD40304{1};
		his.hurtSoFar(told.hurt);
		return SCMD40304{};
	});
	server.answer<CCMD40306>([](Player &player, const CCMD40306 &told) {
		Stand &his = Assault::of(player.server).standOf(player);
		if(his.token != told.token || told.wave != his.waves + 1)
			return SCMD40306{1};
		his.waves++;
		return SCMD40306{uint8_t(his.waves == LAST_WAVE ? 2 : 0)};
	});
	server.answer<CCMD40307>([](Player &player, const CCMD40307 &told) {
		Stand &his = Assault::of(player.server).standOf(player);
		if(his.token != told.token || player.scene != GORGE)
			return SCMD40307{.ret = NOT_NOW};
		his.risesAt = now() + RISES_AFTER;
		return SCMD40307{.remain_reborn_sec = int16_t(RISES_AFTER)};
	});
});
}
