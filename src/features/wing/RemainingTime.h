#pragma once
#include "core/MultiLang.h"
#include "ui/Formats.h"

constexpr int UNLIMITED_DURATION = -1; // the duration of wings and titles that never expire

// Such as "3天" or, within the last day, "05:02:01".
inline std::string formatRemainingTime(double seconds)
{
	return seconds > ONE_DAY_SECONDS ? text("mail.days", int(seconds / ONE_DAY_SECONDS)) : format_time(seconds);
}
