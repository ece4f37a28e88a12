#pragma once

#include <string>
#include <vector>

#include "client/core/Define.h"

namespace client {

/// Tells the platform of something that happened in the game, as one text: "4002|resource-update-success;logType|…;".
/// Nothing is sent unless there are as many values as keys.
void MakeDataForUploadSDK(const std::string& logicid, const std::string& logicname,
                          const std::vector<std::string>& keyList, const std::vector<std::string>& valueList,
                          const std::string& logType, const std::string& serverId);

/// Sends one of the client's own events. Throws std::out_of_range for an event without a name.
void SendGameInfoLog(Define::SDKLogId sDKLogId, const std::vector<std::string>& keyArray,
                     const std::vector<std::string>& valueArray);

/// An event that has only a name.
void SendCustomEvent(const std::string& event);

}  // namespace client
