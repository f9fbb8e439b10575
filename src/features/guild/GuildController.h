#pragma once
#include "net/PendingRequests.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_40.h"
#include <map>
#include <string>

// Values of `game_status` in GuildBossState.
enum GuildBossStatus : uint8_t { BOSS_CLOSED, BOSS_CAN_BE_CALLED, BOSS_CALLED };

// The record of the player's guild, as last received from the server and updated by later replies. Other features also
// read it: the role, the shop, the town and the rewards.
struct GuildRecord : GuildState {
	int guild_pos = 0; // the player's GUILD_POSITION from the role's record; the member list may be newer
	std::vector<DATA_GUILD_MEMBER> member_list;
	std::vector<DATA_GUILD_APPLY_ITEM> apply_list;
	std::vector<DATA_GUILD_SKILL_ITEM> guild_skills;
	std::vector<DATA_GUILD_MEMBER_SKILL_ITEM> player_skills; // studied by the player
	GuildBossState boss_info;
};

// The player's guild, and the guilds that the player may join.
class GuildController {
public:
	static constexpr uint8_t MAY_APPLY = 1, APPLIED = 2; // values of apply_state

	void start();

	void create_guild(const std::string &name);
	void apply_join_guild(ObjId guildId);
	void cancel_apply_join_guild(ObjId guildId);
	void search_union(const std::string &name);
	void query_guild_list(int page);

	void query_basic_info();
	void query_members();
	void query_guild_skill();
	void query_apply_join_list();
	void query_apply_num();

	void approve_join_guild(ObjId applicationId);
	void reject_join_guild(ObjId applicationId);
	void set_union(int applyType); // 0: new members need approval, 1: every player can join, 2: the guild is closed
	void kickout_guild(ObjId memberId);
	void set_position(ObjId memberId, int position);
	void transfer_chief(ObjId memberId);
	void impeach_chief();
	void quit_guild();
	void dismiss_guild();
	void closeGuildScreens(); // call after the player has left the guild
	void modify_bulletin(const std::string &content);
	void send_union_mail(const std::string &title, const std::string &content);

	void donate_coin(int coin);
	void donate_gold(int gold);
	void union_gongfeng(int worshipType); // worships for the guild; the type is the id of a GuildWorshipRow
	void take_welfare();
	void upgrade_guild();
	void upgrade_skill(int skillId);
	void study_skill(int skillId);
	void union_call_setting(int option); // who may call the guild's boss: a value of UnionCallSetting::Option

	void query_guildboss_info();
	void call_guildboss();
	void enter_guildboss_scene();

	void request_union_shop();
	void buy_union_mall_good(int shopId, int units);
	const std::map<int, DATA_SHOP_GOODS_ITEM> &getUnionMall() const { return union_mall; } // by id

	GuildRecord guild_data;
	const GuildRecord &getPlayerUnionInfo() const { return guild_data; }
	const DATA_GUILD_MEMBER *getPlayerCur() const; // the player's own record; null until the members are known
	int getOwnPost() const; // the player's GUILD_POSITION in that record; 0 while unknown
	bool isPlayerChief() const; // compares the chief's name with the player's
	bool checkCanTanhe() const; // the chief has been away for more than a week
	int getPlayerDonateRank() const; // the player's rank by total donations, from 1
	// The bonus in percent from a studied technology. `type` is its id, a UnionTechAddType.
	int getCurTechPerByType(int type) const;
	void reduceStudyTimeLeft(int seconds);

	// The guilds on the current page of the list of all guilds, by rank.
	const std::map<int, DATA_GUILD_INFO> &getUnionList() const { return union_list; }
	int getCurPage() const { return cur_page; }
	int getTotalPage() const { return total_page; }
	int getApplyNum() const { return apply_num; }
	bool getCanTakeGuildWelfare() const { return welfare_flag; }

private:
	bool needsAttention() const;
	void subscribeToGuilds();
	void subscribeToMembers();
	void subscribeToGifts();
	void subscribeToSkills();
	void subscribeToBoss();
	void subscribeToShop();

	DATA_GUILD_MEMBER *findMember(ObjId id);
	void setApplyState(ObjId guildId, uint8_t state);
	void onApplicationAnswered(ObjId applicationId);
	void onDonated(int gainedWealth);
	void onWorshipped(int worshipType);
	void onTechStudied(const GuildTechnologyLearned &reply);
	void onGuildLeft(const char *messageKey);

	std::map<int, DATA_GUILD_INFO> union_list;
	std::map<int, DATA_SHOP_GOODS_ITEM> union_mall;
	int cur_page = 1, total_page = 1;
	int apply_num = 0;
	bool welfare_flag = false;
	// Applications that an officer has approved or rejected, until the server replies. A second tap is ignored.
	PendingRequests<ObjId> pendingAnswers;
	// The content of the last requests, kept because the replies don't repeat it.
	std::string pending_bulletin;
	int pendingBossOption = 0;
	int lastWorshipType = 0;
};

GuildController &guild(); // short for the<GuildController>()
