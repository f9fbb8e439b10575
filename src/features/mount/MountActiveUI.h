#pragma once
#include "ui/Screen.h"

struct MountRow;

// Shows the conditions for getting a mount that the player doesn't own, and a button to get it.
class MountActiveUI : public Screen<MountActiveUI> {
public:
	static constexpr const char *NAME = "MountActiveUI";
	explicit MountActiveUI(const MountRow &mount) : mount(mount) {}

	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

private:
	void showLentMountConditions();
	void showNextRankConditions();
	void activateMount();
	void useSummonsItem();
	void onMountsUpdated(bool hasNewMount);
	void showCondition(const char *labelName, const std::string &labelText, bool isMet);

	const MountRow &mount;
	Subscription replySubscription; // waits for the result of using the item
};
