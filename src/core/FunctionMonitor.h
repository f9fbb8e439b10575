#pragma once
#include "engine/Runtime.h"
#include <optional>
#include <string_view>

// Functions whose time can be measured while the game runs; each begins with
//
//	const Monitored here(Watched::sceneStep);
enum class Watched { gameUpdate, sceneStep, handleTestCmd };

// Adds up the processor time of one of them, from its outermost call to its return.
class FunctionMonitor {
public:
	enum class Named { nothing, module, function };
	struct Found {
		Named what;
		std::optional<Watched> function; // a module's, when it has it
	};
	static Found find(std::string_view name, std::string_view method);

	bool tracking() const { return tracked.has_value(); }
	void start(Watched function);
	struct Times {
		double all, inFunction; // seconds
	};
	Times stop();

	void entered(Watched function);
	void returned(Watched function);

private:
	std::optional<Watched> tracked;
	double started = 0, sum = 0, since = 0;
	int depth = 0;
};

class Monitored {
public:
	explicit Monitored(Watched function) : function(function) { the<FunctionMonitor>().entered(function); }
	~Monitored() { the<FunctionMonitor>().returned(function); }
	Monitored(const Monitored &) = delete;

private:
	const Watched function;
};
