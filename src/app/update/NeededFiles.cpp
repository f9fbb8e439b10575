/*
 * Collects missing files in a map keyed by manifest path, which drops duplicates and sorts the
 * result. Each finder returns an empty list for a full package; otherwise it fills the map from
 * tables or configuration rows and then has it widened by download tag. Parsed tables and the
 * readiness of the sacred weapons are kept between calls.
 */
#include "app/update/NeededFiles.h"
#include "app/Boot.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "engine/Files.h"
#include "features/role/RoleController.h"
#include <set>

// A table that can't be read is stored as an empty literal, so the error is logged only once.
// Returned references stay valid while more tables are loaded, because std::map doesn't move its
// elements.
const Literal &NeededFiles::getTable(const char *name)
{
	const auto known = tables.find(name);
	if(known != tables.end())
		return known->second;

	const auto table = parseReturnStatement(the<Files>().read(name).value_or(""));
	if(!table)
		ccerr("the table %s can't be read", name);
	return tables[name] = table.value_or(Literal());
}

void NeededFiles::addFileIfMissing(Missing &missing, const std::string &file) const
{
	const auto &files = the<BootRecord>().filesinfo.files;
	// Manifest paths start with "res/", but Files is asked for the path without it.
	const auto listed = files.find("res/" + file);
	if(listed != files.end() && !the<Files>().has(file))
		missing[listed->first] = {listed->second, listed->first};
}

void NeededFiles::addArmature(Missing &missing, const std::string &armatureId)
{
	const std::string folder = "armature/";
	for(const char *extension : {".ExportJson", ".xml", ".png", ".plist"})
		addFileIfMissing(missing, folder + armatureId + extension);
	for(auto &sheet : getTable("json_png")[armatureId].list()) {
		// If the name has no ".png", find() returns npos and substr() keeps the whole text.
		const std::string sheetName = sheet.text().substr(0, sheet.text().find(".png"));
		addFileIfMissing(missing, folder + sheetName + ".png");
		addFileIfMissing(missing, folder + sheetName + ".plist");
	}
}

void NeededFiles::addSacredWeapons(Missing &missing)
{
	if(is_sacred_weapon_skill_armature_ready || !the<RoleController>().is_function_open(FunctionIDS::SacredWeapon))
		return;
	// A separate map, so that other missing files of a scene don't affect the readiness flag. Once
	// the flag is set, later calls skip the check.
	Missing missingWeapons;
	for(const int id : SACRED_WEAPON_SKILL_ARMATURE_LIST)
		addArmature(missingWeapons, std::to_string(id));
	is_sacred_weapon_skill_armature_ready = missingWeapons.empty();
	missing.merge(missingWeapons);
}

std::vector<UpdateEntry> NeededFiles::addRestOfDownloadGroups(Missing files) const
{
	std::set<int> groups;
	for(auto &[path, entry] : files)
		if(entry.tag)
			groups.insert(*entry.tag);

	// Untagged files bring in nothing else. If one missing file has tag 5, every file with tag 5
	// that isn't on the device joins the list.
	if(!groups.empty())
		for(auto &[path, file] : the<BootRecord>().filesinfo.files) {
			const bool isInGroup = file.tag && groups.contains(*file.tag);
			if(isInGroup && !isOnDevice(path))
				files[path] = {file, path};
		}

	std::vector<UpdateEntry> list;
	for(auto &[path, entry] : files)
		list.push_back(entry);
	return list;
}

std::vector<UpdateEntry> NeededFiles::findMissingForScene(int sceneId)
{
	if(!isIncrementalPkg())
		return {};
	Missing missing;
	const std::string id = std::to_string(sceneId);
	const Literal &sceneFiles = getTable("manifest")["scenes"][id];
	if(sceneFiles) {
		for(auto &armature : sceneFiles["armature"].list())
			addArmature(missing, armature.text());
		for(auto &image : sceneFiles["image"].list())
			addFileIfMissing(missing, "map/" + image.text());
		addFileIfMissing(missing, "map/" + id + ".tmx");
	}
	addSacredWeapons(missing);
	return addRestOfDownloadGroups(std::move(missing));
}

std::vector<UpdateEntry> NeededFiles::findMissingForMonsters(const std::vector<int> &monsterIds)
{
	if(!isIncrementalPkg())
		return {};
	Missing missing;
	for(const int id : monsterIds) {
		const MonsterRow *monster = the<MonsterCfg>().get(id);
		const ResRow *resource = monster ? the<ResCfg>().get(monster->res_id) : nullptr;
		// Without a slash, rfind() returns npos, and npos + 1 is 0, so the whole path is used.
		if(resource) // the armature's id is the last part of the path
			addArmature(missing, resource->mPath.substr(resource->mPath.rfind('/') + 1));
	}
	return addRestOfDownloadGroups(std::move(missing));
}

std::vector<UpdateEntry> NeededFiles::findMissingForSacredWeapons()
{
	if(!isIncrementalPkg())
		return {};
	Missing missing;
	addSacredWeapons(missing);
	return addRestOfDownloadGroups(std::move(missing));
}
