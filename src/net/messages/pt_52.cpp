/*
 * Lists the schemas of the world boss messages.
 */
#include "net/messages/pt_52.h"
#include "net/Describe.h"

// A const needs extern here for external linkage.
extern const std::span<const Schema *const> pt_52 =
	family<CCMD52001, SCMD52001, CCMD52002, SCMD52002, CCMD52003, CCMD52004, SCMD52004, SCMD52005, CCMD52006, SCMD52006,
		   SCMD52007, SCMD52008>;
