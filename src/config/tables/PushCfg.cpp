/*
 * Reads the notifications by row id; both schedules stay plain text here, so splitting them is
 * left to the users.
 */
#include "config/tables/PushCfg.h"

template <class Fields> void fields(Fields &key, PushRow &row)
{
	key.rowId(row.id);
	key("key", row.key);
	key("name", row.name);
	key("ticker_text", row.ticker_text);
	key("content_title", row.content_title);
	key("content_text", row.content_text);
	key("display_schedule", row.display_schedule);
	key("push_schedule", row.push_schedule);
}

void PushCfg::load()
{
	readMainFile("ini/base_push.ini");
}
