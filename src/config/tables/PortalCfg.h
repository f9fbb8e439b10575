#pragma once
#include "config/Table.h"

struct PortalRow {
	int portalID = 0; // name of the portal in the map
	int res_id = 0; // resource of the portal's figure
	int portalType = 0;
	int isShow = 0; // hero level from which the portal is visible
	int targetSceneID = 0;
};

class PortalCfg : public Table<PortalRow> {
public:
	void load() override;
};
