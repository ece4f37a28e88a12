#pragma once

#include "client/tables/Table.h"
#include "client/tools/Console.h"
#include "client/tools/GMCommand.h"
#include "engine/gui/Gui.h"
#include "engine/platform/Preferences.h"
#include "tests/client/ui/Scripts.h"

namespace client {

/// A console that nobody has typed into yet, and three GM commands in the table.
class WithConsole : public WithScripts {
protected:
    WithConsole() {
        Table::GMCommand.Parse(
            "INT\tSTRING\nId\tCommand\tType\tCount\tContent\tDesc\n"
            "1\tgold\t1\t1\tamount\tFills the purse\n"
            "2\titem\t1\t3\tid|count|bag\t\n"
            "3\tgold\t4\t0\t\t\n");
        engine::Preferences::Current().Delete("historyNum");
        MakeConsole();
    }

    /// As the next start of the program does.
    void MakeConsole() {
        if (console) engine::DestroyNow(console->GetNode());
        GMCommand::mGms.clear();
        console = engine::NewNode("DebugHelper")->Add<Console>();
    }
    /// The output of a line, without the colour tags; each line has its colour before it.
    std::string Type(const std::string& line) {
        Console::Clear();
        console->PrintInput(line);
        return console->Text();
    }

    engine::Gui gui{loop};
    engine::Ref<Console> console;
};

}  // namespace client
