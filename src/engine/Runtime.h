#pragma once
#include <cstddef>
#include <functional>
#include <memory>
#include <stdexcept>
#include <type_traits>
#include <vector>

// Everything that lives as long as one run of the game: its services, each made when it is first asked for.
// A restart destroys the Runtime and makes a new one, so nothing of a run is global or function-static.
class Runtime {
public:
	Runtime();
	~Runtime();
	Runtime(const Runtime &) = delete;
	Runtime &operator=(const Runtime &) = delete;

	template <class T> T &get()
	{
		if(void *service = made(serviceId<T>))
			return *static_cast<T *>(service);
		if constexpr(!std::is_default_constructible_v<T>)
			throw std::logic_error("a service that the program chooses was asked for before");
		else if constexpr(requires { std::declval<T &>().weak_from_this(); })
			return keep<T>(std::make_shared<T>());
		else // shorter to compile, as every file that asks for a service compiles this
			return *static_cast<T *>(make(
				serviceId<T>, []() -> void * { return new T(); }, [](void *it) { delete static_cast<T *>(it); }));
	}

	// Puts an implementation in the place of an interface, before anybody asks for it.
	template <class T> T &keep(std::shared_ptr<T> service)
	{
		T &made = *service;
		store(serviceId<T>, std::move(service));
		return made;
	}

	static Runtime *current();
	void makeCurrent();

private:
	static size_t nextId();
	template <class T> static inline const size_t serviceId = nextId();
	void *made(size_t id) const; // null until it is
	void *make(size_t id, void *(*create)(), void (*destroy)(void *));
	void store(size_t id, std::shared_ptr<void> service);

	std::vector<std::shared_ptr<void>> slots;
	std::vector<size_t> madeInOrder;
	Runtime *before; // the current one when this one was made, current again when it ends
};

// The current run's one T.
template <class T> T &the()
{
	return Runtime::current()->get<T>();
}
