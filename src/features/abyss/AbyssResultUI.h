#pragma once
#include "ui/Screen.h"

// The rewards of a run. The player returns to town when this screen closes.
class AbyssResultUI : public Screen<AbyssResultUI> {
public:
	static constexpr const char *NAME = "AbyssResultUI";

	void initUI() override;
	void hideCompletely() override;
};
