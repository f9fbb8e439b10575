#pragma once
#include "ui/Screen.h"

// Writes a mail to all members.
class UnionMailUI : public Screen<UnionMailUI> {
public:
	static constexpr const char *NAME = "UnionMailUI";
	void initUI() override;

private:
	void updateContent();
	void sendMail();
	std::string content;
};
