#pragma once
#include "config/Table.h"

struct NpcRow {
	int id = 0;
	int res_id = 0; // the figure, and the voice sound/npc/N.mp3
	std::string name;
	int scene = 0; // where it stands
	std::string conversation;
	std::string npc_img, npc_head; // in images/headandhalf/
};

class NpcCfg : public Table<NpcRow> {
public:
	void load() override;
};
