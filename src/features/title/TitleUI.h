#pragma once
#include "core/TimeLeft.h"
#include "engine/Sprite.h"
#include "net/messages/pt_28.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// All titles, and the one that the hero wears.
class TitleUI : public Screen<TitleUI> {
public:
	static constexpr const char *NAME = "TitleUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void wearTitleSuccess();

private:
	struct Entry {
		DATA_TITLE_ITEM item;
		TimeLeft left;
	};
	void fillList();
	void renderTitle(ListItem &cell, const Entry &title);
	void select(const Entry &title);
	void showGains(int title);

	List<Entry> *titles = nullptr;
	int selected = 0;
	Sprite *picture = nullptr;
};
