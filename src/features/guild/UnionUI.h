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
	void initMemberList();
	void reloadWhenPostChanges();
	void showGuild();
	void showPermittedActions();
	void showNoticeMarks();
	void showMembers();
	void renderMember(ListItem &cell, const DATA_GUILD_MEMBER &member);
	void selectMember(const DATA_GUILD_MEMBER &member);
	void showMemberFigure(const DATA_GUILD_MEMBER &member);
	void initBulletinField();

	void askToTransferChief();
	void openPostDialog();
	void askToKickOut();
	void askToQuit();
	// If the selected member is the player, shows this message and returns true.
	bool warnIfSelfSelected(const char *messageKey) const;

	List<DATA_GUILD_MEMBER> *members = nullptr;
	std::unique_ptr<GuildPlayMethods> playMethods;
	std::optional<DATA_GUILD_MEMBER> selectedMember;
};
