/*
 * Maps the columns of the character table to row fields and reads the table by row id.
 */
#include "config/tables/NpcCfg.h"

template <class Fields> void fields(Fields &key, NpcRow &row)
{
	key.rowId(row.id);
	key("res_id", row.res_id);
	key("name", row.name);
	key("scene", row.scene);
	key("conversation", row.conversation);
	key("npc_img", row.npc_img);
	key("npc_head", row.npc_head);
}

void NpcCfg::load()
{
	readMainFile("ini/npc.ini");
}
