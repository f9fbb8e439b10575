/*
 * Declares the dialog that explains one level of a skill.
 */
#pragma once
#include "ui/Screen.h"

struct SkillLevelRow;

class GeneralSkillInfoUI : public Screen<GeneralSkillInfoUI> {
public:
	static constexpr const char *NAME = "GeneralSkillInfoUI";
	explicit GeneralSkillInfoUI(const SkillLevelRow &row) : row(row) {}

	void initUI() override;

private:
	/* Only a reference, so the row must outlive the dialog. */
	const SkillLevelRow &row;
};
