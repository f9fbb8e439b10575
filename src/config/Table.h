#pragma once
#include "config/ConfParser.h"
#include "config/Notations.h"
#include "engine/Runtime.h"
#include <map>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

// How a row tells its fields, once for reading and printing alike. Each table's .cpp has a
//
//	template <class Fields> void fields(Fields &key, PortalRow &row)
//	{
//		key.section(row.portalID);
//		key("res_id", row.res_id);
//	}
//
// What a file leaves out keeps the member's initial value. Lists read as digit runs (numbers) or word lists (texts), or
// by a notation given: key("doors", row.doors, [](const std::string &text) { return ...; }).

class RowReader {
public:
	RowReader(const ConfParser &file, const std::string &name) : file(file), name(name) {}

	void section(int &id) const;
	void section(std::string &id) const { id = name; }

	void operator()(const char *key, int &field) { field = whole(number(key, field)); }
	void operator()(const char *key, double &field) { field = number(key, field); }
	void operator()(const char *key, bool &field);
	void operator()(const char *key, std::string &field);
	void verbatim(const char *key, std::string &field); // also where it looks like a number
	void operator()(const char *key, std::optional<int> &field); // nothing when it is left out
	void operator()(const char *key, std::vector<int> &field);
	void operator()(const char *key, std::vector<std::string> &field);
	void operator()(const char *key, std::vector<RewardEntry> &field);
	void operator()(const char *key, std::vector<AttrValue> &field);
	void operator()(const char *key, std::vector<GoodsNum> &field);
	template <class Field, class Notation> void operator()(const char *key, Field &field, Notation decode)
	{
		std::string text;
		(*this)(key, text);
		field = decode(text);
	}

	const char *lastKey() const { return last; } // for telling where a row is faulty

private:
	double number(const char *key, double otherwise);

	const ConfParser &file;
	const std::string &name;
	const char *last = "";
};

class RowPrinter {
public:
	RowPrinter(const ConfParser &file, const std::string &name) : file(file), name(name) {}

	template <class Id> void section(const Id &) {} // whoever prints the row tells it
	void operator()(const char *key, const std::string &field) { put(key, field); }
	void operator()(const char *key, double field);
	void operator()(const char *key, std::optional<int> field);
	void operator()(const char *key, const std::vector<int> &field);
	void operator()(const char *key, const std::vector<std::string> &field);
	void operator()(const char *key, const std::vector<RewardEntry> &field);
	void operator()(const char *key, const std::vector<AttrValue> &field);
	void operator()(const char *key, const std::vector<GoodsNum> &field);
	template <class Field, class Notation> void operator()(const char *key, const Field &, Notation)
	{
		put(key, file.getString(name, key)); // as it is written
	}

	std::string text;

private:
	void put(const char *key, const std::string &value);

	const ConfParser &file;
	const std::string &name;
};

// Whoever wants to see rows, such as the developers' options, hears every one as it is read.
struct RowsRead {
	std::function<void(const std::string &path, const std::string &section, const std::string &row)> told;
};

// A design table as the staged loading sees it.
class DesignTable {
public:
	virtual ~DesignTable() = default;
	virtual void load() = 0;
	virtual void loadRest() {} // what `load` leaves until it is asked for
};

void reportBadRow(const std::string &file, const std::string &section, const char *key, const char *why);

// Calls `keep` with each section's row. A faulty row is logged and costs that row only.
template <class Row, class Keep>
void readRows(const std::string &path, const ConfParser &file, const std::vector<std::string> &sections, Keep keep)
{
	const auto &told = the<RowsRead>().told;
	for(const std::string &section : sections) {
		RowReader reader(file, section);
		try {
			Row row{};
			fields(reader, row);
			if(told) {
				RowPrinter printer(file, section);
				fields(printer, row);
				told(path, section, printer.text);
			}
			keep(section, std::move(row));
		} catch(const std::exception &error) {
			reportBadRow(path, section, reader.lastKey(), error.what());
		}
	}
}

template <class Row, class Keep> void readRows(const std::string &path, Keep keep)
{
	const ConfParser file = ConfParser::load(path);
	readRows<Row>(path, file, file.getSections(), keep);
}

void readId(const std::string &section, int &id); // throws when the name is no number
inline void readId(const std::string &section, std::string &id)
{
	id = section;
}

// A file's rows, keyed by their section names or by a field of theirs.
template <class Row, class Id = int> std::map<Id, Row> readMap(const std::string &path, Id Row::*keyField = nullptr)
{
	std::map<Id, Row> rows;
	readRows<Row>(path, [&](const std::string &section, Row row) {
		Id id{};
		if(keyField)
			id = row.*keyField;
		else
			readId(section, id);
		rows.insert_or_assign(id, std::move(row));
	});
	return rows;
}

// Keyed by what `key` tells of a row, such as several fields together.
template <class Row, class Key> auto readMapBy(const std::string &path, Key key)
{
	std::map<std::invoke_result_t<Key, const Row &>, Row> rows;
	readRows<Row>(path, [&](const std::string &, Row row) {
		const auto id = key(row);
		rows.insert_or_assign(id, std::move(row));
	});
	return rows;
}

template <class Row, class Id> const Row *findRow(const std::map<Id, Row> &rows, const std::type_identity_t<Id> &id)
{
	const auto it = rows.find(id);
	return it == rows.end() ? nullptr : &it->second;
}

template <class Row, class Id> std::vector<const Row *> rowList(const std::map<Id, Row> &rows)
{
	std::vector<const Row *> list;
	for(auto &[id, row] : rows)
		list.push_back(&row);
	return list;
}

// The rows whose field has the value, by id.
template <class Row, class Id, class Field>
std::vector<const Row *> rowsWith(const std::map<Id, Row> &rows, Field Row::*field,
								  const std::type_identity_t<Field> &value)
{
	std::vector<const Row *> list = rowList(rows);
	std::erase_if(list, [&](const Row *row) { return row->*field != value; });
	return list;
}

// Rows by id. They are never changed after loading, and everybody shares them. A table of several files keeps its main
// rows here and reads the others with readMap.
template <class Row, class Id = int> class Table : public DesignTable {
public:
	const Row *get(const Id &id) const { return findRow(rows, id); }
	const std::map<Id, Row> &all() const { return rows; }

protected:
	void read(const std::string &path, Id Row::*keyField = nullptr) // for `load`
	{
		rows = readMap<Row, Id>(path, keyField);
	}

	std::map<Id, Row> rows;
};

// The length of the run 1, 2, 3 ... without a gap.
template <class Map> int runLength(const Map &map)
{
	int last = 0;
	while(map.contains(last + 1))
		last++;
	return last;
}
