#pragma once
#include <cstddef>
#include <functional>
#include <memory>
#include <stdexcept>
#include <type_traits>
#include <vector>

// Holds the services of one run of the game. Each service is created when it is first requested. A restart destroys the
// Runtime and creates a new one. So that this resets everything, no state of a run may be in a global or static
// variable.
class Runtime {
public:
	Runtime();
	~Runtime();
	Runtime(const Runtime &) = delete;
	Runtime &operator=(const Runtime &) = delete;

	template <class T> T &get()
	{
		if(void *service = findService(serviceId<T>))
			return *static_cast<T *>(service);
		if constexpr(!std::is_default_constructible_v<T>)
			throw std::logic_error("the program has to provide this service before it is used");
		else if constexpr(requires { std::declval<T &>().weak_from_this(); })
			return provide<T>(std::make_shared<T>());
		else // compiles faster than make_shared, which matters as most files use this
			return *static_cast<T *>(createService(
				serviceId<T>, []() -> void * { return new T(); }, [](void *it) { delete static_cast<T *>(it); }));
	}

	// Provides the object for a service instead of creating a default one, for example the implementation of an
	// interface. Call this before the service is first requested.
	template <class T> T &provide(std::shared_ptr<T> service)
	{
		T &made = *service;
		storeService(serviceId<T>, std::move(service));
		return made;
	}

	static Runtime *current();
	void makeCurrent();

private:
	static size_t nextServiceId();
	template <class T> static inline const size_t serviceId = nextServiceId();
	void *findService(size_t id) const; // null if the service doesn't exist yet
	void *createService(size_t id, void *(*create)(), void (*destroy)(void *));
	void storeService(size_t id, std::shared_ptr<void> service);

	std::vector<std::shared_ptr<void>> slots;
	std::vector<size_t> madeInOrder;
	Runtime *previousRuntime; // the Runtime that was current before; the destructor makes it current again
};

// The service T of the current run.
template <class T> T &the()
{
	return Runtime::current()->get<T>();
}
