#pragma once

// What the player is told about the result of a request. Result 0 means success and shows nothing. For the codes in
// `lacks`, the player is offered ways to get the missing resource. Any other code shows the text with the key `textKey`
// + code. If there is no such text, `textKey` itself is the key.
struct ReplyRule {
	const char *textKey; // null shows no message
	struct {
		int code, lacks; // `lacks`: the missing resource, as for showLackOfResAlert
	} lacks[2] = {};
};

const ReplyRule *findReplyRule(int command); // null if the command has no rule; the table is in ReplyRules.cpp
bool reportCommandResult(int command, int result);

// Returns whether the request succeeded. If not, the player is told why, and screens stop waiting for this reply.
//
//	the<GameSocket>().on<SignedInToday>([this](const SignedInToday &line) {
//		if(reportResult(line))
//			sign(line.day_of_week);
//	});
template <class Reply> bool reportResult(const Reply &reply)
{
	if constexpr(requires { reply.ret; })
		return reportCommandResult(Reply::command.number, reply.ret);
	else
		return reportCommandResult(Reply::command.number, reply.res);
}

bool reportResult(int result, const ReplyRule &rule); // for replies whose texts don't only depend on the command
