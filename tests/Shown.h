#pragma once
#include <utility>

// How a screen comes up that can't be shown by its name alone, since it is told something or belongs to no dialog. It
// stands beside the tests of its feature:
//
//	const Shown rename([] { ChangeNameUI::showDlg(DATA_GOODS_BRIEF{}); });
//
// LayoutScreensTest shows them all, to compare each screen with its layout. All are made before main and never change.
class Shown {
public:
	using Show = void (*)();
	explicit Shown(Show show) : show(show), next(std::exchange(first, this)) {}

	template <class See> static void each(See see)
	{
		for(const Shown *it = first; it; it = it->next)
			see(it->show);
	}

private:
	const Show show;
	const Shown *const next;
	static inline const Shown *first = nullptr;
};
