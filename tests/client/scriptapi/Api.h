#pragma once

#include "client/lua/HostTable.h"
#include "client/scriptapi/EngineFunction.h"
#include "tests/client/core/FolderOfTest.h"
#include "tests/client/ui/Windows.h"

namespace client {

/// Scripts with the general table, and windows.
class WithApi : public WithWindows {
protected:
    WithApi() { Register(*manager->Lua(), EngineFunction); }

    /// What an entry of the table gives back: "1 true", or "" for nothing.
    std::string Call(const std::string& call) {
        Run("Note(EngineFunction." + call + ")");
        return Calls().at(0);
    }
    /// Whether the script gets an error.
    bool Raises(const std::string& call) {
        Run("Note((pcall(function() EngineFunction." + call + " end)))");
        return Calls().at(0) == "false";
    }

    FolderOfTest folder;
};

}  // namespace client
