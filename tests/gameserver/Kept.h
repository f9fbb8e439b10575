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
concept Number = std::is_arithmetic_v<T>;
template <class T>
concept ListOrMap = requires(T list) { list.insert(list.end(), *list.begin()); };
template <class T>
concept RandomGenerator = std::uniform_random_bit_generator<T>;
template <class T>
concept Record = std::is_class_v<T> && !ListOrMap<T> && !RandomGenerator<T>; // a struct with a schema, as in messages

// The type of an element while it is stored or restored. The keys in a map are constant, so they need a copy.
template <class T> struct Element {
	using Type = T;
};
template <class Key, class T> struct Element<std::pair<const Key, T>> {
	using Type = std::pair<Key, T>;
};

// Stores values, or restores them in the same order. One function does both, so that the order always matches.
class Archive {
public:
	Archive() = default;
	explicit Archive(const std::string &text) : text(text), isLoading(true) {}

	std::string toText() const { return text.str(); }
	bool isRestoring() const { return isLoading; }

	template <class... Ts> void operator()(Ts &...values) { (serialize(values), ...); }

	// For maps whose values can't be stored directly: stores only the keys. The caller then stores the fields of each
	// value.
	template <class Map> void serializeKeys(Map &map)
	{
		std::vector<typename Map::key_type> keys;
		for(auto &[key, value] : map)
			keys.push_back(key);
		serialize(keys);
		for(auto &key : keys)
			map.try_emplace(key);
	}

private:
	template <Number T> void serialize(T &value) // as a whole number: fractions are lost
	{
		auto number = int64_t(value);
		if(isLoading)
			text >> number;
		else
			text << number << ' ';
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

	void serialize(RandomGenerator auto &random) // continues the sequence of random numbers after a restart
	{
		auto copy = random; // so that saving takes nothing out of the sequence
		auto seed = copy();
		serialize(seed);
		if(isLoading)
			random.seed(seed);
	}

	template <class T> void serialize(std::optional<T> &value)
	{
		bool hasValue = value.has_value();
		serialize(hasValue);
		if(isLoading)
			value = hasValue ? std::optional(T()) : std::nullopt;
		if(value)
			serialize(*value);
	}

	void serialize(AttrValue &value) { (*this)(value.type, value.value); }
	template <class A, class B> void serialize(std::pair<A, B> &value) { (*this)(value.first, value.second); }

	template <ListOrMap List> void serialize(List &list)
	{
		using ElementType = typename Element<typename List::value_type>::Type;
		size_t size = list.size();
		serialize(size);

		if(!isLoading) {
			for(ElementType element : list)
				serialize(element);
			return;
		}
		list.clear();
		for(size_t i = 0; i < size && text; i++) { // `text` is false if the archive is damaged
			ElementType element{};
			serialize(element);
			list.insert(list.end(), std::move(element));
		}
	}

	template <Record Data> void serialize(Data &record)
	{
		std::string body;
		if(!isLoading) {
			std::string frame;
			encode(record, frame);
			body = frame.substr(FRAME_HEADER);
		}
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
	using Serialize = void (*)(Player &player, Archive &archive);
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
	const int today = the<Days>().dayNumber();
	int savedDay = today;
	archive(savedDay);

	Today outdatedData;
	Today &data = savedDay == today ? player.dailyData<Today>() : outdatedData;
	archive(data.*Fields...);
}
