#pragma once
#include "ui/RewardText.h"

// Short messages on a dark bar that rises and fades out. They take no touches, and several may be visible at once.
//
//	showFailMsg(text("mail.full"));
//	showMsg(markup("friend.added", name));
//
// Plain texts are shown unchanged, including any tags; only a Markup has colours and line breaks. An empty text shows
// the message for an unknown error.
void showMsg(const Markup &what);
void showMsg(std::string_view what);
void showFailMsg(const Markup &what); // shows the text in red
void showFailMsg(std::string_view what);

struct RewardMsg {
	Markup header; // a line above the rewards
	Markup suffix; // added to the lines of the rewards that `suffixFor` selects
	int suffixFor = 0; // a RewardType or a goods id; 0 for all
	bool guildTech = false; // adds the guild technology's bonus to the line for coins
};
void showRewardMsg(const RewardItems &rewards, const RewardMsg &how = {}); // one line for each reward
Markup formatRewardLines(const RewardItems &rewards, const RewardMsg &how = {});

void showMsg2(std::shared_ptr<Node> node, double delay = 0.8); // shows any node, which rises after `delay` seconds
