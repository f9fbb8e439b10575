/*
 * Declares the screen that lists the player's titles, shows the selected one and lets the player
 * wear it.
 */
#pragma once
#include "core/TimeLeft.h"
#include "engine/Sprite.h"
#include "net/messages/pt_28.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct TitleRow;

// All titles, and the one that the hero wears.
class TitleUI : public Screen<TitleUI> {
public:
	static constexpr const char *NAME = "TitleUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

	void wearTitleSuccess();

private:
	// `item.remain_time` is the time when the list arrived; `timeLeft` is made from it and goes on
	// running.
	struct Entry {
		DATA_TITLE_ITEM item;
		TimeLeft timeLeft;
	};
	void fillTitleList();
	void renderTitle(ListItem &cell, const Entry &title);
	void selectTitle(const Entry &title);
	void showDuration(const TitleRow &row, const Entry &title);
	void showState(int state);
	void showAttributes(int titleId);

	// Null until `initUI` has created the list.
	List<Entry> *titles = nullptr;
	int selectedTitle = 0;
	// Null until a title is selected for the first time.
	Sprite *picture = nullptr;
};
