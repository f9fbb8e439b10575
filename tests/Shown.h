#pragma once
#include <utility>

// Registers how to open a screen that can't be opened by its name alone, because it needs arguments or is no dialog.
// Put it beside the tests of the feature:
//
//	const Shown rename([] { ChangeNameUI::showDlg(DATA_GOODS_BRIEF{}); });
//
// LayoutScreensTest opens all registered screens to compare each with its layout. Declare them as global constants.
class Shown {
public:
	using Show = void (*)();
	explicit Shown(Show show) : show(show), next(std::exchange(first, this)) {}

	template <class Callback> static void showEach(Callback callback)
	{
		for(const Shown *shown = first; shown; shown = shown->next)
			callback(shown->show);
	}

private:
	const Show show;
	const Shown *const next;
	static inline const Shown *first = nullptr;
};
