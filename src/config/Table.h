#pragma once
#include "config/ConfParser.h"
#include "config/Notations.h"
#include "engine/Runtime.h"
#include <map>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

// The .cpp of each table lists the fields of a row once, for reading and printing:
//
//	template <class Fields> void fields(Fields &key, PortalRow &row)
//	{
//		key.rowId(row.portalID);
//		key("res_id", row.res_id);
//	}
//
// Fields that the file leaves out keep their initial value. By default, parseIntegers parses lists of numbers, and
// parseWords parses lists of texts. Other formats need a function:
// key("doors", row.doors, [](const std::string &text) { return ...; }).

class RowReader {
public:
	RowReader(const ConfParser &file, const std::string &name) : file(file), name(name) {}

	void rowId(int &id) const;
	void rowId(std::string &id) const { id = name; }

	void operator()(const char *key, int &field) { field = toInt(number(key, field)); }
	void operator()(const char *key, double &field) { field = number(key, field); }
	void operator()(const char *key, bool &field);
	void operator()(const char *key, std::string &field);
	void readRawText(const char *key, std::string &field); // doesn't convert texts that look like numbers
	void operator()(const char *key, std::optional<int> &field); // stays empty if the key is missing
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

	const char *lastReadKey() const { return last; } // for error messages

private:
	double number(const char *key, double defaultValue);

	const ConfParser &file;
	const std::string &name;
	const char *last = "";
};

class RowPrinter {
public:
	RowPrinter(const ConfParser &file, const std::string &name) : file(file), name(name) {}

	template <class Id> void rowId(const Id &) {} // the id isn't part of the printed row
	void operator()(const char *key, const std::string &field) { appendLine(key, field); }
	void operator()(const char *key, double field);
	void operator()(const char *key, std::optional<int> field);
	void operator()(const char *key, const std::vector<int> &field);
	void operator()(const char *key, const std::vector<std::string> &field);
	void operator()(const char *key, const std::vector<RewardEntry> &field);
	void operator()(const char *key, const std::vector<AttrValue> &field);
	void operator()(const char *key, const std::vector<GoodsNum> &field);
	template <class Field, class Notation> void operator()(const char *key, const Field &, Notation)
	{
		appendLine(key, file.getString(name, key)); // as written in the file
	}

	std::string text;

private:
	void appendLine(const char *key, const std::string &value);

	const ConfParser &file;
	const std::string &name;
};

// If `onRow` is set, it is called with every row that is read. Developer options use it to print tables.
struct RowObserver {
	std::function<void(const std::string &path, const std::string &section, const std::string &row)> onRow;
};

class DesignTable {
public:
	virtual ~DesignTable() = default;
	virtual void load() = 0;
	virtual void loadLazyData() {} // loads data that would otherwise load on first use
};

void logBadRow(const std::string &file, const std::string &section, const char *key, const char *reason);

// Calls `onRow` with the row of each section. A faulty row is logged and skipped.
template <class Row, class Keep>
void readRows(const std::string &path, const ConfParser &file, const std::vector<std::string> &sections, Keep onRow)
{
	const auto &onRowRead = the<RowObserver>().onRow;
	for(const std::string &section : sections) {
		RowReader reader(file, section);
		try {
			Row row{};
			fields(reader, row);
			if(onRowRead) {
				RowPrinter printer(file, section);
				fields(printer, row);
				onRowRead(path, section, printer.text);
			}
			onRow(section, std::move(row));
		} catch(const std::exception &error) {
			logBadRow(path, section, reader.lastReadKey(), error.what());
		}
	}
}

template <class Row, class Keep> void readRows(const std::string &path, Keep onRow)
{
	const ConfParser file = ConfParser::load(path);
	readRows<Row>(path, file, file.getSections(), onRow);
}

void parseId(const std::string &section, int &id); // throws if the section's name is not a number
inline void parseId(const std::string &section, std::string &id)
{
	id = section;
}

// Reads the rows of a file. The key is the section name or, if given, the value of `keyField`.
template <class Row, class Id = int> std::map<Id, Row> readMap(const std::string &path, Id Row::*keyField = nullptr)
{
	std::map<Id, Row> rows;
	readRows<Row>(path, [&](const std::string &section, Row row) {
		Id id{};
		if(keyField)
			id = row.*keyField;
		else
			parseId(section, id);
		rows.insert_or_assign(id, std::move(row));
	});
	return rows;
}

// Like readMap, but the function `getKey` makes the key of a row, for example from several fields.
template <class Row, class Key> auto readMapWithKeys(const std::string &path, Key getKey)
{
	std::map<std::invoke_result_t<Key, const Row &>, Row> rows;
	readRows<Row>(path, [&](const std::string &, Row row) {
		const auto id = getKey(row);
		rows.insert_or_assign(id, std::move(row));
	});
	return rows;
}

template <class Row, class Id> const Row *findRow(const std::map<Id, Row> &rows, const std::type_identity_t<Id> &id)
{
	const auto found = rows.find(id);
	return found == rows.end() ? nullptr : &found->second;
}

template <class Row, class Id> std::vector<const Row *> listRows(const std::map<Id, Row> &rows)
{
	std::vector<const Row *> list;
	for(auto &[id, row] : rows)
		list.push_back(&row);
	return list;
}

// All rows whose field has this value, sorted by id.
template <class Row, class Id, class Field>
std::vector<const Row *> findRowsByField(const std::map<Id, Row> &rows, Field Row::*field,
										 const std::type_identity_t<Field> &value)
{
	std::vector<const Row *> list = listRows(rows);
	std::erase_if(list, [&](const Row *row) { return row->*field != value; });
	return list;
}

// A table of rows by id. Rows never change after loading, so pointers to them can be kept. If a table has several
// files, `rows` holds the main one, and readMap reads the others.
template <class Row, class Id = int> class Table : public DesignTable {
public:
	const Row *get(const Id &id) const { return findRow(rows, id); }
	const std::map<Id, Row> &all() const { return rows; }

protected:
	void readMainFile(const std::string &path, Id Row::*keyField = nullptr) // to be called by `load`
	{
		rows = readMap<Row, Id>(path, keyField);
	}

	std::map<Id, Row> rows;
};

// The number of keys 1, 2, 3 ... up to the first gap.
template <class Map> int countKeysUntilGap(const Map &map)
{
	int last = 0;
	while(map.contains(last + 1))
		last++;
	return last;
}
