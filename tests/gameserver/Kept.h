#pragma once
#include "config/Notations.h"
#include "core/TimeLeft.h"
#include "gameserver/GameServer.h"
#include "net/Codec.h"
#include <cmath>
#include <optional>
#include <random>
#include <sstream>

template <class T>
concept Many = requires(T list) { list.insert(list.end(), *list.begin()); };
template <class T>
concept Luck = std::uniform_random_bit_generator<T>;
template <class T>
concept Record = std::is_class_v<T> && !Many<T> && !Luck<T>; // a record that occurs in messages

template <class T> struct Entry {
	using Plain = T;
};
template <class Key, class T> struct Entry<std::pair<const Key, T>> {
	using Plain = std::pair<Key, T>;
};

// Stores values, or restores them in the same order. One function does both, so that the order always matches.
class Chest {
public:
	Chest() = default;
	explicit Chest(const std::string &packed) : text(packed), gives(true) {}

	std::string packed() const { return text.str(); }

	template <class... Ts> void operator()(Ts &...values) { (keep(values), ...); }

	// For maps whose values can't be stored directly: stores only the keys. The caller then stores the fields of each
	// value.
	template <class Map> void keys(Map &map)
	{
		std::vector<typename Map::key_type> all;
		for(auto &[key, value] : map)
			all.push_back(key);
		keep(all);
		for(auto &key : all)
			map.try_emplace(key);
	}

private:
	template <class T>
		requires std::is_arithmetic_v<T>
	void keep(T &value) // as a whole number: fractions are lost
	{
		auto number = int64_t(value);
		gives ? void(text >> number) : void(text << number << ' ');
		value = T(number);
	}
	void keep(std::string &value)
	{
		size_t length = value.size();
		keep(length);
		if(gives) {
			value.resize(length);
			text.ignore(); // skips the space after the length
			text.read(value.data(), length);
		} else
			text << value << ' ';
	}
	void keep(ObjId &id)
	{
		int64_t value = id.value();
		keep(value);
		id = ObjId(value);
	}
	void keep(TimeLeft &left) // stores the end, since the time also passes while the server is closed
	{
		const double now = the<WallClock>().now();
		int64_t end = left.seconds() > 0 ? std::llround(now + left.seconds()) : 0;
		keep(end);
		left = TimeLeft(end - now);
	}
	void keep(Luck auto &luck) // continues the sequence of random numbers after a restart
	{
		auto next = luck;
		auto seed = next();
		keep(seed);
		if(gives)
			luck.seed(seed);
	}
	template <class T> void keep(std::optional<T> &value)
	{
		bool known = value.has_value();
		keep(known);
		if(gives)
			value = known ? std::optional(T()) : std::nullopt;
		if(value)
			keep(*value);
	}
	void keep(AttrValue &value) { (*this)(value.type, value.value); }
	template <class A, class B> void keep(std::pair<A, B> &value) { (*this)(value.first, value.second); }
	template <Many List> void keep(List &list)
	{
		size_t size = list.size();
		keep(size);
		if(gives)
			list.clear();
		else
			for(typename Entry<typename List::value_type>::Plain value : list)
				keep(value);
		for(; gives && size > 0 && text; size--) {
			typename Entry<typename List::value_type>::Plain value{};
			keep(value);
			list.insert(list.end(), std::move(value));
		}
	}
	template <Record Data> void keep(Data &record)
	{
		std::string frame;
		if(!gives)
			encode(record, frame);
		std::string body = gives ? "" : frame.substr(FRAME_HEADER);
		keep(body);
		if(gives)
			record = decode<Data>(body);
	}

	std::stringstream text;
	bool gives = false;
};

// Registers a player's data that survives a restart of the server:
//
//	const Kept tasks("tasks", [](Player &player, Chest &archive) { archive(player.its<Tasks>().accepted); });
class Kept {
public:
	using Keep = void (*)(Player &player, Chest &chest);
	Kept(const char *name, Keep keep) : name(name), keep(keep), next(std::exchange(first, this)) {}

	template <class Call> static void each(Call call)
	{
		for(const Kept *it = first; it; it = it->next)
			call(std::string(it->name), it->keep);
	}

private:
	const char *name;
	Keep keep;
	const Kept *next;
	static inline const Kept *first = nullptr;
};

// The same for data that is reset every day: const Kept draws("drawsToday", keepToday<Draws, &Draws::free>);
template <class Today, auto... Fields> void keepToday(Player &player, Chest &chest)
{
	int day = the<Days>().today();
	chest(day);
	Today past, &its = day == the<Days>().today() ? player.today<Today>() : past;
	chest(its.*Fields...);
}
