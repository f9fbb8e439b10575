#pragma once
#include "features/guild/MoneyScreen.h"
#include "net/messages/pt_40.h"
#include "ui/widgets/List.h"

// All guilds by rank, a page at a time, or those that were searched for; beside them the chosen one.
class UnionListUI : public Screen<UnionListUI, MoneyScreen> {
public:
	static constexpr const char *NAME = "UnionListUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void onSearchUnion(const std::vector<DATA_GUILD_INFO> &found);
	void refreshOnApplyStateChange(ObjId guild, uint8_t state);

private:
	void showRows(std::vector<DATA_GUILD_INFO> rows);
	void select(const DATA_GUILD_INFO *guild); // null for none
	void turnPage(int by);
	void search();
	void talkToChief();

	List<DATA_GUILD_INFO> *guilds = nullptr;
	std::optional<DATA_GUILD_INFO> selected;
	int position = 1; // of the selected row
	bool searching = false; // what is shown was searched for: it has no pages
};
