#pragma once
#include "ui/RewardText.h"

// Short news on a dark bar that rises and fades by itself. They take no touches and never wait for each other.
//
//	showFailMsg(text("mail.full"));
//	showMsg(markup("friend.added", name));
//
// A plain text shows letter by letter, whoever wrote it; only a Markup brings colours and line breaks. An empty one
// says that something unknown went wrong.
void showMsg(const Markup &what);
void showMsg(std::string_view what);
void showFailMsg(const Markup &what); // in red
void showFailMsg(std::string_view what);

struct RewardMsg {
	Markup header; // a line above the rewards
	Markup suffix; // after the rewards that `suffixOf` chooses
	int suffixOf = 0; // a RewardType or a goods id; 0 for all
	bool guildTech = false; // coins tell what the guild's technology added
};
void showRewardMsg(const RewardItems &rewards, const RewardMsg &how = {}); // a line for each
Markup rewardLines(const RewardItems &rewards, const RewardMsg &how = {});

void showMsg2(std::shared_ptr<Node> what, double delay = 0.8); // any node; it rises after so many seconds
