#pragma once
#include "ui/Screen.h"

// Asks for the name of a new guild and creates it.
class UnionCreateUI : public Screen<UnionCreateUI> {
public:
	static constexpr const char *NAME = "UnionCreateUI";
	void initUI() override;

private:
	void createGuild();
};
