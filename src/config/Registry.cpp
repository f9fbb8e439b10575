#include "config/Registry.h"
#include "core/Format.h"

template <class Fields> void fields(Fields &key, RegistryItem &item)
{
	constexpr int NUMBER = 0, LIST = 3;
	key("type", item.type);
	key("desc", item.desc);
	if(item.type == NUMBER) {
		double number = item.value.num();
		key("value", number);
		item.value = Literal(number);
	} else if(item.type == LIST) {
		const auto parseList = [](const std::string &text) {
			return text.empty() ? Literal::emptyTable() : parseLiteral(text);
		};
		key("value", item.value, parseList);
	} else {
		std::string text = item.value.text();
		key("value", text);
		item.value = Literal(text);
	}
}

void Registry::load()
{
	readMainFile("ini/registry.ini");
	remoteWalkThresholdX = get("remote_walk_threshold_x", 300);
	remoteWalkThresholdY = get("remote_walk_threshold_y", 120);
}

double Registry::get(const std::string &key, double defaultValue) const
{
	const RegistryItem *item = getItem(key);
	return item ? item->value.num(defaultValue) : defaultValue;
}

std::string Registry::get(const std::string &key, const std::string &defaultValue) const
{
	const RegistryItem *item = getItem(key);
	if(!item)
		return defaultValue;
	return item->value.kind() == Literal::Kind::number ? numberToText(item->value.num()) : item->value.text();
}

const Literal &Registry::getList(const std::string &key) const
{
	const RegistryItem *item = getItem(key);
	return item ? item->value : nothing;
}
