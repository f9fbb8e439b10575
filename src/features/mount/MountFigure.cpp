/*
 * Builds a mount's figure and, if wanted, seats the hero once both have loaded; an unknown mount
 * leaves the node empty.
 */
#include "features/mount/MountFigure.h"
#include "battle/show/RoleGraph.h"
#include "config/tables/MountCfg.h"
#include "engine/Runtime.h"
#include "scene/Dress.h"

MountFigure::MountFigure(int mountId, bool withRider)
{
	const MountRow *row = the<MountCfg>().getMountById(mountId);
	if(!row)
		return;
	mount = RoleGraph::create(row->res_id);
	add(mount);

	if(!withRider)
		return;
	rider = createHeroFigure();
	rider->setVisible(false);
	add(rider);

	everyFrame([this, movement = "stand" + row->movement_suffix](double) {
		// The armatures are needed for seating, so this tries again each frame.
		if(!mount->isResLoaded() || !rider->isResLoaded())
			return;
		rider->runAnimation(movement);
		seatRider();
		stopEveryFrameCallback();
	});
}

void MountFigure::seatRider()
{
	Armature *animal = mount->getArmature(), *body = rider->getArmature();
	// Attaches the hero's armature, not `rider`, which itself stays hidden.
	if(animal && body)
		animal->attachNode("seat", body->shared_from_this());
}
