#pragma once
#include "ui/Screen.h"

// Offers a revival for gold. The offer expires after a few seconds.
class ParkourRetry : public Screen<ParkourRetry> {
public:
	static constexpr const char *NAME = "ParkourRetry";
	struct Offer {
		std::function<void()> exit_cb, revive_cb; // one of them is called when the dialog has closed
		int high_score_diff = 0; // points missing to the player's best score
	};

	explicit ParkourRetry(Offer offer) : offer(std::move(offer)) {}
	void initUI() override;
	void hideCompletely() override;
	void confirmRevive(bool isRevived); // called with the server's answer

private:
	void startCountDown(int seconds);

	const Offer offer;
	int secondsLeft = 0;
	bool revived = false;
};
