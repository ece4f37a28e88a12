/*
 * Carries out console lines by their first two characters: "**" lines become Lua scripts, "##"
 * lines are dotted paths whose value goes to the log, and "!!" lines are cut into commands and
 * passed to the Lua function OnSendGM. GMCommand::mGms decides which names are known, and its keys
 * include the prefix.
 */
#include "client/tools/GmLines.h"

#include "client/core/Logger.h"
#include "client/lua/TarvoLua.h"
#include "client/net/NetManager.h"
#include "client/tools/Console.h"
#include "client/tools/GMCommand.h"
#include "client/tools/MemberPath.h"
#include "engine/base/Text.h"

namespace client {
namespace {

/// "**LA,1,2" calls LA(1,2), as "**LA" calls LA(), when the name is registered. Everything else is a script as it
/// stands.
std::string ScriptOf(const std::string& line) {
    const std::size_t comma = line.find(',');
    // Without a comma substr(0, npos) takes the whole line, so "**LA" is its own name. A bracket
    // anywhere marks the line as a finished script, even behind a registered name.
    const std::string name = line.substr(0, comma);
    if (!GMCommand::mGms.contains(name) || line.find('(') != std::string::npos) return line.substr(2);
    return name.substr(2) + "(" + (comma == std::string::npos ? "" : line.substr(comma + 1)) + ")";
}

void WriteValue(const MemberValue& value) {
    const engine::CollectionType* collection = value.type->collection;
    if (!collection) {
        Logger::Debug("{0}", ToText(*value.type, value.place));
        return;
    }
    // A key is written only where the walk gives one, so a map logs "key:value" and other
    // collections log the bare element.
    const auto write = [&](const void* key, const void* element) {
        const std::string text = ToText(collection->element(), element);
        if (key)
            Logger::Debug("{0}:{1}", ToText(collection->key(), key), text);
        else
            Logger::Debug("{0}", text);
    };
    collection->walk(const_cast<void*>(value.place), 0, collection->count(value.place), write);
}

std::vector<std::string> SplitCommands(const std::string& line) {
    std::vector<std::string> commands;
    for (std::size_t start = 0; start < line.size();) {
        // The search starts behind the command's own prefix, so each round moves on: "!!a,1!!b" is
        // cut at 5 into "!!a,1" and "!!b".
        const std::size_t next = std::min(line.find("!!", start + 2), line.size());
        commands.emplace_back(engine::Trimmed(std::string_view(line).substr(start, next - start)));
        start = next;
    }
    return commands;
}

/// The scripts send it to its server.
void SendGmCommand(const std::string& command) {
    // "!!gold,100" is looked up as "!!gold". An unknown command is dropped without a message.
    const auto known = GMCommand::mGms.find(command.substr(0, command.find(',')));
    if (known != GMCommand::mGms.end())
        TarvoLua::instance().CallLua("OnSendGM", static_cast<std::int32_t>(known->second), command);
}

}  // namespace

bool isLuaCommand(const std::string& line) {
    const std::string text(engine::Trimmed(line));
    if (!text.starts_with("**")) return false;
    Console::Log(line);
    LuaState* state = LuaManager::State();
    if (!state) throw std::logic_error("No scripts run here.");
    state->DoString(ScriptOf(text), "LuaGMCommand");
    return true;
}

bool isDebugCommand(const std::string& line) {
    if (!line.starts_with("##")) return false;
    std::vector<std::string> path = engine::Split(std::string_view(line).substr(2), '.');
    // For "##GameSetting.Instance.LogLevel", TakeType removes the type's name, ReadStatic reads
    // Instance and the loop reads LogLevel.
    const engine::TypeInfo* type = TakeType(path);
    if (!type) return true;
    std::optional<MemberValue> value = path.empty() ? std::nullopt : ReadStatic(*type, path.front());
    if (!value) return false;
    for (std::size_t i = 1; value && i < path.size(); ++i) value = ReadMember(*value, path[i]);
    if (value) WriteValue(*value);
    return true;
}

bool isGmCommand(const std::string& line) {
    const std::string text(engine::Trimmed(line));
    if (!text.starts_with("!!")) return false;
    Console::Log(line);
    // Without a connection the line still counts as handled, and only the error is shown.
    if (NetManager::Instance && NetManager::Instance->Connected())
        for (const std::string& command : SplitCommands(text)) SendGmCommand(command);
    else
        Console::LogError("need connect to server frist!!");
    return true;
}

}  // namespace client
