#pragma once

#include "client/loading/Registration.h"
#include "client/lua/LuaBinder.h"
#include "client/lua/Registration.h"
#include "client/net/Registration.h"
#include "client/platform/Registration.h"
#include "client/scriptapi/Registration.h"
#include "tests/client/core/FolderOfTest.h"
#include "tests/client/ui/Windows.h"

namespace client {

/// Scripts with the general table, and windows.
class WithApi : public WithWindows {
protected:
    WithApi() {
        RegisterLua(engine::Types::All());
        RegisterPlatform(engine::Types::All());
        RegisterNet(engine::Types::All());
        RegisterLoading(engine::Types::All());
        RegisterScriptApi();
        LuaBinder::Bind(*manager->Lua());
    }

    /// The results of an entry of the table: "1 true", or "" for nothing.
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
