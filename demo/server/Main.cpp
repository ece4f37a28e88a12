/*
 * Starts a game server and a file server from the command line, prints their ports and sleeps
 * until SIGINT or SIGTERM. Arguments are read into a map of texts first and turned into checked
 * numbers as each server needs them. Leaving the try block destroys both servers, which ends their
 * connections and joins their threads.
 */
#include <csignal>
#include <iostream>
#include <map>
#include <string>

#include "demo/server/FileServer.h"
#include "demo/server/GameServer.h"
#include "engine/base/Numbers.h"

namespace {

constexpr const char* Help =
    "server [--port N] [--files-port N] [--folder PATH] [--version N] [--cut BYTES]\n"
    "Serves the demo on this machine only, until it is ended. Ports that are 0 or missing are chosen and printed.\n"
    "  --folder   what the file port serves; the current folder when missing\n"
    "  --version  of the resources that the version check tells\n"
    "  --cut      breaks the first download off after so many bytes\n";

struct BadArgument : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// The defaults are also the list of known names. Arguments come in pairs: an unknown name or one
// without a value throws, and of a repeated name the last value counts.
std::map<std::string, std::string> ReadArguments(int count, char** values) {
    std::map<std::string, std::string> arguments{
        {"--port", "0"}, {"--files-port", "0"}, {"--folder", "."}, {"--version", "0"}, {"--cut", "-1"}};
    for (int i = 1; i < count; i += 2) {
        const auto known = arguments.find(values[i]);
        if (known == arguments.end() || i + 1 == count) throw BadArgument(values[i]);
        known->second = values[i + 1];
    }
    return arguments;
}

// Both bounds are allowed. The name has to be one of the defaults, or `at` throws.
int Number(const std::map<std::string, std::string>& arguments, const std::string& name, int least, int most) {
    const auto number = engine::ParseInteger(arguments.at(name));
    if (!number || *number < least || *number > most) throw BadArgument(name);
    return static_cast<int>(*number);
}

}  // namespace

int main(int count, char** values) {
    if (count == 2 && std::string_view(values[1]) == "--help") {
        std::cout << Help;
        return 0;
    }
    // Threads inherit this: only the wait below hears the signals.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    // Has to precede the servers, whose constructors start threads. A signal that comes during the
    // start stays pending until sigwait takes it.
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    try {
        const auto arguments = ReadArguments(count, values);
        constexpr int lastPort = 65535;
        constexpr int any = 1 << 30;
        const demo::GameServer game(Number(arguments, "--port", 0, lastPort),
                                    {.small = Number(arguments, "--version", 0, any)});
        demo::FileServer files(Number(arguments, "--files-port", 0, lastPort), arguments.at("--folder"));
        // The default of -1 cuts nothing, while 0 breaks off right after the head.
        files.CutNext(Number(arguments, "--cut", -1, any));
        // The flush matters: a program that reads the ports through a pipe would otherwise wait
        // while this one sleeps.
        std::cout << "game 127.0.0.1:" << game.Port() << "\nfiles http://127.0.0.1:" << files.Port() << "/"
                  << std::endl;
        int signal = 0;
        sigwait(&ends, &signal);
        return 0;
    } catch (const BadArgument& argument) {
        std::cerr << "server: " << argument.what() << "?\n" << Help;
        // Bad arguments end with 2, other failures such as a port in use with 1. This handler
        // stands first because the next would catch BadArgument too.
        return 2;
    } catch (const std::exception& error) {
        std::cerr << "server: " << error.what() << "\n";
        return 1;
    }
}
