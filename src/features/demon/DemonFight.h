#pragma once
#include "scene/Bout.h"

class Monster;
struct SCMD13323;

// A minute against a demon. What is left of its life then stays for whoever comes next.
class DemonFight : public Bout {
public:
	DemonFight(SCMD13323 &admission, int64_t life); // the latter as long as the demon isn't seen

	void strengthen(MainRole &hero) override;
	void addPanels(Hud &hud) override;
	void entered() override;
	bool advises() override { return false; }

	void syncTime(int seconds); // the server's clock rules
	void stop(); // as the server says
	void end();
	void refused();
	Monster *demon() const { return enemy.lock().get(); } // null once it is gone

private:
	void giveUp() override { end(); }
	void killed(const Monster &monster);

	std::weak_ptr<Monster> enemy;
	const int power;
	int &key; // used up by the first report
	int64_t life;
	bool fell = false, stopped = false;
};
