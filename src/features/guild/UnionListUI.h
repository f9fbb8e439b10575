#pragma once
#include "features/guild/MoneyScreen.h"
#include "net/messages/pt_40.h"
#include "ui/widgets/List.h"

// The list of guilds: either pages with all guilds by rank, or the results of a search. Beside the list are details of
// the selected guild.
class UnionListUI : public Screen<UnionListUI, MoneyScreen> {
public:
	static constexpr const char *NAME = "UnionListUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void onSearchUnion(const std::vector<DATA_GUILD_INFO> &found);
	void refreshOnApplyStateChange(ObjId guild, uint8_t state);

private:
	void showGuilds(std::vector<DATA_GUILD_INFO> rows);
	void selectGuild(const DATA_GUILD_INFO *guild); // null for none
	void turnPage(int step);
	void searchGuild();
	void openChatWithChief();

	List<DATA_GUILD_INFO> *guilds = nullptr;
	std::optional<DATA_GUILD_INFO> selected;
	int selectedRow = 1; // position in the list, from 1
	bool showsSearchResults = false; // the list shows search results, which have no pages
};
