#pragma once
#include "ui/Screen.h"
#include "ui/widgets/List.h"

struct MountRow;

// A gallery of the mounts that are unlocked rank by rank. Nothing in the game opens this screen.
class ZuoqiXingxiang : public Screen<ZuoqiXingxiang> {
public:
	static constexpr const char *NAME = "ZuoqiXingxiang";

	void initUI() override;
	void refresh() override;

private:
	void renderMount(ListItem &cell, const MountRow &mount);

	List<const MountRow *> *mounts = nullptr;
};
