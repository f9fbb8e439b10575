#pragma once
#include "net/Message.h"
#include "net/messages/Records.h"

// The current phase of the tournament.
struct SCMD58000 {
	static constexpr FromServer command{58000};
	uint8_t phase = 0; // a MARS_PHASE
	uint8_t icon_state = 0;
};
using TournamentPhase = SCMD58000;

struct DATA_MARS_SELECTION_RANK_PLAYER {
	int rank = 0;
	ObjId id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int power = 0;
	int point = 0;
};

struct DATA_MARS_SELECTION_UI {
	std::vector<DATA_MARS_SELECTION_RANK_PLAYER> rank_players;
	int self_point = 0;
	int self_rank = 0;
	int16_t remain_fight_times = 0;
	int16_t remain_ticket = 0;
	int16_t buy_ticket_gold = 0;
};

struct DATA_MARS_PLAYER {
	ObjId id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int power = 0;
};

struct DATA_MARS_MATCH {
	ObjId match_id;
	uint8_t phase = 0;
	DATA_MARS_PLAYER player_a;
	DATA_MARS_PLAYER player_b;
	uint8_t state = 0; // 0 if the match wasn't played yet
	uint8_t round_a = 0;
	uint8_t round_b = 0;
};

// Request the state of the tournament.
struct CCMD58001 {
	static constexpr FromClient command{58001};
};
using RequestTournamentState = CCMD58001;
struct SCMD58001 {
	static constexpr FromServer command{58001};
	uint8_t phase = 0;
	DATA_MARS_SELECTION_UI selection_info;
	std::vector<DATA_MARS_MATCH> promotion_matches;
	ObjId cur_promotion_match_id;
};
using TournamentState = SCMD58001;

// Start to search for an opponent in the tournament's selection round.
struct CCMD58002 {
	static constexpr FromClient command{58002};
};
using StartTournamentMatching = CCMD58002;
struct SCMD58002 {
	static constexpr FromServer command{58002};
	uint8_t ret = 0;
};
using TournamentMatchingStarted = SCMD58002;

// Stop searching for an opponent in the tournament's selection round.
struct CCMD58003 {
	static constexpr FromClient command{58003};
};
using StopTournamentMatching = CCMD58003;
struct SCMD58003 {
	static constexpr FromServer command{58003};
};
using TournamentMatchingStopped = SCMD58003;

struct DATA_MARS_DEFENDER {
	ObjId id;
	std::string name;
	uint8_t career = 0;
	uint8_t gender = 0;
	int16_t lv = 0;
	int power = 0;
	int point = 0;
	DATA_BATTLE_ATTR battle_attr;
	std::vector<DATA_SKILL_INFO> skill_infos;
	int16_t x = 0;
	int16_t y = 0;
	uint8_t is_robot = 0; // 1 if the battle host controls the fighter
};

// The server has found an opponent in the tournament's selection round.
struct SCMD58004 {
	static constexpr FromServer command{58004};
	DATA_MARS_DEFENDER defender;
	int16_t remain_time = 0;
	uint8_t dir = 0; // the player's hero faces right if 1, otherwise left
};
using TournamentOpponentFound = SCMD58004;

// The result of a fight in the tournament's selection round.
struct SCMD58005 {
	static constexpr FromServer command{58005};
	uint8_t fight_result = 0; // 1 if the player won
	uint8_t add_point = 0;
};
using TournamentDuelResult = SCMD58005;

// The seconds left of a fight in the tournament's selection round.
struct SCMD58006 {
	static constexpr FromServer command{58006};
	int16_t remain_time = 0;
};
using TournamentDuelTimeLeft = SCMD58006;

// Buy a ticket for a fight in the tournament's selection round.
struct CCMD58007 {
	static constexpr FromClient command{58007};
};
using BuyTournamentTicket = CCMD58007;
struct SCMD58007 {
	static constexpr FromServer command{58007};
	uint8_t ret = 0;
};
using TournamentTicketBought = SCMD58007;

struct DATA_MARS_CUP_HISTORY_INFO {
	std::string name_1st;
	std::string name_2nd;
	std::string name_3rd;
};

// Request the winners of past tournaments.
struct CCMD58008 {
	static constexpr FromClient command{58008};
};
using RequestTournamentWinners = CCMD58008;
struct SCMD58008 {
	static constexpr FromServer command{58008};
	std::vector<DATA_MARS_CUP_HISTORY_INFO> info_list;
};
using TournamentWinners = SCMD58008;

// The player's next match in the tournament's knockout stage.
struct SCMD58009 {
	static constexpr FromServer command{58009};
	uint8_t phase = 0;
	ObjId match_id;
};
using NextKnockoutMatch = SCMD58009;

// Enter the player's match in the tournament's knockout stage.
struct CCMD58010 {
	static constexpr FromClient command{58010};
};
using EnterKnockoutMatch = CCMD58010;
struct SCMD58010 {
	static constexpr FromServer command{58010};
	uint8_t ret = 0;
	DATA_MARS_DEFENDER defender;
	int16_t remain_time = 0;
};
using KnockoutMatchEntered = SCMD58010;

// A round of a knockout match starts. The game server sends the first message to the battle host, the second to the
// players.
struct CCMD58011 {
	static constexpr FromClient command{58011};
	DATA_MARS_DEFENDER player_a;
	DATA_MARS_DEFENDER player_b;
};
using StartKnockoutRound = CCMD58011;
struct SCMD58011 {
	static constexpr FromServer command{58011};
	int16_t self_x = 0;
	int16_t self_y = 0;
	uint8_t self_dir = 0; // the player's hero faces right if 1, otherwise left
	DATA_BATTLE_ATTR self_battle_attr;
	uint8_t is_defender_robot = 0;
	int16_t defender_x = 0;
	int16_t defender_y = 0;
	DATA_BATTLE_ATTR defender_battle_attr;
	std::vector<DATA_SKILL_INFO> defender_skill_infos;
	int16_t remain_time = 0;
};
using KnockoutRoundStarted = SCMD58011;

// Unused: this client neither sends nor handles this message.
struct CCMD58012 {
	static constexpr FromClient command{58012};
	ObjId player_id;
	int64_t hp = 0;
};

// A round of a knockout match has ended. The game server sends the first message to the battle host, the second to the
// players.
struct CCMD58013 {
	static constexpr FromClient command{58013};
};
using FinishKnockoutRound = CCMD58013;
struct SCMD58013 {
	static constexpr FromServer command{58013};
	uint8_t fight_result = 0; // 1 if the player won
	uint8_t match_result = 0; // 0 if the match continues with another round
	uint8_t next_round = 0;
	uint8_t count_down = 0; // seconds
};
using KnockoutFightResult = SCMD58013;
