#pragma once
#include "net/messages/pt_40.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The final ranking of the guilds by damage. Closing it takes a player who is still in the fight back to town.
class SavageAssaultResultUI : public Screen<SavageAssaultResultUI> {
public:
	static constexpr const char *NAME = "SavageAssaultResultUI";
	static void showDlg(const SavageAssaultRanking &newResult);
	explicit SavageAssaultResultUI(SavageAssaultRanking result) : result(std::move(result)) {}

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	const SavageAssaultRanking result;
	List<DATA_INVADE_RANK_ITEM> *guilds = nullptr;
};
