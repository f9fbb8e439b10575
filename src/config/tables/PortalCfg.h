#pragma once
#include "config/Table.h"

struct PortalRow {
	int portalID = 0; // the portal's name in the map
	int res_id = 0; // figure of the portal
	int portalType = 0; // PortalType
	int isShow = 0; // role level from which the portal is visible
	int targetSceneID = 0; // the scene that the portal leads to
};

class PortalCfg : public Table<PortalRow> {
public:
	void load() override;
};
