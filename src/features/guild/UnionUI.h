#pragma once
#include "features/guild/MoneyScreen.h"
#include "net/messages/pt_40.h"
#include "ui/widgets/List.h"

class GuildPlayMethods;

// The guild's hall: what it is, what it gives, and who is in it, with what the player's post lets him do there.
class UnionUI : public Screen<UnionUI, MoneyScreen> {
public:
	static constexpr const char *NAME = "UnionUI";
	UnionUI();
	~UnionUI() override;

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	void initMembers();
	void followOwnPlace();
	void showGuild();
	void showMarks();
	void showMembers();
	void renderMember(ListItem &cell, const DATA_GUILD_MEMBER &member);
	void choose(const DATA_GUILD_MEMBER &member);
	void showFigure(const DATA_GUILD_MEMBER &member);
	void editBulletin();

	void handOver();
	void appoint();
	void kickOut();
	void quit();
	bool isSelf(const char *refusal) const; // the chosen one, who is told so then

	List<DATA_GUILD_MEMBER> *members = nullptr;
	std::unique_ptr<GuildPlayMethods> playMethods;
	std::optional<DATA_GUILD_MEMBER> chosen;
};
