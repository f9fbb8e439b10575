#pragma once
#include "ui/Screen.h"
#include <map>

template <class Row> class List;
class ListItem;

// The main menu: game modes in the middle, mail, friends and settings on the left, draws and rankings on the right.
class MainUIEntry : public Screen<MainUIEntry> {
public:
	static constexpr const char *NAME = "MainUIEntry";

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	struct Entry;
	static const Entry ENTRIES[];
	using Entries = List<const Entry *>;

	Entries &createIconList(const char *nodeName, int columns, int rows);
	void renderItem(ListItem &cell, const Entry &entry);
	void onIconTapped(const Entry &entry);
	void fillModeGrid();
	void showNoticeMarks();
	void onNoticesChanged();
	static std::vector<const Entry *> listVisibleEntries(int column);

	Entries *grid = nullptr;
	std::map<int, Node *> icons; // by function id
};
