#include "app/update/NeededFiles.h"
#include "app/Boot.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/ResCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "engine/Files.h"
#include "features/role/RoleController.h"
#include <set>

const Literal &NeededFiles::table(const char *name)
{
	const auto known = tables.find(name);
	if(known != tables.end())
		return known->second;
	const auto read = parseReturnStatement(the<Files>().read(name).value_or(""));
	if(!read)
		ccerr("the table %s can't be read", name);
	return tables[name] = read.value_or(Literal());
}

void NeededFiles::addFile(Missing &to, const std::string &name) const
{
	const auto &files = the<BootRecord>().filesinfo.files;
	const auto listed = files.find("res/" + name);
	if(listed != files.end() && !the<Files>().has(name))
		to[listed->first] = {listed->second, listed->first};
}

void NeededFiles::addArmature(Missing &to, const std::string &id)
{
	const std::string path = "armature/";
	for(const char *ending : {".ExportJson", ".xml", ".png", ".plist"})
		addFile(to, path + id + ending);
	for(auto &sheet : table("json_png")[id].list()) {
		const std::string base = sheet.text().substr(0, sheet.text().find(".png"));
		addFile(to, path + base + ".png");
		addFile(to, path + base + ".plist");
	}
}

void NeededFiles::addSacredWeapons(Missing &to)
{
	if(is_sacred_weapon_skill_armature_ready || !the<RoleController>().is_function_open(FunctionIDS::SacredWeapon))
		return;
	Missing its;
	for(const int id : SACRED_WEAPON_SKILL_ARMATURE_LIST)
		addArmature(its, std::to_string(id));
	is_sacred_weapon_skill_armature_ready = its.empty();
	to.merge(its);
}

std::vector<UpdateEntry> NeededFiles::withGroups(Missing files) const
{
	std::set<int> groups;
	for(auto &[path, entry] : files)
		if(entry.tag)
			groups.insert(*entry.tag);
	if(!groups.empty())
		for(auto &[path, file] : the<BootRecord>().filesinfo.files)
			if(file.tag && groups.contains(*file.tag) && !isOnDevice(path))
				files[path] = {file, path};
	std::vector<UpdateEntry> list;
	for(auto &[path, entry] : files)
		list.push_back(entry);
	return list;
}

std::vector<UpdateEntry> NeededFiles::missingOfScene(int scene)
{
	if(!isIncrementalPkg())
		return {};
	Missing missing;
	const std::string id = std::to_string(scene);
	if(const Literal &its = table("manifest")["scenes"][id]) {
		for(auto &armature : its["armature"].list())
			addArmature(missing, armature.text());
		for(auto &image : its["image"].list())
			addFile(missing, "map/" + image.text());
		addFile(missing, "map/" + id + ".tmx");
	}
	addSacredWeapons(missing);
	return withGroups(std::move(missing));
}

std::vector<UpdateEntry> NeededFiles::missingOfMonsters(const std::vector<int> &monsters)
{
	if(!isIncrementalPkg())
		return {};
	Missing missing;
	for(const int id : monsters) {
		const MonsterRow *monster = the<MonsterCfg>().get(id);
		const ResRow *resource = monster ? the<ResCfg>().get(monster->res_id) : nullptr;
		if(resource) // its path may include a folder
			addArmature(missing, resource->mPath.substr(resource->mPath.rfind('/') + 1));
	}
	return withGroups(std::move(missing));
}

std::vector<UpdateEntry> NeededFiles::missingOfSacredWeapons()
{
	if(!isIncrementalPkg())
		return {};
	Missing missing;
	addSacredWeapons(missing);
	return withGroups(std::move(missing));
}
