#pragma once
#include "features/guild/MoneyScreen.h"
#include "net/messages/pt_40.h"
#include "ui/widgets/List.h"

class GuildPlayMethods;

// The guild's main screen: its data, its benefits and its members, with the actions that the player's post allows.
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
	bool isSelf(const char *refusal) const; // whether the selected member is the player; shows the refusal then

	List<DATA_GUILD_MEMBER> *members = nullptr;
	std::unique_ptr<GuildPlayMethods> playMethods;
	std::optional<DATA_GUILD_MEMBER> chosen;
};
