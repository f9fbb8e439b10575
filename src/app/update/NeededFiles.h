#pragma once
#include "app/update/UpdateEntry.h"
#include "config/Literal.h"

// Lists the files that a part of the game needs and that a small package may lack. If one file of a download group is
// missing, all missing files of the group are listed. A full package lacks nothing.
class NeededFiles {
public:
	std::vector<UpdateEntry> missingOfScene(int scene); // includes the sacred weapons, since any hero may carry one
	std::vector<UpdateEntry> missingOfMonsters(const std::vector<int> &monsters);
	std::vector<UpdateEntry> missingOfSacredWeapons();

private:
	using Missing = std::map<std::string, UpdateEntry>;
	void addFile(Missing &to, const std::string &name) const; // if the manifest lists the file and the device lacks it
	void addArmature(Missing &to, const std::string &id);
	void addSacredWeapons(Missing &to);
	std::vector<UpdateEntry> withGroups(Missing files) const;

	const Literal &table(const char *name); // read when first needed
	std::map<std::string, Literal> tables;
	bool is_sacred_weapon_skill_armature_ready = false;
};
