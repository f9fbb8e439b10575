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
concept Record = std::is_class_v<T> && !Many<T> && !Luck<T>; // a struct with a schema, as used in messages

template <class T> struct Entry {
	using Plain = T;
};
template <class Key, class T> struct Entry<std::pair<const Key, T>> {
	using Plain = std::pair<Key, T>;
};

// Stores values, or restores them in the same order. One function does both, so that the order always matches.
class Archive {
public:
	Archive() = default;
	explicit Archive(const std::string &packed) : text(packed), isLoading(true) {}

	std::string toText() const { return text.str(); }

	template <class... Ts> void operator()(Ts &...values) { (serialize(values), ...); }

	// For maps whose values can't be stored directly: stores only the keys. The caller then stores the fields of each
	// value.
	template <class Map> void serializeKeys(Map &map)
	{
		std::vector<typename Map::key_type> all;
		for(auto &[key, value] : map)
			all.push_back(key);
		serialize(all);
		for(auto &key : all)
			map.try_emplace(key);
	}

private:
	template <class T>
		requires std::is_arithmetic_v<T>
		void serialize(T &value) // as a whole number: fractions are lost
		{
			auto number = int64_t(value);
			isLoading ? void(text >> number) : void(text << number << ' ');
			value = T(number);
	}
	void serialize(std::string &value)
	{
		size_t length = value.size();
		serialize(length);
		if(isLoading) {
			value.resize(length);
			text.ignore(); // skips the space after the length
			text.read(value.data(), length);
		} else
			text << value << ' ';
	}
	void serialize(ObjId &id)
	{
		int64_t value = id.value();
		serialize(value);
		id = ObjId(value);
	}
	void serialize(TimeLeft &timeLeft) // stores the end time, since the countdown continues while the server is closed
	{
		const double now = the<WallClock>().now();
		int64_t end = timeLeft.seconds() > 0 ? std::llround(now + timeLeft.seconds()) : 0;
		serialize(end);
		timeLeft = TimeLeft(end - now);
	}
	void serialize(Luck auto &random) // continues the sequence of random numbers after a restart
	{
		auto next = random;
		auto seed = next();
		serialize(seed);
		if(isLoading)
			random.seed(seed);
	}
	template <class T> void serialize(std::optional<T> &value)
	{
		bool known = value.has_value();
		serialize(known);
		if(isLoading)
			value = known ? std::optional(T()) : std::nullopt;
		if(value)
			serialize(*value);
	}
	void serialize(AttrValue &value) { (*this)(value.type, value.value); }
	template <class A, class B> void serialize(std::pair<A, B> &value) { (*this)(value.first, value.second); }
	template <Many List> void serialize(List &list)
	{
		size_t size = list.size();
		serialize(size);
		if(isLoading)
			list.clear();
		else
			for(typename Entry<typename List::value_type>::Plain value : list)
				serialize(value);
		for(; isLoading && size > 0 && text; size--) {
			typename Entry<typename List::value_type>::Plain value{};
			serialize(value);
			list.insert(list.end(), std::move(value));
		}
	}
	template <Record Data> void serialize(Data &record)
	{
		std::string frame;
		if(!isLoading)
			encode(record, frame);
		std::string body = isLoading ? "" : frame.substr(FRAME_HEADER);
		serialize(body);
		if(isLoading)
			record = decode<Data>(body);
	}

	std::stringstream text;
	bool isLoading = false;
};

// Registers a player's data that survives a restart of the server:
//
//	const Kept tasks("tasks", [](Player &player, Archive &archive) { archive(player.data<Tasks>().accepted); });
class Kept {
public:
	using Serialize = void (*)(Player &player, Archive &chest);
	Kept(const char *name, Serialize serialize) : name(name), serialize(serialize), next(std::exchange(first, this)) {}

	template <class Call> static void forEach(Call call)
	{
		for(const Kept *it = first; it; it = it->next)
			call(std::string(it->name), it->serialize);
	}

private:
	const char *name;
	Serialize serialize;
	const Kept *next;
	static inline const Kept *first = nullptr;
};

// Serializes fields of a player's daily data. They are only restored if the server restarts on the same day:
//
//	const Kept draws("drawsToday", serializeToday<Draws, &Draws::free>);
template <class Today, auto... Fields> void serializeToday(Player &player, Archive &archive)
{
	int day = the<Days>().dayNumber();
	archive(day);
	Today outdated, &values = day == the<Days>().dayNumber() ? player.dailyData<Today>() : outdated;
	archive(values.*Fields...);
}
