#pragma once
#include "config/Table.h"

struct NpcRow {
	int id = 0;
	int res_id = 0; // number of the figure, and of the voice file sound/npc/N.mp3
	std::string name;
	int scene = 0;
	std::string conversation;
	std::string npc_img, npc_head; // names of pictures in images/headandhalf/
};

class NpcCfg : public Table<NpcRow> {
public:
	void load() override;
};
