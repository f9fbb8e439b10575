#pragma once
#include "net/messages/pt_40.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// The applications to join the guild. Several can be selected and answered together.
class UnionApplyList : public Screen<UnionApplyList> {
public:
	static constexpr const char *NAME = "UnionApplyList";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;

private:
	struct Row {
		DATA_GUILD_APPLY_ITEM application;
		bool isSelected = false;
	};
	void toggleSelectAll();
	void answerSelectedApplicants(void (*sendAnswer)(ObjId application));

	List<Row> *applicants = nullptr;
	bool allSelected = false; // state of the "select all" button; single rows may have been changed since
};
