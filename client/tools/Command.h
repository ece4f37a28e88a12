#pragma once

#include <functional>
#include <optional>
#include <string>

namespace client {

/// A command of the developers' console.
struct Command {
    enum class DelegateTypes { NoArgs, OneStringArg };
    using NoArgs = std::function<void()>;
    using OneStringArg = std::function<void(const std::string& argument)>;

    Command(std::string name, NoArgs handler, std::optional<std::string> help = {});
    Command(std::string name, NoArgs handler, NoArgs help);
    Command(std::string name, OneStringArg handler, std::optional<std::string> help = {});
    Command(std::string name, OneStringArg handler, NoArgs help);

    /// Calls the handler. One without a parameter ignores the argument.
    void Execute(const std::string& argument = {}) const;
    void ShowHelp() const;

    std::string CommandName;
    DelegateTypes DelegateType;
    NoArgs NoArgsDelegate;
    OneStringArg OneStringArgDelegate;
    std::optional<std::string> HelpText;
    /// Prints the help itself, in place of the text.
    NoArgs HelpFunction;
};

}  // namespace client
