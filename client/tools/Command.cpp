/*
 * Stores a handler in the member for its kind, with or without a parameter, and records that kind
 * in DelegateType, by which Execute picks the function to call. The constructors that take a help
 * function leave HelpText empty, and ShowHelp tries HelpFunction first.
 */
#include "client/tools/Command.h"

#include "client/tools/Console.h"

namespace client {

Command::Command(std::string name, NoArgs handler, std::optional<std::string> help)
    : CommandName(std::move(name)),
      DelegateType(DelegateTypes::NoArgs),
      NoArgsDelegate(std::move(handler)),
      HelpText(std::move(help)) {}

Command::Command(std::string name, NoArgs handler, NoArgs help) : Command(std::move(name), std::move(handler)) {
    HelpFunction = std::move(help);
}

Command::Command(std::string name, OneStringArg handler, std::optional<std::string> help)
    : CommandName(std::move(name)),
      DelegateType(DelegateTypes::OneStringArg),
      OneStringArgDelegate(std::move(handler)),
      HelpText(std::move(help)) {}

Command::Command(std::string name, OneStringArg handler, NoArgs help) : Command(std::move(name), std::move(handler)) {
    HelpFunction = std::move(help);
}

void Command::Execute(const std::string& argument) const {
    if (DelegateType == DelegateTypes::OneStringArg)
        OneStringArgDelegate(argument);
    else
        NoArgsDelegate();
}

void Command::ShowHelp() const {
    // An empty help function counts as none, so the text is logged, or the fallback sentence when
    // there is no text either.
    if (HelpFunction)
        HelpFunction();
    else
        Console::LogInfo("Command Info: " + HelpText.value_or("There's no help for this command"));
}

}  // namespace client
