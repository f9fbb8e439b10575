#pragma once
#include "config/Literal.h"
#include "config/Table.h"

struct RegistryItem {
	int type = 1; // type of the value: 0 number, 3 list, otherwise text
	std::string desc;
	Literal value;
};

// Tuning values and short texts that belong to no design table, by key.
class Registry : public Table<RegistryItem, std::string> {
public:
	void load() override;

	double get(const std::string &key, double defaultValue) const;
	std::string get(const std::string &key, const std::string &defaultValue) const;
	const Literal &getList(const std::string &key) const; // Kind::nothing if the key is missing
	const RegistryItem *getItem(const std::string &key) const { return findRow(rows, key); }

	// A remote fighter walks to its reported position. If the distance is larger than this, in pixels, it jumps there.
	double remoteWalkThresholdX = 300, remoteWalkThresholdY = 120;

private:
	const Literal nothing;
};
