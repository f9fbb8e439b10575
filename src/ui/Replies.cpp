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
	if(!rule.texts)
		return false;
	const std::string key = rule.texts + std::to_string(result);
	showFailMsg(text(the<MultiLang>().find(key) ? key : rule.texts));
	return false;
}

bool reportCommandResult(int command, int result)
{
	static constexpr ReplyRule UNKNOWN{""};
	if(result != 0) {
		the<Screens>().refusePullCmd(command); // before the message, which may lock the screen again
		the<Event>().Trigger(ON_REFUSED, command);
	}
	const ReplyRule *rule = replyRule(command);
	if(!rule)
		ccwarn("no rule for the result of %d", command);
	return reportResult(result, rule ? *rule : UNKNOWN);
}
