/*
 * Turns a message struct into a table at compile time, so that ordinary functions can encode and
 * decode it. Boost.PFR supplies the members and their types, Member picks the kind and the access
 * functions for each type, and describeFields adds names and offsets. The definition of SchemaOf
 * at the end collects the results.
 */
#pragma once
#include "net/Message.h"
#include "net/Schema.h"
#include "net/ShortId.h"
#include <array>
#include <boost/pfr/core.hpp>
#include <boost/pfr/tuple_size.hpp>

// Generates the schema of a message from its struct. Slow to compile, so only the pt_NN.cpp files include this header.
namespace describe {

template <class T> struct Sample {
	T value;
};
// Never defined: only the addresses of its members are used, at compile time.
template <class T> extern const Sample<T> sample;

// Cuts the name out of the compiler's text for the template argument: what follows the last colon
// before the first ");" is the member, here `ret`.
template <const auto *member> consteval std::string_view memberName()
{
	std::string_view text = __PRETTY_FUNCTION__; // "… [with … member = (& sample<M>.…::value.M::ret); …"
	text = text.substr(0, text.find(");"));
	return text.substr(text.rfind(':') + 1);
}

template <class T> consteval std::string_view typeName()
{
	const std::string_view text = __PRETTY_FUNCTION__; // "… [with T = SCMD10000; …"
	const size_t from = text.find("T = ") + 4;
	return text.substr(from, text.find_first_of(";]", from) - from);
}

template <class T> constexpr Field::Kind fieldKind()
{
	if constexpr(std::is_enum_v<T>)
		return fieldKind<std::underlying_type_t<T>>();
	else if constexpr(std::is_same_v<T, uint8_t>)
		return Field::Kind::byte;
	else if constexpr(std::is_same_v<T, int16_t>)
		return Field::Kind::int16;
	else if constexpr(std::is_same_v<T, uint16_t>)
		return Field::Kind::uint16;
	else if constexpr(std::is_same_v<T, int> || std::is_same_v<T, ShortId>)
		return Field::Kind::int32;
	else if constexpr(std::is_same_v<T, int64_t> || std::is_same_v<T, ObjId>)
		return Field::Kind::int64;
	else if constexpr(std::is_same_v<T, std::string>)
		return Field::Kind::text;
	else {
		// A bool or a double ends up here, for example. Neither is an aggregate, so the build
		// stops.
		static_assert(std::is_aggregate_v<T>, "messages can't contain members of this type");
		return Field::Kind::record;
	}
}

template <class T> struct Member {
	using Value = T;
	static constexpr Field field{.kind = fieldKind<T>(), .size = sizeof(T)};
};
template <class T> struct Member<std::optional<T>> {
	using Value = T;
	static Field::Values values(const void *field)
	{
		const auto &value = *static_cast<const std::optional<T> *>(field);
		// An optional is presented as a list of zero or one values, so that both can be read
		// alike.
		return {value ? &*value : nullptr, value.has_value()};
	}
	static void *resize(void *field, size_t count)
	{
		auto &value = *static_cast<std::optional<T> *>(field);
		if(!count)
			value.reset();
		else if(!value)
			value.emplace();
		return value ? &*value : nullptr;
	}
	static constexpr Field field{.kind = fieldKind<T>(),
								 .presence = Field::Presence::optional,
								 .size = sizeof(T),
								 .values = values,
								 .resize = resize};
};
template <class T> struct Member<std::vector<T>> {
	using Value = T;
	static Field::Values values(const void *field)
	{
		const auto &list = *static_cast<const std::vector<T> *>(field);
		return {list.data(), list.size()};
	}
	static void *resize(void *field, size_t count)
	{
		auto &list = *static_cast<std::vector<T> *>(field);
		list.resize(count);
		return list.data();
	}
	static constexpr Field field{.kind = fieldKind<T>(),
								 .presence = Field::Presence::list,
								 .size = sizeof(T),
								 .values = values,
								 .resize = resize};
};

constexpr size_t alignUp(size_t offset, size_t alignment)
{
	return (offset + alignment - 1) / alignment * alignment;
}

template <class M, size_t... I> constexpr auto describeFields(std::index_sequence<I...>)
{
	std::array<Field, sizeof...(I)> fields{};
	size_t end = 0;
	// Follows the usual struct layout: a member starts at the first multiple of its alignment
	// after the previous member. A uint8_t followed by an int gives the offsets 0 and alignUp(1,
	// 4) = 4. The calls must run in declaration order, because `end` carries over.
	[[maybe_unused]] const auto add = [&]<class T>(Field &field, std::string_view name, std::type_identity<T>) {
		field = Member<T>::field;
		field.name = name;
		field.offset = alignUp(end, alignof(T));
		end = field.offset + sizeof(T);
		if constexpr(fieldKind<typename Member<T>::Value>() == Field::Kind::record)
			field.record = &SchemaOf<typename Member<T>::Value>::value;
	};
	(add(fields[I], memberName<&boost::pfr::get<I>(sample<M>.value)>(),
		 std::type_identity<boost::pfr::tuple_element_t<I, M>>()),
	 ...);
	// The size of a struct includes the padding at its end: an int and a uint8_t end at 5, rounded
	// up to 8. An empty struct has a size of at least 1 while `end` is 0, so it is exempt. The
	// throw is evaluated by the compiler and stops the build.
	if(end && alignUp(end, alignof(M)) != sizeof(M))
		throw "the calculated offsets of the members don't match the size of the struct";
	return fields;
}

template <class M> constexpr auto fields = describeFields<M>(std::make_index_sequence<boost::pfr::tuple_size_v<M>>());

template <class M> constexpr size_t minEncodedBytes()
{
	size_t bytes = 0;
	for(const Field &field : fields<M>) {
		// Smallest sizes by Field::Kind. A nested record counts as one byte.
		constexpr size_t scalar[] = {1, 2, 2, 4, 8, 2, 1};
		// An int, a text and an optional add up to 4 + 2 + 1 = 7 bytes. An absent optional still
		// needs its presence byte, and an empty list its count.
		if(field.presence == Field::Presence::required)
			bytes += scalar[static_cast<size_t>(field.kind)];
		else
			bytes += field.presence == Field::Presence::optional ? 1 : 2;
	}
	return bytes;
}

template <class M> constexpr uint16_t commandNumber()
{
	if constexpr(requires { M::command; })
		return M::command.number;
	return 0;
}
}

// The deleter casts back to M, because a void pointer doesn't tell which destructor to run.
template <class M>
constinit const Schema SchemaOf<M>::value = {
	.name = describe::typeName<M>(),
	.fields = describe::fields<M>,
	.minBytes = describe::minEncodedBytes<M>(),
	.command = describe::commandNumber<M>(),
	.fromServer = ServerMessage<M>,
	.make = [] { return MessagePtr(new M(), [](void *made) { delete static_cast<M *>(made); }); },
};

// The list of a family's messages, for the SchemaCatalogue.
template <class... M> constexpr std::array<const Schema *, sizeof...(M)> family = {&SchemaOf<M>::value...};
