#pragma once
#include <functional>
#include <map>
#include <string>
#include <variant>

// Stores small values permanently, in a file of the writable folder. Two clients that run at the same time share the
// file, so each saves only the values that it has changed.
class KeyValueStore {
public:
	~KeyValueStore();

	std::function<void(const std::string &reason)> onSaveFailed; // called once, when saving fails for the first time

	int getInt(const std::string &key, int otherwise = 0) { return get(key, otherwise); }
	double getFloat(const std::string &key, double otherwise = 0) { return get(key, otherwise); }
	bool getBool(const std::string &key, bool otherwise = false) { return get(key, otherwise); }
	std::string getString(const std::string &key, const std::string &otherwise = {}) { return get(key, otherwise); }
	void setInt(const std::string &key, int value) { set(key, value); }
	void setFloat(const std::string &key, double value) { set(key, value); }
	void setBool(const std::string &key, bool value) { set(key, value); }
	void setString(const std::string &key, const std::string &value) { set(key, value); }

	void save(); // also happens automatically shortly after a change

private:
	using Value = std::variant<int, double, bool, std::string>;
	template <class T> T get(const std::string &key, const T &otherwise)
	{
		loadOnce();
		const auto found = values.find(key);
		if(found == values.end())
			return otherwise;
		const T *value = std::get_if<T>(&found->second); // null if it has another type
		return value ? *value : otherwise;
	}
	void set(const std::string &key, Value value);
	void loadOnce();
	void readFromDisk();

	std::map<std::string, Value> values, changed; // all values, and those not saved yet
	std::string path; // empty until the file is loaded
	bool hasWritableFolder = false; // otherwise the values are never saved
	bool isSaveScheduled = false;
};
