#include "config/Table.h"
#include "core/Log.h"
#include <charconv>
#include <stdexcept>

void parseId(const std::string &section, int &id)
{
	const char *end = section.data() + section.size();
	const auto result = std::from_chars(section.data(), end, id);
	const bool isNumber = result.ec == std::errc() && result.ptr == end;
	if(!isNumber)
		throw std::invalid_argument("the section's name is not a number");
}

void RowReader::rowId(int &id) const
{
	parseId(name, id);
}

double RowReader::number(const char *key, double defaultValue)
{
	last = key;
	return file.getNumber(name, key, defaultValue);
}

void RowReader::operator()(const char *key, bool &field)
{
	last = key;
	field = file.getBool(name, key, field);
}

void RowReader::operator()(const char *key, std::string &field)
{
	last = key;
	field = file.getString(name, key, field);
}

void RowReader::readRawText(const char *key, std::string &field)
{
	last = key;
	field = file.getRawText(name, key);
}

void RowReader::operator()(const char *key, std::optional<int> &field)
{
	last = key;
	const auto value = file.getValue(name, key);
	if(value && std::holds_alternative<double>(*value))
		field = toInt(std::get<double>(*value));
}

void RowReader::operator()(const char *key, std::vector<int> &field)
{
	(*this)(key, field, [](const std::string &text) { return parseIntegers(text); });
}

void RowReader::operator()(const char *key, std::vector<std::string> &field)
{
	(*this)(key, field, [](const std::string &text) { return parseWords(text); });
}

void RowReader::operator()(const char *key, std::vector<RewardEntry> &field)
{
	(*this)(key, field, [](const std::string &text) { return parseRewards(text); });
}

void RowReader::operator()(const char *key, std::vector<AttrValue> &field)
{
	(*this)(key, field, [](const std::string &text) { return parsePairs<AttrValue>(text); });
}

void RowReader::operator()(const char *key, std::vector<GoodsNum> &field)
{
	(*this)(key, field, [](const std::string &text) { return parsePairs<GoodsNum>(text); });
}

void RowPrinter::appendLine(const char *key, const std::string &value)
{
	text += std::string(key) + "=" + value + "\n";
}

void RowPrinter::operator()(const char *key, double field)
{
	appendLine(key, numberToText(field));
}

void RowPrinter::operator()(const char *key, std::optional<int> field)
{
	appendLine(key, field ? std::to_string(*field) : "");
}

void RowPrinter::operator()(const char *key, const std::vector<int> &field)
{
	std::string list;
	for(int item : field)
		list += (list.empty() ? "" : ",") + std::to_string(item);
	appendLine(key, list);
}

void RowPrinter::operator()(const char *key, const std::vector<std::string> &field)
{
	std::string list;
	for(auto &item : field)
		list += (list.empty() ? "" : ",") + item;
	appendLine(key, list);
}

void RowPrinter::operator()(const char *key, const std::vector<RewardEntry> &field)
{
	std::string list;
	for(auto &item : field)
		list += fillPlaceholders("{%d,%d,%d,%d}", {item.type, item.num, item.goods_id, item.career});
	appendLine(key, list);
}

void RowPrinter::operator()(const char *key, const std::vector<AttrValue> &field)
{
	std::string list;
	for(auto &item : field)
		list += fillPlaceholders("{%d,%d}", {item.type, item.value});
	appendLine(key, list);
}

void RowPrinter::operator()(const char *key, const std::vector<GoodsNum> &field)
{
	std::string list;
	for(auto &item : field)
		list += fillPlaceholders("{%d,%d}", {item.goods_id, item.num});
	appendLine(key, list);
}

void logBadRow(const std::string &file, const std::string &section, const char *key, const char *reason)
{
	ccerr("%s [%s] near %s: %s", file, section, key, reason);
}
