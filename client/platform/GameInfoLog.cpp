/*
 * Builds one line of text from an event's id, name and key-value pairs, logs it and hands it to
 * PlatformHelper. The two shorter senders fill in the id, name and log type and go through the
 * same builder.
 */
#include "client/platform/GameInfoLog.h"

#include "client/core/Logger.h"
#include "client/platform/PlatformHelper.h"
#include "engine/base/Log.h"

namespace client {

void MakeDataForUploadSDK(const std::string& logicid, const std::string& logicname,
                          const std::vector<std::string>& keyList, const std::vector<std::string>& valueList,
                          const std::string& logType, const std::string& serverId) {
    if (keyList.size() != valueList.size())
        return engine::LogInfo("__1__SDK  UpLoadGameInfo logicid = " + logicid + " logicname = " + logicname);
    std::string record;
    // Each pair ends in a semicolon, the last too: id 5, name start, type A, server 3 and level 12
    // give "5|start;logType|A;serverId|3;level|12;". Nothing is escaped, so keys and values must
    // be free of both separators.
    const auto add = [&](const std::string& key, const std::string& value) { record += key + "|" + value + ";"; };
    add(logicid, logicname);
    add("logType", logType);
    add("serverId", serverId);
    for (std::size_t i = 0; i < keyList.size(); ++i) add(keyList[i], valueList[i]);
    Logger::Debug("{0}", "PlatformHelper.UpLoadGameInfo————str =" + record);
    PlatformHelper::UpLoadGameInfo(record);
}

void SendGameInfoLog(Define::SDKLogId sDKLogId, const std::vector<std::string>& keyArray,
                     const std::vector<std::string>& valueArray) {
    // The name is looked up with at() first, so an event without one throws before anything is
    // sent.
    MakeDataForUploadSDK(std::to_string(static_cast<int>(sDKLogId)), Define::SDKLogIdLogKeyDic.at(sDKLogId), keyArray,
                         valueArray, "ThridLog", "");
}

void SendCustomEvent(const std::string& event) {
    // The event's text serves as both id and name; two empty lists are equal in size and pass the
    // check.
    MakeDataForUploadSDK(event, event, {}, {}, "CustomeLog", "");
}

}  // namespace client
