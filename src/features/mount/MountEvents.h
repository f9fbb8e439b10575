#pragma once
#include "core/Event.h"
#include "net/messages/pt_16.h"

inline constexpr EventName<> ON_16000{"ON_16000"}; // the record of the mounts came anew
inline constexpr EventName<> ON_MOUNT_ATTR_CHANGE{"ON_MOUNT_ATTR_CHANGE"}; // what the mount gives
inline constexpr EventName<const std::vector<DATA_MOUNT_TRAIN_STEP> &> ON_MOUNT_TRAIN_SUCCESS{"ON_MOUNT_TRAIN_SUCCESS"};
