#pragma once

// What a reply with a result tells the player: nothing on success, which is 0; on some codes the ways to what is
// lacking; on any other the text of prefix + code, or, where all codes have one text, that text.
struct ReplyRule {
	const char *texts; // null: nothing is told
	struct {
		int code, lacks; // see showLackOfResAlert
	} lacks[2] = {};
};

const ReplyRule *replyRule(int command); // they stand in ReplyRules.cpp
bool reportCommandResult(int command, int result);

// Whether the request succeeded; if not, the player has been told why, and no screen goes on waiting for this reply.
//
//	the<GameSocket>().on<SCMD13261>([this](const SCMD13261 &line) {
//		if(reportResult(line))
//			sign(line.day_of_week);
//	});
template <class Reply> bool reportResult(const Reply &line)
{
	if constexpr(requires { line.ret; })
		return reportCommandResult(Reply::command.number, line.ret);
	else
		return reportCommandResult(Reply::command.number, line.res);
}

bool reportResult(int result, const ReplyRule &rule); // for a reply whose texts depend on more than its command
