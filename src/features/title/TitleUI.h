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
	void fillTitleList();
	void renderTitle(ListItem &cell, const Entry &title);
	void selectTitle(const Entry &title);
	void showAttributes(int titleId);

	List<Entry> *titles = nullptr;
	int selectedTitle = 0;
	Sprite *picture = nullptr;
};
