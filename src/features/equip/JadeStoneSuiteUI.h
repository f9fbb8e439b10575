#pragma once
#include "net/messages/pt_15.h"
#include "ui/Screen.h"
#include "ui/widgets/PageList.h"

// The bonuses for wearing enough jade stones of one level. Shows the hero with the glow of each suite, and the progress
// towards it.
class JadeStoneSuiteUI : public Screen<JadeStoneSuiteUI> {
public:
	static constexpr const char *NAME = "JadeStoneSuiteUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	using Suite = DATA_JADE_STONE_SUITE_INFO;
	void renderJadeStoneSuiteInfoItem(ListItem &row, const Suite &suite);
	void renderJadeStoneSuiteEffectItem(ListItem &page, const Suite &suite);
	void updateEffectNode();

	List<Suite> *infos = nullptr;
	PageList<Suite> *effects = nullptr;
};
