#pragma once
#include "net/messages/pt_28.h"
#include "scene/LookChanges.h"

namespace TitleState {
enum Value : int { NOT_HAVE = 0, HAD = 1, WEARING = 2 };
}

// The player's titles as the server last listed them, and the titles shown over other players' heads.
class TitleController {
public:
	void start();

	void requestTitleInfo();
	void wearTitle(int titleId);

	int getCurWearTitleId() const { return wornTitle; }
	const std::vector<DATA_TITLE_ITEM> &getTitleInfos() const { return titles; }
	const DATA_TITLE_ITEM *getTitleInfoById(int titleId) const;
	int getNewTitleNum() const { return newTitles; }

private:
	void onTitleWorn(const TitleChosen &reply);

	std::vector<DATA_TITLE_ITEM> titles;
	int wornTitle = 0, newTitles = 0;
	LookChanges looks;
};
