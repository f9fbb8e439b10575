#pragma once
#include "app/update/UpdateEntry.h"
#include "config/Literal.h"

// Lists the files that a part of the game needs and that a small package may lack. If one file of a download group is
// missing, all missing files of the group are listed. A full package lacks nothing.
class NeededFiles {
public:
	// Includes the sacred weapons, since any hero may carry one.
	std::vector<UpdateEntry> findMissingForScene(int sceneId);
	std::vector<UpdateEntry> findMissingForMonsters(const std::vector<int> &monsterIds);
	std::vector<UpdateEntry> findMissingForSacredWeapons();

private:
	using Missing = std::map<std::string, UpdateEntry>;
	// Does nothing if the manifest doesn't list the file.
	void addFileIfMissing(Missing &missing, const std::string &file) const;
	void addArmature(Missing &missing, const std::string &armatureId);
	void addSacredWeapons(Missing &missing);
	std::vector<UpdateEntry> addRestOfDownloadGroups(Missing files) const;

	const Literal &getTable(const char *name); // read when first needed
	std::map<std::string, Literal> tables;
	bool is_sacred_weapon_skill_armature_ready = false;
};
