#pragma once
#include "app/phone/NativeLayer.h"
#include <map>
#include <set>
#include <stdexcept>

// A fake phone. It records every call to native code, and answers or fails as configured.
class PhoneRecorder : public NativeLayer {
public:
	explicit PhoneRecorder(TargetPlatform kind) : kind(kind) {}

	TargetPlatform kind;
	// By method, in the syntax of Literal. Other methods return nothing.
	std::map<std::string, std::string> returnValues;
	std::set<std::string> failingMethods;
	std::vector<std::string> calls; // "Class.method(I)V 7", or on iOS "Class.method serverId=7"

	TargetPlatform platform() const override { return kind; }
	NativeAnswer callStaticMethod(const NativeCall &call) override
	{
		calls.push_back(call.path + "." + call.method + call.signature);
		for(auto &[name, value] : call.arguments)
			calls.back() += " " + (name.empty() ? "" : name + "=") + std::visit(Writer(), value);
		if(failingMethods.contains(call.method))
			throw std::runtime_error("no such method");
		const auto answer = returnValues.find(call.method);
		return {true, answer == returnValues.end() ? Literal() : parseLiteral(answer->second)};
	}

	// Returns the calls since the last time, without class names and without the gamepad query of every frame.
	std::vector<std::string> takeCalls()
	{
		std::vector<std::string> newCalls = std::exchange(calls, {});
		std::erase_if(newCalls, [](auto &call) { return call.find(".get_gamepad_state") != call.npos; });
		for(auto &call : newCalls)
			call.erase(0, call.find('.') + 1);
		return newCalls;
	}

private:
	struct Writer {
		std::string operator()(const std::string &text) const { return "'" + text + "'"; }
		std::string operator()(int number) const { return std::to_string(number); }
		std::string operator()(bool yes) const { return yes ? "true" : "false"; }
	};
};
