/*
 * Reads the portals, using the portal's number in the map as the key of its row.
 */
#include "config/tables/PortalCfg.h"

template <class Fields> void fields(Fields &key, PortalRow &row)
{
	key.rowId(row.portalID);
	key("res_id", row.res_id);
	key("portalType", row.portalType);
	key("isShow", row.isShow);
	key("targetSceneID", row.targetSceneID);
}

void PortalCfg::load()
{
	readMainFile("ini/portal.ini");
}
