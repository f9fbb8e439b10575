#pragma once
#include "ui/Screen.h"

// A gate whose board takes the name of a new guild.
class UnionCreateUI : public Screen<UnionCreateUI> {
public:
	static constexpr const char *NAME = "UnionCreateUI";
	void initUI() override;

private:
	void found();
};
