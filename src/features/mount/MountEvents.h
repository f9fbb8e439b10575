/*
 * Names the events of the mounts and fixes their arguments: only a successful training carries
 * data, its steps.
 */
#pragma once
#include "core/Event.h"
#include "net/messages/pt_16.h"

inline constexpr EventName<> ON_16000{"ON_16000"}; // the mounts' data was received again
inline constexpr EventName<> ON_MOUNT_ATTR_CHANGE{"ON_MOUNT_ATTR_CHANGE"};
inline constexpr EventName<const std::vector<DATA_MOUNT_TRAIN_STEP> &> ON_MOUNT_TRAIN_SUCCESS{"ON_MOUNT_TRAIN_SUCCESS"};
