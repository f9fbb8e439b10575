/*
 * Sends calls to the native code through the one NativeLayer object and picks the form of the
 * arguments that the platform needs. The public functions check the platform first and end in
 * callNativeCode, which turns an exception into a failed answer. iOS gets the arguments with their
 * names, while Android and a computer's store get them in order with empty names.
 */
#include "app/phone/NativeLayer.h"
#include "core/Log.h"
#include "engine/Runtime.h"

namespace {
NativeAnswer callNativeCode(const NativeCall &call)
{
	try {
		return the<NativeLayer>().callStaticMethod(call);
	} catch(const std::exception &error) {
		// The error text becomes the result of the failed answer, so callers check `success` and
		// need no try block of their own.
		ccinfo("call callStaticMethod %s.%s fail, err=%s", call.path, call.method, error.what());
		return {false, Literal(std::string(error.what()))};
	}
}

// Android's native class takes arguments without names. So does the store of a computer.
NativeAnswer callByPosition(const char *method, const std::vector<NativeCall::Argument> &arguments,
							const char *signature)
{
	NativeCall call{.path = "cn/zevra/sdk/SdkInterface", .method = method, .signature = signature};
	// The order of the arguments must be kept, since without names only the position tells them
	// apart.
	for(auto &argument : arguments)
		call.arguments.emplace_back("", argument);
	return callNativeCode(call);
}

std::vector<NativeCall::Argument> withoutNames(const NativeCall::NamedArguments &arguments)
{
	std::vector<NativeCall::Argument> values;
	for(auto &[name, value] : arguments)
		values.push_back(value);
	return values;
}
}

TargetPlatform NativeLayer::platform() const
{
#ifdef _WIN32
	return TargetPlatform::windows;
#else
	return TargetPlatform::other;
#endif
}

bool isAndroid()
{
	return the<NativeLayer>().platform() == TargetPlatform::android;
}

bool isIos()
{
	return the<NativeLayer>().platform() == TargetPlatform::ios;
}

bool isPhone()
{
	return isAndroid() || isIos();
}

NativeAnswer callOnAndroid(const char *method, const std::vector<NativeCall::Argument> &arguments,
						   const char *signature)
{
	if(!isAndroid())
		return {};
	return callByPosition(method, arguments, signature);
}

NativeAnswer callOnIos(const char *method, const NativeCall::NamedArguments &arguments)
{
	if(!isIos())
		return {};
	return callNativeCode({.path = "SdkInterface", .method = method, .arguments = arguments});
}

NativeAnswer callOnPhone(const char *method, const NativeCall::NamedArguments &arguments, const char *signature)
{
	if(isIos())
		return callOnIos(method, arguments);
	// On a computer this returns a failure, because callOnAndroid checks the platform again.
	return callOnAndroid(method, withoutNames(arguments), signature);
}

NativeAnswer callStore(const char *method, const NativeCall::NamedArguments &arguments, const char *signature)
{
	// Phones are ruled out first, so hasStore() only matters on computers. A computer without a
	// store falls through to callOnPhone and gets a failure.
	const bool isComputerWithStore = !isPhone() && the<NativeLayer>().hasStore();
	if(isComputerWithStore)
		return callByPosition(method, withoutNames(arguments), signature);
	return callOnPhone(method, arguments, signature);
}
