#pragma once
#include "app/update/UpdateEntry.h"
#include "config/Literal.h"

// What parts of the game need of the files that a small package may lack. Whoever lacks one file of a download group
// gets the whole group. A full package lacks nothing.
class NeededFiles {
public:
	std::vector<UpdateEntry> missingOfScene(int scene); // with the sacred weapons, which any hero may bring
	std::vector<UpdateEntry> missingOfMonsters(const std::vector<int> &monsters);
	std::vector<UpdateEntry> missingOfSacredWeapons();

private:
	using Missing = std::map<std::string, UpdateEntry>;
	void addFile(Missing &to, const std::string &name) const; // when it is listed and absent
	void addArmature(Missing &to, const std::string &id);
	void addSacredWeapons(Missing &to);
	std::vector<UpdateEntry> withGroups(Missing files) const;

	const Literal &table(const char *name); // read when first needed
	std::map<std::string, Literal> tables;
	bool is_sacred_weapon_skill_armature_ready = false;
};
