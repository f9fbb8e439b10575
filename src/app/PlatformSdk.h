#pragma once
#include <string>

// The bridge to the device and its store. It is chosen once, when the run starts.
class PlatformSdk {
public:
	virtual ~PlatformSdk() = default;

	virtual void init() = 0;
	virtual void tdg_init(const std::string &appId, const std::string &platform) = 0; // analytics
	virtual void init_crash_report(bool debug, const std::string &channel, const std::string &revision) = 0;
	virtual bool is_debuggable() = 0;
	virtual bool is_wifi_connected() = 0;
	virtual void open_url(const std::string &url) = 0; // in the browser; web pages only
	virtual std::string device_id() = 0;
	virtual std::string push_registration_id() = 0;
	virtual void set_role_name(const std::string &name) = 0; // for the store's records
	virtual bool is_phone() = 0;							 // asks its player to install a new package by a link
	virtual bool is_android() { return false; }
};

// A computer has no store: it answers from what it knows itself and leaves the rest alone.
class DesktopSdk : public PlatformSdk {
public:
	void init() override {}
	void tdg_init(const std::string &, const std::string &) override {}
	void init_crash_report(bool, const std::string &, const std::string &) override {}
	bool is_debuggable() override { return true; }
	bool is_wifi_connected() override { return false; }
	void open_url(const std::string &) override {}
	std::string device_id() override; // made once and kept
	std::string push_registration_id() override { return {}; }
	void set_role_name(const std::string &) override {}
	bool is_phone() override { return false; }
};
