#pragma once
#include "app/update/UpdateEvent.h"
#include <memory>

struct AssetsCheck;
struct UpdateDescription;

// One step of the UpdateController. A state runs once, when it becomes the current one. It ends by changing to the next
// state or by reporting a result to the listener.
class UpdateState : public std::enable_shared_from_this<UpdateState> {
public:
	virtual ~UpdateState() = default;
	virtual void run() = 0;

protected:
	template <class State, class... Args> static void changeTo(Args &&...args)
	{
		changeState(std::make_shared<State>(std::forward<Args>(args)...));
	}
	static void triggerEvent(const UpdateNews &news);

	// Wraps a callback so that it does nothing after another state has taken over.
	template <class Call> auto whileCurrent(Call callback)
	{
		return [callback, weak = weak_from_this()](const auto &...args) {
			if(const auto self = weak.lock())
				callback(args...);
		};
	}

private:
	static void changeState(std::shared_ptr<UpdateState> next);
};

class StateCheckVersion : public UpdateState {
public:
	void run() override;

private:
	void chooseNextState(const UpdateDescription *config);
	void chooseNextState(const AssetsCheck &check);
};

class StateUpgradeNotRequired : public UpdateState {
public:
	void run() override;
};

class StateStartRuntimeUpgrade : public UpdateState {
public:
	explicit StateStartRuntimeUpgrade(std::string url) : url(std::move(url)) {}
	void run() override;

private:
	const std::string url;
};

class StateHotUpgradeComplete : public UpdateState {
public:
	void run() override;
};

class StateIncrementalUpgradeComplete : public UpdateState {
public:
	void run() override;
};

class StateGeneralErr : public UpdateState {
public:
	explicit StateGeneralErr(UpdateEvent event) : event(event) {}
	void run() override;

private:
	const UpdateEvent event;
};
