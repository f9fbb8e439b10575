#pragma once
#include "config/Table.h"

struct PortalRow {
	int portalID = 0; // the portal's name in the map
	int res_id = 0; // its figure
	int portalType = 0; // PortalType
	int isShow = 0; // the role level from which it is seen
	int targetSceneID = 0; // where it leads
};

class PortalCfg : public Table<PortalRow> {
public:
	void load() override;
};
