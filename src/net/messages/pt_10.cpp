/*
 * Collects the schemas of the pt_10 messages in one span.
 */
#include "net/messages/pt_10.h"
#include "net/Describe.h"

// Without `extern`, this const would have internal linkage.
extern const std::span<const Schema *const> pt_10 =
	family<CCMD10000, SCMD10000, CCMD10001, SCMD10001, CCMD10002, SCMD10002, CCMD10003, CCMD10006, SCMD10006, SCMD10008,
		   CCMD10010, SCMD10015>;
