#include "ui/Replies.h"
#include "core/Log.h"
#include "scene/SceneEntry.h"
#include "ui/FloatingMsg.h"
#include "ui/LackOfRes.h"
#include "ui/ReplyEvents.h"
#include "ui/Screens.h"

bool reportResult(int result, const ReplyRule &rule)
{
	if(result == 0)
		return true;

	for(auto &special : rule.lacks)
		if(special.code == result) {
			if(!the<SceneEntry>().isInFight()) // searching for sources would lock the screen during a fight
				showLackOfResAlert(special.lacks);
			return false;
		}

	if(!rule.textKey)
		return false;
	const std::string resultKey = rule.textKey + std::to_string(result);
	const bool hasResultText = the<MultiLang>().find(resultKey);
	showFailMsg(text(hasResultText ? resultKey : rule.textKey));
	return false;
}

bool reportCommandResult(int command, int result)
{
	static constexpr ReplyRule UNKNOWN{""};
	if(result != 0) {
		// This unlocks the screen. It must come before reportResult, which may lock the screen again.
		the<Screens>().onRequestRefused(command);
		the<Event>().Trigger(ON_REFUSED, command);
	}
	const ReplyRule *rule = findReplyRule(command);
	if(!rule)
		ccwarn("no rule for the result of %d", command);
	return reportResult(result, rule ? *rule : UNKNOWN);
}
