#pragma once
#include "ui/Screen.h"
#include "ui/widgets/CountDown.h"

// A drum that counts while the server looks for opponents. They stand in the dark on its other side.
class Team3v3MatchingUI : public Screen<Team3v3MatchingUI> {
public:
	static constexpr const char *NAME = "Team3v3MatchingUI";

	void initUI() override;
	void destroy(bool keepTextures) override;
	bool holdsPlayer() const override; // else he would no longer be looked for

private:
	void count();

	static constexpr int LONGEST = 30; // seconds that it shows; then it begins anew
	CountDown digits;
	int seconds = LONGEST;
};
